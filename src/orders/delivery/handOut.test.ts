import { beforeAll, beforeEach, expect, test } from 'vitest';
import { row } from '../../../server/core/records/db';
import { update } from '../../../server/core/records/record';
import { testControl } from '../../../server/core/testControl';
import type { Sku } from '../../../server/stock/openGoods';
import { localAdapter } from '../../../server/testShop';
import { BillRecordType } from '../../bill/BillRecordType';
import { SaleBillDetailsStore } from '../../bill/details/SaleBillDetailsStore';
import { ask, openTestShop } from '../../bill/testShop';
import { stores } from '../../core/stores';
import { NetClient } from '../../net/NetClient';
import { SaleBillDeliveryStore } from './SaleBillDeliveryStore';

let skus: Sku[];
let saves = 0;

beforeAll(async () => {
  await openTestShop();
  testControl.start(true);
  NetClient.setRequestConfig({ adapter: localAdapter });
  skus = ask('vx-syncdata', { table: 'dres_style_detail', pageSize: 2 }).rows;
});
beforeEach(() => testControl.reset());

/** Sells so many of two kinds of goods at 100 each, or takes them back. */
function save(nums: number[], main: object = {}, lines: object[] = []): number {
  saves += 1;
  const details = nums.map((num, index) => {
    const { tenantSpuId, colorId, sizeId } = skus[index];
    const goods = { tenantSpuId, colorId, sizeId, num, price: 100, realPrice: 100 };
    return { ...goods, money: num * 100, ...lines[index] };
  });
  const money = details.reduce((sum, line) => sum + line.money, 0);
  const accountId = stores.accountsStore.availableAccounts[0].id;
  const { shopId } = stores.commonStore;
  return ask('vx-rofa-saveBill', {
    isPend: 0,
    details,
    payways: [{ typeId: 1, accountId, money, payFlag: 1, tallyType: 1 }],
    main: { hashKey: `hand out ${saves}`, shopId, compId: 0, totalMoney: money, ...main },
  }).val;
}

const full = (id: number) => ask('vx-rofa-getBillFull', { id, isPend: 0 });
const left = (id: number) => full(id).goodsToHandOut.map(({ num }: { num: number }) => num);
const giveBack = (id: number, num: number) =>
  save([-num], { srcType: BillRecordType.SaleReturnBill, relBillId: id }, [
    { relBillDetId: full(id).details[0].id },
  ]);

async function openPage(id: number) {
  const page = new SaleBillDeliveryStore(id);
  await page.load();
  const count = (...nums: number[]) => {
    const all = page.billGoodsDetailInfo.flatMap((item) => item.skus.map((sku) => ({ item, sku })));
    nums.forEach((num, index) => {
      page.setNum(all[index].item, all[index].sku, num);
    });
  };
  return { page, count };
}

const isOffered = async (id: number) => {
  const details = new SaleBillDetailsStore(id);
  await details.load();
  return details.navOptions.includes('handOut');
};

test('a customer takes his goods along in parts, from two devices, and stock and money stay', async () => {
  const id = save([5, 2]);
  const booked = () => row('SELECT count(*) flows, sum(num) num, max(id) newest FROM flow');
  const before = booked();
  const here = await openPage(id);
  const there = await openPage(id);
  expect(() => here.count(6)).toThrow('可发货的最大数量');
  here.count(2, 2);
  await here.page.save();
  expect(left(id)).toEqual([3]);

  // The other one saw all of them: he looks again, and his count is what can still go out.
  there.count(4, 1);
  await expect(there.page.save()).rejects.toThrow();
  expect(left(id)).toEqual([3]);
  expect(there.page.totalNum).toBe(3);
  await there.page.save();
  expect(left(id)).toEqual([]);
  expect(await isOffered(id)).toBe(false);
  expect(booked()).toEqual(before);
});

test('what comes back, or isn’t sold any more, can’t be handed out', async () => {
  const id = save([5]);
  const { page, count } = await openPage(id);
  count(2);
  await page.save();
  const back = giveBack(id, 2);
  expect(left(id)).toEqual([1]);
  const goods = full(id).goodsToHandOut.map((sku: Sku) => ({ ...sku, num: 2 }));
  expect(() => ask('vx-rofa-salesbill-handOut', { id, goods })).toThrow('超过未发数量');
  const half = [{ ...goods[0], num: -1 }];
  expect(() => ask('vx-rofa-salesbill-handOut', { id, goods: half })).toThrow('请输入发货数量');

  ask('vx-rofa-cancellationBill', { id: back });
  expect(left(id)).toEqual([3]);
  // Its lines are new ones, and what has gone out has gone out.
  save([4], { id, ver: full(id).main.ver });
  expect(left(id)).toEqual([2]);
  ask('vx-rofa-cancellationBill', { id });
  expect(left(id)).toEqual([]);
  expect(await isOffered(id)).toBe(false);
});

test.each([
  ['a parcel', { logisFlag: 1 }],
  ['the delivery of an order', { srcType: BillRecordType.OrderBill }],
  ['a sale of another shop', { shopId: 12 }],
])('the goods of %s aren’t handed out here', async (_what, fields) => {
  const id = save([5]);
  const [sku] = full(id).goodsToHandOut;
  const { unitId, shopId, userId } = stores.commonStore;
  update('sale', id, fields, { unitId, shopId, userId, id: '', isBoss: true, origin: '' });
  expect(await isOffered(id)).toBe(false);
  expect(() => ask('vx-rofa-salesbill-handOut', { id, goods: [sku] })).toThrow();
});

test('pieces whose answer was lost go out once, and whoever comes back hears of them', async () => {
  const id = save([5]);
  const lose = () => testControl.set('vx-rofa-salesbill-handOut', { drop: 'after', times: 1 });
  const { page, count } = await openPage(id);
  count(1);
  lose();
  await expect(page.save()).rejects.toThrow('可能已经保存');
  await page.save();
  expect(left(id)).toEqual([4]);

  const next = await openPage(id);
  next.count(1);
  lose();
  await expect(next.page.save()).rejects.toThrow('可能已经保存');
  const later = await openPage(id);
  await expect(later.page.checkFormer()).rejects.toThrow('已保存成功');
  expect(left(id)).toEqual([3]);
});
