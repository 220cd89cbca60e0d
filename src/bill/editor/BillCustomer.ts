import type { UsableCoupon } from '../paying/coupons/UsableCoupon';

/** The customer or supplier of a bill with what the server adds while the bill is made. */
export interface BillCustomer {
  id: number;
  name: string;
  mobile?: string;
  priceType?: number | string;
  /** A fraction, 1 for none. */
  discount?: number;
  /** What the shop owes the customer; negative for a debt. */
  balance?: number | string;
  /** Recharged money, where the shop keeps it apart from the balance. */
  storedBalance?: number | string;
  giftBalance?: number | string;
  /** Money tied up in open orders. */
  orderRestMoney?: number | string;
  /** The same by the orders that wait for their goods. */
  deposits?: { id: number; billNo: string; money: number }[];
  /** His orders of which something is still to be paid. */
  unpaidOrders?: { id: number; billNo: string; money: number }[];
  /** What the shop awaits from him, if he is a supplier, with what it has paid for that. */
  openOrders?: { id: number; billNo: string; money: number }[];
  score?: number | string;
  /** 0 for who took no member card online. */
  vipId?: number;
  /** Its number, or that of one of plastic. */
  cardNo?: string;
  vipFlag?: boolean;
  haveAct?: boolean;
  haveCoup?: boolean;
  /** His paid rank. */
  svip?: { name: string };
  /** Days since the last purchase. */
  lastDays?: number;
  /** The most coupons that a bill may use. */
  couponNumLimit?: number;
  /** The coupons recommended for this bill, and all that the customer has. */
  optiCoup?: UsableCoupon[];
  usableCoups?: UsableCoupon[];
}
