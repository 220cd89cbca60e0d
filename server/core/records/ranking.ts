import { divide, round } from '../../../src/core/numbers/DecimalMath';
import { type Form, refuse } from '../people/session';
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
export const conditionsIn = (form: Form): Form =>
  Object.fromEntries(
    Object.entries(form).filter(
      ([name, given]) => !CONTROL.has(name) && given !== '' && given !== null,
    ),
  );

/** Refuses conditions that a ranking doesn't know: ignored ones would rank everything. */
export function checkConditions(form: Form, known: string[] = []) {
  const unknown = Object.keys(conditionsIn(form)).find((name) => !known.includes(name));
  if (unknown) refuse(`没有这个查询条件：${unknown}`);
}

/** By what a form wants rows sorted: "profit desc", or "profit" with `orderByDesc`. */
export function orderIn(form: Form, standard: string) {
  const [field, direction] = String(form.orderBy || standard)
    .trim()
    .split(/\s+/);
  const isDown = direction
    ? direction.toLowerCase() === 'desc'
    : ['true', '1'].includes(String(form.orderByDesc));
  return { field, isDown };
}

/** A page of the rows in their order; those that are equal keep their places. */
export function ranked<Row extends Form>(rows: Row[], form: Form, standard: string) {
  const { field, isDown } = orderIn(form, standard);
  if (rows.length && typeof rows[0][field] !== 'number') refuse(`不能按“${field}”排序`);
  const sorted = rows.toSorted(
    (a, b) => (isDown ? b[field] - a[field] : a[field] - b[field]) || a.id - b.id,
  );
  const { offset } = page(form);
  return {
    rows: pageOf(sorted, form).map((row, index) => ({ ...row, vxSeq: offset + index + 1 })),
    total: rows.length,
  };
}

/** The sums of what belongs together, by whatever it has in common. */
export function gather<Part extends Form>(parts: Part[], idOf: (part: Part) => number) {
  const found = new Map<number, Form>();
  for (const part of parts) {
    const id = idOf(part);
    const sums = found.get(id) ?? { id };
    for (const [name, number] of Object.entries(part)) {
      if (name !== 'id' && typeof number === 'number') sums[name] = (sums[name] ?? 0) + number;
    }
    found.set(id, sums);
  }
  return [...found.values()];
}

/** Sums to the cent. */
export const rounded = (sums: Form): Form =>
  Object.fromEntries(
    Object.entries(sums).map(([name, given]) => [
      name,
      typeof given === 'number' ? roundMoney(given) : given,
    ]),
  );

/** What a bill comes to on average. */
export const perBill = (whole: number, bills: number) => round(divide(whole, bills), 2);
