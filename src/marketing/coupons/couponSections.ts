import type { TextKey } from '../../core/texts/i18n';
import { CouponEffect, CouponKind, CouponSending, CouponValidity, PeriodUnit } from './Coupon';
import type { CouponForm } from './CouponForm';

/** Fields of the form, and what only a coupon has that is there already, or one that is being made. */
export type CouponField = keyof CouponForm | 'createdDate' | 'vips';

export interface CouponFormRow {
  key: CouponField;
  title: TextKey;
  placeholder?: TextKey;
  /** One of them is chosen, and brings rows of its own. */
  options?: CouponOption[];
}

interface CouponOption {
  value: number;
  title: TextKey;
  rows?: CouponFormRow[];
}

export type CouponSection = CouponFormRow[];

const ROWS = {
  name: { key: 'name', title: 'couponsName', placeholder: 'fillInCouponName' },
  birthdayName: {
    key: 'name',
    title: 'birthdayCouponName',
    placeholder: 'pleaseEnterBirthdayCouponName',
  },
  after: { key: 'after', title: 'validDaysTitle', placeholder: 'inputTermOfValidity' },
  startTime: { key: 'startTime', title: 'startDate', placeholder: 'pleaseSelect' },
  endTime: { key: 'endTime', title: 'endDate', placeholder: 'pleaseSelect' },
  goods: { key: 'goods', title: 'preferentialGoods', placeholder: 'pleaseSelect' },
  shopIds: { key: 'shopIds', title: 'applicableStores', placeholder: 'pleaseSelect' },
  vips: { key: 'vips', title: 'receivingCustomers', placeholder: 'issueLaterTip' },
  holders: { key: 'vips', title: 'couponHolders' },
  createdDate: { key: 'createdDate', title: 'createTime' },
  totalQuantity: {
    key: 'totalQuantity',
    title: 'totalToClaim',
    placeholder: 'inputCouponsTotalNumber',
  },
  getLimit: { key: 'getLimit', title: 'claimLimit', placeholder: 'inputCouponsLimitNumber' },
  num: { key: 'num', title: 'sendNumTitle', placeholder: 'setSendNumTitle' },
  rem: { key: 'rem', title: 'remark', placeholder: 'inputRemark' },
} satisfies Record<string, CouponFormRow>;

function offer(execType: CouponEffect): CouponFormRow {
  const amount: CouponFormRow =
    execType === CouponEffect.moneyOff
      ? { key: 'discountAmount', title: 'giftsMoney', placeholder: 'setGiftsMoney' }
      : { key: 'discountAmount', title: 'discount', placeholder: 'inputLimitDiscountFloat' };
  const threshold: CouponFormRow = {
    key: 'useThreshold',
    title: 'billMoney',
    placeholder: 'setBillMoney',
  };
  return {
    key: 'type',
    title: 'discountType',
    options: [
      { value: 1, title: 'haveThreshold', rows: [threshold, amount] },
      { value: 0, title: 'noLimit', rows: [amount] },
    ],
  };
}

const validity: CouponFormRow = {
  key: 'useDate',
  title: 'termOfValidity',
  options: [
    { value: 1, title: 'validFromReceipt', rows: [ROWS.after] },
    { value: 0, title: 'fixedDates', rows: [ROWS.startTime, ROWS.endTime] },
  ],
};

const birthdayValidity: CouponFormRow = {
  key: 'effectPeriodType',
  title: 'mode',
  options: [
    { value: CouponValidity.fromReceipt, title: 'mode1', rows: [ROWS.after] },
    {
      value: CouponValidity.birthday,
      title: 'mode2',
      rows: [
        {
          key: 'receiveEffectPeriodUnit',
          title: 'termOfValidity',
          options: [
            { value: PeriodUnit.month, title: 'birthCurMonth' },
            { value: PeriodUnit.week, title: 'birthCurWeek' },
            { value: PeriodUnit.day, title: 'birthCurDay' },
          ],
        },
      ],
    },
  ],
};

const sending = (customers: CouponFormRow[]): CouponFormRow => ({
  key: 'sendType',
  title: 'distributionForm',
  options: [
    { value: CouponSending.byShop, title: 'sentByShop', rows: customers },
    {
      value: CouponSending.claimed,
      title: 'claimedByCustomers',
      rows: [ROWS.totalQuantity, ROWS.getLimit],
    },
  ],
});

/**
 * What the pages of a coupon show, by its kind, one block below the other. `isThere` tells a coupon
 * that is read from one that is made.
 */
export function couponSections(
  couponsType: number,
  execType: CouponEffect,
  isThere: boolean,
): CouponSection[] {
  const { name, birthdayName, after, goods, shopIds, num, rem } = ROWS;
  const created = isThere ? [ROWS.createdDate] : [];
  const holders = isThere ? [ROWS.holders] : [];
  if (couponsType === CouponKind.ordinary) {
    return [
      [name, offer(execType)],
      [validity, goods, shopIds, ...created],
      [sending(isThere ? [] : [ROWS.vips]), ...holders],
      [rem],
    ];
  }
  if (couponsType === CouponKind.birthday) {
    return [
      [birthdayName, offer(execType)],
      [birthdayValidity, shopIds, ...created],
      [goods, num, ...holders],
      [rem],
    ];
  }
  return [[offer(execType)], [after, shopIds, ...created], [goods, num, ...holders], [rem]];
}
