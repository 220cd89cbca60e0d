/*
 * Shares a batch of styles with other shops and keeps a record of what happened, and marks styles
 * as goods of the mall. A run is stored in two records: `goodsSync` holds the shops, the number of
 * styles and `rowsId`, which leads to a `goodsSyncRows` record with the single results. The list
 * of runs reads the first, and the details follow `rowsId` to the second.
 */
import { Features } from '../../../src/core/rights/Features';
import { finishTask } from '../../core/background/tasks';
import type { Fields, Paged } from '../../core/forms/form';
import type { HandlerOf, Handlers } from '../../core/forms/handlers';
import { allow } from '../../core/people/rights';
import { type Handler, refuse } from '../../core/people/session';
import { withCaptions } from '../../core/records/captions';
import { once } from '../../core/records/once';
import { get, idsIn, insert, listRecords, pageOf, update } from '../../core/records/record';
import { goodsOfBatch } from '../goodsAdjust';
import { namedStyles } from '../namedStyles';
import { isKnownIn, shareStyle } from '../styleShops';
import { anyBatch } from './goodsBatch';

const { batchOperate } = Features.goods;

/** Whether goods were in a shop already, or came there. */
const SyncStatus = { existed: 0, shared: 1 };

/**
 * One result per style and target shop, so 3 styles sent to 2 shops give 6 of these.
 */
interface SyncedStyle {
  tenantSpuId: number;
  shopId: number;
  status: number;
}

const syncToShops: Handler = once(({ spuRange, shopIds }, session) => {
  // The session's own shop is dropped, so a form that names just that one is refused below as if
  // it named none.
  const wanted = idsIn({ ids: shopIds }).filter((id) => id !== session.shopId);
  const shops = wanted.map((id) => get('shop', id, session).id);
  if (!shops.length) refuse('请选择门店');
  const rows = goodsOfBatch(spuRange, session).flatMap((style): SyncedStyle[] => {
    // Must be worked out before `shareStyle`, after which the shops know the style and it would
    // look as if it had been there before.
    const had = new Set(shops.filter((id) => isKnownIn(style, id)));
    shareStyle(get('dres_style', style.id, session), shops, session);
    return shops.map((id) => ({
      tenantSpuId: style.id,
      shopId: id,
      status: had.has(id) ? SyncStatus.existed : SyncStatus.shared,
    }));
  });
  // Counts styles, not rows: 3 styles in 2 shops make 6 rows but a total of 3.
  const totalNum = new Set(rows.map(({ tenantSpuId }) => tenantSpuId)).size;
  // Stored first, because the record of the run needs its id.
  const { id: rowsId } = insert('goodsSyncRows', { rows }, session);
  return { val: insert('goodsSync', { shopIds: shops.join(), totalNum, rowsId }, session).id };
});

const syncDetails: Handler<Fields<'id' | 'shopId' | 'status' | 'searchToken'> & Paged> = (
  form,
  session,
) => {
  const run = get('goodsSync', form.id, session);
  // The results of a run are shown just in the shop that the run belongs to.
  if (run.shopId !== session.shopId) refuse('请切换到对应门店后再操作');
  const shopId = Number(form.shopId) || 0;
  const { nameOf, isFound } = namedStyles(form, session);
  const synced: SyncedStyle[] = get('goodsSyncRows', run.rowsId, session).rows;
  // A missing shop, status or search leaves that condition out. Status is compared as text, so '0'
  // from a form finds the goods that were there already.
  const found = synced.filter(
    (row) =>
      (shopId <= 0 || row.shopId === shopId) &&
      (!form.status || String(form.status) === String(row.status)) &&
      isFound(row.tenantSpuId),
  );
  // Names are added to the page alone, while `total` counts everything that matched.
  const rows = pageOf(found, form).map((row) => ({ ...row, ...nameOf(row.tenantSpuId) }));
  return { rows: withCaptions(rows, session), total: found.length };
};

const syncToMall: HandlerOf<'vx-dres-sycnGoodsToMall'> = once((form, session) => {
  const ids = idsIn(form);
  if (!ids.length) refuse('请选择货品');
  const styles = goodsOfBatch({ tenantSpuIds: ids.join() }, session);
  for (const { id } of styles) update('dres_style', id, { isMallSpu: 1 }, session);
  // Comes after the loop, so the task isn't finished if one of the updates throws.
  finishTask('mallSpuSync', session);
  return { val: styles.length };
});

/**
 * Writing needs `batchOperate`, reading the records `anyBatch`. In the list of runs `shopId`
 * follows the spread form, so a shop named by the caller is overwritten by that of the session.
 */
export default {
  'vx-dres-sycnGoodsToMall': allow(batchOperate, syncToMall),
  'vx-dres-syncToOtherShops': allow(batchOperate, syncToShops),
  'vx-dres-syncToOtherShopsRecord': allow(anyBatch, (form, session) =>
    listRecords('goodsSync', { ...form, shopId: session.shopId }, session, { ofShop: true }),
  ),
  'vx-dres-syncToOtherShopsDetail': allow(anyBatch, syncDetails),
} satisfies Handlers;
