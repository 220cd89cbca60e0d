import { IconConfigs } from '../../../components/icons/IconConfigs';
import type { IconFontProps } from '../../../components/icons/IconFont';
import { type TextKey, t } from '../../../core/texts/i18n';
import { CouponStatus, type HeldCoupon, ReceiveChannel } from './HeldCoupon';

const BILLS: Record<number, TextKey> = {
  1112: 'consumptionCouponSalesReceipt',
  1200: 'consumptionCouponSalesOrder',
  7100: 'rechargeIssueCouponFull',
};

const CANCELLED = -1;

type Source = Pick<HeldCoupon, 'billType' | 'billId' | 'billNo' | 'billFlag'>;

/** The bill that gave a coupon, in words. */
export function transBillInfo({ billType = 0, billFlag, ...bill }: Source) {
  const caption = BILLS[billType];
  return {
    ...bill,
    billType: caption && t(caption),
    billFlag: billFlag === CANCELLED ? t('invalidated') : '',
  };
}

const CHANNELS: Record<number, TextKey> = {
  [ReceiveChannel.ManualIssue]: 'sentByShop',
  [ReceiveChannel.ShareReceive]: 'claimedByCustomers',
  [ReceiveChannel.NewUserIssue]: 'newUserCoupon',
  [ReceiveChannel.BirthdayIssue]: 'birthdayCoupon',
  [ReceiveChannel.ConsumptionIssue]: 'saleSendRule',
  [ReceiveChannel.MemberDayIssue]: 'memberDayCoupon',
  [ReceiveChannel.RechargeIssue]: 'rechargeSendRule',
  [ReceiveChannel.PaidMemberIssue]: 'svip',
  [ReceiveChannel.ReferralRewardIssue]: 'referralReward',
  [ReceiveChannel.ScoreExchangeIssue]: 'scoreExchange',
};

export function channelText(receiveChannel = 0) {
  const caption = CHANNELS[receiveChannel];
  return caption ? t(caption) : '';
}

const STAMPS: Record<number, IconFontProps> = {
  [CouponStatus.Cancelled]: IconConfigs.statusInvalid,
  [CouponStatus.Used]: IconConfigs.statusUsed,
  [CouponStatus.Overdue]: IconConfigs.statusPast,
};

/** The stamp on a coupon that can't be used any more. */
export const getStatusIconConfig = (status: number): IconFontProps | undefined => STAMPS[status];

interface UsageStatus {
  i18nKey?: TextKey;
  bgColor?: string;
  color?: string;
}

const GRAY = { bgColor: '#F4F4F4', color: '#999999' };

const USAGES: Record<number, UsageStatus> = {
  [CouponStatus.Unused]: { i18nKey: 'unused', bgColor: '#EEF8E5', color: '#70C215' },
  [CouponStatus.Used]: { i18nKey: 'used', bgColor: '#FFEDE4', color: '#FF5500' },
  [CouponStatus.Overdue]: { i18nKey: 'overdue', ...GRAY },
  [CouponStatus.Cancelled]: { i18nKey: 'invalidated', ...GRAY },
};

/** The state of a coupon as a coloured word. */
export const getUsageStatusProps = (status: number): UsageStatus => USAGES[status] ?? {};
