import { roundAmount } from '../../src/bill/editor/roundAmount';
import { GIFT_LINE } from '../../src/bill/giftLine';
import type { Bill } from '../core/billKinds';
import type { Fields, NamedSku } from '../core/forms/form';
import { shopMoney } from '../core/params';
import type { Session } from '../core/people/session';
import { amount, sum } from '../core/records/amounts';
import { onWrite, rows, value } from '../core/records/db';
import type { Flow } from '../core/records/ledger';
import { get } from '../core/records/record';
import { accountOf } from '../standing/account';
import { entriesOf, entriesWithout } from '../standing/entries';
import type { Sku } from '../stock/openGoods';

/** Pieces of a line of a sale. */
export interface Bought {
  bill: number;
  id: number;
  num: number;
  compId: number;
  proDate: string;
  /** What the whole line cost, before anything was taken off the sale. */
  money: number;
  /** What a piece had cost the shop. */
  cost: number;
  /** How much less each piece cost by the activities and coupons of the whole sale. */
  saleOff: number;
  /** Of that, what coupons took; former sales don't say it. */
  couponOff: number | null;
}

interface Returning {
  compId?: unknown;
  /** The bill on which the pieces come back, once it is saved: what it took back itself is free for it. */
  id?: unknown;
}

const readHeld = (asked: number[]) =>
  rows<Bought>(
    `WITH back AS (SELECT id, bill, relId, num FROM line
       WHERE tenantSpuId = ?2 AND kind = 'sale' AND flag = 1 AND num < 0 AND bill <> ?1),
     -- Goods that sell every day have been sold thousands of times, and few of them came back.
     gone AS MATERIALIZED (SELECT sold, sum(num) num FROM (
       SELECT relId sold, -num num FROM back WHERE relId > 0
       UNION ALL SELECT used.soldLine, used.num FROM back
         CROSS JOIN returnedPiece used ON used.bill = back.bill AND used.backLine = back.id) GROUP BY sold)
     SELECT bill, id, compId, proDate, money, cost,
       ifnull(json_extract(data, '$.offMoney'), 0) / line.num saleOff,
       json_extract(data, '$.couponOff') / line.num couponOff,
       round(line.num - ifnull(gone.num, 0), 6) num
     FROM line LEFT JOIN gone ON gone.sold = line.id
     WHERE tenantSpuId = ?2 AND unitId = ?3 AND kind = 'sale' AND flag = 1
     AND line.num > 0 AND colorId = ?4 AND sizeId = ?5 AND (compId = ?6 AND compId > 0 OR ?7) AND bill < ?1
     ORDER BY line.id NOT IN (SELECT soldLine FROM returnedPiece WHERE bill = ?1),
       ?7 AND compId > 0, NOT ?7 AND typeId = ${GIFT_LINE},
       proDate DESC, bill DESC, id DESC`,
    ...asked,
  ).filter(({ num }) => num > 0);

/** What was found last, until something is written: a save asks for each line several times. */
let found = new Map<string, readonly Bought[]>();
let changesThen: number | undefined;
onWrite((kind) => {
  if (!kind) found = new Map();
});

/**
 * The purchases from which a customer still has pieces, the latest first; or anybody, those whom nobody knows first. A
 * saved bill can have taken nothing back that was bought since, and what it took comes first: others may be free again.
 */
export function stillHeld(
  { tenantSpuId, colorId, sizeId }: NamedSku,
  { compId, id }: Returning,
  { unitId }: Pick<Session, 'unitId'>,
  isAnybody = false,
): readonly Bought[] {
  const asked = [
    Number(id) || Number.MAX_SAFE_INTEGER,
    Number(tenantSpuId),
    unitId,
    Number(colorId) || 0,
    Number(sizeId) || 0,
    Number(compId) || 0,
    Number(isAnybody),
  ];
  const changes = value('SELECT total_changes()');
  if (changes !== changesThen) found = new Map();
  changesThen = changes;
  const held = found.get(asked.join()) ?? readHeld(asked);
  found.set(asked.join(), held);
  return held;
}

/**
 * Where pieces come from that come back on a bill of their own: from the line that it names, or from what the customer
 * bought last. Who isn't known, or has none, brings what was sold last to somebody unknown, or else to anybody.
 */
export function broughtFrom(
  line: NamedSku & { relBillDetId?: unknown },
  returning: Returning,
  session: Pick<Session, 'unitId'>,
) {
  const named = Number(line.relBillDetId) || 0;
  const own = named ? [] : stillHeld(line, returning, session);
  if (own.length) return own;
  const all = stillHeld(line, returning, session, true);
  return named ? all.filter(({ id }) => id === named) : all;
}

