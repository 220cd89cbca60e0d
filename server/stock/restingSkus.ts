import type { Session } from '../core/people/session';
import { rows } from '../core/records/db';
import { allStyles } from '../goods/styleFilter';
import { openBy, openGoods, type Sku, skuKey } from './openGoods';
import { lastDays } from './replenishment';
import { stockShops } from './stockShops';

export interface RestingSku extends Sku {
  /** What lies in the shop, ordered by customers or not. */
  stockNum: number;
  puringNum: number;
  movingNum: number;
  /** What nobody waits for. */
  freeNum: number;
}

/** What was sold in the shop, and what has just come to it; what a customer brings back hasn't. */
const IN_MOTION = `
  SELECT tenantSpuId, colorId, sizeId FROM soldLine
  WHERE unitId = ? AND proDate >= ? AND shopId = ? GROUP BY 1, 2, 3 HAVING sum(num) > 0
  UNION ALL
  SELECT tenantSpuId, colorId, sizeId FROM stockMove move JOIN rec ON rec.id = move.bill
  WHERE proDate >= ? AND move.shopId = ? AND num > 0
  AND rec.kind IN ('purchase', 'transfer', 'chainTransfer')`;

/** The colours and sizes that lie in the session's shop and haven't sold there for so many days. */
export function restingSkus(days: number, session: Session): RestingSku[] {
  const { unitId, shopId } = session;
  const { startDate } = lastDays(days);
  const styles = allStyles(session);
  const isMeant = (id: number) => {
    const style = styles.get(id);
    if (style?.flag !== 1 || style.servFlag) return false;
    return String(style.marketDate || style.createdDate) < startDate;
  };
  const open = openBy(openGoods([shopId], session), skuKey);
  return rows<Sku & { num: number }>(
    `WITH moved AS MATERIALIZED (${IN_MOTION})
     SELECT stock.tenantSpuId, stock.colorId, stock.sizeId, stock.num
     FROM stock LEFT JOIN moved USING (tenantSpuId, colorId, sizeId)
     WHERE stock.shopId = ? AND num > 0 AND moved.tenantSpuId IS NULL`,
    unitId,
    startDate,
    shopId,
    startDate,
    shopId,
    shopId,
  ).flatMap(({ num: stockNum, ...sku }) => {
    if (!isMeant(sku.tenantSpuId)) return [];
    const { puringNum = 0, movingNum = 0, orderNum = 0 } = open.get(skuKey(sku)) ?? {};
    const freeNum = Math.floor(stockNum - orderNum);
    return freeNum > 0 ? [{ ...sku, stockNum, puringNum, movingNum, freeNum }] : [];
  });
}

/** Over how many days the sales of the other shops are looked at. */
const SALES_DAYS = 30;

export interface MoveSuggestion extends Sku {
  stockNum: number;
  /** To which shops, the one with the least first. */
  shops: { shopId: number; num: number }[];
}

/**
 * What rests here and sells elsewhere, as far as the person may look into those shops. Each gets what
 * it lacks for a month of its sales.
 */
export function moveSuggestions(days: number, session: Session): MoveSuggestion[] {
  const others = JSON.stringify(
    stockShops({}, session).filter((shopId) => shopId !== session.shopId),
  );
  const wanted = new Map<string, { shopId: number; num: number }[]>();
  const sold = rows<Sku & { shopId: number; num: number; stockNum: number }>(
    `SELECT shopId, tenantSpuId, colorId, sizeId, sum(num) num,
       ifnull((SELECT stock.num FROM stock WHERE stock.shopId = sale.shopId
         AND stock.tenantSpuId = sale.tenantSpuId AND stock.colorId = sale.colorId
         AND stock.sizeId = sale.sizeId), 0) stockNum
     FROM soldLine sale WHERE unitId = ? AND proDate >= ? AND shopId IN (SELECT value FROM json_each(?))
     GROUP BY shopId, tenantSpuId, colorId, sizeId HAVING sum(num) > 0`,
    session.unitId,
    lastDays(SALES_DAYS).startDate,
    others,
  );
  if (!sold.length) return [];
  const keyIn = (sku: Sku & { shopId: number }) => [sku.shopId, skuKey(sku)].join();
  const open = openBy(openGoods(JSON.parse(others), session), keyIn);
  const having = sold.map((sku) => {
    const { puringNum = 0, movingNum = 0, orderNum = 0 } = open.get(keyIn(sku)) ?? {};
    return { ...sku, stockNum: sku.stockNum + puringNum + movingNum - orderNum };
  });
  for (const sku of having.sort((a, b) => a.stockNum - b.stockNum || a.shopId - b.shopId)) {
    const num = Math.ceil(sku.num - sku.stockNum);
    if (num <= 0) continue;
    const key = skuKey(sku);
    wanted.set(key, [...(wanted.get(key) ?? []), { shopId: sku.shopId, num }]);
  }
  return restingSkus(days, session).flatMap(({ freeNum, stockNum, ...sku }) => {
    let left = freeNum;
    const shops = (wanted.get(skuKey(sku)) ?? []).flatMap(({ shopId, num }) => {
      const given = Math.min(num, left);
      left -= given;
      return given ? [{ shopId, num: given }] : [];
    });
    const { tenantSpuId, colorId, sizeId } = sku;
    return shops.length ? [{ tenantSpuId, colorId, sizeId, stockNum, shops }] : [];
  });
}
