import { autorun } from 'mobx';
import { beforeAll, expect, test } from 'vitest';
import { testControl } from '../../../../server/core/testControl';
import { testCoupon } from '../../../../server/testCoupon';
import { localAdapter } from '../../../../server/testShop';
import { ask, openTestShop } from '../../../bill/testShop';
import { NetClient } from '../../../net/NetClient';
import type { Coupon } from '../Coupon';
import { SendCoupsStore } from '../giving/SendCoupsStore';
import { CustomerCouponsStore } from './CustomerCouponsStore';

let custId: number;

beforeAll(async () => {
  await openTestShop();
  testControl.start(true);
  NetClient.setRequestConfig({ adapter: localAdapter });
  custId = ask('vx-mdm-user-cust-list', { flag: 1, pageNo: 1, pageSize: 1 }).rows[0].id;
});

function newKind(title: string): number {
  return ask('vx-rofa-saveCoup', testCoupon(20, { title, groupValueLimit: 100 })).val;
}

const titled = (store: SendCoupsStore, title: string) =>
  store.dataSource.find((coupon) => coupon.title === title) as Coupon;

test('two and three coupons, one kind made on the way, are five at once, also after a lost answer', async () => {
  const held = new CustomerCouponsStore(custId);
  await held.activeList.reload();
  await held.loadCounts();
  const before = held.counts['1'] ?? 0;
  newKind('先有的券');
  const store = new SendCoupsStore();
  await store.reload();
  store.setNum(titled(store, '先有的券'), 2);
  await store.takeNew(newKind('途中新增的券'), 3);
  expect(store.selectItems.map(({ title, num }) => [title, num])).toEqual([
    ['先有的券', 2],
    ['途中新增的券', 3],
  ]);
  const ids = store.dataSource.map(({ id }) => id);
  expect(new Set(ids).size).toBe(ids.length);

  testControl.set('vx-rofa-grantCoupsV2', { drop: 'after', times: 1 });
  await expect(store.send(custId)).rejects.toThrow();
  await store.send(custId);
  await held.reload();
  await held.loadCounts();
  expect(held.counts['1']).toBe(before + 5);
  expect(held.activeList.total).toBe(before + 5);

  ask('vx-rofa-deleteCoupon', { id: held.activeList.dataSource[0].id });
  await held.reload();
  expect(held.activeList.total).toBe(before + 4);
});

test('a coupon that was stopped while it was being chosen goes, and the rest of the choice stays', async () => {
  const [first, second] = [newKind('留下的券'), newKind('停用的券')];
  const store = new SendCoupsStore();
  autorun(() => store.selectItems);
  await store.reload();
  store.setNum({ id: first }, 2);
  store.setNum({ id: second }, 1);
  await store.reload();
  expect(await store.findEnded()).toEqual([]);
  ask('vx-rofa-coupon-disable', { ids: String(second) });
  const ended = await store.findEnded();
  expect(ended.map(({ title }) => title)).toEqual(['停用的券']);
  store.remove(ended);
  expect([store.totalNum, titled(store, '停用的券')]).toEqual([2, undefined]);
});

test('a tab whose first page failed is read when it is shown again', async () => {
  const store = new CustomerCouponsStore(custId);
  await store.show(1);
  testControl.set('vx-rofa-getListBuyerCouponsForSeller', { refuse: '服务器忙', times: 1 });
  await expect(store.activeList.reload()).rejects.toThrow('服务器忙');
  expect(store.activeList.hasFailed).toBe(true);
  await store.show(0);
  await store.show(1);
  expect(store.activeList.hasFailed).toBe(false);
});
