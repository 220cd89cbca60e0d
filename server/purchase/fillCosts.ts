import { times } from '../../src/core/numbers/DecimalMath';
import { PRICE_FIELDS, type PriceField, type Prices } from '../../src/goods/editor/GoodsDetail';
import { costOf, isSameSku, linesOf } from '../bill/billLines';
import { correctCosts } from '../bill/laterCosts';
import type { Bill, Line } from '../core/billKinds';
import type { NamedSku } from '../core/forms/form';
import { toPrice } from '../core/params';
import type { Session } from '../core/people/session';
import { rows } from '../core/records/db';
import { groupedBy } from '../core/records/groupedBy';
import { annotate, get } from '../core/records/record';
import { changePrices, pricesOf } from '../goods/goodsBatchPrices';
import { derivedPrices } from '../goods/goodsPrices';
import type { Style } from '../goods/styleFilter';
import { styleOf } from '../goods/styles';
import { lineKey, type Sku } from '../stock/openGoods';
import { paidShareOf } from './paidShareOf';

/** Goods whose cost a purchase has said. */
type FilledCost = NamedSku & { cost?: number };

/**
 * The prices that nobody has typed follow from the cost, as they do in the editor: they are missing, or follow from the cost that
 * the goods had before.
 */
function pricesFrom(purPrice: number, formerCosts: number[], goods: Style, session: Session) {
  const { suppId, brandId, classId, tagPrice } = goods;
  const source = { suppId, brandId, classId, tagPrice };
  const former = formerCosts.map((cost) => derivedPrices({ ...source, purPrice: cost }, session));
  const isTyped = (field: PriceField) =>
    Number(goods[field]) > 0 && !former.some((prices) => prices[field] === goods[field]);
  const typed: Prices = Object.fromEntries(
    PRICE_FIELDS.filter(isTyped).map((field) => [field, goods[field]]),
  );
  return { ...derivedPrices({ ...source, ...typed, purPrice }, session), ...typed, purPrice };
}

/** What a colour and size costs from now on, or the whole style where all of it costs the same. */
interface NewCost extends Sku {
  cost: number;
}

const isPriced = (sku: Sku, { priceBySku }: Style, { colorId, sizeId }: Partial<Sku>) =>
  !priceBySku || (colorId === sku.colorId && sizeId === sku.sizeId);

/** Each style changes once, however many of its colours and sizes cost something else. */
function setCosts(all: NewCost[], former: FilledCost[], session: Session) {
  const formerOf = groupedBy(former, ({ tenantSpuId }) => Number(tenantSpuId));
  for (const [id, costs] of groupedBy(all, ({ tenantSpuId }) => tenantSpuId)) {
    const style = styleOf(id, session) as Style;
    const formerCosts = (formerOf.get(id) ?? []).flatMap(({ cost }) => cost ?? []);
    const pricesOfRecord = (record: Partial<Sku> & Prices) => {
      const purPrice = costs.find((sku) => isPriced(sku, style, record))?.cost;
      if (!purPrice) return purPrice === undefined ? {} : { purPrice };
      const goods = style.priceBySku ? { ...style, ...pricesOf(record) } : style;
      return pricesFrom(purPrice, formerCosts, goods, session);
    };
    changePrices(style, {}, pricesOfRecord, session);
  }
}

/**
 * What a piece of a purchase costs: what a supplier lets off makes it cheaper. Where the bill is his own, its goods cost
 * what that says.
 */
function costBy(bill: number, session: Session) {
  const isTheirs = get('purchase', bill, session).partnerBillId;
  const share = isTheirs ? 1 : paidShareOf(bill, session);
  return (realPrice: number) => toPrice(times(realPrice, share), session);
}

/** Goods in use that nobody gave a cost. */
function lacksCost(sku: NamedSku, session: Session) {
  const { tenantSpuId, colorId, sizeId } = sku;
  const style = styleOf(tenantSpuId, session);
  if (!style || style.servFlag || style.flag === -1) return false;
  const codes = { colorId: Number(colorId) || 0, sizeId: Number(sizeId) || 0 };
  return !costOf({ tenantSpuId: style.id, ...codes }, session);
}

type Kind = 'purchase' | 'purchaseOrder';

function noteCosts(kind: Kind, bill: number, skus: NamedSku[], session: Session) {
  const { costsFilled = [] } = get(kind, bill, session);
  const notes = skus.map((sku) => `${lineKey(sku)}_${costOf(sku as Sku, session)}`);
  annotate(kind, bill, { costsFilled: [...costsFilled, ...notes] }, session);
}

