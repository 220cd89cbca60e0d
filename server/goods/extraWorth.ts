import { PRICE_FIELDS, type Prices } from '../../src/goods/editor/GoodsDetail';
import type { Session } from '../core/people/session';
import { onWrite, rows } from '../core/records/db';
import { roundMoney } from '../core/records/record';
import { allStyles, type Style } from './styleFilter';

/** The prices of colours and sizes that have their own, or had them until they were stopped, by unit. */
let known = new Map<number, Map<string, Prices>>();
onWrite((kind) => {
  if (!kind || kind === 'dres_shop_sku') known = new Map();
});

interface Sku {
  styleId: number;
  colorId: number;
  sizeId: number;
}

const keyOf = ({ styleId, colorId, sizeId }: Sku) => [styleId, colorId, sizeId].join('_');

function ownPrices({ unitId }: Session) {
  const found = known.get(unitId);
  if (found) return found;
  const fields = { styleId: 'tenantSpuId', colorId: 'colorId', sizeId: 'sizeId' };
  const columns = [...Object.entries(fields), ...PRICE_FIELDS.map((price) => [price, price])];
  const skus = rows<Sku & Record<keyof Prices, number | null>>(
    `SELECT ${columns.map(([name, field]) => `json_extract(data, '$.${field}') ${name}`).join()}
     FROM rec WHERE kind = 'dres_shop_sku' AND unitId = ? ORDER BY id`,
    unitId,
  );
  const prices = new Map(
    skus.map((sku) => {
      const own = PRICE_FIELDS.filter((price) => sku[price] !== null);
      return [keyOf(sku), Object.fromEntries(own.map((price) => [price, sku[price]]))];
    }),
  );
  known.set(unitId, prices);
  return prices;
}

const costOf = ({ purPrice }: Style) => Number(purPrice) || 0;

interface Lying {
  shops: number[];
  isSeasonal?: boolean;
  /** What lay there when a day was over; otherwise now. */
  endDate?: string;
  /** What a piece is worth; otherwise what it costs the shop. */
  priceOf?: (goods: Style) => number;
}

/**
 * By how much the stock of goods is worth more than their styles' prices say, since colours and sizes
 * have prices of their own.
 */
export function extraWorth(
  { shops, isSeasonal, endDate = '9999', priceOf = costOf }: Lying,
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
  const prices = ownPrices(session);
  return lying.map(({ num, ...sku }) => {
    const style = styles.get(sku.styleId) as Style;
    const own = { ...style, ...prices.get(keyOf(sku)) };
    return { ...sku, money: roundMoney(num * (priceOf(own) - priceOf(style))) };
  });
}

export function byStyle(worth: ReturnType<typeof extraWorth>) {
  const found = new Map<number, number>();
  for (const { styleId, money } of worth) {
    found.set(styleId, roundMoney((found.get(styleId) ?? 0) + money));
  }
  return found;
}
