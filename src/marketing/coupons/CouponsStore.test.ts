import '../../core/saving/watchChanges';
import dayjs from 'dayjs';
import { beforeAll, expect, test, vi } from 'vitest';
import { ask, openTestShop } from '../../bill/testShop';
import { FilterBarModel } from '../../components/filter/FilterBarModel';
import { CommonGoodsSelectionStore } from '../../goods/picker/CommonGoodsSelectionStore';
import { CouponEffect, CouponGoodsRange, CouponKind, CouponSending, PeriodUnit } from './Coupon';
import { CouponApi } from './CouponApi';
import type { CouponForm } from './CouponForm';
import { CouponListStore, CouponStates } from './CouponListStore';
import { CouponsStore } from './CouponsStore';

beforeAll(() => openTestShop());

const today = dayjs().format('YYYY-MM-DD');
const offer = { name: '满200减30', useThreshold: '200', discountAmount: '30', after: '30' };

function newCoupon(changes: Partial<CouponForm>, opening = {}) {
  const store = new CouponsStore(opening);
  store.updateCouponsDetail({ ...offer, ...changes });
  return store;
}

const customerId = (): number => ask('vx-mdm-listCustForCouponV2', { couponId: 0 }).rows[0].id;

async function saved(store: CouponsStore) {
  const couponsId = await store.saveCoup();
  const read = new CouponsStore({ couponsId });
  await read.fetchCouponsDetails();
  return read;
}

const discount = { execType: CouponEffect.discount };
const birthday = { couponsType: CouponKind.birthday };

test.each<[string, Partial<CouponForm>, object, { title?: string; [field: string]: unknown }]>([
  [
    'money off from an amount on, for days from receipt',
    {},
    {},
    {
      cardType: 1,
      groupValueLimit: 200,
      execDto: { execType: 5, execNum: 30 },
      effectPeriodType: 1,
      receiveEffectPeriod: 30,
      receiveEffectPeriodUnit: 2,
    },
  ],
  [
    'a discount from any amount on, for one day, in all shops',
    { type: 0, discountAmount: '8.5', useDate: 0, startTime: today, endTime: today, shopIds: [] },
    discount,
    {
      cardType: 0,
      groupValueLimit: 0,
      execDto: { execType: 1, execNum: 8.5 },
      effectPeriodType: 0,
      effectiveDate: `${today} 00:00:00`,
      expiresDate: `${today} 23:59:59`,
      shopIds: [-1],
    },
  ],
  [
    'claimed through a link',
    { sendType: CouponSending.claimed, totalQuantity: '100', getLimit: '2' },
    {},
    { sendType: 2, totalQuantity: 100, getLimit: 2 },
  ],
  [
    'for the month of a birthday',
    { effectPeriodType: 3, receiveEffectPeriodUnit: PeriodUnit.month, num: '2' },
    birthday,
    { bizType: 1, effectPeriodType: 3, receiveEffectPeriodUnit: 1, triggerTime: 5, num: 2 },
  ],
  [
    'for new customers, who know it by what it takes off',
    { name: '', useThreshold: '100', discountAmount: '20', after: '15' },
    { couponsType: CouponKind.newCustomer },
    { bizType: 2, title: '满100减20', receiveEffectPeriod: 15 },
  ],
])('%s is saved, and reads back as it was typed', async (_case, changes, opening, record) => {
  const read = await saved(newCoupon(changes, opening));
  expect(read.coupon).toMatchObject(record);
  expect(read.couponsDetail).toMatchObject({ ...changes, name: record.title ?? offer.name });
  expect(read.couponsDetail.shopIds).toHaveLength(changes.shopIds ? 0 : 1);
});

test('a list shows one state at a time, the newest first, and searches in it', async () => {
  const names = ['甲券', '乙券', '丙券'];
  const coupons: CouponsStore[] = [];
  for (const name of names) coupons.push(await saved(newCoupon({ name })));
  const list = new CouponListStore();
  const shown = async () => {
    await list.reload();
    return list.dataSource.map(({ title }) => title).filter((title) => names.includes(title));
  };
  expect(await shown()).toEqual(names.toReversed());
  await coupons[0].disableCoups();
  expect(await shown()).toEqual(['丙券', '乙券']);
  list.setSearchToken('乙');
  expect(await shown()).toEqual(['乙券']);
  list.showStates(CouponStates.stopped);
  expect(await shown()).toEqual(['甲券']);
});

test('a copy has the terms of the old one, today as its days, and nobody who gets it', async () => {
  const day = dayjs().add(9, 'day').format('YYYY-MM-DD');
  const days = { useDate: 0, startTime: day, endTime: day };
  const store = newCoupon(days);
  store.setReceivers({ customers: [{ id: customerId(), name: '' }], count: 1 });
  const copy = (await saved(store)).copy();
  expect(copy).toMatchObject({ couponsId: 0, receivers: { count: 0 }, dataHasEdit: false });
  const { name, useThreshold, discountAmount } = offer;
  const kept = { name, useThreshold, discountAmount, useDate: 0 };
  expect(copy.couponsDetail).toMatchObject({ ...kept, startTime: today, endTime: today });
});

