import type { PriceField } from '../../src/goods/editor/GoodsDetail';
import type { Session } from '../core/people/session';
import { onWrite, rows } from '../core/records/db';
import { roundMoney } from '../core/records/record';
import { allStyles } from './styleFilter';

/** The prices of colours and sizes that have their own, by unit and kind of price. */
let known = new Map<string, Map<string, number>>();
onWrite((kind) => {
  if (!kind || kind === 'dres_shop_sku') known = new Map();
});

interface Sku {
  styleId: number;
  colorId: number;
  sizeId: number;
}

const keyOf = ({ styleId, colorId, sizeId }: Sku) => [styleId, colorId, sizeId].join('_');

function ownPrices(price: PriceField, { unitId }: Session) {
  const name = [unitId, price].join();
  const found = known.get(name);
  if (found) return found;
  const field = (own: string) => `json_extract(data, '$.${own}')`;
  const skus = rows<Sku & { cost: number }>(
    `SELECT ${field('tenantSpuId')} styleId, ${field('colorId')} colorId, ${field('sizeId')} sizeId,
     json_extract(data, ?) cost FROM rec
     WHERE kind = 'dres_shop_sku' AND unitId = ? AND flag = 1 AND json_extract(data, ?) IS NOT NULL`,
    `$.${price}`,
    unitId,
    `$.${price}`,
  );
  const costs = new Map(skus.map((sku) => [keyOf(sku), sku.cost]));
  known.set(name, costs);
  return costs;
}

interface Lying {
  shops: number[];
  isSeasonal?: boolean;
  /** What lay there when a day was over; otherwise now. */
  endDate?: string;
  /** By which price it is valued. */
  price?: PriceField;
}

/**
 * By how much the stock of goods is worth more than their styles' prices say, since colours and sizes
 * have purchase prices of their own.
 */
export function extraWorth(
  { shops, isSeasonal, endDate = '9999', price = 'purPrice' }: Lying,
  session: Session,
) {
  const styles = allStyles(session);
  const priced = [...styles.values()].filter(({ priceBySku }) => priceBySku);
  if (!priced.length) return [];
  const given = [JSON.stringify(shops), JSON.stringify(priced.map(({ id }) => id))];
  const OF_THEM = `shopId IN (SELECT value FROM json_each(?))
    AND tenantSpuId IN (SELECT value FROM json_each(?))`;
  const lying = rows<Sku & { shopId: number; num: number }>(
    `SELECT shopId, tenantSpuId styleId, colorId, sizeId, num
     FROM ${isSeasonal ? 'seasonalStock' : 'stock'} WHERE ${OF_THEM}
     UNION ALL
     SELECT shopId, tenantSpuId, colorId, sizeId, -num FROM stockMove
     WHERE ${OF_THEM} AND proDate > ?`,
    ...given,
    ...given,
    endDate,
  );
  const costs = ownPrices(price, session);
  return lying.map(({ num, ...sku }) => {
    const usual = Number(styles.get(sku.styleId)?.[price]) || 0;
    return { ...sku, money: roundMoney(num * ((costs.get(keyOf(sku)) ?? usual) - usual)) };
  });
}

export function byStyle(worth: ReturnType<typeof extraWorth>) {
  const found = new Map<number, number>();
  for (const { styleId, money } of worth) {
    found.set(styleId, roundMoney((found.get(styleId) ?? 0) + money));
  }
  return found;
}
