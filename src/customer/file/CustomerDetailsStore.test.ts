/*
 * Checks the customer page's store, its portrait store and the balance lines against a test shop
 * that is opened once, before the first test. Typically a test saves its own customer through
 * `add`, changes something in the shop with `ask`, and emits the event that tells an open page to
 * read again. Those reads run in the background, so the new figure is polled for and not expected
 * at once. The shop and the device settings are shared by the tests, so the mobile numbers differ
 * from one to the next.
 */
import { runInAction } from 'mobx';
import { beforeAll, expect, onTestFinished, test, vi } from 'vitest';
import { SaleEditorStore } from '../../bill/sale/SaleEditorStore';
import { ask, openTestShop, setParameters } from '../../bill/testShop';
import { EventBus } from '../../core/events/EventBus';
import { EventTypes } from '../../core/events/EventTypes';
import { loadAgain } from '../../core/loading/loadAgain';
import { LocalEventKeys, LocalSettings } from '../../core/parameters/LocalSettings';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { stores } from '../../core/stores';
import { KZError } from '../../net/KZError';
import { NetErrorType } from '../../net/NetErrorType';
import { CustomerApiSvc } from '../CustomerApiSvc';
import { CustomerPortraitStore } from '../portrait/CustomerPortraitStore';
import { ProfileCustomer } from '../portrait/ProfileCustomer';
import { balanceLines } from './balanceLines';
import { CustomerDetailsStore } from './CustomerDetailsStore';
import { CustomerFileSvc } from './CustomerFileSvc';

beforeAll(() => openTestShop());

/**
 * Saves a customer and gives his new id, which the stores take as custId. It needs the opened
 * shop, so it can be called only once beforeAll has run.
 */
const add = (userCust: object) =>
  ask('vx-mdm-saveCustomer', { userCust, address: { detailAddr: '文三路' } }).val as number;

test('a new customer’s page has his sizes, no last purchase, and follows changes', async () => {
  const store = new CustomerDetailsStore(
    add({ userName: '林一', mobile: '13700880011', vipFlag: 1, bodyHeight: 168, discount: 0.85 }),
  );
  // addObs gives the function that ends the listening. Without the call to it at the end, this
  // store would go on answering events that later tests emit.
  const stop = store.addObs();
  await store.load();
  const shown = new Map(store.basicInfo.map(({ title, val }) => [title, val]));
  expect(shown.get('身高')).toBe('168cm');
  expect(shown.get('折扣')).toBe('85%');
  expect(store.lastPurchase).toBe('--');

  // The name is changed in the shop directly, so the store keeps the former one until
  // SYNC_CUSTOMER makes it read the record again.
  ask('vx-mdm-saveCustomer', { userCust: { id: store.custId, userName: '林一一' } });
  EventBus.emit(EventTypes.SYNC_CUSTOMER);
  await expect.poll(() => store.custItem?.userCust.userName).toBe('林一一');
  stop();
});

test('what a customer had on her phone alone counts on her open page once both are one', async () => {
  const mobile = '13700880031';
  const store = new CustomerDetailsStore(add({ userName: '林合', vipFlag: 1 }));
  const phone = add({ userName: '137****0031', mobile, vipFlag: 1 });
  // 50 points here and 259 on the phone's record make 50 + 259 = 309 once both are one.
  ask('vx-mdm-saveScoreChange', { traderId: store.custId, score: 50 });
  ask('vx-mdm-saveScoreChange', { traderId: phone, score: 259 });
  const stop = store.addObs();
  await store.load();
  // Waiting for 50 first shows that the 309 below comes from the reading after the event and not
  // from the first one.
  await expect.poll(() => store.custBSItem?.score).toBe(50);
  const form = { custId: store.custId, mobile };
  // The first call is refused, and the message of its error is the question; the second call sends
  // that text back as consent.
  const question = await CustomerApiSvc.updateMobile(form).catch((error: KZError) => error.message);
  await CustomerApiSvc.updateMobile({ ...form, consent: question });
  EventBus.emit(EventTypes.SYNC_CUSTOMER);
  await expect.poll(() => store.custBSItem?.score).toBe(309);
  stop();
});

