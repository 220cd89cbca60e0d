import { PayType } from '../StoredPayRules';

/** How a kind of stored money pays. */
export const PayModeUtl = {
  /** The cashier types the amount. */
  isCustomAmount: (payType?: number) => payType === PayType.CustomAmount,

  /** A switch takes what the shop's rule allows. */
  isDeduction: (payType?: number) =>
    payType === PayType.ByReceivableRatio || payType === PayType.ByFixedAmount,
};
