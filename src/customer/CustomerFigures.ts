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
  score?: number;
  /** 0 without a membership card. */
  vipId?: number;
  vipFlag?: number;
  /** A fraction, 1 for none. */
  discount?: number;
  haveAct?: boolean;
  haveCoup?: boolean;
  /** Names his discount, prices and coupons, where the server does. */
  favours?: string;
  /** Of a paid membership. */
  svip?: unknown;
}
