import { param } from '../core/params';
import type { Session } from '../core/people/session';
import { rows } from '../core/records/db';
import { dateText } from '../core/records/record';
import { allStyles, type Style } from './styleFilter';

const DAY_MS = 24 * 60 * 60 * 1000;

const daysSince = (day: string) =>
  Math.max(0, Math.round((Date.parse(dateText()) - Date.parse(day.slice(0, 10))) / DAY_MS)) || 0;

/** How long goods may rest before they count as unsalable. */
export const unsalableDays = ({ unitId }: Pick<Session, 'unitId'>) =>
  Number(param('unit', unitId, 'unsalable_warning_days')) || 30;

const byStyle = <T>(sql: string, ...values: (number | string)[]) =>
  new Map(rows<{ id: number; found: T }>(sql, ...values).map(({ id, found }) => [id, found]));

export interface Resting {
  style: Style;
  stockNum: number;
  /** Days without a sale, on sale since, and the day of the last sale; none for what never sold. */
  unsalableDay: number;
  marketDay: number;
  lastSalesDate?: string;
}

/** When goods came into these shops last. What only went from one of them to another one was there already. */
const lastDeliveries = (inShops: string, { unitId }: Session) =>
  byStyle<string>(
    `SELECT id, max(day) found FROM (
       SELECT tenantSpuId id, max(move.proDate) day
       FROM rec CROSS JOIN stockMove move ON move.bill = rec.id
       WHERE kind IN ('purchase', 'transfer', 'chainTransfer') AND unitId = ?
       AND move.shopId IN (SELECT value FROM json_each(?))
       GROUP BY move.bill, tenantSpuId HAVING sum(num) > 0)
     GROUP BY id`,
    unitId,
    inShops,
  );

/**
 * Goods that lie in these shops and haven't sold there for too long: since the last sale or the last delivery, whichever
 * is later.
 */
export function unsalableGoods(shops: number[], session: Session): Resting[] {
  const days = unsalableDays(session);
  const inShops = JSON.stringify(shops);
  const stock = byStyle<number>(
    `SELECT tenantSpuId id, sum(num) found FROM stock
     WHERE shopId IN (SELECT value FROM json_each(?)) GROUP BY tenantSpuId HAVING sum(num) > 0`,
    inShops,
  );
  const lastSales = byStyle<string>(
    `SELECT tenantSpuId id, max(proDate) found FROM soldLine WHERE unitId = ? AND num > 0
     AND shopId IN (SELECT value FROM json_each(?)) GROUP BY tenantSpuId`,
    session.unitId,
    inShops,
  );
  const deliveries = lastDeliveries(inShops, session);
  return [...allStyles(session).values()].flatMap((style) => {
    const stockNum = stock.get(style.id);
    if (!stockNum || style.flag !== 1 || style.servFlag) return [];
    const lastSalesDate = lastSales.get(style.id);
    const onSaleSince = String(style.marketDate || style.createdDate);
    const [restsSince] = [lastSalesDate ?? onSaleSince, deliveries.get(style.id) ?? '']
      .sort()
      .reverse();
    const unsalableDay = daysSince(restsSince);
    if (unsalableDay <= days) return [];
    return [{ style, stockNum, unsalableDay, marketDay: daysSince(onSaleSince), lastSalesDate }];
  });
}
