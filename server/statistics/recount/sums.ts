import { minus, plus } from '../../../src/core/numbers/DecimalMath';

/** Adds up what each of them comes to. */
export const sumOf = <One>(all: readonly One[], worth: (one: One) => number) =>
  plus(0, ...all.map(worth));

export function grouped<One, Key>(all: readonly One[], keyOf: (one: One) => Key) {
  const groups = new Map<Key, One[]>();
  for (const one of all) {
    const key = keyOf(one);
    const group = groups.get(key);
    if (group) group.push(one);
    else groups.set(key, [one]);
  }
  return groups;
}

/** Divides money by weight, to the cent, with halves going up; the heaviest takes the rest. */
export function shared(money: number, weights: number[]) {
  const all = plus(0, ...weights);
  if (!all) return weights.map(() => 0);
  const parts = weights.map((weight) => Math.round((money * weight * 100) / all) / 100);
  const heaviest = weights.indexOf(Math.max(...weights));
  parts[heaviest] = plus(parts[heaviest], minus(money, plus(0, ...parts)));
  return parts;
}

/** Figures by the names that the server gives them. */
export type Figures = Record<string, number>;

/** What a page says of each figure, and what the bills say. */
export type Told = Record<string, [says: number | undefined, bills: number]>;

export const told = (answer: Partial<Figures>, figures: Figures): Told =>
  Object.fromEntries(Object.entries(figures).map(([name, bills]) => [name, [answer[name], bills]]));

/** The same for each row of a list. Who isn't in it did nothing. */
export function toldByRow<One>(
  rows: Partial<Figures>[],
  field: string,
  all: readonly One[],
  keyOf: (one: One) => unknown,
  figuresOf: (own: One[], key: number) => Figures,
): Told {
  const groups = grouped(all, (one) => Number(keyOf(one)) || 0);
  const shown = new Map(rows.map((row) => [Number(row[field]) || 0, row]));
  const found = [...new Set([...groups.keys(), ...shown.keys()])].map((key) => {
    const figures = figuresOf(groups.get(key) ?? [], key);
    const nothing = Object.fromEntries(Object.keys(figures).map((name) => [name, 0]));
    return Object.entries(told(shown.get(key) ?? nothing, figures)).map(([name, pair]) => [
      `${name} of ${field} ${key}`,
      pair,
    ]);
  });
  return Object.fromEntries(found.flat());
}
