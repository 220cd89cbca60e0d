import type { UsedVoucher } from '../paying/vouchers/VerifyCouponsStore';
import type { Erasure } from '../sale/eraseMoney';
import type { SaleFormLine, SaleFormMain, SaleFormPayWay, SaleFormSpecial } from '../saleForm';
import type { LastSale } from './BillApiSvc';
import type { PaymentChoice } from './PaymentChoice';
import type { SentBill } from './SentBill';

type LoadedMain = Partial<SaleFormMain> & {
  /** Its record in the books, without which the customer's money is told. */
  finIoId?: number;
  /** Another bill begins with the goods of this one. */
  isFromCopy?: boolean;
  /** The account that its goods were paid on, as far as they come back. */
  refundAccount?: string;
  /** What they bring back at most on accounts: with the rest their customer had paid from his own money. */
  refundMoney?: number;
  compName?: string;
  expectDate?: string;
  createdDate?: string;
  updatedDate?: string;
};

type Prices = 'price' | 'realPrice' | 'money';

/** Without prices in a copy from another kind of bill, and where they are hidden. */
export type LoadedLine = Omit<SaleFormLine, Prices> &
  Partial<Pick<SaleFormLine, Prices>> & {
    /** What the shop had of them when they were counted. */
    stockNum?: number;
    /** Pieces came or went since they were counted. */
    hasMoved?: boolean;
    vxCaption?: Record<string, string>;
  };

/** What a draft says beyond its form, to go on as it was. */
export interface DraftNotes {
  discount: number;
  /** What somebody has taken off the whole bill, though its customer may get more. */
  typedDiscount?: number;
  sent?: SentBill;
  /** The day on which it was begun. */
  proposedDate?: string;
  /** What its customer got before anybody agreed on something else. */
  terms?: { discount: number; priceType: number };
  /** The lines that cost what the goods usually cost him, by their keys. */
  usualLines?: string[];
  /** The same in drafts of before, where a time-limited discount had priced them. */
  offerLines?: string[];
  /** The lines whose price somebody has typed, by their keys. */
  typedLines?: string[];
  /** The same in drafts of before, with what was agreed. */
  agreed?: Record<string, unknown>;
  /** The cashier has said how much is let off: it isn't worked out again. */
  hasTypedFavor?: boolean;
  /** What he meant by it, where that is more than a sum. */
  erasure?: Erasure;
  /** Money went back when that or a fee was typed. */
  wasReturn?: boolean;
  refundAccount?: string;
  refundMoney?: number;
  /** Where somebody went to take its goods back, as it was then. */
  openedSale?: LastSale;
  /** From which they seemed to be. */
  foundSale?: LastSale;
  /** How it is to be paid, as far as somebody has said so. */
  payment?: PaymentChoice;
  /** Activities that were switched off. */
  disabledActs?: string[];
}

/** What an editor takes up: a bill as the server has it, or the draft of one. */
export interface LoadedBill {
  main: LoadedMain;
  details?: LoadedLine[];
  payways?: SaleFormPayWay[];
  specials?: SaleFormSpecial[];
  fin?: { verifyBillIds?: string; verifyMoney?: number };
  pendId?: number;
  pendVer?: number;
  /** Of counted stock: the plan that it is for. */
  planId?: number;
  planNo?: string;
  /** The activities that count, and the coupons that pay. A draft names the latter `couponKeys`. */
  acts?: { actId: number }[];
  coups?: { coupId: number; mineId: number }[];
  couponKeys?: { coupId: number; mineId: number }[];
  billGroupon?: { coupons?: UsedVoucher[] };
  draftNotes?: DraftNotes;
}
