import { GoodsQuery } from '../db/GoodsQuery';
import { GoodsApi } from './GoodsApi';
import type { GoodsRow } from './GoodsRow';
import { asListed } from './prices/salePriceOf';

/** Goods as callers get them: the device's record, or what a list showed of them. */
export type ChosenGoods = Pick<GoodsRow, 'tenantSpuId' | 'name' | 'code' | 'docId'> & {
  key: string;
};

const MOST_IDS_AT_ONCE = 200;

const chunks = <Item>(items: readonly Item[], size: number) =>
  Array.from({ length: Math.ceil(items.length / size) }, (_, index) =>
    items.slice(index * size, (index + 1) * size),
  );

/** The records of goods in the order of their ids. What the device lacks may have been `seen` in a list. */
export async function goodsWithIds(
  ids: readonly (number | string)[],
  seen: ReadonlyMap<string, GoodsRow> = new Map(),
): Promise<ChosenGoods[]> {
  const pages = await Promise.all(
    chunks(ids, MOST_IDS_AT_ONCE).map((part) => GoodsQuery.getGoodsWithIDs(part)),
  );
  const known = new Map<string, Omit<ChosenGoods, 'key'>>(seen);
  for (const goods of pages.flat()) known.set(String(goods.tenantSpuId), asListed(goods));
  const missing = ids.filter((id) => !known.has(String(id)));
  if (missing.length) {
    const jsonParam = { tenantSpuIds: missing.join(), flags: '0,1', searchSum: 0 };
    const { data } = await GoodsApi.loadGoods({ pageSize: 0, jsonParam });
    for (const row of data.rows ?? []) known.set(String(row.tenantSpuId), row);
  }
  return ids.flatMap((id) => {
    const goods = known.get(String(id));
    return goods ? [{ ...goods, key: String(id) }] : [];
  });
}
