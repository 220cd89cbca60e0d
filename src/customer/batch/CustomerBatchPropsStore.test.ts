import { autorun } from 'mobx';
import { beforeAll, expect, test } from 'vitest';
import { ask, openTestShop } from '../../bill/testShop';
import { CustomerBatchPropsStore } from './CustomerBatchPropsStore';

beforeAll(() => openTestShop());

const customers = (query: object = {}) =>
  ask('vx-mdm-user-cust-list', { ...query, pageSize: 0 }).rows as {
    id: number;
    discount: number;
    rank: number;
  }[];

test('those who are ticked change, or all whom the list shows, and nobody else', async () => {
  const [first, second, ...others] = customers();
  const ticked = new CustomerBatchPropsStore({
    ids: `${first.id},${second.id}`,
    queryParam: {},
    totalCustNum: 99,
  });
  await expect(ticked.save()).rejects.toThrow('请选择');
  expect(
    ['0.5', '10000.5', '1', '10000'].map((text) => Boolean(ticked.discountFault(text))),
  ).toEqual([true, true, false, false]);
  autorun(() => ticked.serPropsData.size);
  ticked.setDiscount('88');
  expect(ticked.count).toBe(2);
  await ticked.save();
  const discounts = new Map(customers().map(({ id, discount }) => [id, discount]));
  expect([discounts.get(first.id), discounts.get(second.id)]).toEqual([0.88, 0.88]);
  expect(others.every(({ id, discount }) => discounts.get(id) === discount)).toBe(true);

  const { rank } = first;
  const listed = new CustomerBatchPropsStore({ queryParam: { rank }, totalCustNum: 1 });
  listed.set('staffIds', '陈静', '102');
  await listed.save();
  const owners = new Set(customers({ staffIds: 102 }).map(({ id }) => id));
  expect(customers({ rank }).every(({ id }) => owners.has(id))).toBe(true);
  expect(owners.size).toBeLessThan(customers().length);
});
