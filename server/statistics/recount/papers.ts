import { rows } from '../../core/db';
import type { Form } from '../../core/session';
import { grouped } from './sums';

/** All that a business has written down: its records as they were saved, and the lines of its bills. */
export interface Papers {
  day: string;
  /** Records of a kind that are in force, of some shops. */
  of(kind: string, shops: readonly number[]): Form[];
  /** All records of a kind, those that are cancelled, stopped or deleted too. */
  every(kind: string): Form[];
  linesOf(bill: Form): Form[];
  /** What the shop has set, or the whole business; nothing where both keep to the standard. */
  setting(code: string, shopId: number): string | undefined;
  /** What moves of stock, openings and top-ups brought and took stands nowhere else than in the books. */
  booked(record: Form): Form[];
  /** What came out when a stock check was processed. */
  counted(plan: Form): Form[];
}

export const businessOf = (shopId: number) =>
  rows<{ unitId: number }>('SELECT unitId FROM rec WHERE id = ?', shopId)[0].unitId;

/** Reads the papers of a business as they lie there now. */
export function readPapers(unitId: number, day: string): Papers {
  const known = new Map<string, Form[]>();
  const every = (kind: string) => {
    const found =
      known.get(kind) ??
      rows<{ data: string }>(
        'SELECT data FROM rec WHERE kind = ? AND unitId = ? ORDER BY id',
        kind,
        unitId,
      ).map(({ data }) => JSON.parse(data) as Form);
    known.set(kind, found);
    return found;
  };
  const lines = grouped(
    rows<Form>(
      "SELECT *, json_extract(data, '$.offMoney') offMoney FROM line WHERE unitId = ? ORDER BY json_extract(data, '$.place'), id",
      unitId,
    ),
    ({ bill }) => bill,
  );
  return {
    day,
    every,
    of: (kind, shops) =>
      every(kind).filter(({ flag, shopId }) => flag === 1 && shops.includes(shopId)),
    linesOf: ({ id }) => lines.get(id) ?? [],
    setting: (code, shopId) =>
      [shopId, unitId]
        .map((owner) => every('param').find((set) => set.code === code && set.ownerId === owner))
        .find(Boolean)?.val,
    counted: ({ id }) => rows<Form>('SELECT * FROM checkResult WHERE plan = ?', id),
    booked: ({ id }) =>
      rows<Form>('SELECT what, a, b, c, d, num, proDate FROM flow WHERE bill = ?', id),
  };
}
