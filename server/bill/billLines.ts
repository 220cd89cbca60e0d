import { roundAmount } from '../../src/bill/editor/roundAmount';
import type { RoundMode } from '../../src/bill/RoundMode';
import type { SaleFormLine } from '../../src/bill/saleForm';
import { round, times } from '../../src/core/numbers/DecimalMath';
import { type Bill, type Line, steps } from '../core/billKinds';
import type { NamedSku } from '../core/forms/form';
import { priceScale, shopParam } from '../core/params';
import { refuse, type Session } from '../core/people/session';
import { amount, moneyOf, sum } from '../core/records/amounts';
import { row, rows, run, value } from '../core/records/db';
import { onlyFields } from '../core/records/onlyFields';
import { roundMoney } from '../core/records/record';
import { checkCodes, styleOf } from '../goods/styles';
import { lineKey, type Sku } from '../stock/openGoods';
import { LINE_NOTES } from './billForm';

/** The lines of a bill with every field that was saved. */
export function linesOf(bill: number): Line[] {
  const stored = rows<Line & { data: string }>(
    "SELECT * FROM line WHERE bill = ? ORDER BY json_extract(data, '$.place'), id",
    bill,
  );
  // Bills have thousands of lines, and spreading takes five times as long.
  return stored.map(({ data, ...columns }) =>
    Object.assign(
      JSON.parse(data),
      columns,
      columns.relId ? { relBillDetId: columns.relId } : undefined,
    ),
  );
}

/** Only which goods a bill moves: reading all that its lines say takes five times as long. */
export const piecesOf = (bill: number) =>
  rows<Pick<Line, 'tenantSpuId' | 'colorId' | 'sizeId' | 'num'>>(
    'SELECT tenantSpuId, colorId, sizeId, num FROM line WHERE bill = ?',
    bill,
  );

/** What was returned or delivered of a line so far, but for a bill that is edited. */
export const doneNum = (lineId: number, editedBill = 0) =>
  Math.abs(
    value(
      'SELECT sum(num) FROM line WHERE relId > 0 AND relId = ? AND flag = 1 AND bill <> ?',
      lineId,
      editedBill,
    ) ?? 0,
  );

export function costOf(line: Sku, session: Session): number {
  const style = styleOf(line.tenantSpuId, session) ?? refuse('货品不存在');
  if (!style.priceBySku) return style.purPrice;
  // Pieces of a size that was stopped cost what they did.
  const own = row<{ cost: number }>(
    `SELECT json_extract(data, '$.purPrice') cost FROM rec
     WHERE kind = 'dres_shop_sku' AND json_extract(data, '$.tenantSpuId') = ?
     AND json_extract(data, '$.colorId') = ? AND json_extract(data, '$.sizeId') = ?
     ORDER BY id DESC LIMIT 1`,
    line.tenantSpuId,
    line.colorId,
    line.sizeId,
  );
  return own?.cost ?? style.purPrice;
}

type KnownLine = Pick<Line, 'id' | 'tenantSpuId' | 'colorId' | 'sizeId' | 'cost'> & {
  hadNoCost: number | null;
};

/** Set where nobody had said yet what the pieces cost when they were sold. */
export const HAD_NO_COST = "json_extract(data, '$.hadNoCost')";

export const isSameSku = (a: NamedSku, b: NamedSku) => lineKey(a) === lineKey(b);

/** What a piece cost when it was sold holds when the bill is edited, and when it comes back. */
function keptCost(line: SaleFormLine, known: KnownLine | undefined) {
  if (known) return known.cost;
  const isReturn = Number(line.relBillDetId) > 0 && amount(line.num) < 0;
  return isReturn
    ? value('SELECT cost FROM line WHERE id = ?', Number(line.relBillDetId))
    : undefined;
}

