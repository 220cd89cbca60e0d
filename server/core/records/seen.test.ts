import { afterAll, beforeAll, expect, test } from 'vitest';
import { BillRecordType } from '../../../src/bill/BillRecordType';
import { CHANGED_MEANWHILE } from '../../../src/net/changedMeanwhile';
import { methods } from '../../methods';
import { closeTestShop, logIn, openTestShop } from '../../testShop';
import type { Form } from '../people/session';

beforeAll(() => openTestShop({ sales: 0 }));
afterAll(closeTestShop);

const styleOf = (id: number) => logIn().ask('vx-dres-fetchGoodsDetails', { id });

// The platform of the suppliers knows no records of the shop.
const changing = Object.keys(methods).filter(
  (name) => methods[name].isAllowed && !name.startsWith('vx-mp-'),
);

test('whatever can change a record is refused for one that was changed meanwhile', () => {
  const boss = logIn();
  const [{ id }] = boss.ask('vx-dres-spu-list').rows;
  const { ver } = styleOf(id);
  boss.ask('vx-dres-saveGoods', { id, spuCommonDto: { name: '改名' } });
  const outdated = { id, ver };
  const form = { relBillId: id, relBillVer: ver };
  for (const sent of [outdated, { main: outdated }, { main: form }, { seen: [outdated] }]) {
    const passing = changing.filter((name) => {
      const { code, msg } = boss.post(name, { hashKey: 'x', ...sent });
      // Who may stop an activity depends on the activity, and this isn't one.
      return code !== CHANGED_MEANWHILE && msg !== '数据不存在或已被删除';
    });
    expect(passing).toEqual([]);
  }
  expect(styleOf(id).spuCommonDto.name).toBe('改名');
});

test('a repeated save gets its answer, though it made the record another one itself', () => {
  const { ask } = logIn();
  const [{ id }] = ask('vx-dres-spu-list').rows;
  const form = { id, ver: styleOf(id).ver, hashKey: 'lost', spuCommonDto: { name: '再改' } };
  const first = ask('vx-dres-saveGoods', form);
  expect(first.ver).toBeGreaterThan(form.ver);
  expect(ask('vx-dres-saveGoods', form)).toEqual(first);
});

test('who has a customer, goods or an order open isn’t refused for what follows from others', () => {
  const { ask } = logIn();
  const [{ id: compId }] = ask('vx-mdm-user-cust-list').rows;
  // Only this shop knows it, until the other one gets some.
  const { val: tenantSpuId } = ask('vx-dres-saveGoods', { spuCommonDto: { name: '新款' } });
  const { spuBarcodes } = styleOf(tenantSpuId);
  const { colorId, sizeId } = spuBarcodes[0];
  const line = { tenantSpuId, colorId, sizeId, num: 2, price: 50, realPrice: 50, money: 100 };
  const bill = (main: Form) => ({
    main: { hashKey: JSON.stringify(main), compId, totalMoney: 100, ...main },
    details: [line],
    payways: [],
  });
  const { val: order } = ask('vx-rofa-saveSaleOrder', bill({}));
  const versions = () => [
    ask('vx-mdm-user-cust-getFullDtoById', { id: compId }).userCust.ver,
    styleOf(tenantSpuId).ver,
    ask('vx-rofa-loadOrderDetails', { id: order }).main.ver,
  ];
  const before = versions();
  const { details } = ask('vx-rofa-loadUnDeliveryData', { id: order });
  const delivery = bill({
    srcType: BillRecordType.OrderBill,
    relBillId: order,
    relBillVer: before[2],
  });
  delivery.details = details.map(({ relBillDetId }: Form) => ({ ...line, relBillDetId }));
  ask('vx-rofa-saveBill', delivery);
  const billDetails = [{ tenantSpuId, colorId, sizeId, commitNum: 1 }];
  ask('vx-rofa-saveTransfersBill', { otherShopId: 12, billDetails });
  expect(versions()).toEqual(before);
});
