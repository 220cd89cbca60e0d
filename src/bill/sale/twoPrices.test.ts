import { runInAction } from 'mobx';
import { beforeAll, beforeEach, expect, test, vi } from 'vitest';
import type { GoodsItem } from '../../db/GoodsItem';
import { GoodsSvc } from '../../db/GoodsSvc';
import { exchangeSale } from '../copyAs/exchangeGoods';
import type { LoadedBill } from '../editor/LoadedBill';
import { answerWith, ask, openTestShop, setParameters } from '../testShop';
import type { SaleEditorStore } from './SaleEditorStore';

let store: SaleEditorStore;
let shirt: GoodsItem;

beforeAll(async () => {
  store = await openTestShop();
  [shirt] = await GoodsSvc.fetchGoodsItemsWithParams({ limit: 1 });
  await setParameters({ rofa_sales_auto_favor_config: '', price_scale: '2' });
});

const onBill = () => store.detailItems.map(({ num, realPrice }) => [num, realPrice]);

/** Two good pieces and a faded one of the same colour and size. */
beforeEach(async () => {
  store.reset();
  await store.addDetailItem(shirt, 2);
  runInAction(() => {
    store.detailItems[0].realPrice = 100;
  });
  answerWith('只这');
  store.stashDetailItem(shirt);
  store.unconfirmedDetails.get(shirt.key)?.agreePrice(30);
  await store.commitGoodsItemsAsync();
});

async function pay() {
  await store.preparePayment();
  const { data } = await store.save();
  return Number(data.val);
}

test('each piece brings what was paid for it, and comes back once', async () => {
  const id = await pay();
  const bill = ask('vx-rofa-getBillFull', { id, isPend: 0 });
  const sold = (bill.details as { id: number; num: number }[]).map((line) => [line.id, line.num]);
  const [, params] = exchangeSale(bill, new Map(sold as [number, number][]));
  store.reset();
  await store.loadEditor(null, 'add', (params as { data: LoadedBill }).data);
  await vi.waitFor(() =>
    expect(onBill()).toEqual([
      [-2, 100],
      [-1, 30],
    ]),
  );
  const back = ask('vx-rofa-getBillFull', { id: await pay(), isPend: 0 });
  expect([back.main.totalMoney, back.details.map((line: { num: number }) => line.num)]).toEqual([
    -230,
    [-2, -1],
  ]);
});
