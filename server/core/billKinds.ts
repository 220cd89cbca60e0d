import type { SaleForm, SaleFormLine, SaleFormPayWay } from '../../src/bill/saleForm';
import type { Fields } from './forms/form';
import type { Session } from './people/session';
import type { Flow } from './records/ledger';
import { areBills, belongsToShop, type Rec } from './records/record';

interface Kind {
  /** How bill numbers begin. */
  letters: string;
  party: 'sc_user_cust' | 'sc_org_supp' | '';
  /** What a piece on the bill does to the stock. */
  stock: -1 | 0 | 1;
  /** What a payment does to the account. */
  money: 1 | -1;
  /**
   * What the party owes for it: what the goods cost; nothing before they are delivered, so that a
   * payment stays to the credit; or nothing at all, since the bill is the payment. Cards and ranks are
   * paid in advance, and neither a debt nor a credit comes of them.
   */
  due: 'goods' | 'later' | 'nothing' | 'inAdvance';
}

const CUSTOMER = 'sc_user_cust';
const SUPPLIER = 'sc_org_supp';

export const KINDS = {
  sale: { letters: 'XS', party: CUSTOMER, stock: -1, money: 1, due: 'goods' },
  order: { letters: 'XD', party: CUSTOMER, stock: 0, money: 1, due: 'later' },
  purchase: { letters: 'CG', party: SUPPLIER, stock: 1, money: -1, due: 'goods' },
  purchaseOrder: { letters: 'CD', party: SUPPLIER, stock: 0, money: -1, due: 'later' },
  supplierPayment: { letters: 'FK', party: SUPPLIER, stock: 0, money: -1, due: 'nothing' },
  recharge: { letters: 'CZ', party: CUSTOMER, stock: 0, money: 1, due: 'nothing' },
  timesCard: { letters: 'CK', party: CUSTOMER, stock: 0, money: 1, due: 'inAdvance' },
  svipBill: { letters: 'HY', party: CUSTOMER, stock: 0, money: 1, due: 'inAdvance' },
  income: { letters: 'SR', party: '', stock: 0, money: 1, due: 'nothing' },
  expense: { letters: 'ZC', party: '', stock: 0, money: -1, due: 'nothing' },
} satisfies Record<string, Kind>;

export type BillKind = keyof typeof KINDS;

/** What a kind of bill does beyond its line in the table, in the order in which it happens. */
export interface Steps {
  /** Refuses a form, or adds to it what the bill keeps. */
  prepare?(form: SaleForm, session: Session): SaleForm;
  /** Refuses that a bill is cancelled on which others build. */
  mayEnd?(bill: Bill, session: Session): void;
  /**
   * Undoes what the bill did, since it is edited or cancelled. Changed before anybody heard that it is
   * saved, a bill gives anew what it promises; what a later change leaves over, the shop corrects by hand.
   */
  undo?(
    bill: Bill,
    /** From the sales named, goods had come back on a cancelled one. */
    how: { isCancelled?: boolean; givesAnew?: boolean; origins?: number[] },
    session: Session,
  ): void;
  /** What is due, with the deductions that led there. */
  due?(form: SaleForm, editedBill: number, session: Session): { due: number } & Partial<Bill>;
  /** What a customer gets for what he paid in advance. */
  brings?(bill: Bill): Flow[];
  /** What it does to earlier bills of the same party, such as settling their debts. */
  marks?(bill: Bill, session: Session): Flow[];
  /** Refuses what came out, such as a debt. `old` is the bill that is edited. */
  accept?(bill: Bill, session: Session, old?: Bill): void;
  /** Fields that the server adds to each line. */
  describeLines?(
    bill: Bill,
    lines: SaleFormLine[],
    session: Session,
  ): (Pick<Line, 'timeLimitDiscountActId' | 'offMoney' | 'couponOff'> & { cost?: number })[];
  /** Does what follows from a bill that is stored and booked. `old` is the bill that was edited, with its lines. */
  follow?(
    bill: Bill,
    lines: SaleFormLine[],
    givesAnew: boolean,
    session: Session,
    old?: Bill,
    formerLines?: Line[],
  ): void;
  /** Does what waited for the online money: all of it, where nothing had been paid before. */
  paid?(bill: Bill, session: Session, isFirst?: boolean): void;
  /** What its sender may not expect of the bill, as sentences. `old` is the bill that was edited. */
  warnings?(bill: Bill, session: Session, old?: Bill): string[];
  /** The last word, after which nothing may fail. */
  confirm?(bill: Bill, form: SaleForm, session: Session, old?: Bill): void;
}

export const steps: Partial<Record<BillKind, Steps>> = {};

/** Each kind has its steps in a file of its own, such as `saleSteps.ts`. */
export function addSteps(kind: BillKind, own: Steps) {
  steps[kind] = own;
}

areBills(...Object.keys(KINDS));
belongsToShop('pend');

/** Everything of a bill's form beside `main` and `details`, with what came to it later. */
type BillForm = Partial<Omit<SaleForm, 'main' | 'details' | 'payways'>> & {
  payways: SaleFormPayWay[];
} & Fields<
    | 'deductScore'
    | 'deleteBilledCash'
    | 'deleteGrantCoupons'
    | 'returnUsedCoupons'
    | 'returnUsedScore'
    | 'revokeGroupon'
    | 'logis'
    | 'payBillNo'
    | 'payTime'
  > & { billGroupon?: Fields<'revokeFlag'> };

/** A bill as it lies in the database: its head, the other parts of its form and what was worked out. */
export interface Bill extends Rec<BillKind> {
  kind: BillKind;
  billNo: string;
  proDate: string;
  compId: number;
  srcType: number;
  form: BillForm;
  /** Money due: what the other side has to pay, below 0 what it gets. */
  due: number;
  /** Of a sale: the same without the earlier bills that are settled with it. */
  dueAlone?: number;
  /** Of the stored money that paid: from principal and from gift money. */
  storedPaid: number;
  giftPaid: number;
  /** From vouchers of another platform, which pays the shop later. */
  grouponPaid?: number;
  /** Of a delivery: what the order's deposit paid without another payment, and all that it paid. */
  prepaid?: number;
  depositUsed?: number;
  /** Debts of earlier bills that this one settles. */
  verified: number;
  /** Of a recharge: what its customer owed. That is paid first. */
  paidDebt?: number;
  /** What it had let off of goods that are gone by now. */
  lapsed?: number;
  /** For how much of it its customer has coupons. */
  couponMoney?: number;
  score: number;
  usedScore: number;
}

export interface Line extends SaleFormLine {
  /** What activities and coupons took off it. */
  offMoney?: number;
  /** Of that, what coupons took; nothing where the sale had none. */
  couponOff?: number;
  id: number;
  bill: number;
  shopId: number;
  proDate: string;
  cost: number;
  relId: number;
}