// The rows hold functions that open a page, because this table is built before beforeAll has
// opened the shop. The customers are added only when the test runs.
test.each([
  ['page', () => new CustomerDetailsStore(add({ userName: '林走', mobile: '13700880020' }))],
  ['profile', () => new ProfileCustomer(add({ userName: '林去', mobile: '13700880021' }))],
])('nobody asks for a customer whose %s was left when he was deleted', async (_page, open) => {
  const page = open();
  const stop = page.addObs();
  const gone = new KZError(NetErrorType.BusinessError, '客户已删除');
  const read = vi.spyOn(CustomerFileSvc, 'load').mockRejectedValue(gone);
  onTestFinished(() => read.mockRestore());
  EventBus.emit(EventTypes.SYNC_CUSTOMER);
  // The reading has to fail while the page is still open, so that there is a failed read to
  // repeat. After stop(), loadAgain must pass without a second call of the service.
  await expect.poll(() => read.mock.settledResults[0]?.type).toBe('rejected');
  stop();
  await loadAgain();
  expect(read).toHaveBeenCalledTimes(1);
});

test('a deposit that a customer leaves for an order is on his page at once', async () => {
  const store = new CustomerDetailsStore(add({ userName: '林定', mobile: '13700880019' }));
  const stop = store.addObs();
  await store.load();
  const [sku] = ask('vx-syncdata', { table: 'dres_style_detail', pageSize: 1 }).rows;
  const { tenantSpuId, colorId, sizeId } = sku;
  const line = { tenantSpuId, colorId, sizeId, num: 1, price: 90, realPrice: 90, money: 90 };
  const [{ id: accountId }] = stores.accountsStore.availableAccounts;
  const deposit = { typeId: 1, accountId, money: 30, payFlag: 1, tallyType: 1 };
  const main = { hashKey: 'deposit', compId: store.custId, totalMoney: 90 };
  const form = { isPend: 0, main, details: [line], payways: [deposit], fin: {} };
  // An order of 90 with 30 paid down, so realBalance has to become 30. SYNC_SALE_ORDER isn't in
  // the store's own list of events; it reaches the store through onMoneyMoved.
  ask('vx-rofa-saveSaleOrder', form);
  EventBus.emit(EventTypes.SYNC_SALE_ORDER);
  await expect.poll(() => store.custBSItem?.realBalance).toBe(30);
  stop();
});

test('a customer who is no member has no points; times cards go with their setting', async () => {
  const store = new CustomerDetailsStore(add({ userName: '林二', mobile: '13700880012' }));
  await store.load();
  const keys = () => store.sumBarItems.map(({ key }) => key);
  expect(keys()).toEqual(['balance', 'coupons', 'timesCard']);
  await setParameters({ rofa_times_card_enabled: '0' });
  expect(keys()).toEqual(['balance', 'coupons']);
});

test('a customer who is no member is told the points that he can pay with', async () => {
  const traderId = add({ userName: '林散' });
  // He has no vipFlag but 120 points, so the score decides in hasPoints. Until the figures are
  // read the first item is the balance, hence the poll below.
  ask('vx-mdm-saveScoreChange', { traderId, score: 120 });
  const editor = new SaleEditorStore();
  await editor.buyer.choose({ id: traderId, name: '林散' });
  const store = new CustomerDetailsStore(traderId);
  await store.load();
  await expect.poll(() => store.sumBarItems[0]).toMatchObject({ key: 'score', value: '120' });
  expect(Number(editor.customer?.score)).toBe(120);
});

