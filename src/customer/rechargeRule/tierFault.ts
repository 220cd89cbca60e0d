import { t } from '../../core/texts/i18n';
import { RechargeType } from './RechargeType';

export interface TierTexts {
  rechargeMoney: string;
  rewardMoney: string;
  score: string;
}

export type TierField = 'rechargeMoney' | 'rewardMoney';

const WHOLE = /^[1-9]\d*$/;

/** Why a field of a tier can't stay as it is typed; nothing for a good one. */
export function tierFault(
  tiers: readonly TierTexts[],
  index: number,
  field: TierField,
  type: RechargeType,
): string {
  const tier = tiers[index];
  const text = tier[field];
  const isShare = field === 'rewardMoney' && type === RechargeType.Scale;
  const label = t(isShare ? 'sendScale' : 'money');
  // Points alone are a gift, too.
  if (field === 'rewardMoney' && !Number(text) && Number(tier.score) > 0) return '';
  if (!text) return label + t('cantBeNull');
  if (!WHOLE.test(text)) return t('rechargeMoneyInputLimit');
  if (isShare && Number(text) >= 100) return t('sendScaleLimit');
  const before = Number(tiers[index - 1]?.[field]);
  const after = Number(tiers[index + 1]?.[field]);
  if (before >= Number(text)) return t('mustExceedTierBefore', { label });
  if (after > 0 && after <= Number(text)) return t('mustBeBelowNextTier', { label });
  const isTooMuch =
    type === RechargeType.Fixed &&
    Number(tier.rechargeMoney) > 0 &&
    Number(tier.rewardMoney) > Number(tier.rechargeMoney);
  if (!isTooMuch) return '';
  return t(field === 'rechargeMoney' ? 'reachMoneyCantSmallGift' : 'giftMoneyCantGreaterReach');
}