test('a copy is named by its own terms where the old one was', async () => {
  const first = newCoupon({ name: '' }, { couponsType: CouponKind.newCustomer });
  const copy = (await saved(first)).copy();
  copy.updateCouponsDetail({ discountAmount: '50', after: '7' });
  expect((await saved(copy)).coupon?.title).toBe('满200减50');
});

test('goods of a filter become a list, and a list that follows ends the filter', async () => {
  const [style] = ask('vx-syncdata', { table: 'dres_style', pageSize: 1 }).rows;
  const store = newCoupon({});
  const picker = new CommonGoodsSelectionStore({ enableClassMulti: true });
  const ofClass = { currentSelectedKey: String(style.classId), displayName: '' };
  picker.filterChanged(Object.assign(new FilterBarModel(), ofClass));
  const spuRangeParam = picker.getSelAllFilterParams();
  store.setGoods(CouponGoodsRange.part, { spuRangeParam });
  const found = (await saved(store)).couponsDetail.goods;
  expect(found.length).toBeGreaterThan(1);
  expect(found.map(({ spuId }) => spuId)).toContain(style.id);
  const listed = [{ spuId: style.id, spuName: style.name }];
  store.setGoods(CouponGoodsRange.part, { goods: listed });
  const read = await saved(store);
  expect(read.couponsDetail.goods).toEqual(listed);
  await read.addGoodsForCoupon(found);
  await read.fetchCouponsDetails();
  expect(read.couponsDetail.goods).toHaveLength(found.length);
});

test('customers chosen for it go with the way in which they would have got it', () => {
  const store = newCoupon({});
  store.setReceivers({ customers: [{ id: 1, name: '' }], selectAll: {}, count: 9 });
  store.choose('sendType', CouponSending.claimed);
  expect(store.receivers).toEqual({ customers: [], count: 0 });
  store.updateCouponsDetail({ totalQuantity: '9', getLimit: '3' });
  store.choose('sendType', CouponSending.byShop);
  expect(store.couponsDetail).toMatchObject({ totalQuantity: '', getLimit: '1' });
});

test.each([
  ['saved again', {}, undefined],
  ['changed first, which comes too late for it', { after: '31' }, '修改前的内容已保存'],
])(
  'a coupon whose saving went unanswered and that is %s is there once',
  async (name, changes, fault) => {
    const custId = customerId();
    const store = newCoupon({ name });
    store.setReceivers({ customers: [{ id: custId, name: '' }], count: 1 });
    const send = CouponApi.saveCoup;
    vi.spyOn(CouponApi, 'saveCoup').mockImplementationOnce(async (params) => {
      await send(params);
      throw new Error('断网');
    });
    await expect(store.saveCoup()).rejects.toThrow('断网');
    store.updateCouponsDetail(changes);
    for (const _press of [1, 2]) {
      const answer = await store.saveCoup().catch(({ message }) => message);
      if (fault) expect(answer).toContain(fault);
      else break;
    }
    const list = new CouponListStore();
    list.setSearchToken(name);
    await list.reload();
    expect(list.dataSource).toHaveLength(1);
    const couponId = list.dataSource[0].id;
    const { rows } = ask('vx-mdm-listCustForCouponV2', { couponId, haveCoupon: 1 });
    expect(rows).toEqual([expect.objectContaining({ id: custId, couponNum: 1 })]);
  },
);

test('a new one whose answer was lost is there after a restart, with its goods, and is one coupon', async () => {
  const [{ id: spuId, name }] = ask('vx-syncdata', { table: 'dres_style', pageSize: 1 }).rows;
  const goods = [{ spuId, spuName: name }];
  const terms = { name: '断电券', discountAmount: '8.5', goodsType: CouponGoodsRange.part, goods };
  const first = newCoupon(terms, discount);
  await first.draft?.open();
  const send = CouponApi.saveCoup;
  const lost = vi.spyOn(CouponApi, 'saveCoup').mockImplementationOnce(async (form) => {
    await send(form);
    throw new Error('没有网络');
  });
  await expect(first.saveCoup()).rejects.toThrow('没有网络');
  first.draft?.close(false);
  lost.mockRestore();

  const again = new CouponsStore(discount);
  expect(await again.draft?.open()).toBe(true);
  expect(again.couponsDetail).toMatchObject({ name: '断电券', goods });
  const id = await again.saveCoup();
  const list = new CouponListStore();
  list.setSearchToken('断电券');
  await list.reload();
  expect(list.dataSource).toMatchObject([{ id }]);
});
