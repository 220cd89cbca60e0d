// @vitest-environment jsdom
import { beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { records, update } from '../../../server/core/records/record';
import { testControl } from '../../../server/core/testControl';
import { localAdapter } from '../../../server/testShop';
import { ask, openTestShop } from '../../bill/testShop';
import { DateUtl } from '../../core/numbers/DateUtl';
import { SaveKey } from '../../core/saving/SaveKey';
import { stores } from '../../core/stores';
import { NetClient } from '../../net/NetClient';
import { BillPrintSvc } from '../../print/BillPrintSvc';
import { ShopManageStore } from '../../staff/shops/ShopManageStore';
import { LogisShippingStore, PartialSubmitError } from './LogisShippingStore';
import { LogisticsApi } from './LogisticsApi';
import { LogisticsChooseStore } from './LogisticsChooseStore';
import { LogisticsImportStore } from './LogisticsImportStore';
import { LogisticsStore } from './LogisticsStore';
import { isValidLogisWeight } from './logisWeight';
import { ShippingSelectStore } from './ShippingSelectStore';
import { buildSubmitErrorDialogConfig, userErr } from './shippingErrors';
import { withoutSrcType5 } from './withoutSrcType5';

/**
 * Passed to records and update, which read and change the server's data directly instead of
 * through a request.
 */
const boss = { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' };
const SF = { id: 1, name: '顺丰速运' };
/**
 * The server refuses a parcel for this carrier with 暂停揽收, while one for SF goes through.
 */
const REFUSING = { id: 9, name: '停运演示快递' };
const RECEIVER = {
  contactName: '林女士',
  contactPhone: '13900000001',
  province: '浙江省',
  city: '杭州市',
  district: '西湖区',
  detailAddress: '文三路 90 号',
};
/**
 * Printing resolves at once without a device, so the tests see only what the store makes of its
 * outcome.
 */
const print = vi.spyOn(BillPrintSvc, 'printExpressInLoop').mockResolvedValue(undefined as never);

beforeAll(async () => {
  await openTestShop();
  // Requests are answered by a local adapter in the same process, which is why a test can change a
  // server record and then watch the client meet it.
  NetClient.setRequestConfig({ adapter: localAdapter });
  testControl.start(true);
  stores.shopManageStore = new ShopManageStore();
});

beforeEach(() => {
  print.mockClear();
  testControl.reset();
});

/**
 * Grows through the whole file and goes into hashKey, so no two sales made here have the same one.
 */
let count = 0;

/** Sales of one customer, ready to be sent; an exchange gives one piece for another. */
function sell(num: number, isExchange = false) {
  // The first row is what is sold, the second what comes back in an exchange.
  const [{ tenantSpuId, colorId, sizeId }, other] = ask('vx-syncdata', {
    table: 'dres_style_detail',
  }).rows;
  const [customer] = records('sc_user_cust', { flag: 1 }, boss);
  return Array.from({ length: num }, () => {
    count += 1;
    const line = { tenantSpuId, colorId, sizeId, num: 1, price: 10, realPrice: 10, money: 10 };
    // In an exchange the two lines cancel out, 1 and -1 pieces, 10 and -10 of money, hence the
    // totalMoney of 0 and no payways.
    const back = { ...line, sizeId: other.sizeId, colorId: other.colorId, num: -1, money: -10 };
    const totalMoney = isExchange ? 0 : 10;
    const main = { hashKey: `ship ${count}`, compId: customer.id, totalMoney };
    const account = stores.accountsStore.availableAccounts.find(({ chanId }) => chanId === 0);
    const payways = [{ typeId: 1, accountId: account?.id, money: 10, payFlag: 1, tallyType: 1 }];
    const form = {
      isPend: 0,
      main,
      details: isExchange ? [line, back] : [line],
      payways: isExchange ? [] : payways,
      fin: { balance: 0 },
    };
    const { val: billid, billNo } = ask('vx-rofa-saveBill', form);
    return { billid, billNo, dwid: customer.id, dwname: customer.userName, totalnum: 1 };
  });
}

/**
 * All bills from sell belong to one customer, so setting receiver, carrier and weight by the first
 * bill's dwid makes every one of them ready to submit.
 */
function prepare(num: number) {
  const bills = sell(num);
  const store = new LogisShippingStore(bills);
  store.setByComp(bills[0].dwid, 'receiver', RECEIVER);
  store.setByComp(bills[0].dwid, 'provider', SF);
  store.setByComp(bills[0].dwid, 'weight', '1.5');
  return { store, ids: bills.map(({ billid }) => billid) };
}

/**
 * Counts only records with flag 1, so a bill whose parcel was taken back counts 0.
 */
const parcels = (id: number) => records('parcel', { relBillId: id, flag: 1 }, boss).length;

test('a customer is chosen with all bills, and taken out again', async () => {
  sell(2);
  const store = new ShippingSelectStore();
  await store.reload();
  const [customer] = store.customers;
  store.toggle(customer.data[0]);
  // One bill out of several gives checked and halfChecked together; SimpleCheckBox announces such
  // a pair as mixed, since it looks at halfChecked first.
  expect(store.stateOf(customer)).toEqual({ checked: true, halfChecked: true });
  // Pressing a partly chosen customer fills it up; pressing it again, now that nothing is left to
  // add, empties it.
  store.toggleCustomer(customer);
  expect(store.chosen.size).toBe(customer.data.length);
  store.toggleCustomer(customer);
  expect(store.chosen.size).toBe(0);
});

test('what was sold the evening before is there in the morning, and all of a customer’s stands together', async () => {
  const ids = sell(21).map(({ billid }) => billid);
  // The date is moved back on the server after the sale, as the sale itself is made now.
  for (const id of ids) update('sale', id, { proDate: DateUtl.daysAgo(1) }, boss);
  const store = new ShippingSelectStore();
  await store.reload();
  const offered = store.customers[0].data.map(({ key }) => Number(key));
  // Sales of earlier tests stay in the shop, so the customer may have more than these 21; the
  // check is only that none of them is missing.
  expect(offered).toEqual(expect.arrayContaining(ids));
});

test('an exchange says how many pieces there are to pack', async () => {
  const [{ billNo }] = sell(1, true);
  const store = new ShippingSelectStore();
  store.onSearchChange({ billNo });
  await store.reload();
  // The lines of 1 and -1 would add up to 0, but the piece that comes back needs no packing, so 1
  // is shown.
  expect(store.dataSource[0].showData.flat()).toContainEqual({ title: '数量', num: '1' });
});

test('a cancelled sale isn’t offered either to who looks for its number', async () => {
  const store = new ShippingSelectStore();
  store.searchBillNo = 'XS1';
  const read = vi.spyOn(LogisticsApi, 'findBillForLogis');
  await store.reload();
  // The request is checked and not the list: flag 1 must go along even when a bill number is
  // searched for.
  expect(read.mock.lastCall?.[0]).toMatchObject({ jsonParam: { billNo: 'XS1', flag: 1 } });
  read.mockRestore();
});

test('one parcel of three is refused: two are ordered and printed, then only the third', async () => {
  const { store, ids } = prepare(3);
  // Divided, the bills of one customer can differ, so only the second one gets the refusing
  // carrier.
  store.divide(store.selected[0].dwid);
  store.setItemField(ids[1], 'provider', REFUSING);
  const error = await store.submit().catch((refusal) => refusal);
  expect(error).toBeInstanceOf(PartialSubmitError);
  // The refusal of the second bill doesn't stop the third: the error carries both ids that went
  // through.
  expect(error.okBillIds).toEqual([ids[0], ids[2]]);
  expect(error.message).toContain('暂停揽收');
  await store.printAll(error.okBillIds);
  expect(store.printProgress).toEqual({ total: 2, done: 2, failedBillIds: [] });
  // Ordered bills leave the selection, so the next submit sends only the one that was refused.
  expect(store.selected.map(({ billid }) => billid)).toEqual([ids[1]]);
  store.setItemField(ids[1], 'provider', SF);
  expect(await store.submit()).toEqual([ids[1]]);
  // One parcel each shows that the second submit didn't order the first two again.
  expect(ids.map(parcels)).toEqual([1, 1, 1]);
});

test('a usual address that comes late leaves the chosen one alone, a corrected one is taken over', () => {
  const bills = sell(2);
  const store = new LogisShippingStore(bills);
  const chosen = { ...RECEIVER, id: 1 };
  const usual = { ...RECEIVER, id: 2, contactName: '陈先生', isDefault: 1 };
  const receivers = () => store.selected.map(({ receiver }) => receiver);
  store.setReceiver(bills[0].billid, chosen);
  // Only the first bill has a receiver by now, so the default address with id 2 goes to the second
  // bill alone.
  store.renewReceivers(bills[0].dwid, [usual, chosen]);
  expect(receivers()).toEqual([chosen, usual]);
  const corrected = { ...chosen, detailAddress: '文三路 99 号' };
  // The id is still 1 but the street number is now 99, so the bill that held the old address gets
  // the new one without another choice.
  store.renewReceivers(bills[0].dwid, [usual, corrected]);
  expect(receivers()).toEqual([corrected, usual]);
});

test('the only address of a customer needs no choice, of several it does', () => {
  const [bill] = sell(1);
  const store = new LogisShippingStore([bill]);
  const known = { ...RECEIVER, id: 1 };
  // Neither address is marked as default, so the store leaves the receiver open instead of picking
  // one.
  store.renewReceivers(bill.dwid, [known, { ...RECEIVER, id: 2 }]);
  expect(store.selected[0].receiver).toBeUndefined();
  store.renewReceivers(bill.dwid, [known]);
  expect(store.selected[0].receiver).toEqual(known);
});

test('the first carrier brings all parcels, the next one only his', () => {
  // sell gives all bills the same customer; here each gets a dwid of its own, 0 to 2, so that
  // setByComp reaches one bill at a time.
  const store = new LogisShippingStore(sell(3).map((bill, index) => ({ ...bill, dwid: index })));
  store.setByComp(0, 'provider', SF);
  // By now all three have the first carrier, so this choice changes customer 1 and leaves 0 and 2
  // as they are.
  store.setByComp(1, 'provider', REFUSING);
  expect(store.selected.map(({ provider }) => provider)).toEqual([SF, REFUSING, SF]);
});

test('bills that differed go the same way once they are shown as one', () => {
  const { store, ids } = prepare(2);
  store.setReceiver(ids[1], { ...RECEIVER, contactName: '陈先生' });
  store.setItemField(ids[1], 'provider', REFUSING);
  store.setItemField(ids[1], 'weight', '9');
  // The first bill's values win: the second loses its weight of 9 for 1.5, and its own receiver
  // and carrier as well.
  store.unite(store.selected[0].dwid);
  for (const bill of store.selected) {
    expect(bill).toMatchObject({ receiver: RECEIVER, provider: SF, weight: '1.5' });
  }
});

test.each<[string, object]>([
  ['at once', {}],
  ['after an order that didn’t arrive', { drop: 'before', times: 1 }],
  ['after an answer that was lost', { drop: 'after', times: 1 }],
])('two sales that go in one parcel have one waybill, %s', async (_case, failure) => {
  const { store, ids } = prepare(2);
  // An empty setting makes nothing fail, so the same steps serve for the plain case and for the
  // two with a single failure.
  testControl.set('vx-amkt-logis-createOrder', failure);
  const ordered = await store.submit();
  expect([...ordered].sort()).toEqual(ids);
  const details = ids.map((billId) => ask('vx-logis-details', { billId }));
  expect(new Set(details.map(({ waybillNo }) => waybillNo)).size).toBe(1);
  // Each sale has one piece, and both report 2, because the quantity is that of the common parcel.
  expect(details.map(({ quantity }) => quantity)).toEqual([2, 2]);
  for (const id of ids) {
    const { logisNo, billNo } = ask('vx-rofa-getBillFull', { id }).main;
    expect(logisNo).toBe(details[0].waybillNo);
    // The waybill is asked for by the first bill both times, and must name the numbers of both.
    expect(ask('vx-logis-printLogisOrder', { billId: ids[0] }).content).toContain(billNo);
  }
  expect(store.waybillsOf(ordered)).toHaveLength(1);
  // Taken back, it takes both out again.
  ask('vx-amkt-logis-cancelOrder', { billId: ids[1] });
  expect(ids.map(parcels)).toEqual([0, 0]);
  expect(ask('vx-rofa-getBillFull', { id: ids[0] }).main.logisFlag).toBe(0);
});

test.each([
  ['cancelled meanwhile', { flag: -1 }, '已作废'],
  ['of another shop', { shopId: 12 }, '请切换到对应门店'],
])(
  'a sale that can’t go is named, and the others go in one parcel: %s',
  async (_why, state, refusal) => {
    const { store, ids } = prepare(3);
    // Changed on the server after the store has taken the bill, so the client learns of it only
    // from the refusal.
    update('sale', ids[0], state, boss);
    const error = await store.submit().catch((reason) => reason);
    expect(error.okBillIds).toEqual([ids[1], ids[2]]);
    expect(error.message).toContain(refusal);
    // Without the refused bill the other two still share a parcel, so there is one waybill to
    // print.
    expect(store.waybillsOf(error.okBillIds)).toHaveLength(1);
  },
);

test('a server without common parcels gets an order for each sale', async () => {
  const { store, ids } = prepare(2);
  expect(await store.submit()).toEqual(ids);
  expect(store.waybillsOf(ids)).toEqual(ids);
});

test('an order whose answer got lost isn’t paid twice', async () => {
  const { store, ids } = prepare(1);
  testControl.set('vx-amkt-logis-createOrder', { drop: 'after', times: 1 });
  // The server has made the parcel, but the client hears only a failure. The second submit must
  // report the bill as ordered, and the count below must stay at 1.
  await expect(store.submit()).rejects.toThrow();
  expect(await store.submit()).toEqual(ids);
  expect(ids.map(parcels)).toEqual([1]);
});

test.each([
  ['zh-cn', '浙江省杭州市上城区人民路168号', ['上城区', '人民路168号']],
  [
    'en',
    '168 Central Street, Shangcheng, Hangzhou, Zhejiang',
    ['Shangcheng', '168 Central Street'],
  ],
])(
  'a short address is told in %s, and once it is complete the parcel goes',
  async (language, address, parts) => {
    NetClient.setCommonParams({ language });
    const { store, ids } = prepare(1);
    const [shop] = records('shop', { id: 11 }, boss);
    update('shop', 11, { detailAddr: '万象城3楼' }, boss);
    await stores.shopManageStore.loadCurrentShopInfo(11);
    const error = await store.submit().catch((refusal) => refusal);
    expect(buildSubmitErrorDialogConfig(error).isSenderAddressDetail).toBe(true);
    expect(store.sender.known).toBeUndefined();
    update('shop', 11, { detailAddr: address }, boss);
    // The refusal has cleared the known sender, so this reads the shop again and finds the
    // corrected address.
    await store.sender.hasAddress();
    expect(await store.submit()).toEqual(ids);
    // The area and the street are found from either end: the Chinese address begins with the
    // province, the English one with the street.
    expect([store.sender.known?.senderArea, store.sender.known?.senderAddress]).toEqual(parts);
    // The language and the shop's address outlive this test, so both are put back for the ones
    // that follow.
    NetClient.setCommonParams({ language: 'zh-cn' });
    update('shop', 11, { detailAddr: shop.detailAddr }, boss);
  },
);

test('a parcel that is taken back lets the sale be shipped again', async () => {
  const { store, ids } = prepare(1);
  const [id] = ids;
  const list = new ShippingSelectStore();
  // Reloads before each look, so the answer follows the server's records and not an earlier list.
  const offered = async () => {
    await list.reload();
    return list.customers.some(({ data }) => data.some(({ key }) => Number(key) === id));
  };
  expect(await offered()).toBe(true);
  await store.submit();
  expect(await offered()).toBe(false);
  expect(ask('vx-rofa-getBillFull', { id }).main.logisFlag).toBe(1);
  expect(ask('vx-logis-printLogisOrder', { billId: id }).content).toContain('林女士');
  expect(ask('vx-logis-findTrackList', { billId: id }).rows).toHaveLength(1);
  ask('vx-amkt-logis-cancelOrder', { billId: id });
  expect(await offered()).toBe(true);
  expect(ask('vx-rofa-getBillFull', { id }).main.logisFlag).toBe(0);
});

test('what couldn’t be printed is printed again, and nothing else', async () => {
  const store = new LogisShippingStore([]);
  // Only the first call fails, that of bill 1, and the run must go on to bill 2. The error's text
  // is a dumped object, so printDiag has readable words instead.
  print.mockRejectedValueOnce(new Error('{"code":1}'));
  await store.printAll([1, 2]);
  expect([store.printProgress?.failedBillIds, store.printDiag]).toEqual([[1], '面单打印失败']);
  await store.retryFailed();
  // Progress starts anew with the retry: the total is 1, as bill 2 was already printed.
  expect(store.printProgress).toEqual({ total: 1, done: 1, failedBillIds: [] });
  // Printing worked from ids alone; the store itself was given no bills, so there is nothing to
  // order.
  await expect(store.submit()).rejects.toThrow('没有可发货的单据');
});

// In the first case the second line is dropped, then the name up to its full-width colon is cut. A
// bare "Server:" stays, because the pattern wants at least one letter before that word.
test.each([
  ['a server’s name', { message: 'logisServer：寄方地址不详细\n在第二行' }, '寄方地址不详细'],
  ['no name before it', { message: 'Server: 停机' }, 'Server: 停机'],
  ['a dumped object', { message: '{"a":1}' }, '下单失败,请稍后重试'],
  ['an answer with a code', { code: 1, msg: '超出范围' }, '超出范围'],
  ['words within data', { data: { message: '欠费' } }, '欠费'],
  ['a text', '网络错误', '网络错误'],
  ['nothing', undefined, '下单失败,请稍后重试'],
])('users read one line of an error: %s', (_reason, error, text) => {
  expect(userErr(error)).toBe(text);
});

// 1000 is the limit itself and still valid. "0" and "1000.01" have the right form and fail by
// their size; "-1", "1.234", "1,5" and the empty text fail by their form.
test.each([
  ['1', true],
  ['0.55', true],
  ['1000', true],
  ['1000.01', false],
  ['0', false],
  ['-1', false],
  ['1.234', false],
  ['1,5', false],
  ['', false],
])('a weight of "%s"', (weight, isValid) => {
  expect(isValidLogisWeight(weight)).toBe(isValid);
});

// "-1" asks for all sources and gives the full list without 5. "5" alone leaves an empty text,
// since the full list is put in before the filter and not after it.
test.each([
  [' 1, 5 ,9 ', '1,9'],
  ['-1', '1,2,12,13,15,9,17'],
  ['5', ''],
])('of the sources "%s" those with goods stay', (given, left) => {
  expect(withoutSrcType5(given)).toBe(left);
});

test('standard companies come in pages to their end, and are taken over once', async () => {
  // Both lists are built on this one store, so companies imported through the first show up in the
  // second without a reload.
  const shared = new LogisticsStore();
  const all = new LogisticsImportStore(shared);
  const own = new LogisticsChooseStore(shared);
  await all.reload();
  while (!all.isNoMoreData) await all.loadMore();
  expect(all.dataSource).toHaveLength(40);
  for (const company of all.dataSource) {
    if (['SF', 'JD'].includes(company.code)) all.ticked.toggle(company);
  }
  await all.importStdLogistic();
  // The same ticks are imported a second time, and the list below must still have two companies.
  await all.importStdLogistic();
  expect(own.dataSource.map(({ code }) => code)).toEqual(['SF', 'JD']);
  // Switched off, the first company drops out of the list; switchShowState then brings it back
  // into view, so there are 2 again.
  await own.switchEnableState(own.dataSource[0]);
  expect(own.dataSource).toHaveLength(1);
  own.switchShowState();
  expect(own.dataSource).toHaveLength(2);
  await shared.saveLogisticsProvider({ ...own.dataSource[1], telephone: '950616' }, new SaveKey());
  expect(own.dataSource[1].telephone).toBe('950616');
});

test('a logistics company is there once, as it was corrected, though answers get lost', async () => {
  const store = new LogisticsStore();
  // Both saves use this key, being two tries for the same company, and one entry under the
  // corrected name must remain.
  const saveKey = new SaveKey();
  const named = () => store.logisticsProviders.filter(({ name }) => name.startsWith('城南'));
  testControl.set('vx-mdm-org-saveFull', { drop: 'after', times: 1 });
  await expect(store.saveLogisticsProvider({ name: '城南货' }, saveKey)).rejects.toThrow();
  // Saved, and only the list doesn't come: that is no reason to press again.
  testControl.set('vx-mdm-org-logi-list', { drop: 'before', times: 1 });
  await store.saveLogisticsProvider({ name: '城南货运' }, saveKey);
  // The list that should have followed the save was dropped, so it is fetched once more before the
  // names are compared.
  await store.fetchLogisticsProvider();
  expect(named().map(({ name }) => name)).toEqual(['城南货运']);
});