/** Goods that were made as this supplier's bill was taken in have their cost from it. */
export function noteNewGoods({ id, kind, hashKey }: Bill, lines: NamedSku[], session: Session) {
  const isMade = ({ tenantSpuId }: NamedSku) =>
    String(styleOf(tenantSpuId, session)?.firstKey).startsWith(`${hashKey} `);
  const made = lines.filter(isMade);
  if (made.length) noteCosts(kind as Kind, id, made, session);
}

/** What purchases said that somebody has cancelled: prices can still follow from it. */
const saidBefore = (goods: NamedSku[]) =>
  rows<{ costsFilled: string }>(
    `SELECT json_extract(data, '$.costsFilled') costsFilled FROM rec WHERE costsFilled IS NOT NULL AND id IN (
       SELECT bill FROM line
       WHERE tenantSpuId IN (SELECT value FROM json_each(?)) AND kind = 'purchase' AND flag = -1)`,
    JSON.stringify(goods.map(({ tenantSpuId }) => tenantSpuId)),
  ).flatMap(({ costsFilled }) => filledBy({ costsFilled: JSON.parse(costsFilled) }));

/**
 * Goods that nobody gave a cost have that of the purchase that brings them, or else of the first one that stands: otherwise
 * all that they bring counts as profit.
 */
export function fillCosts(purchase: Bill, goods: FilledCost[], session: Session) {
  const lacking = goods.filter((sku) => lacksCost(sku, session));
  if (!lacking.length) return;
  const bought = rows<Pick<Line, 'bill' | 'realPrice'> & Sku>(
    `SELECT bill, tenantSpuId, colorId, sizeId, realPrice FROM line
     WHERE tenantSpuId IN (SELECT value FROM json_each(?)) AND kind = 'purchase' AND flag = 1
     AND unitId = ? AND num > 0 AND realPrice > 0 ORDER BY bill <> ?, bill, id`,
    JSON.stringify([...new Set(lacking.map(({ tenantSpuId }) => Number(tenantSpuId)))]),
    session.unitId,
    purchase.id,
  );
  const found = new Map<string, NewCost & { bill: number }>();
  const costs = new Map<number, ReturnType<typeof costBy>>();
  for (const { bill, realPrice, ...sku } of bought) {
    const isOfAll = !styleOf(sku.tenantSpuId, session)?.priceBySku;
    const key = isOfAll ? String(sku.tenantSpuId) : lineKey(sku);
    if (found.has(key) || !lacksCost(sku, session)) continue;
    const costOfPiece = costs.get(bill) ?? costBy(bill, session);
    costs.set(bill, costOfPiece);
    found.set(key, { ...sku, bill, cost: costOfPiece(realPrice) });
  }
  setCosts([...found.values()], [...lacking, ...saidBefore(lacking)], session);
  for (const [id, filled] of groupedBy(found.values(), ({ bill }) => bill)) {
    noteCosts('purchase', id, filled, session);
  }
  // What was sold at the cost that a purchase has said before follows it.
  for (const { cost, ...sku } of lacking) {
    const style = styleOf(sku.tenantSpuId, session) as Style;
    if (cost) correctCosts(cost, style.id, session, (line) => isPriced(line, style, sku as Sku));
  }
}

/** The goods whose cost a purchase has said; older ones didn't note how much that was. */
export const filledBy = ({ costsFilled = [] }: Partial<Bill> = {}): (Sku & FilledCost)[] =>
  (costsFilled as string[]).map((key) => {
    const [tenantSpuId, colorId, sizeId, cost] = key.split('_').map(Number);
    return { tenantSpuId, colorId, sizeId, cost };
  });

/**
 * The cost goes with the purchase that it came from, unless somebody has said another one since. That of an order goes as
 * these goods come.
 */
export function emptyCosts(bill: Bill, session: Session, coming?: NamedSku[]) {
  const filled = filledBy(bill);
  if (!filled.length) return;
  const keys = coming && new Set(coming.map(lineKey));
  const lines = linesOf(bill.id);
  const own = filled.filter(({ cost, ...sku }) => {
    if (keys && !keys.has(lineKey(sku))) return false;
    if ((styleOf(sku.tenantSpuId, session)?.flag ?? -1) === -1) return false;
    return costOf(sku, session) === (cost ?? lines.find((line) => isSameSku(sku, line))?.realPrice);
  });
  setCosts(
    own.map((sku) => ({ ...sku, cost: 0 })),
    [],
    session,
  );
}
