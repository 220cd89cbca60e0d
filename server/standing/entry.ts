import type { ShopMoney } from '../core/params';
import type { ScoreTerms } from '../points/scoreTerms';
import type { Pieces, SoldLine } from './goodsKept';

/** Goods that a bill took back, from the sale that had sold them. */
export interface Returned extends Pieces {
  sale: number;
  /** Whether another size went out for them, which costs what they did; 0 where other goods have their own price. */
  isSwapped?: number;
}

/** The points that a sale has moved so far, and by what it brings them. */
export interface SalePoints {
  score: number;
  usedScore: number;
  /** Older ones say only what it came to. */
  terms?: ScoreTerms;
  /** Of goods that came back on their sale's page, which somebody has chosen to move. */
  takes?: { score: boolean; usedScore: boolean };
  /** The later record with which they ended, whatever becomes of the goods. */
  endedBy?: number;
}

/** What a record in force did for its customer: only what was typed, or has held since its day. */
export interface Entry {
  id: number;
  /** What the goods cost that went out with it. */
  price?: number;
  /** Of that, a fee, such as for a delivery: it doesn't come back with the goods. */
  fee?: number;
  /** What was paid and brought back on it, less what was paid out. */
  money: number;
  paidOut?: number;
  /** Of what was paid, gift money; below 0 what went back of it. */
  gift?: number;
  /** What was let off of debts. */
  letOff?: number;
  /** The later bill that settles what this one has left open. */
  settledBy?: number;
  /** How its sale stood when what it promises was booked last; nothing where it promises nothing. */
  settledAs?: string;
  /** Whether its goods came back on their own sale's page. */
  isRefund?: boolean;
  returned?: readonly Returned[];
  /** Goods that came back though no sale of the customer had them. */
  unknownGoods?: number;
  /** What it sold; only where goods came back, or where somebody asks. */
  sold?: readonly SoldLine[];
  /** With them, the money of the shop that sold them. */
  shop?: ShopMoney;
  /** Only where some customer's goods came back, or others for them. */
  points?: SalePoints;
  /** A recharge; one that is all gift money pays nothing out. */
  recharge?: 'money' | 'gift';
  /** Of a recharge, what it paid of the debts of its day; of a payment, how much of them it let off. */
  paidDebt?: number;
  /** Where recharged money is a purse of its own, what this bill took from it; below 0 what it put there. */
  stored?: number;
  /** How much of recharged money may pay its goods, where it is one purse with credit and debts. */
  mostRecharged?: number;
  /** Of an order's deposit, what pays nothing but its goods. */
  deposit?: number;
  /** The order whose goods it brings. */
  orderId?: number;
}

/** No record has it yet. */
export const NEXT = Number.MAX_SAFE_INTEGER;
