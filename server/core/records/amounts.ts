import { round } from '../../../src/core/numbers/DecimalMath';
import { refuse } from '../people/session';
import { roundMoney } from './record';

/** Less than this is the rest that binary numbers leave. */
export const CENT = 0.005;

export const sum = (amounts: number[]) => roundMoney(amounts.reduce((all, part) => all + part, 0));

/** Without the rest that binary numbers leave, so that half a cent is one. */
export const roundCents = (money: number) => round(roundMoney(money), 2);

/** What goods cost by their list, to the cent as on their bill: 2.35 metres at 1.50 come to 3.53. */
export const listWorth = ({ price, num }: { price: number; num: number }) =>
  roundCents(price * num);

/** A number of a form; nothing counts as 0. */
export const amount = (given: unknown) => {
  const number = Number(given ?? 0);
  return Number.isFinite(number) ? number : refuse('金额或数量不正确');
};

/** What pay lines, or lines of goods, come to. */
export const moneyOf = (lines: readonly { money?: unknown }[]) =>
  sum(lines.map(({ money }) => amount(money)));

const CENTS = 100;

/** Divides money by weight, to the cent. The parts add up to the whole: the heaviest takes the rest. */
export function spread(money: number, weights: number[]): number[] {
  const all = sum(weights);
  if (!all) return weights.map(() => 0);
  const parts = weights.map((weight) => Math.round((money * weight * CENTS) / all) / CENTS);
  const heaviest = weights.indexOf(Math.max(...weights));
  parts[heaviest] = roundMoney(parts[heaviest] + money - sum(parts));
  return parts;
}
