import { costOf, linesOf } from '../bill/billLines';
import type { Bill, Line } from '../core/billKinds';
import type { NamedSku } from '../core/forms/form';
import type { Session } from '../core/people/session';
import { rows } from '../core/records/db';
import { annotate, get } from '../core/records/record';
import { saveStyle } from '../goods/saveStyle';
import { styleOf } from '../goods/styles';
import { lineKey, type Sku } from '../stock/openGoods';

function setCost({ tenantSpuId, colorId, sizeId }: Sku, purPrice: number, session: Session) {
  const { id, priceBySku } = styleOf(tenantSpuId, session) ?? {};
  const prices = priceBySku
    ? { skuPrices: [{ colorId, sizeId, purPrice }] }
    : { spuCommonDto: { purPrice } };
  // Who buys goods may not change them, and may not even see what they cost.
  saveStyle({ id, ...prices }, { ...session, isBoss: true });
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
export function fillCosts(purchase: Bill, goods: NamedSku[], session: Session) {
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
    setCost(sku, realPrice, session);
    filled.set(bill, [...(filled.get(bill) ?? []), lineKey(sku)]);
  }
  for (const [id, keys] of filled) {
    const { costsFilled = [] } = get('purchase', id, session);
    annotate('purchase', id, { costsFilled: [...costsFilled, ...keys] }, session);
  }
}

/** The goods whose cost a purchase has said. */
export const filledBy = ({ costsFilled = [] }: Partial<Bill> = {}): NamedSku[] =>
  (costsFilled as string[]).map((key) => {
    const [tenantSpuId, colorId, sizeId] = key.split('_').map(Number);
    return { tenantSpuId, colorId, sizeId };
  });

/** The cost goes with the purchase that it came from, unless somebody has said another one since. */
export function emptyCosts({ id, costsFilled = [] }: Bill, session: Session) {
  if (!costsFilled.length) return;
  for (const line of linesOf(id)) {
    const isInUse = styleOf(line.tenantSpuId, session)?.flag !== -1;
    const isItsOwn =
      costsFilled.includes(lineKey(line)) && costOf(line, session) === line.realPrice;
    if (isInUse && isItsOwn) setCost(line, 0, session);
  }
  annotate('purchase', id, { costsFilled: [] }, session);
}
