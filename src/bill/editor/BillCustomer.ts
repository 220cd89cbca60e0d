import type { CustomerFigures } from '../../customer/CustomerFigures';
import type { UsableCoupon } from '../paying/coupons/UsableCoupon';

/** The customer or supplier of a bill with what the server adds while the bill is made. */
export interface BillCustomer
  extends Pick<
    CustomerFigures,
    | 'discount'
    | 'deposits'
    | 'unpaidOrders'
    | 'openOrders'
    | 'vipId'
    | 'cardNo'
    | 'haveAct'
    | 'haveCoup'
    | 'svip'
  > {
  id: number;
  name: string;
  mobile?: string;
  priceType?: number | string;
  /** What the shop owes the customer; negative for a debt. */
  balance?: number | string;
  /** Recharged money, where the shop keeps it apart from the balance. */
  storedBalance?: number | string;
  giftBalance?: number | string;
  /** Money tied up in open orders. */
  orderRestMoney?: number | string;
  score?: number | string;
  vipFlag?: boolean;
  /** Days since the last purchase. */
  lastDays?: number;
  /** The most coupons that a bill may use. */
  couponNumLimit?: number;
  /** The coupons recommended for this bill, and all that the customer has. */
  optiCoup?: UsableCoupon[];
  usableCoups?: UsableCoupon[];
}
