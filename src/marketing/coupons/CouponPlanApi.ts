import { operation, type Rows } from '../../net/operation';
import type { CouponGrant, CouponPlan, PlanStates } from './plans/CouponPlan';

/** These take what they are given as the JSON text of `jsonParam`. */
const withText = (apiKey: string) => {
  const post = operation(apiKey);
  return (params: object = {}) => post({ jsonParam: JSON.stringify(params) });
};

/** The server's operations on the coupons that sales and recharges bring. */
export const CouponPlanApi = {
  fetchBilledCoupsPlan: operation<CouponPlan | undefined>('vx-rofa-billedCoupsPlan'),
  saveBilledCoupsPlan: operation('vx-rofa-billedCoupsPlan-save'),
  enableBilledCoupsPlan: operation('vx-rofa-billedCoupsPlan-enable'),
  disableBilledCoupsPlan: operation('vx-rofa-billedCoupsPlan-disable'),

  fetchRatioCoupPlan: operation<CouponPlan | undefined>('vx-rofa-billRatioCoupPlan'),
  saveRatioCoupPlan: withText('vx-rofa-billRatioCoupPlan-save'),
  enableRatioCoupPlan: withText('vx-rofa-billRatioCoupPlan-enable'),
  disableRatioCoupPlan: withText('vx-rofa-billRatioCoupPlan-disable'),

  fetchRechargeCoupsPlan: operation<CouponPlan | undefined>('vx-rofa-rechargeCoupsPlan'),
  saveRechargeCoupsPlan: operation('vx-rofa-rechargeCoupsPlan-save'),
  enableRechargeCoupsPlan: operation('vx-rofa-rechargeCoupsPlan-enable'),
  disableRechargeCoupsPlan: operation('vx-rofa-rechargeCoupsPlan-disable'),

  // What a rule would give before it is saved.
  simulateWelcome: operation<Rows<CouponGrant>>('vx-rofa-simulateMemberRegisterGrantCoup'),
  simulateBirthday: operation<Rows<CouponGrant>>('vx-rofa-simulateBirthdayGrantCoup'),

  /** The state of every plan there is, by its kind. */
  fetchGiveCoupsPlan: operation<PlanStates | undefined>('vx-rofa-giveCoupsPlan'),
};
