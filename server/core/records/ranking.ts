import { divide, round } from '../../../src/core/numbers/DecimalMath';
import type { Fields, Paged } from '../forms/form';
import { refuse } from '../people/session';
import { page, pageOf, roundMoney } from './record';

/** Fields of a report's form that say which days, shops and rows it is about. */
const CONTROL = new Set([
  'wrapper',
  'pageNo',
  'pageSize',
  'orderBy',
  'orderByDesc',
  'shopIds',
  'unitId',
  'proDateGte',
  'proDateLte',
  'searchList',
  'searchSum',
  'searchCount',
  'hashKey',
]);

/** What else a form asks for. */
export const conditionsIn = (form: object): Record<string, unknown> =>
  Object.fromEntries(
    Object.entries(form).filter(
      ([name, given]) => !CONTROL.has(name) && given !== '' && given !== null,
    ),
  );

/** Refuses conditions that a ranking doesn't know: ignored ones would rank everything. */
export function checkConditions(form: object, known: string[] = []) {
  const unknown = Object.keys(conditionsIn(form)).find((name) => !known.includes(name));
  if (unknown) refuse(`没有这个查询条件：${unknown}`);
}

type Ordered = Fields<'orderBy' | 'orderByDesc'>;

/** By what a form wants rows sorted: "profit desc", or "profit" with `orderByDesc`. */
export function orderIn(form: Ordered, standard: string) {
  const [field, direction] = String(form.orderBy || standard)
    .trim()
    .split(/\s+/);
  const isDown = direction
    ? direction.toLowerCase() === 'desc'
    : ['true', '1'].includes(String(form.orderByDesc));
  return { field, isDown };
}

/** A page of the rows in their order; those that are equal keep their places. */
export function ranked<Row extends { id?: unknown }>(
  rows: Row[],
  form: Ordered & Paged,
  standard: string,
) {
  const { field, isDown } = orderIn(form, standard);
  const ofRow = (row: Row) => row[field as keyof Row];
  if (rows.length && typeof ofRow(rows[0]) !== 'number') refuse(`不能按“${field}”排序`);
  const numberOf = (row: Row) => (isDown ? -1 : 1) * Number(ofRow(row));
  const sorted = rows.toSorted((a, b) => numberOf(a) - numberOf(b) || Number(a.id) - Number(b.id));
  const { offset } = page(form);
  return {
    rows: pageOf(sorted, form).map((row, index) => ({ ...row, vxSeq: offset + index + 1 })),
    total: rows.length,
  };
}

/** What is a number in each of some rows. */
type Sums<Row> = {
  [Name in keyof Row as NonNullable<Row[Name]> extends number ? Name : never]: Row[Name];
};

/** The sums of what belongs together, by whatever it has in common. */
export function gather<Part extends object>(parts: Part[], idOf: (part: Part) => number) {
  const found = new Map<number, Record<string, number>>();
  for (const part of parts) {
    const id = idOf(part);
    const sums = found.get(id) ?? { id };
    for (const [name, number] of Object.entries(part)) {
      if (name !== 'id' && typeof number === 'number') sums[name] = (sums[name] ?? 0) + number;
    }
    found.set(id, sums);
  }
  return [...found.values()] as (Sums<Part> & { id: number })[];
}

/** Sums to the cent. */
export const rounded = <Figures extends object>(figures: Figures) =>
  Object.fromEntries(
    Object.entries(figures).map(([name, given]) => [
      name,
      typeof given === 'number' ? roundMoney(given) : given,
    ]),
  ) as Figures;

/** What a bill comes to on average. */
export const perBill = (whole: number, bills: number) => round(divide(whole, bills), 2);
