import { DateUtl } from '../../core/numbers/DateUtl';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import {
  type Coupon,
  CouponEffect,
  type CouponGoods,
  CouponGoodsRange,
  CouponKind,
  CouponSending,
  CouponValidity,
  PeriodUnit,
} from './Coupon';

/** A kind of coupon as it is typed and shown. Numbers stay texts until they are saved. */
export interface CouponForm {
  name: string;
  /** 1 with an amount from which on it holds, 0 without. */
  type: number;
  useThreshold: string;
  /** What is taken off, or the rate in tenths. */
  discountAmount: string;
  /** 1 for `after` days from receipt, 0 from `startTime` to `endTime`. */
  useDate: number;
  after: string;
  startTime: string;
  endTime: string;
  goodsType: number;
  goods: CouponGoods[];
  /** The goods are whatever this filter finds on saving. */
  spuRangeParam?: object;
  /** None means all. */
  shopIds: { id: number; name: string }[];
  /** 0 while nothing is chosen. */
  sendType: number;
  totalQuantity: string;
  getLimit: string;
  /** How many each customer gets from what gives it by itself. */
  num: string;
  /** Of a birthday coupon. */
  effectPeriodType: number;
  receiveEffectPeriodUnit: number;
  rem: string;
}

const textOf = (value: unknown) => (value ? String(value) : '');
const dayOf = (time?: string) => (time ? DateUtl.dateStr(time) : '');

const BIRTHDAY_DAYS = '5';

export function newCouponForm(couponsType: number): CouponForm {
  return {
    name: '',
    type: 1,
    useThreshold: '',
    discountAmount: '',
    useDate: 1,
    after: couponsType === CouponKind.birthday ? BIRTHDAY_DAYS : '',
    startTime: '',
    endTime: '',
    goodsType: CouponGoodsRange.all,
    goods: [],
    shopIds: [{ id: Number(stores.commonStore.shopId), name: t('thisShop') }],
    sendType: CouponSending.byShop,
    totalQuantity: '',
    getLimit: '1',
    num: '1',
    rem: '',
    effectPeriodType: CouponValidity.fromReceipt,
    receiveEffectPeriodUnit: PeriodUnit.day,
  };
}

/** A kind that is there already, as a form. */
export function couponForm(coupon: Coupon): CouponForm {
  const { effectPeriodType, receiveEffectPeriodUnit = PeriodUnit.day, chainOrgs } = coupon;
  const names = chainOrgs?.orgsName ?? [];
  return {
    name: coupon.title,
    type: coupon.groupValueLimit ? 1 : 0,
    useThreshold: textOf(coupon.groupValueLimit),
    discountAmount: textOf(coupon.execDto?.execNum),
    useDate: effectPeriodType === CouponValidity.fixedDays ? 0 : 1,
    after: textOf(coupon.receiveEffectPeriod),
    startTime: dayOf(coupon.effectiveDate),
    endTime: dayOf(coupon.expiresDate),
    goodsType: coupon.spuRange,
    goods: coupon.spuList ?? [],
    shopIds: (chainOrgs?.orgs ?? []).map(({ value }, index) => ({
      id: Number(value),
      name: names[index] ?? '',
    })),
    sendType: coupon.sendType,
    totalQuantity: textOf(coupon.totalQuantity),
    getLimit: textOf(coupon.getLimit),
    num: String(coupon.num || 1),
    effectPeriodType,
    receiveEffectPeriodUnit,
    rem: coupon.rem ?? '',
  };
}

function validityOf(form: CouponForm, couponsType: number) {
  const after = {
    receiveEffectPeriod: Number(form.after),
    receiveEffectPeriodUnit: PeriodUnit.day,
  };
  if (couponsType === CouponKind.ordinary) {
    if (form.useDate) return { effectPeriodType: CouponValidity.fromReceipt, ...after };
    return {
      effectPeriodType: CouponValidity.fixedDays,
      effectiveDate: `${form.startTime} 00:00:00`,
      expiresDate: `${form.endTime} 23:59:59`,
    };
  }
  const isForBirthdays = couponsType === CouponKind.birthday;
  const trigger = {
    // The rule that gives birthday coupons says how many days before.
    triggerTime: isForBirthdays ? Number(BIRTHDAY_DAYS) : 1,
    triggerTimeUnit: 2,
    triggerKind: isForBirthdays ? 1 : 3,
    num: Number(form.num),
  };
  if (!isForBirthdays)
    return { effectPeriodType: CouponValidity.fromReceipt, ...after, ...trigger };
  const { effectPeriodType, receiveEffectPeriodUnit } = form;
  return {
    effectPeriodType,
    receiveEffectPeriodUnit,
    ...trigger,
    ...(effectPeriodType !== CouponValidity.birthday && {
      receiveEffectPeriod: after.receiveEffectPeriod,
    }),
  };
}

/** What is saved as a new kind of coupon. */
export function couponRecord(form: CouponForm, couponsType: number, execType: CouponEffect) {
  const isListed = form.goodsType === CouponGoodsRange.part && !form.spuRangeParam;
  return {
    shopId: stores.commonStore.shopId,
    cardType: execType === CouponEffect.moneyOff ? 1 : 0,
    notice: '',
    rem: form.rem,
    bizType: couponsType,
    title: couponsType === CouponKind.sale ? t('holidayVoucher') : form.name.trim(),
    groupValueLimit: form.type ? Number(form.useThreshold) : 0,
    execDto: { execType, execNum: Number(form.discountAmount) },
    spuRange: form.goodsType,
    ...(isListed && {
      spuList: form.goods.map(({ spuId, spuName }) => ({ spuId, spuName })),
      spuInclude: true,
    }),
    ...validityOf(form, couponsType),
    shopIds: form.shopIds.length ? form.shopIds.map(({ id }) => id) : [-1],
    sendType: form.sendType,
    ...(form.sendType === CouponSending.claimed && {
      totalQuantity: Number(form.totalQuantity),
      getLimit: Number(form.getLimit),
    }),
  };
}
