import type { BillCustomer } from './BillCustomer';

/** What the success screen shows of a saved bill; "***" stands for what the user may not see. */
export class BillResult {
  val?: number = undefined;
  /** Where each supplier got a bill of his own: all of them. */
  ids?: string = undefined;
  billNo?: string = undefined;
  ver?: number = undefined;
  totalNum: number | string = 0;
  /** Of a sale: the pieces that went out, and those that came back, below 0. */
  salesNum?: number = undefined;
  backNum?: number = undefined;
  isReturn = false;
  isOrder = false;
  /** It was there before, and has been changed. */
  isChanged = false;
  /** Goods for which a changed purchase says what it said before: by now they can cost something else. */
  formerlyPriced?: number[] = undefined;
  totalMoney: number | string = 0;
  /** The amount paid, on whichever way. */
  totalSum: number | string = 0;
  payway = '';
  /** What was let off its sum. */
  favorMoney = 0;
  /** What the cashier gives back of the customer's notes. */
  change?: number = undefined;
  customer = '';
  customerID?: number = undefined;
  date = '';
  billStatus = '';
  billDesc = '';
  transfersOutName = '';
  transfersInName = '';
  /** Goods went to another business. */
  isChain?: boolean = undefined;
  /** Offers to print labels of the goods that came in. */
  printTag = false;
  balance = '';
  /** What is left of a debt of which a part was paid, a customer's or the shop's own. */
  owed?: number = undefined;
  giftBalance = '';
  /** What of the balance waits for the goods of his orders. */
  orderRestMoney?: number = undefined;
  score = '';
  /** Of a count: its plan, which can be another one than it was begun for. */
  planId?: number = undefined;
  /** It brought in the goods of an order, and can't be edited. */
  isFinished = false;
  totalNumTitle = '';
  enableBillAgain = true;

  /** The order whose goods went out with it, and whether that was all of them. */
  orderId?: number = undefined;
  isTotalDelivery = false;

  customerItem?: BillCustomer = undefined;
  createdDate?: string = undefined;
  /** Of a times card: its name and how often it was used. */
  extraInfo?: { title: string; useTimes: number } = undefined;
}
