// The saved form of a sale, as editors send it and the server keeps it. Sale orders, returns and
// suspended bills have the same form. It imports nothing, because the local server reads it too.

/** A line: a style in one colour and size. Returned pieces have negative `num` and `money`. */
export interface SaleFormLine {
  /** The line's id when a saved bill is edited. */
  id?: number;
  tenantSpuId: number;
  colorId: number;
  sizeId: number;
  spuCode?: string;
  num: number;
  /** List price and agreed price of one piece. */
  price: number;
  realPrice: number;
  /** `num` times `realPrice`, rounded as the shop rounds lines. */
  money: number;
  /** 2 for a gift line. */
  typeId?: number;
  unit?: string | number;
  rem?: string;
  providerName?: string;
  /** 1 where the customer bought this colour and size before. */
  repFlag?: number;
  /** The time-limited discount that made the price. */
  timeLimitDiscountActId?: number;
  /** The line of the former bill that is returned or delivered with this one. */
  relBillDetId?: number;
  /** Of goods that go back to a supplier: the line of the purchase on which they were chosen. */
  boughtLineId?: number;
}

/** Money from an account of the shop, or from what the shop keeps for the customer. */
export interface SaleFormPayWay {
  /** The pay way's id when a saved bill is edited. */
  id?: number;
  /** A value of `PayTypes`; 16 stored principal, 33554432 stored gift money. */
  typeId: number;
  /** Missing for stored money. */
  accountId?: number;
  /** Negative when the customer gets it. */
  money: number;
  /** 1 paid, 0 an online payment that is still to come. */
  payFlag: number;
  /** 2 online, 1 everything else. */
  tallyType: number;
  name?: string;
}

/** A goods line that isn't goods: points, wiped-off change, another fee. */
export interface SaleFormSpecial {
  matId: number;
  matCode?: string;
  /** -1 lowers the amount due, 1 raises it. */
  num: number;
  price: number;
  money: number;
}

export interface SaleFormMain {
  /** Id and version of the loaded bill when it is edited. */
  id?: number;
  ver?: number;
  /** The same for every attempt to save the same bill. */
  hashKey: string;
  shopId: number;
  /** The customer, 0 for none. */
  compId: number;
  /** The shop at the other end of a transfer. */
  otherShopId?: number;
  ownerId?: number;
  /** Everybody credited with the sale, joined by ",". */
  ownerIds?: string;
  /** YYYY-MM-DD */
  proDate: string;
  /** A value of `BillRecordType`. */
  srcType?: number;
  /** The former bill that a return or a delivery belongs to. */
  relBillId?: number;
  /** The bill that this one is a copy of: who may choose neither seller nor customer keeps its own. */
  copyOf?: number;
  priceType?: string | number;
  /** What the next pieces of goods cost, 1 for their whole price. */
  discount?: number;
  rem?: string;
  totalNum: number;
  /** The amount due after everything; negative when the customer gets money. */
  totalMoney: number;
  /** Wiped off, without sign. */
  favorMoney?: number;
  otherCost?: number;
  usedScore?: number;
  /** 1 when the sale earns no points. */
  notProduceScore?: number;
}

/** On which day an account moves by what a bill was changed by: today, the bill's own, or that is to be asked. */
export type MoneyDay = 'today' | 'then' | 'ask';

export interface SaleForm {
  /** 1 for a suspended bill. */
  isPend: 0 | 1;
  /** The suspended bill that becomes this one. */
  pendId?: number;
  /** Its version when it was taken up. */
  pendVer?: number;
  main: SaleFormMain;
  details: SaleFormLine[];
  payways: SaleFormPayWay[];
  specials?: SaleFormSpecial[];
  fin: {
    /** Paid less due: above 0 the customer has it to his credit, below 0 he owes it. */
    balance: number;
    /** Earlier bills settled with this one, joined by ",", and the money they take off it. */
    verifyBillIds?: string;
    verifyMoney?: number;
  };
  /** 1 when stored gift money pays. */
  useGiftPay?: 0 | 1;
  /** Activities that count; [-1] for none. */
  actIds?: number[];
  /** Group-buy vouchers of outside platforms, and what they cover of the amount due. */
  billGroupon?: { deductionMoney: number; coupons: unknown[] };
  couponKeys?: { coupId: number; mineId: number }[];
  /** 1 to give the coupons, or the cash back, that the shop's plans promise for such a sale. */
  giveCoupons?: 0 | 1;
  giveBilledCash?: 0 | 1;
  billedCashAmount?: number;
  /** 1 after the cashier confirmed a return past the allowed days. */
  backExpireDaysAffirm?: 1;
  /** What the cashier gives back of the notes that he got. */
  change?: number;
  /** The code that the customer got when stored money needs one. */
  verifyCode?: string;
  /** What the cashier has agreed to. */
  consent?: string;
  moneyDay?: MoneyDay;
  /** Of a suspended bill: what its editor needs to go on as it was. */
  draftNotes?: object;
}
