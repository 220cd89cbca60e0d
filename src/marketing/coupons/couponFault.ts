import { DateUtl } from '../../core/numbers/DateUtl';
import type { TextKey } from '../../core/texts/i18n';
import {
  CouponEffect,
  CouponGoodsRange,
  CouponKind,
  CouponSending,
  CouponValidity,
} from './Coupon';
import type { CouponForm } from './CouponForm';

/** Whether something is wrong, and what is said then. */
type Rule = [isBroken: boolean, message: TextKey];

function offerRules(form: CouponForm, execType: CouponEffect): Rule[] {
  const { type, useThreshold, discountAmount } = form;
  const isMoneyOff = execType === CouponEffect.moneyOff;
  return [
    [Boolean(type) && !useThreshold, 'fillInOrderAmount'],
    [!Number(discountAmount), isMoneyOff ? 'setGiftsMoney' : 'fillInDiscountValue'],
    // Typed in one order or the other, or for a sale without a limit that has one now.
    [
      isMoneyOff && Boolean(type) && Number(discountAmount) > Number(useThreshold),
      'dACantBiggerBA',
    ],
  ];
}

const goodsRule = ({ goodsType, goods, spuRangeParam }: CouponForm): Rule => [
  goodsType === CouponGoodsRange.part && !goods.length && !spuRangeParam,
  'goodsNotNull',
];

function ordinaryRules(form: CouponForm, execType: CouponEffect): Rule[] {
  const { useDate, after, startTime, endTime, sendType } = form;
  const days: Rule[] = [
    [!startTime, 'selStartTime'],
    [!endTime, 'selEndTime'],
    [startTime > endTime, 'scoreMultipleSETimeTip'],
    [endTime < DateUtl.dateStr(), 'couponsSETimeTip'],
  ];
  const claims: Rule[] = [
    [!form.totalQuantity, 'inputCouponsTotalNumber'],
    [!form.getLimit, 'inputCouponsLimitNumber'],
  ];
  return [
    [!form.name.trim(), 'fillInCouponName'],
    ...offerRules(form, execType),
    ...(useDate ? ([[!after, 'inputTermOfValidity']] satisfies Rule[]) : days),
    goodsRule(form),
    [!sendType, 'selDistributionForm'],
    ...(sendType === CouponSending.claimed ? claims : []),
  ];
}

function birthdayRules(form: CouponForm, execType: CouponEffect): Rule[] {
  const { after, effectPeriodType } = form;
  return [
    ...offerRules(form, execType),
    [effectPeriodType === CouponValidity.fromReceipt && !after, 'inputTermOfValidity'],
    goodsRule(form),
  ];
}

/** The first thing that keeps a coupon of some kind from being saved. */
export function couponFault(
  form: CouponForm,
  couponsType: number,
  execType: CouponEffect,
): TextKey | undefined {
  const rules: Rule[] =
    couponsType === CouponKind.ordinary
      ? ordinaryRules(form, execType)
      : couponsType === CouponKind.birthday
        ? birthdayRules(form, execType)
        : [...offerRules(form, execType), [!form.after, 'inputTermOfValidity'], goodsRule(form)];
  return rules.find(([isBroken]) => isBroken)?.[1];
}
