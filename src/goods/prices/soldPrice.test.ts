/*
 * Checks that the price the till asks is also the one by which lists show and find goods and by
 * which the stock is valued. All tests share one opened shop and one row of goods, which `change`
 * rewrites at the start of each. The expected worth is summed from the stock table here and then
 * compared with the server's own figure.
 */
import { beforeAll, expect, test } from 'vitest';
import { rows } from '../../../server/core/records/db';
import { insert, update } from '../../../server/core/records/record';
import { goodsConditions } from '../../bill/goodsPicker/goodsConditions';
import type { SaleEditorStore } from '../../bill/sale/SaleEditorStore';
import { ask, openTestShop, setParameters } from '../../bill/testShop';
import { stores } from '../../core/stores';
import { moneyText } from '../../core/texts/moneyText';
import { DbSyncSvc } from '../../db/DbSyncSvc';
import { GoodsSvc } from '../../db/GoodsSvc';
import { GoodsApi } from '../GoodsApi';
import { goodsWithIds } from '../goodsWithIds';
import { StatisticalGoodsStore } from '../statistics/StatisticalGoodsStore';
import { salePriceOf } from './salePriceOf';

let sale: SaleEditorStore;
let id: number;

const session = () => {
  const { unitId, shopId, userId } = stores.commonStore;
  return { unitId, shopId, userId, id: '', isBoss: true, origin: '' };
};

/** What the shop has of them, and what that is worth at sale prices. */
function stock(priceOf: (colorId: number, sizeId: number) => number) {
  const { shopId } = stores.commonStore;
  const lying = rows<{ colorId: number; sizeId: number; num: number }>(
    'SELECT colorId, sizeId, num FROM stock WHERE tenantSpuId = ? AND shopId = ?',
    id,
    shopId,
  );
  const asked = { type: 'season', tenantSpuIds: String(id), shopId };
  const [{ salesValue }] = ask('vx-inv-stat-propList', asked).rows;
  // With 3 pieces at 150 and 2 at 100 the worth is 650.
  const worth = lying.reduce((sum, sku) => sum + sku.num * priceOf(sku.colorId, sku.sizeId), 0);
  return { worth, salesValue };
}

beforeAll(async () => {
  sale = await openTestShop();
  // Price 2 is the wanted one and price 3 that of special offers, so a price 2 of 0 leads to the
  // retail price.
  await setParameters({
    enable_multiple_stdprice: '1',
    default_stdprice: '2',
    sales_special_stdprice: '3',
  });
  const [goods] = await GoodsSvc.fetchGoodsItemsWithParams({ limit: 1 });
  id = goods.spuID;
});

async function change(prices: object) {
  // What an earlier case set must not leak into the next one; prices 1 and 2 are given by each
  // caller.
  const former = { stdprice3: 0, special: 0, priceBySku: 0 };
  update('dres_style', id, { ...former, ...prices }, session());
  // The prices were written on the server's side, so they are synchronised before GoodsSvc reads
  // the goods again.
  await DbSyncSvc.execTasks(['dres_style', 'dres_shop_sku'], true);
  sale.reset();
}

test.each([
  ['of the usual type', { stdprice1: 100, stdprice2: 80 }, 80],
  ['at retail alone', { stdprice1: 100, stdprice2: 0 }, 100],
  ['on special offer', { stdprice1: 100, stdprice2: 0, stdprice3: 60, special: 1 }, 60],
])(
  'goods sold %s are shown, found and valued at what the till asks',
  async (_how, prices, asked) => {
    await change(prices);
    const [item] = await GoodsSvc.goodsWithIds([id]);
    expect(sale.getPrice(item)).toBe(asked);

    // Equal bounds let through one price alone: goods at retail 100 with a price 2 of 0 must be
    // found at 100.
    const between = { stdpriceGte: asked, stdpriceLte: asked };
    const { data } = await GoodsApi.loadGoods({ jsonParam: { tenantSpuIds: id, ...between } });
    const shown = [...(data.rows ?? []), ...(await goodsWithIds([id]))];
    // One row comes from the filtered list and one from `goodsWithIds`, so two prices also prove
    // that the filter found the goods.
    expect(shown.map((row) => salePriceOf(row as never))).toEqual([asked, asked]);
    const priceRange = { min: asked, max: asked };
    const columns = { priceColumn: 'stdprice2', specialPriceColumn: 'stdprice3' } as const;
    const brackets = goodsConditions({ filters: { priceRange }, ...columns });
    const picked = await GoodsSvc.fetchGoodsItemsWithParams({ spuIds: [id], brackets });
    expect(picked).not.toEqual([]);
    const { worth, salesValue } = stock(() => asked);
    // Without any stock both sums would be 0 and the comparison would prove nothing.
    expect(worth).toBeGreaterThan(0);
    expect(salesValue).toBeCloseTo(worth);
    const figures = new StatisticalGoodsStore(id);
    await figures.load();
    expect(figures.card?.price).toBe(moneyText(asked));
  },
);

test('colours and sizes with a price of their own at retail alone are worth that', async () => {
  await change({ stdprice1: 100, stdprice2: 0, priceBySku: 1 });
  const [{ colorIDs, sizeIDs }] = await GoodsSvc.goodsWithIds([id]);
  const [colorId, sizeId] = [colorIDs, sizeIDs].map((ids) => Number(ids.split(',')[0]));
  insert(
    'dres_shop_sku',
    { tenantSpuId: id, colorId, sizeId, stdprice1: 150, stdprice2: 0 },
    session(),
  );
  const isDearer = (color: number, size: number) => color === colorId && size === sizeId;
  const { worth, salesValue } = stock((...sku) => (isDearer(...sku) ? 150 : 100));
  // Shows that the dearer colour and size is in stock; otherwise 150 would never enter the sum.
  expect(worth).not.toBe(stock(() => 100).worth);
  expect(salesValue).toBeCloseTo(worth);
});
