import { type GoodsEditParams, GoodsEditStore } from './GoodsEditStore';

/** Reads goods as their page would, for some work without that page. */
export async function withGoods<Result>(
  params: GoodsEditParams,
  work: (goods: GoodsEditStore) => Result,
) {
  const goods = new GoodsEditStore(params);
  try {
    await goods.load();
    return await work(goods);
  } finally {
    goods.dispose();
  }
}
