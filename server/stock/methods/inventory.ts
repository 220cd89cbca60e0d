/*
 * Answers how many pieces of the given styles a shop has. Stock rows are read first, then the
 * pieces on open orders are joined to them by the same key, which is also the key of each entry in
 * the answer.
 */
import type { Fields } from '../../core/forms/form';
import type { Handlers } from '../../core/forms/handlers';
import type { Handler } from '../../core/people/session';
import { rows } from '../../core/records/db';
import { idsIn } from '../../core/records/record';
import { shopAskedFor } from '../../goods/methods/goodsList';
import { openBy, promisedGoods, type Sku, skuKey } from '../openGoods';

/** Stock by style, colour and size, with the pieces of it that customers have ordered. */
const inventory: Handler<Fields<'shopId' | 'tenantSpuIds' | 'spuIds' | 'ids' | 'id' | 'list'>> = (
  form,
  session,
) => {
  const shopId = shopAskedFor(form, session);
  // The first list that is not null or undefined wins, so an empty tenantSpuIds still hides the
  // others.
  const ids = idsIn({
    ids: form.tenantSpuIds ?? form.spuIds ?? form.ids,
    id: form.id,
    list: form.list,
  });
  // The shop is looked up together with the business, so a shop of another business yields no
  // rows.
  const found = rows<Sku & { stockNum: number }>(
    `SELECT tenantSpuId, colorId, sizeId, num stockNum FROM stock
     WHERE shopId = (SELECT id FROM rec WHERE id = ? AND unitId = ?)
     AND tenantSpuId IN (SELECT value FROM json_each(?))`,
    shopId,
    session.unitId,
    JSON.stringify(ids),
  );
  const promised = openBy(promisedGoods(shopId, ids, session), skuKey);
  return Object.fromEntries(
    found.map((sku) => {
      const key = skuKey(sku);
      // Nothing promised, or 0, leaves the field out.
      const promisedNum = promised.get(key)?.orderNum;
      return [key, promisedNum ? { ...sku, promisedNum } : sku];
    }),
  );
};

export default { 'vx-dres-fetchGoodsInventory': inventory } satisfies Handlers;
