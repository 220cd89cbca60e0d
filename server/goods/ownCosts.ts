import { onWrite, rows } from '../core/db';
import { roundMoney } from '../core/record';
import type { Session } from '../core/session';
import { allStyles } from './styleFilter';

/** What colours and sizes cost that have a purchase price of their own, by unit. */
let known = new Map<number, Map<string, number>>();
onWrite((kind) => {
  if (!kind || kind === 'dres_shop_sku') known = new Map();
});

interface Sku {
  styleId: number;
  colorId: number;
  sizeId: number;
}

const keyOf = ({ styleId, colorId, sizeId }: Sku) => [styleId, colorId, sizeId].join('_');

function ownCosts({ unitId }: Session) {
  const found = known.get(unitId);
  if (found) return found;
  const field = (name: string) => `json_extract(data, '$.${name}')`;
  const skus = rows<Sku & { cost: number }>(
    `SELECT ${field('tenantSpuId')} styleId, ${field('colorId')} colorId, ${field('sizeId')} sizeId,
     ${field('purPrice')} cost FROM rec
     WHERE kind = 'dres_shop_sku' AND unitId = ? AND flag = 1 AND ${field('purPrice')} IS NOT NULL`,
    unitId,
  );
  const costs = new Map(skus.map((sku) => [keyOf(sku), sku.cost]));
  known.set(unitId, costs);
  return costs;
}

interface Lying {
  shops: number[];
  what?: 'stock' | 'seasonal';
  /** When a day was over; otherwise now. */
  endDate?: string;
}

/**
 * By how much the stock of goods is worth more than their styles' prices say, since colours and sizes
 * have purchase prices of their own.
 */
export function extraWorth({ shops, what = 'stock', endDate = '9999' }: Lying, session: Session) {
  const styles = allStyles(session);
  const priced = [...styles.values()].filter(({ priceBySku }) => priceBySku);
  if (!priced.length) return [];
  const given = [what, JSON.stringify(shops), JSON.stringify(priced.map(({ id }) => id))];
  const OF_THEM = `what = ? AND a IN (SELECT value FROM json_each(?))
    AND b IN (SELECT value FROM json_each(?))`;
  const lying = rows<Sku & { shopId: number; num: number }>(
    `SELECT a shopId, b styleId, c colorId, d sizeId, num FROM total WHERE ${OF_THEM}
     UNION ALL
     SELECT a, b, c, d, -num FROM flow WHERE ${OF_THEM} AND proDate > ?`,
    ...given,
    ...given,
    endDate,
  );
  const costs = ownCosts(session);
  return lying.map(({ num, ...sku }) => {
    const price = Number(styles.get(sku.styleId)?.purPrice) || 0;
    const money = roundMoney(num * ((costs.get(keyOf(sku)) ?? price) - price));
    return { shopId: sku.shopId, styleId: sku.styleId, money };
  });
}

export function byStyle(worth: ReturnType<typeof extraWorth>) {
  const found = new Map<number, number>();
  for (const { styleId, money } of worth) {
    found.set(styleId, roundMoney((found.get(styleId) ?? 0) + money));
  }
  return found;
}
