import { beforeAll, expect, test } from 'vitest';
import { openTestShop } from '../../../bill/testShop';
import type { Coupon } from '../Coupon';
import { CommonSelectCouponsStore } from './CommonSelectCouponsStore';

beforeAll(() => openTestShop());

test('coupons that the shop gives out are chosen with their numbers, and the choice can be reopened', async () => {
  const store = new CommonSelectCouponsStore();
  await store.reload();
  const titles = store.dataSource.map(({ title }) => title);
  expect(titles).toContain('满300减40');
  for (const other of ['扫码领20元', '开业满100减10', '上月满500减80', '新客满500减50']) {
    expect(titles).not.toContain(other);
  }

  const [first, second, third] = store.dataSource as Coupon[];
  store.setNum(first, 2);
  store.setNum(second, 3);
  store.setNum(third, 1);
  store.setNum(third, 0);
  expect(store.selectedNum).toBe(5);

  const reopened = new CommonSelectCouponsStore(store.choice);
  expect(reopened.choice.map(({ coupons, num }) => [coupons.id, num])).toEqual([
    [first.id, 2],
    [second.id, 3],
  ]);
  reopened.clearSel();
  expect([reopened.selectedNum, store.selectedNum]).toEqual([0, 5]);
});
