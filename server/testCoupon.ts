import type { Form } from './core/people/session';

/** The form of a coupon that takes so much off any sale, for 90 days. */
export const testCoupon = (money: number, more: Form = {}): Form => ({
  title: `减${money}`,
  bizType: 0,
  groupValueLimit: 0,
  spuRange: 1,
  sendType: 1,
  shopIds: [-1],
  execDto: { execType: 5, execNum: money },
  effectPeriodType: 1,
  receiveEffectPeriod: 90,
  receiveEffectPeriodUnit: 2,
  ...more,
});
