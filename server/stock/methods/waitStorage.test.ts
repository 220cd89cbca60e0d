/*
 * Follows one purchase order through the list of goods still awaited: ordered, partly delivered,
 * then closed, with the list's sums compared at each stage.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import type { Form } from '../../core/people/session';
import { closeTestShop, logIn, openTestShop } from '../../testShop';

let boss: ReturnType<typeof logIn>;
/**
 * Counts the saves, so that each bill gets a `hashKey` of its own and is not taken for a repeat.
 */
let key = 0;

beforeAll(() => {
  openTestShop();
  boss = logIn();
});
afterAll(closeTestShop);

test('what was ordered waits, less what has come, until nobody waits any more', () => {
  const [style] = boss.ask('vx-dres-spu-list', { pageSize: 1 }).rows;
  const [colorId] = String(style.colorIds).split(',').map(Number);
  const [sizeId] = String(style.sizeIds).split(',').map(Number);
  const sku = { tenantSpuId: style.id, colorId, sizeId };
  // `fields` and `ofLine` are spread last, so a caller can add to or override the bill's head and
  // its line.
  const save = (method: string, num: number, fields: Form = {}, ofLine: Form = {}) => {
    key += 1;
    const price = { price: 10, realPrice: 10, money: 10 * num };
    return boss.ask(method, {
      isPend: 0,
      main: {
        hashKey: `wait ${key}`,
        shopId: 11,
        compId: style.suppId,
        totalMoney: 10 * num,
        totalNum: num,
        ...fields,
      },
      details: [{ ...sku, num, ...price, ...ofLine }],
      payways: [],
      fin: { balance: 0 },
    }).val;
  };
  const found = (form: Form = {}) =>
    boss.ask('vx-rofa-waitStorageGoods', { searchToken: style.code, ...form });

  // The shop may have other goods waiting, so later sums are measured against this one.
  const before = found().sum;
  const order = save('vx-rofa-savePurchaseOrder', 10);
  const { main, details } = boss.ask('vx-rofa-loadPurchaseUnDeliveryData', { id: order });
  // Delivers 4 of the 10, tied to the order by its id, version and line. The ordered total stays
  // 10 and 6 remain to come.
  save(
    'vx-rofa-savePurchaseBill',
    4,
    { srcType: 2, relBillId: order, relBillVer: main.ver },
    { relBillDetId: details[0].id },
  );
  const { rows, sum } = found();
  expect([sum.totalNum - before.totalNum, sum.unDeliverNum - before.unDeliverNum]).toEqual([10, 6]);
  const supplier = rows.find(({ id }: Form) => id === style.suppId);
  expect(supplier.provider).toBeTruthy();
  expect(found({ searchToken: supplier.provider }).rows).toHaveLength(1);
  // Closing the order takes the missing 6 off the list too, which brings the sums back to the
  // start.
  boss.ask('vx-rofa-purchaseOrderDone', { id: order });
  expect(found().sum).toEqual(before);
});