/** From which of them so many pieces come, less what other lines of the same bill have taken already. */
export function takeLatest<Pieces extends Pick<Bought, 'id' | 'num'>>(
  held: readonly Pieces[],
  count: number,
  taken = new Map<number, number>(),
): Pieces[] {
  let open = count;
  return held.flatMap((bought) => {
    const { id, num } = bought;
    const part = Math.min(open, sum([num, -(taken.get(id) ?? 0)]));
    if (part <= 0) return [];
    open = sum([open, -part]);
    taken.set(id, sum([taken.get(id) ?? 0, part]));
    return { ...bought, num: part };
  });
}

/** Nothing was due for what a visit pass has paid: it is worth what a use had cost. */
const costOfUse = (bill: number) =>
  value<number>(
    `SELECT json_extract(data, '$.timesCardDeductionMoney') / json_extract(data, '$.timesCardDeductionNum')
     FROM rec WHERE id = ?`,
    bill,
  ) ?? 0;

/** What each piece is worth that customers still have, or had before the edited bill, with all that was taken off. */
export function worthsOf(pieces: Bought[], editedBill: number) {
  const sales = new Map<number, number[]>();
  // Who isn't known has each sale alone.
  for (const { bill, compId } of pieces) {
    sales.set(compId || -bill, [...(sales.get(compId) ?? []), bill]);
  }
  const standings = new Map(
    [...sales].flatMap(([who, bills]) => {
      const entries = entriesOf(Math.max(0, who), bills);
      return [...accountOf(entriesWithout(entries, editedBill)).bills];
    }),
  );
  return pieces.map(({ bill, id, num }) => {
    const line = standings.get(bill)?.goods?.lines.get(id);
    if (!line?.num) return 0;
    return line.money ? (line.money * num) / line.num : costOfUse(bill) * num;
  });
}

/**
 * What one of so many pieces brings in the shop's money. Of several it is an average, also where prices have no decimals:
 * together they bring what they cost, and not more.
 */
export function roundReturn(price: number, count: number, session: Session) {
  const { decimals, coins } = shopMoney(session);
  const unit = 10 ** Math.max(2, decimals);
  return count > 1 ? Math.floor(price * unit + 1e-6) / unit : roundAmount(price, coins, decimals);
}

/** How much less pieces cost by the activities of their whole sales. */
export const offeredOn = (pieces: Bought[], session: Session) =>
  sum(
    pieces.map(({ bill, num, saleOff, couponOff }) => {
      const sale = get('sale', bill, session);
      const [acts, coupons] = [amount(sale.actMoney), amount(sale.coupMoney)];
      const byCoupons = couponOff ?? (coupons ? (saleOff * coupons) / (acts + coupons) : 0);
      return num * (saleOff - byCoupons);
    }),
  );

/** What each of these pieces cost the shop, where they come back on a bill that names no sale. */
export function costsBack(
  lines: (NamedSku & Fields<'num' | 'relBillDetId'>)[],
  returning: Returning,
  session: Session,
) {
  const taken = new Map<number, number>();
  return lines.map((line) => {
    const count = -amount(line.num);
    if (count <= 0 || Number(line.relBillDetId)) return undefined;
    const pieces = takeLatest(broughtFrom(line, returning, session), count, taken);
    const num = sum(pieces.map((piece) => piece.num));
    return num ? sum(pieces.map((piece) => piece.cost * piece.num)) / num : undefined;
  });
}

interface Back extends Sku {
  id: number;
  num: number;
}

/** Goods that come back on a bill which names no sale use up the customer's latest purchases. */
export function usedPurchases({ id, compId }: Bill, session: Session): Flow[] {
  const back = rows<Back & { tenantSpuId: number }>(
    'SELECT id, tenantSpuId, colorId, sizeId, num FROM line WHERE bill = ? AND num < 0 AND relId = 0',
    id,
  );
  const taken = new Map<number, number>();
  return back.flatMap((line) => {
    const held = stillHeld(line, { compId, id }, session);
    return takeLatest(held, -line.num, taken).map((bought): Flow => {
      return { what: 'returned', a: bought.id, b: line.id, num: bought.num };
    });
  });
}

/** The sales whose goods came back on a saved bill, whether it names them or not. */
export const originsOf = (billId: number) =>
  rows<{ sale: number }>(
    `SELECT bought.bill sale FROM returnedPiece used JOIN line bought ON bought.id = used.soldLine
     WHERE used.bill = ?1
     UNION SELECT bought.bill FROM line back JOIN line bought ON bought.id = back.relId
     WHERE back.bill = ?1 AND back.num < 0 AND back.relId > 0`,
    billId,
  ).map(({ sale }) => sale);
