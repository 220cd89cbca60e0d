import { refuse } from '../people/session';
import { roundMoney } from './record';

/** Less than this is the rest that binary numbers leave. */
export const CENT = 0.005;

export const sum = (amounts: number[]) => roundMoney(amounts.reduce((all, part) => all + part, 0));

/** A number of a form; nothing counts as 0. */
export const amount = (given: unknown) => {
  const number = Number(given ?? 0);
  return Number.isFinite(number) ? number : refuse('金额或数量不正确');
};

/** What pay lines, or lines of goods, come to. */
export const moneyOf = (lines: readonly { money?: unknown }[]) =>
  sum(lines.map(({ money }) => amount(money)));
