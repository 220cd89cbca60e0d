// @vitest-environment jsdom
import { afterEach, beforeAll, expect, test, vi } from 'vitest';
import { post, stockFlows } from '../../../../server/core/records/ledger';
import { AppAlert } from '../../../components/popup/AppAlert';
import { Toast } from '../../../components/popup/Toast';
import { DateUtl } from '../../../core/numbers/DateUtl';
import { stores } from '../../../core/stores';
import { DbSyncCore } from '../../../db/DbSyncCore';
import type { GoodsItem } from '../../../db/GoodsItem';
import { GoodsSvc } from '../../../db/GoodsSvc';
import { KZMessageType } from '../../../message/KZMessageType';
import { pushMessageCenter } from '../../../message/pushMessageCenter';
import { ask, openTestShop, removeAll, setParameters } from '../../testShop';
import { SaleEditorStore } from '../SaleEditorStore';
import { addScannedPiece } from './addScannedPiece';
import { ownLineMarks } from './lineMarks';
import { agreesToPromisedGoods, hasGoodsInStock, readStock, watchStock } from './missingStock';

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
  await vi.waitFor(() => expect(store.shopStock.get(watch.key)?.stockNum).toBe(1));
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

test.each([
  { stock: 1, ordered: 1, sold: 1, says: ['库存1，已被预订1'] },
  { stock: 3, ordered: 2, sold: 1, says: [] },
  { stock: 3, ordered: 2, sold: 2, says: ['库存3，已被预订2'] },
  // The order waits for goods that are still to come.
  { stock: 3, ordered: 10, sold: 1, says: [] },
])(
  'of $stock, $ordered of them ordered, $sold are sold: $says',
  async ({ stock, ordered, sold, says }) => {
    removeAll('order');
    leave(stock);
    const { spuID: tenantSpuId, colorID: colorId, sizeID: sizeId } = watch;
    const compId = ask('vx-mdm-saveCustomer', { userName: '陈静' }).val;
    const price = { price: 59, realPrice: 59, money: 59 * ordered };
    const details = [{ tenantSpuId, colorId, sizeId, num: ordered, ...price }];
    const main = { hashKey: `${stock} ${ordered} ${sold}`, compId, totalMoney: price.money };
    ask('vx-rofa-saveSaleOrder', { isPend: 0, main, details, payways: [], fin: { balance: 0 } });
    store = new SaleEditorStore();
    store.addDetailItem(watch, sold);
    await readStock(store);
    expect(warnings()).toEqual(says);
    const question = vi.spyOn(AppAlert, 'alert').mockImplementation((_title, _text, buttons) => {
      buttons?.[0].onPress?.();
    });
    expect(await agreesToPromisedGoods(store)).toBe(!says.length);
    expect(question).toHaveBeenCalledTimes(says.length);
    question.mockRestore();
  },
);

test('where stock is checked, nobody takes money for what another till has sold', async () => {
  await setParameters({ invinout_checknum: '1' });
  leave(1);
  store = new SaleEditorStore();
  store.addDetailItem(watch);
  await readStock(store);
  const refusal = vi.spyOn(AppAlert, 'alert').mockImplementation((_title, _text, buttons) => {
    buttons?.[0].onPress?.();
  });
  expect(await hasGoodsInStock(store)).toBe(true);
  leave(0);
  await readStock(store);
  expect(await hasGoodsInStock(store)).toBe(false);
  expect(refusal).toHaveBeenCalledOnce();
  // More have come, of which this till hasn't heard.
  leave(2);
  expect(await hasGoodsInStock(store)).toBe(true);
  refusal.mockRestore();
  await setParameters({ invinout_checknum: '0' });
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
