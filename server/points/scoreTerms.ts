import type { Fields } from '../core/forms/form';
import { amount } from '../core/records/amounts';
import { roundMoney } from '../core/records/record';

/** By what a bill brings points: as it was on its day. */
export interface ScoreTerms {
  /** So much money for so many points. */
  money: number;
  score: number;
  /** How the shop rounds them, and multiplies them on that day. */
  round: string;
  times: number;
  /** Whether money brings any that was recharged, given, or paid with points. */
  byStored: boolean;
  byGift: boolean;
  byPoints: boolean;
  /** What brings points beside the price of the goods, less what brings none; null where nothing is to. */
  beside: number | null;
}

const ROUND: Record<string, (score: number) => number> = {
  1: Math.floor,
  2: Math.ceil,
  3: Math.round,
};

/** The points for goods that cost so much. */
export function scoreFor(price: number, terms: ScoreTerms) {
  if (!terms.money || terms.beside === null) return 0;
  const money = Math.max(0, price + terms.beside);
  const score = Math.round((money / terms.money) * terms.score * 100) / 100;
  return roundMoney((ROUND[terms.round]?.(score) ?? score) * terms.times);
}

/** By which a sale knows those of its goods that brought no points. */
export const pricedGoods = (line: Fields<'tenantSpuId' | 'price' | 'realPrice'>) =>
  [line.tenantSpuId, line.price, line.realPrice].map(amount).join();
