import { beforeAll, expect, test } from 'vitest';
import { testControl } from '../../../../server/core/testControl';
import { testCoupon } from '../../../../server/testCoupon';
import { localAdapter } from '../../../../server/testShop';
import { ask, openTestShop } from '../../../bill/testShop';
import { NetClient } from '../../../net/NetClient';
import { IssuanceRecordStore } from './IssuanceRecordStore';

beforeAll(async () => {
  await openTestShop();
  testControl.start(true);
  NetClient.setRequestConfig({ adapter: localAdapter });
});

test('all but two are cancelled, also those not loaded yet, and a lost answer changes nothing', async () => {
  const { val: couponId } = ask('vx-rofa-saveCoup', testCoupon(5));
  const [{ id: custId, userName }] = ask('vx-mdm-user-cust-list', {
    flag: 1,
    pageNo: 1,
    pageSize: 1,
  }).rows;
  ask('vx-rofa-grantCoupsV2', { list: [{ custId, couponId, num: 57 }] });
  const store = new IssuanceRecordStore(couponId);
  store.setBatch(true);
  await store.reload();
  expect(store.dataSource[0]).toMatchObject({ custName: userName, flag: 1 });
  const count = () => store.ticked.count(store.dataSource, store.total);
  expect([store.dataSource.length, store.total, count()]).toEqual([20, 57, 0]);

  store.ticked.toggleEverything(store.dataSource);
  const [first, second, third] = store.dataSource;
  for (const row of [first, second, third, third]) store.ticked.toggle(row);
  expect([count(), store.ticked.isEverything]).toEqual([55, false]);
  testControl.set('vx-rofa-couponGrant-cancel', { drop: 'after', times: 1 });
  await expect(store.cancelSelected()).rejects.toThrow();
  expect(await store.cancelSelected()).toBe(55);
  await store.reload();
  expect(store.dataSource.map(({ id }) => id)).toEqual([first.id, second.id]);

  store.setBatch(false);
  store.setFilter({ flags: ['-1'] });
  await store.reload();
  expect(store.total).toBe(55);

  // "All" of a search whose answer didn't come must not mean those on show before.
  testControl.set('vx-rofa-couponGrant-list', { refuse: '服务器忙', times: 1 });
  store.setSearchToken('另一位');
  await expect(store.reload()).rejects.toThrow('服务器忙');
  store.ticked.toggleEverything(store.dataSource);
  expect([store.dataSource, count()]).toEqual([[], 0]);
});