test('a customer opens on what he bought, or on his record where the device says so', async () => {
  const { CUSTOMER_DETAIL_ENTRY } = LocalEventKeys;
  // The constructor sends no request, so the id needn't belong to a customer.
  expect(new CustomerDetailsStore(1).activeQueryTab).toBe('custPortrait');
  await LocalSettings.setLocalSettingByKey(CUSTOMER_DETAIL_ENTRY, '0');
  expect(new CustomerDetailsStore(1).activeQueryTab).toBe('basic');
  await LocalSettings.setLocalSettingByKey(CUSTOMER_DETAIL_ENTRY, '1');
  // Without the right the portrait tab isn't in the list, and the store falls back to index 0. The
  // tab is worked out on access, so it has to be read before the mock is restored.
  const mayNot = vi.spyOn(PermissionSvc, 'hasPermission').mockReturnValue(false);
  expect(new CustomerDetailsStore(1).activeQueryTab).toBe('basic');
  mayNot.mockRestore();
});

// A row holds its name, whether debts are kept apart, the balances and the expected lines. A
// negative figure loses its sign and gets another title: -40 is a debt of 40. orderRestMoney is
// taken off the balance: 100 - 200 = -100, so that row expects a debt of 100. One purse without
// gift money needs no lines.
test.each([
  [
    'one purse with gift money',
    false,
    { balance: 30, giftBalance: 5 },
    ['本金 ¥30.00', '赠送 ¥5.00'],
  ],
  [
    'debts apart, no gift money',
    true,
    { balance: -9, storedBalance: 30 },
    ['欠款 ¥9.00', '储值余额 ¥30.00'],
  ],
  [
    'a debt in one purse with gift money',
    false,
    { balance: -40, giftBalance: -5 },
    ['欠款 ¥40.00', '多用赠金 ¥5.00'],
  ],
  [
    'a debt beside the deposit of an order',
    false,
    { balance: 100, orderRestMoney: 200, giftBalance: 5 },
    ['欠款 ¥100.00', '赠送 ¥5.00'],
  ],
  [
    'debts apart, with gift money',
    true,
    { storedBalance: 30, giftBalance: 5 },
    ['往来余额 ¥0.00', '本金 ¥30.00', '赠送 ¥5.00'],
  ],
  ['one purse without gift money', false, { balance: 30 }, []],
] as [string, boolean, object, string[]][])('%s', (_name, isApart, balances, lines) => {
  const shown = balanceLines(balances, isApart).map(({ title, value }) => `${title} ${value}`);
  expect(shown).toEqual(lines);
});

test('nine colours make seven slices, and a shop without sales no chart', async () => {
  const store = new CustomerPortraitStore(add({ userName: '林三', mobile: '13700880013' }));
  await store.load();
  expect(store.consumptionTrendChatData).toBeUndefined();
  expect(store.consumptionPrefChatData).toBeUndefined();
  expect(store.sumItems.at(-1)?.val).toBe('--');
  // The counts 9 to 4 keep six slices of their own; 3 + 2 + 1 = 6 goes into the last one, which
  // makes seven.
  const colorPreference = [9, 8, 7, 6, 5, 4, 3, 2, 1].map((count) => ({ name: `${count}`, count }));
  runInAction(() => {
    store.customerPortraitData = {
      ...(store.customerPortraitData as NonNullable<typeof store.customerPortraitData>),
      preferences: { ...store.customerPortraitData?.preferences, colorPreference } as never,
    };
  });
  expect(store.slices).toHaveLength(7);
  expect(store.slices.at(-1)).toEqual({ name: '其他', value: 6 });
});

test('after a failed load the former shop stays chosen with its figures', async () => {
  runInAction(() => {
    stores.commonStore.shops = [{ id: 11, name: '人民路店' }] as typeof stores.commonStore.shops;
  });
  const store = new CustomerPortraitStore(add({ userName: '林四', mobile: '13700880014' }));
  // The list has one shop and index 1 is that shop, so index 0 is a choice that stands before the
  // shops.
  await store.load(1);
  const { shopName } = store;
  expect(shopName).toBe('人民路店');
  const { custId } = store;
  // An id of -1 makes the next reading fail; the real one is put back at the end.
  Object.assign(store, { custId: -1 });
  await expect(store.load(0)).rejects.toThrow();
  expect(store.shopName).toBe(shopName);
  Object.assign(store, { custId });
});
