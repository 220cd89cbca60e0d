import { autorun } from 'mobx';
import { beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { ask, openTestShop, setParameters } from '../../../bill/testShop';
import { EventBus } from '../../../core/events/EventBus';
import { EventTypes } from '../../../core/events/EventTypes';
import { CouponApi } from '../CouponApi';
import { CouponsStore } from '../CouponsStore';
import { CardHoldersStore } from './CardHoldersStore';
import { type CouponCustomer, CouponCustomersStore } from './CouponCustomersStore';
import { couponCustomerOptions } from './couponCustomerFilters';

let couponId: number;

beforeAll(() => openTestShop());
beforeEach(() => {
  const terms = { title: '新客券', groupValueLimit: 0, execDto: { execType: 5, execNum: 20 } };
  const validity = { effectPeriodType: 1, receiveEffectPeriod: 30, receiveEffectPeriodUnit: 2 };
  const form = { ...terms, ...validity, bizType: 0, spuRange: 1, sendType: 1, shopIds: [-1] };
  couponId = ask('vx-rofa-saveCoup', form).val;
});

async function opened(id = couponId) {
  const store = new CouponCustomersStore(id);
  await store.reload();
  return store;
}

const listed = (haveCoupon: number, conditions: object = {}): CouponCustomer[] =>
  ask('vx-mdm-listCustForCouponV2', { couponId, haveCoupon, pageSize: 0, ...conditions }).rows;
const ids = (rows: CouponCustomer[]) => rows.map(({ id }) => id).sort();

test('the customers who are ticked get so many each, and are found under "sent" then', async () => {
  const store = await opened();
  const [first, second, third] = store.dataSource;
  for (const customer of [first, second, third, second]) store.ticked.toggle(customer);
  expect(store.selectedCusNum).toBe(2);
  let isTold = false;
  const tell = () => {
    isTold = true;
  };
  EventBus.on(EventTypes.COUPONS_TIMECARDS_REFRESH, tell);
  store.setGrantNum(3);
  await store.grantCoupons();
  EventBus.off(EventTypes.COUPONS_TIMECARDS_REFRESH, tell);
  expect(isTold).toBe(true);
  expect(store.selectedCusNum).toBe(0);

  store.changeTab(1);
  await store.reload();
  expect(store.dataSource.map(({ id, couponNum }) => [id, couponNum]).sort()).toEqual(
    [first, third].map(({ id }) => [id, 3]).sort(),
  );
  expect(store.hasCusNum).toBe(2);
});

test('all whom the query finds get it, loaded or not, except those taken out', async () => {
  const store = await opened();
  expect(store.isNoMoreData).toBe(false);
  store.ticked.toggleEverything(store.dataSource);
  const [first, second] = store.dataSource;
  const everybody = ids(listed(0));
  const unseen = everybody.find((id) => !store.rowsByKey.has(String(id))) as number;
  for (const customer of [first, second, { ...first, id: unseen }]) {
    store.ticked.toggle(customer);
  }
  // The one who isn't loaded may not be among them any more.
  expect(store.selectedCusNum).toBe(everybody.length - 2);
  await store.loadMore();
  expect(store.selectedCusNum).toBe(
    everybody.length - (store.rowsByKey.has(String(unseen)) ? 3 : 2),
  );
  await store.grantCoupons();
  expect(ids(listed(0))).toEqual([first.id, second.id, unseen].sort());
  expect(listed(1)).toHaveLength(everybody.length - 3);
});

test('select-all follows the filter as it stands when confirming, and ends with the tab', async () => {
  const store = await opened();
  store.ticked.toggleEverything(store.dataSource);
  const [{ name }] = store.dataSource;
  store.setSearchToken(name);
  store.slideFilterChanged({
    pointsLabel: { min: '0', max: '' },
    birthdayDate: { start: '2026-01-01' },
  });
  await store.reload();
  expect(store.getSelectedAllParams()).toMatchObject({
    selectPath: 'id',
    excludeIds: '',
    selectParam: {
      apiKey: 'vx-mdm-listCustForCouponV2',
      jsonParam: { couponId, searchToken: name, haveCoupon: 0, scoreGte: 0 },
    },
  });
  await store.grantCoupons();
  expect(listed(1).every((customer) => customer.name.includes(name))).toBe(true);
  expect(listed(1).length).toBeGreaterThan(0);

  store.ticked.toggleEverything(store.dataSource);
  store.changeTab(1);
  expect(store).toMatchObject({ selectedCusNum: 0, slideFilterParams: {} });
  expect(store.ticked.isAllMatching).toBe(false);
});

test('all who have the shop’s card get it, and nobody else does', async () => {
  const holders = ids(listed(0, { haveCard: 1 }));
  const store = await opened();
  store.slideFilterChanged({ haveCard: [1] });
  await store.reload();
  store.ticked.toggleEverything(store.dataSource);
  await store.grantCoupons();
  expect([ids(listed(1)), holders.length < listed(0).length]).toEqual([holders, true]);
});

test('who presses before the new search is listed learns and reaches whom it finds', async () => {
  const store = await opened();
  const [{ name }] = store.dataSource;
  store.ticked.toggleEverything(store.dataSource);
  store.setSearchToken(name);
  const counting = store.countReceivers();
  store.reload();
  const receivers = await counting;
  const found = listed(0, { searchToken: name });
  expect(receivers.count).toBe(found.length);
  store.setSearchToken('');
  await store.grantCoupons(receivers);
  expect(ids(listed(1))).toEqual(ids(found));
});

test('who adds somebody after a lost answer gives nobody his coupon twice', async () => {
  const store = await opened();
  const [first, second] = store.dataSource;
  store.ticked.toggle(first);
  const send = CouponApi.grantCoupons;
  vi.spyOn(CouponApi, 'grantCoupons').mockImplementationOnce(async (params) => {
    await send(params);
    throw new Error('断网');
  });
  await expect(store.grantCoupons()).rejects.toThrow('断网');
  store.ticked.toggle(second);
  await expect(store.grantCoupons()).rejects.toThrow('刚才的优惠券已发放');
  expect(store.selectedCusNum).toBe(0);
  expect(store.dataSource.map(({ id }) => id)).not.toContain(first.id);
  store.ticked.toggle(second);
  await store.grantCoupons();
  expect(listed(1).map(({ couponNum }) => couponNum)).toEqual([1, 1]);
});

test('each level finds its own, and the panel has “all” by itself', async () => {
  const levels = await couponCustomerOptions.rank();
  const store = await opened();
  let found = 0;
  for (const { key } of levels) {
    store.slideFilterChanged({ rank: key });
    await store.reload();
    found += store.notCusNum;
  }
  expect(found).toBe(listed(0).length);
});

test('a filter that is cleared again holds no longer', async () => {
  const store = await opened();
  store.slideFilterChanged({
    unConsumeDaysGte: '30',
    rank: 1,
    balanceLabel: { min: '5', max: '9' },
  });
  expect(store.slideFilterParams).toEqual({
    unConsumeDaysGte: 30,
    rank: 1,
    balanceGte: 5,
    balanceLte: 9,
  });
  store.slideFilterChanged({ unConsumeDaysGte: '', rank: undefined, balanceLabel: undefined });
  expect(store.slideFilterParams).toEqual({});
});

test('unticking everybody empties the choice; a tick draws one row again', async () => {
  const store = await opened();
  const [first, second] = store.dataSource;
  let draws = 0;
  const stop = autorun(() => {
    draws += 1;
    store.ticked.has(first);
  });
  store.ticked.toggle(second);
  expect(draws).toBe(1);
  store.ticked.toggle(first);
  expect(draws).toBe(2);
  stop();
  store.ticked.toggleEverything(store.dataSource);
  expect(store.ticked.isEverything).toBe(true);
  store.ticked.toggleEverything(store.dataSource);
  expect(store.selectedCusNum).toBe(0);
});

test('where coupons are for members, only those with a card are offered and reached', async () => {
  await setParameters({ rofa_coupon_owner_mode: '0' });
  const holders = ids(listed(0, { haveCard: 1 }));
  const store = await opened();
  expect(store.notCusNum).toBe(holders.length);
  store.ticked.toggleEverything(store.dataSource);
  if (holders.length) await store.grantCoupons();
  expect(ids(listed(1))).toEqual(holders);
  await setParameters({ rofa_coupon_owner_mode: '1' });
});

test('a coupon that is being made goes to whoever was chosen for it', async () => {
  const coupons = new CouponsStore();
  coupons.updateCouponsDetail({
    name: '新券',
    useThreshold: '200',
    discountAmount: '30',
    after: '9',
  });
  const store = await opened(0);
  store.ticked.toggleEverything(store.dataSource);
  const [first] = store.dataSource;
  store.ticked.toggle(first);
  coupons.setReceivers(store.receivers);
  couponId = await coupons.saveCoup();
  expect(ids(listed(0))).toEqual([first.id]);
});

test('members get a coupon by their cards', async () => {
  const store = new CardHoldersStore(couponId);
  await store.fetchCustomerList();
  const holders = store.vipDataSource.length;
  expect(holders).toBeGreaterThan(1);
  store.toggleAllVips();
  expect(store.selectedAll).toBe(true);
  await store.grantCoups(2);
  await store.fetchCustomerList();
  expect(store.vipDataSource).toEqual([]);
  expect(Object.keys(store.couponsHasGrantVipList)).toHaveLength(holders);
  expect(listed(1)).toHaveLength(holders);
});

test.each([false, true])(
  'who gets a new coupon is still chosen after a restart, all that match: %s',
  async (isAll) => {
    const first = await opened(0);
    const [one, other] = first.dataSource;
    if (isAll) first.ticked.setAllMatching(true);
    first.ticked.toggle(one);
    if (!isAll) first.ticked.toggle(other);
    const { chooser, ...kept } = JSON.parse(JSON.stringify({ ...first.receivers, chooser: 0 }));
    const again = new CouponCustomersStore(0);
    again.takeUp(kept, 2);
    await again.reload();
    const { chooser: _other, ...receivers } = again.receivers;
    const { chooser: _first, ...before } = first.receivers;
    expect([receivers, again.grantNum]).toEqual([before, 2]);
  },
);
