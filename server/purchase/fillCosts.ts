import { PRICE_FIELDS, type PriceField, type Prices } from '../../src/goods/editor/GoodsDetail';
import { costOf, isSameSku, linesOf } from '../bill/billLines';
import type { Bill, Line } from '../core/billKinds';
import type { NamedSku } from '../core/forms/form';
import type { Session } from '../core/people/session';
import { rows } from '../core/records/db';
import { annotate, get } from '../core/records/record';
import { changePrices, pricesOf } from '../goods/goodsBatchPrices';
import { derivedPrices } from '../goods/goodsPrices';
import type { Style } from '../goods/styleFilter';
import { styleOf } from '../goods/styles';
import { lineKey, type Sku } from '../stock/openGoods';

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

function setCost(sku: Sku, purPrice: number, session: Session, formerCosts: number[] = []) {
  const style = styleOf(sku.tenantSpuId, session);
  if (!style) return;
  const isMeant = (record: Partial<Sku>) =>
    !style.priceBySku || (record.colorId === sku.colorId && record.sizeId === sku.sizeId);
  changePrices(
    style,
    {},
    (record) => {
      if (!isMeant(record)) return {};
      const goods = { ...style, ...pricesOf(record) };
      return purPrice ? pricesFrom(purPrice, formerCosts, goods, session) : { purPrice };
    },
    session,
  );
}

/** Goods in use that nobody gave a cost. */
function lacksCost(sku: NamedSku, session: Session) {
  const { tenantSpuId, colorId, sizeId } = sku;
  const style = styleOf(tenantSpuId, session);
  if (!style || style.servFlag || style.flag === -1) return false;
  const codes = { colorId: Number(colorId) || 0, sizeId: Number(sizeId) || 0 };
  return !costOf({ tenantSpuId: style.id, ...codes }, session);
}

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
  const filled = new Map<number, string[]>();
  for (const { bill, realPrice, ...sku } of bought) {
    if (!lacksCost(sku, session)) continue;
    const ofStyle = lacking.filter((one) => Number(one.tenantSpuId) === sku.tenantSpuId);
    const formerCosts = new Set(ofStyle.flatMap(({ cost }) => cost ?? []));
    setCost(sku, realPrice, session, [...formerCosts]);
    filled.set(bill, [...(filled.get(bill) ?? []), `${lineKey(sku)}_${realPrice}`]);
  }
  for (const [id, keys] of filled) {
    const { costsFilled = [] } = get('purchase', id, session);
    annotate('purchase', id, { costsFilled: [...costsFilled, ...keys] }, session);
  }
}

/** The goods whose cost a purchase has said; older ones didn't note how much that was. */
export const filledBy = ({ costsFilled = [] }: Partial<Bill> = {}): (Sku & FilledCost)[] =>
  (costsFilled as string[]).map((key) => {
    const [tenantSpuId, colorId, sizeId, cost] = key.split('_').map(Number);
    return { tenantSpuId, colorId, sizeId, cost };
  });

/** The cost goes with the purchase that it came from, unless somebody has said another one since. */
export function emptyCosts(purchase: Bill, session: Session) {
  const filled = filledBy(purchase);
  if (!filled.length) return;
  const lines = linesOf(purchase.id);
  for (const { cost, ...sku } of filled) {
    const isInUse = (styleOf(sku.tenantSpuId, session)?.flag ?? -1) !== -1;
    const own = cost ?? lines.find((line) => isSameSku(sku, line))?.realPrice;
    if (isInUse && costOf(sku, session) === own) setCost(sku, 0, session);
  }
  annotate('purchase', purchase.id, { costsFilled: [] }, session);
}
