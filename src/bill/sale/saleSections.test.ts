import { reaction, runInAction } from 'mobx';
import { beforeAll, expect, test } from 'vitest';
import type { Activity } from '../../core/Activity';
import { GoodsItem } from '../../db/GoodsItem';
import { openTestShop, setParameters } from '../testShop';
import type { SaleEditorStore } from './SaleEditorStore';

let store: SaleEditorStore;

const act: Activity = { id: 7, actType: 0, actName: '', spuRange: 1 };
const goods = (spuID: number, sizeID = 1) =>
  new GoodsItem({ spuID, tenantSpuId: spuID, colorID: 1, sizeID, price1: 99 });
const answer = (reachedAct: boolean) =>
  runInAction(() => {
    store.promotions.matchActs = [{ ...act, reachedAct }];
  });

beforeAll(async () => {
  store = await openTestShop();
  await setParameters({ rofa_return_price_mode: '0' });
  runInAction(() => {
    store.promotions.acts = { ...store.promotions.acts, common: [act] };
    store.addDetailItem(goods(1));
    store.addDetailItem(goods(2));
  });
  answer(false);
});

test.each<[string, 0 | 1, () => unknown]>([
  ['one more piece changes its own line only', 0, () => store.addDetailItem(goods(1))],
  ['an answer that says the same changes nothing', 0, () => answer(false)],
  ['the head of an activity says that the bill reaches it', 1, () => answer(true)],
  ['a switched-off activity favours no line', 1, () => store.promotions.switch(act, false)],
  ['another size has a line of its own', 1, () => store.addDetailItem(goods(1, 2))],
  ['returned goods stand apart', 1, () => store.addDetailItem(goods(2), -1)],
  ['goods can go', 1, () => store.deleteSPUItem(2)],
])('%s', (_reason, times, change) => {
  const drawn = { lines: 0, styles: 0 };
  const stops = [
    reaction(
      () => store.saleSections,
      () => (drawn.lines += 1),
    ),
    reaction(
      () => store.saleSpuSections,
      () => (drawn.styles += 1),
    ),
  ];
  runInAction(change);
  for (const stop of stops) stop();
  expect(drawn).toEqual({ lines: times, styles: times });
});