export function saveLines(bill: Bill, given: SaleFormLine[], session: Session) {
  const { kind, id, unitId, shopId, proDate, compId } = bill;
  const former = rows<KnownLine>(
    `SELECT id, tenantSpuId, colorId, sizeId, cost, ${HAD_NO_COST} hadNoCost FROM line WHERE bill = ?`,
    id,
  );
  const known = new Map(former.map((line) => [line.id, line]));
  const added = steps[kind]?.describeLines?.(bill, given, session) ?? [];
  let lastId = value('SELECT max(id) FROM line') ?? 0;
  run('DELETE FROM line WHERE bill = ?', id);
  for (const [place, line] of given.entries()) {
    checkCodes(line, session);
    const { cost: formerCost, ...notes } = added[place] ?? {};
    const before = known.get(Number(line.id));
    const same = before && isSameSku(before, line) ? before : undefined;
    const cost = keptCost(line, same) ?? formerCost ?? costOf(line, session);
    // Returns and deliveries point to the line, so it keeps its id when the bill is edited.
    const isKnown = known.delete(Number(line.id));
    if (!isKnown) lastId += 1;
    run(
      'INSERT INTO line VALUES(?, ?, ?, ?, ?, 1, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?)',
      isKnown ? Number(line.id) : lastId,
      id,
      kind,
      unitId,
      shopId,
      proDate,
      compId,
      Number(bill.ownerId) || 0,
      line.tenantSpuId,
      Number(line.colorId) || 0,
      Number(line.sizeId) || 0,
      Number(line.typeId) || 0,
      amount(line.num),
      amount(line.price),
      amount(line.realPrice),
      amount(line.money),
      cost,
      Number(line.relBillDetId) || 0,
      JSON.stringify({
        ...onlyFields(line, LINE_NOTES),
        place,
        ...notes,
        ...(same?.hadNoCost && { hadNoCost: 1 }),
      }),
    );
  }
}

/** Nobody gives back, or gets delivered, more than is left of the former bill's line. */
export function checkOrigins(lines: SaleFormLine[], editedBill: number, { unitId }: Session) {
  for (const { relBillDetId, num } of lines) {
    if (!relBillDetId) continue;
    const origin = row<{ num: number; flag: number }>(
      'SELECT num, flag FROM line WHERE id = ? AND unitId = ?',
      relBillDetId,
      unitId,
    );
    if (!origin) refuse('原单据明细不存在');
    if (origin.flag < 0) refuse('单据已作废，不能退货');
    if (!origin.flag) refuse('单据还未付款，货品未售出，请作废单据');
    const done = doneNum(relBillDetId, editedBill);
    if (sum([done, Math.abs(amount(num))]) > Math.abs(origin.num)) {
      refuse(amount(num) < 0 ? '退货数量超过可退数量' : '发货数量超过未发数量');
    }
  }
}

/** What binary numbers leave of sums. */
export const EXACT = 1e-6;

/** No bill has so many pieces of a line: somebody has typed a barcode, or leant on a key. */
const MOST_PIECES = 1_000_000;

/** So many pieces as a line can have. */
export function pieceNum(num: unknown, spuCode = '') {
  const pieces = roundMoney(amount(num));
  return Math.abs(pieces) <= MOST_PIECES ? pieces : refuse(`货品${spuCode}的数量过大`);
}

export type PricedGoods = Pick<SaleFormLine, 'id' | 'num' | 'realPrice' | 'money' | 'spuCode'>;

/** It was rounded by a rule of its day. */
const isAsSaved = ({ id, num, realPrice, money }: PricedGoods) =>
  value(
    'SELECT 1 FROM line WHERE id = ? AND num = ? AND realPrice = ? AND money = ?',
    Number(id) || 0,
    amount(num),
    amount(realPrice),
    amount(money),
  ) !== undefined;

/** What so many pieces come to: exactly, or as the shop's money or its rule for lines rounds it. */
export function linesMoney(lines: PricedGoods[], session: Session) {
  const mode = Number(shopParam('sales_detail_roundoff_mode', session)) as RoundMode;
  const scale = priceScale(session);
  for (const line of lines) {
    const { num, realPrice, money, spuCode = '' } = line;
    pieceNum(num, spuCode);
    const exact = times(amount(num), amount(realPrice));
    const known = [exact, roundAmount(exact, mode, scale), round(exact, scale)];
    const isKnown = known.some((own) => Math.abs(own - amount(money)) < EXACT);
    if (!isKnown && !isAsSaved(line)) {
      refuse(`货品${spuCode}的金额与单价、数量不符`);
    }
  }
  return moneyOf(lines);
}
