import { round } from '../../../src/core/numbers/DecimalMath';
import { insertAll, onWrite, rows, run, value } from './db';
import { KEPT, MARK } from './schema';

/** What the ledger counts; `a` to `d` say whose it is. */
export type Counted =
  /** Pieces: shop, style, colour, size. */
  | 'stock'
  /** The same of what is put away until its season. */
  | 'seasonal'
  /** Money: account. */
  | 'account'
  /** What a customer recharged and hasn't spent. */
  | 'stored'
  /** Credit of a customer or supplier; below 0 is a debt. */
  | 'balance'
  /** Bonus money of a customer. */
  | 'gift'
  | 'score'
  /** What is left of a prepaid card: the bill that sold it. */
  | 'uses'
  /** Pieces that came back on a bill which names no sale: the line that sold them, the line that took them. */
  | 'returned'
  /** What came later for a debt, and what was let off of it: the bill, who brought the debt along, or 0 once it is gone. */
  | 'repaid'
  | 'letOff';

export interface Flow {
  what: Counted;
  a: number;
  b?: number;
  c?: number;
  d?: number;
  num: number;
  /** Its day, where that isn't the record's. */
  proDate?: string;
}

type Arrival = (styleIds: number[]) => void;

let arrived: Arrival = () => undefined;

/** Hears of styles of which pieces came into a shop. */
export function onArrival(listener: Arrival) {
  arrived = listener;
}

/** Pieces of a colour and size by which a shop has less than before. */
export interface Loss {
  shopId: number;
  tenantSpuId: number;
  colorId: number;
  sizeId: number;
  num: number;
}

/** What has left the shops since it was asked for; below 0 what came. An edited bill gives back first. */
let losses = new Map<string, Loss>();
onWrite((kind) => {
  if (!kind) losses = new Map();
});

function noteLosses(flows: Flow[], direction: 1 | -1) {
  for (const { what, a, b = 0, c = 0, d = 0, num } of flows) {
    if (what !== 'stock') continue;
    const key = [a, b, c, d].join();
    const loss = losses.get(key) ?? { shopId: a, tenantSpuId: b, colorId: c, sizeId: d, num: 0 };
    losses.set(key, { ...loss, num: loss.num + direction * num });
  }
}

/** Gives each loss once, when all is booked that belongs together. */
export function takeLosses() {
  const found = [...losses.values()].filter(({ num }) => num > 0);
  losses = new Map();
  return found;
}

/** The bill's ledger rows become these; the former ones are as if they had never been. */
export function post(bill: number, proDate: string, flows: Flow[]) {
  noteLosses(rows<Flow>('SELECT what, a, b, c, d, num FROM flow WHERE bill = ?', bill), 1);
  noteLosses(flows, -1);
  run('DELETE FROM flow WHERE bill = ?', bill);
  addFlows(bill, proDate, flows);
  // What was worked out for its customer meanwhile knew a sale without its goods.
  run(
    `UPDATE standingMark SET mark = ${MARK}
     WHERE compId = (SELECT json_extract(data, '$.compId') FROM rec WHERE id = ? AND kind = 'sale')`,
    bill,
  );
  const came = flows.filter(({ what, num }) => what === 'stock' && num > 0);
  if (came.length) arrived(came.map(({ b = 0 }) => b));
}

/** Rows that the bill has beside its others. */
export function addFlows(bill: number, proDate: string, flows: Flow[]) {
  insertAll(
    'flow',
    ['bill', 'what', 'a', 'b', 'c', 'd', 'num', 'proDate'],
    flows
      .map((flow) => ({ ...flow, num: round(flow.num, KEPT) }))
      .filter(({ num }) => num)
      .map(({ what, a, b = 0, c = 0, d = 0, num, proDate: own = proDate }) => [
        bill,
        what,
        a,
        b,
        c,
        d,
        num,
        own,
      ]),
  );
}

export interface Moved {
  tenantSpuId: number;
  colorId: number;
  sizeId: number;
  commitNum: number;
}

/** Pieces that come to a shop (1) or leave it (-1), on another day than that of their record if one is named. */
export const stockFlows = (
  lines: Moved[],
  shopId: number,
  direction: 1 | -1,
  proDate?: string,
): Flow[] =>
  lines.map(({ tenantSpuId, colorId, sizeId, commitNum }) => ({
    what: 'stock',
    a: shopId,
    b: tenantSpuId,
    c: Number(colorId) || 0,
    d: Number(sizeId) || 0,
    num: direction * commitNum,
    proDate,
  }));

export function total(what: Counted, a: number, b = 0, c = 0, d = 0) {
  return (
    value(
      'SELECT num FROM total WHERE what = ? AND a = ? AND b = ? AND c = ? AND d = ?',
      what,
      a,
      b,
      c,
      d,
    ) ?? 0
  );
}

/** What a bill alone has put there. */
export const countedBy = (bill: number, what: Counted, a: number) =>
  value(
    'SELECT sum(num) FROM flow WHERE bill = ? AND what = ? AND a = ? AND b = 0',
    bill,
    what,
    a,
  ) ?? 0;

interface Stock {
  shopId: number;
  colorId: number;
  sizeId: number;
  num: number;
}

/** What is left of a style, by shop, colour and size. */
export const stockOf = (tenantSpuId: number) =>
  rows<Stock>('SELECT shopId, colorId, sizeId, num FROM stock WHERE tenantSpuId = ?', tenantSpuId);

/** What these shops have of each style. */
export const stockIn = (shops: number[]) =>
  new Map(
    rows<{ id: number; num: number }>(
      `SELECT tenantSpuId id, sum(num) num FROM stock
       WHERE shopId IN (SELECT value FROM json_each(?)) GROUP BY tenantSpuId`,
      JSON.stringify(shops),
    ).map(({ id, num }) => [id, num]),
  );
