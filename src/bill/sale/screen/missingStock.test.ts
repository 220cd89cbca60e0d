// @vitest-environment jsdom
import { afterEach, beforeAll, expect, test, vi } from 'vitest';
import { post, stockFlows } from '../../../../server/core/records/ledger';
import { Toast } from '../../../components/popup/Toast';
import { DateUtl } from '../../../core/numbers/DateUtl';
import { stores } from '../../../core/stores';
import { DbSyncCore } from '../../../db/DbSyncCore';
import type { GoodsItem } from '../../../db/GoodsItem';
import { GoodsSvc } from '../../../db/GoodsSvc';
import { KZMessageType } from '../../../message/KZMessageType';
import { pushMessageCenter } from '../../../message/pushMessageCenter';
import { ask, openTestShop, setParameters } from '../../testShop';
import type { SaleEditorStore } from '../SaleEditorStore';
import { addScannedPiece } from './addScannedPiece';
import { ownLineMarks } from './lineMarks';
import { readStock, watchStock } from './missingStock';

let store: SaleEditorStore;
let watch: GoodsItem;
let end: () => void;

beforeAll(async () => {
  store = await openTestShop();
  await setParameters({ invinout_checknum: '0' });
  const goods = await GoodsSvc.fetchGoodsItemsWithParams({ limit: 20 });
  watch = goods.find(({ isServGoods }) => !isServGoods) as GoodsItem;
});
afterEach(() => end());

/** Somebody else sells it, or brings it. */
function leave(num: number) {
  const { shopId } = stores.commonStore;
  const { spuID: tenantSpuId, colorID: colorId = 0, sizeID: sizeId, stockNum = 0 } = watch;
  const moved = [{ tenantSpuId, colorId, sizeId, commitNum: num - stockNum }];
  post(999_999, DateUtl.dateStr(), stockFlows(moved, Number(shopId), 1));
}

const warnings = () =>
  store.detailItems.flatMap((line) =>
    ownLineMarks(store, line, { isGift: false, actDisable: false }).flatMap((mark) =>
      typeof mark === 'string' ? [] : mark.warning,
    ),
  );

test('whoever sells the only piece once more reads that it isn’t there', async () => {
  watch.stockNum = (await store.stockOfStyles([watch.spuID]))[watch.key]?.stockNum;
  leave(1);
  end = watchStock(store);
  const word = vi.spyOn(Toast, 'showAtTop');
  await addScannedPiece(store, watch, 'add', 'scanner');
  await vi.waitFor(() => expect(store.shopStock.get(watch.key)).toBe(1));
  expect(warnings()).toEqual([]);
  // Another till is quicker.
  leave(0);
  const sold = { msgBean: { bizType: KZMessageType.KZMessageQuilloIndexUpdate } };
  pushMessageCenter.handleMessage(sold);
  await vi.waitFor(() => expect(warnings()).toEqual(['库存 0']));
  expect(word).not.toHaveBeenCalledWith(expect.stringContaining('库存'), expect.anything());
  await addScannedPiece(store, watch, 'add', 'scanner');
  await vi.waitFor(() =>
    expect(word).toHaveBeenCalledWith(expect.stringContaining('，库存 0'), expect.anything()),
  );
  expect(store.detailItems[0].num).toBe(2);
});

test('a shop that keeps no stock reads nothing of it while it sells', async () => {
  const { val: id } = ask('vx-dres-saveGoods', {
    spuCommonDto: { name: '散货', stdprice1: 50, colorIds: '', sizeIds: '' },
  });
  await DbSyncCore.syncDataWithTypes(['dres_style', 'dres_style_detail']);
  const [shirt] = await GoodsSvc.fetchGoodsItemsWithID(id);
  end = watchStock(store);
  const sell = async () => {
    store.reset();
    await addScannedPiece(store, shirt, 'add', 'scanner');
    await readStock(store);
    return warnings();
  };
  expect(await sell()).toEqual([]);
  watch = shirt;
  leave(-1);
  expect(await sell()).toEqual([]);
});
