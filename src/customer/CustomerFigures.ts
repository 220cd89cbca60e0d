/** What a customer has and is, for whoever sells to him. Suppliers have a `balance` alone. */
export interface CustomerFigures {
  /** What the shop owes the customer; negative for a debt. */
  balance?: number;
  /** The same of a supplier: below 0 the shop owes him. */
  realBalance?: number;
  /** Recharged money, where the shop keeps it apart from the balance. */
  storedBalance?: number;
  giftBalance?: number;
  /** Money tied up in open orders. */
  orderRestMoney?: number;
  /** The same by the orders that the server names to the user. */
  deposits?: { id: number; billNo: string; money: number }[];
  /** His orders of which something is still to be paid, where the server takes more for them. */
  unpaidOrders?: { id: number; billNo: string; money: number }[];
  /** What the shop awaits from a supplier, with what it has paid for that. */
  openOrders?: { id: number; billNo: string; money: number }[];
  score?: number;
  /** 0 for who took no member card online. */
  vipId?: number;
  /** Its number, or that of one of plastic. */
  cardNo?: string;
  /** 1 for a card of the mall, which has a number of its own. */
  omcFlag?: number;
  memberCode?: string;
  vipFlag?: number;
  /** A fraction, 1 for none. */
  discount?: number;
  haveAct?: boolean;
  haveCoup?: boolean;
  /** Names his discount, prices and coupons, where the server does. */
  favours?: string;
  /** Of a paid membership. */
  svip?: { name: string };
}
