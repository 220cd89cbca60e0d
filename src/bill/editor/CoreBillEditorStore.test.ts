import { runInAction } from 'mobx';
import { beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { AppAlert } from '../../components/popup/AppAlert';
import { RoleParamKeys } from '../../core/parameters/RoleParamKeys';
import { stores } from '../../core/stores';
import { CustomerApiSvc } from '../../customer/CustomerApiSvc';
import { DbSvc } from '../../db/DbSvc';
import { GoodsItem } from '../../db/GoodsItem';
import { GoodsSvc } from '../../db/GoodsSvc';
import { GoodsApi } from '../../goods/GoodsApi';
import { AccountsTypes } from '../AccountsTypes';
import type { SaleEditorStore } from '../sale/SaleEditorStore';
import { openTestShop, setParameters } from '../testShop';
import { BillApiSvc } from './BillApiSvc';
import { BillDetailItem } from './BillDetailItem';
import { StaffItem } from './StaffItem';

let store: SaleEditorStore;
let shirt: GoodsItem;
let sizes: GoodsItem[];

/** Amounts by the channel of their account. */
const amounts = () =>
  Object.fromEntries(store.accounts.filled.map(({ account, value }) => [account.chanId, value]));
const { CASH, WECHAT, ONLINE_PAY } = AccountsTypes;
const account = (channel: number) => {
  const found = store.accounts.items.find(({ account }) => account.chanId === channel);
  if (!found) throw new Error(`No account of channel ${channel}`);
  return found.account;
};
const setScanPay = (rofa_close_scan_pay: string) =>
  runInAction(() => Object.assign(stores.commonStore.tenantParams, { rofa_close_scan_pay }));

beforeAll(async () => {
  store = await openTestShop();
  const goods = await GoodsSvc.fetchGoodsItemsWithParams({ limit: 5 });
  sizes = goods
    .filter(({ spuID }) => spuID === goods[0].spuID)
    .map((one) => GoodsItem.copy(one, { price1: 100 }));
  [shirt] = sizes;
});

beforeEach(async () => {
  vi.restoreAllMocks();
  setScanPay('0');
  await setParameters({
    rofa_online_pay_first: '0',
    invinout_checknum: '0',
    rofa_return_price_mode: '0',
  });
  store.reset();
});

test('what is due has its place, and what the cashier types or chooses stays', async () => {
  const { accounts } = store;
  await store.addDetailItem(shirt, 2);
  store.setPayAccounts();
  expect(amounts()).toEqual({ [CASH]: 200 });
  accounts.setAmount(account(WECHAT), 50);
  expect(amounts()).toEqual({ [WECHAT]: 50 });
  accounts.tap(account(CASH).id);
  expect(amounts()).toEqual({ [CASH]: 150, [WECHAT]: 50 });
  accounts.tap(account(WECHAT).id);
  expect(amounts()).toEqual({ [CASH]: 150, [WECHAT]: 50 });
  await store.addDetailItem(shirt);
  expect(amounts()).toEqual({ [CASH]: 250, [WECHAT]: 50 });

  accounts.setAmount(account(WECHAT), 0);
  accounts.tap(account(WECHAT).id);
  await store.addDetailItem(shirt);
  expect(amounts()).toEqual({ [WECHAT]: 400 });
  store.resetPay();
  await store.addDetailItem(shirt);
  expect(accounts.items).toEqual([]);
});

test('scan pay comes first where the shop wants it so, as long as it is open', async () => {
  await setParameters({ rofa_online_pay_first: '1' });
  await store.addDetailItem(shirt);
  store.setPayAccounts();
  expect(amounts()).toEqual({ [ONLINE_PAY]: 100 });
  expect(store.accounts.scanMoney).toBe(100);
  expect(store.formData().payways).toMatchObject([{ typeId: 16384, payFlag: 0, tallyType: 2 }]);

  setScanPay('1');
  const alert = vi.spyOn(AppAlert, 'alert').mockImplementation(() => undefined);
  store.accounts.tap(account(ONLINE_PAY).id);
  store.accounts.handleClosedScanPay();
  expect(alert.mock.lastCall?.[1]).toContain('扫码收款暂不可用');
  expect(amounts()).toEqual({ [CASH]: 100 });

  store.reset();
  setScanPay('0');
  await store.addDetailItem(shirt, -1);
  store.setPayAccounts();
  expect(store.accounts.items.some(({ account }) => account.chanId === ONLINE_PAY)).toBe(false);
  expect(amounts()).toEqual({ [CASH]: 100 });
});

test('money on scan pay that closes waits for a place where no other account is the usual one', async () => {
  // The sale before was paid so.
  runInAction(() => {
    store.accounts.scanPaySubmitted = true;
  });
  store.reset();
  await store.addDetailItem(shirt);
  store.setPayAccounts();
  const usual = [account(CASH), account(ONLINE_PAY)];
  const setDefault = (flags: number[]) => {
    for (const [index, one] of usual.entries()) one.defaultFlag = flags[index];
  };
  setDefault([0, 1]);
  store.resetPay();
  store.setPayAccounts();
  expect(amounts()).toEqual({ [ONLINE_PAY]: 100 });
  setScanPay('1');
  vi.spyOn(AppAlert, 'alert').mockImplementation(() => undefined);
  store.accounts.handleClosedScanPay();
  expect([store.accounts.unplaced, store.balance, amounts()]).toEqual([100, 0, {}]);
  store.accounts.setAmount(account(WECHAT), 60);
  expect([store.accounts.unplaced, store.balance, amounts()]).toEqual([0, -40, { [WECHAT]: 60 }]);
  setDefault([1, 0]);
});

test('taken, returned and gift pieces of the same goods are lines of their own', async () => {
  await store.addDetailItem(shirt, 2);
  await store.addDetailItem(shirt, -1);
  await store.addDetailItem(shirt, 1, true);
  store.stashDetailItem(shirt);
  store.stashDetailItem(shirt);
  expect([...store.details.values()].map(({ num }) => num)).toEqual([2, -1]);
  expect(store.giftDetails.size).toBe(1);
  expect(store.salesMoney).toBe(100);
  expect(store.stashedTotalNum).toBe(2);
  runInAction(() => {
    store.mode = 'SPU';
  });
  expect([store.takeItemNum(shirt), store.returnItemNum(shirt)]).toEqual([2, -1]);
  await store.commitGoodsItems();
  expect(store.takeItemNum(shirt)).toBe(4);
  expect(store.formData().details).toMatchObject([
    { num: 4, money: 400 },
    { num: -1, money: -100 },
    { num: 1, money: 0, typeId: 2 },
  ]);
});

test('a line that is turned into a return joins the returned pieces', async () => {
  await setParameters({ sales_print_sizehead: '1' });
  await store.addDetailItem(shirt, 2);
  await store.addDetailItem(sizes[1]);
  await store.addDetailItem(shirt, -1);
  const [line] = store.detailItems;
  store.updateDetailItem(BillDetailItem.copy(line, { num: -2, realPrice: 90, rem: '有污渍' }));
  expect(store.detailItems).toMatchObject([
    { num: 1, realPrice: 100 },
    { num: -3, realPrice: 90 },
  ]);
  await setParameters({ sales_print_sizehead: '0' });
});

test('one price for each style: only a changed one moves on, and not between sold and returned', async () => {
  await setParameters({ sales_print_sizehead: '1' });
  await store.addDetailItem(shirt, 2);
  await store.addDetailItem(sizes[1], -1);
  const [sold, returned] = store.detailItems;
  store.updateDetailItem(BillDetailItem.copy(returned, { realPrice: 70 }));
  store.updateDetailItem(BillDetailItem.copy(returned, { rem: '有污渍' }));
  expect(store.salesMoney).toBe(130);
  await store.addDetailItem(sizes[2]);
  store.updateDetailItem(BillDetailItem.copy(sold, { realPrice: 90 }));
  expect(store.salesMoney).toBe(200);
  await setParameters({ sales_print_sizehead: '0' });
});

test('a full bill takes more of its goods, but no others', async () => {
  runInAction(() => {
    stores.commonStore.maxCountOfBillCommitDetails = 2;
  });
  await store.addDetailItem(shirt);
  expect(store.enableAddOrStash(sizes[1].key)).toBe(true);
  store.stashDetailItem(sizes[1]);
  const asked = [
    store.enableAddOrStash(shirt.key),
    store.enableAddOrStash(sizes[1].key),
    store.enableAddOrStash(shirt.key, 'reduction'),
    store.enableAddOrStash(shirt.key, 'gift'),
    store.enableAddOrStash(sizes[2].key),
    store.enableAddOrStash(sizes[2].key, 'add', 3),
  ];
  expect(asked).toEqual([true, true, false, false, false, true]);
  runInAction(() => {
    stores.commonStore.maxCountOfBillCommitDetails = 1000;
  });
});

test.each([
  ['the last pieces', [3], true],
  ['more than there is', [5], false],
  ['one by one too many', [1, 1, 1, 1], false],
  ['gifts and sold pieces together', [2, 'gift', 'gift'], false],
  ['returned pieces', [3, -4], true],
])('with three pieces in stock: %s', async (_reason, steps, isPossible) => {
  await setParameters({ invinout_checknum: '1', inv_check_allownegative: '0' });
  vi.spyOn(GoodsApi, 'fetchGoodsInventory').mockResolvedValue({ [shirt.key]: { stockNum: 3 } });
  const add = async () => {
    for (const step of steps) {
      const isGift = step === 'gift';
      await store.asyncAddDetailItem(shirt, isGift ? 1 : Number(step), isGift);
    }
  };
  if (isPossible) await add();
  else await expect(add()).rejects.toThrow('库存不足');
});

test('a late answer never overwrites a newer one', async () => {
  const answers: ((coupMoney: number) => void)[] = [];
  vi.spyOn(BillApiSvc, 'calculateSale').mockImplementation(
    () =>
      new Promise((resolve) => {
        answers.push((coupMoney) => resolve({ data: { coupMoney } as never }));
      }),
  );
  await store.addDetailItem(shirt);
  const first = store.promotions.calculate();
  await store.addDetailItem(shirt);
  const second = store.promotions.calculate();
  answers[1](20);
  await second;
  answers[0](10);
  await first;
  expect(store.promotions.coupMoney).toBe(20);
  store.promotions.calculate();
  expect(answers).toHaveLength(2);
});

test('the money of a customer who was chosen before stays off the bill', async () => {
  const fetch = vi.spyOn(CustomerApiSvc, 'fetchScoreAndBalance');
  let answer = (_data: object) => {};
  fetch.mockImplementationOnce(
    () =>
      new Promise((resolve) => {
        answer = (data) => resolve({ data } as never);
      }),
  );
  const first = store.buyer.choose({ id: 1, name: '张三' });
  await vi.waitFor(() => expect(fetch).toHaveBeenCalled());
  fetch.mockResolvedValue({ data: { balance: 5 } } as never);
  await store.buyer.choose({ id: 2, name: '李四' });
  answer({ balance: 900 });
  await first;
  expect(store.customer).toMatchObject({ id: 2, balance: 5 });
});

test('prices that are rounded down are the same whether the discount or the goods come first', async () => {
  await setParameters({ sales_price_roundoff_mode: '3' });
  const scarf = () => GoodsItem.copy(shirt, { price1: 11.76 });
  store.updateDiscount(0.85);
  await store.addDetailItem(scarf());
  const first = store.salesMoney;
  store.reset();
  await store.addDetailItem(scarf());
  store.updateDiscount(0.85);
  expect([first, store.salesMoney]).toEqual([9, 9]);
  await setParameters({ sales_price_roundoff_mode: '0' });
});

test('goods that changed on the device change on the bill', async () => {
  const alert = vi.spyOn(AppAlert, 'alert').mockReturnValue();
  await store.addDetailItem(sizes[0]);
  await store.addDetailItem(sizes[1]);
  for (const picked of sizes.slice(1, 3)) store.stashDetailItem(picked);
  runInAction(() => {
    store.unConfirmDetailsItems[1].realPrice = 70;
  });
  const left = sizes.map(({ sizeID }) => sizeID).filter((id) => id !== shirt.sizeID);
  await DbSvc.getInstance().write((db) =>
    db.query('UPDATE spu SET "sizeIds" = ?, stdprice1 = 88 WHERE id = ?', [
      left.join(),
      shirt.spuID,
    ]),
  );
  await store.renewGoods({ spuIds: [shirt.spuID, 1] });
  expect(store.detailItems).toMatchObject([{ price: 88, realPrice: 88, num: 1 }]);
  expect(store.detailItems[0].goodsItem.sizeName).toBe(sizes[1].sizeName);
  expect(alert.mock.calls).toEqual([[expect.stringContaining('¥100.00 → ¥88.00')]]);
  // It costs what it costs now, unless somebody has priced it.
  expect(store.unConfirmDetailsItems.map(({ realPrice }) => realPrice)).toEqual([88, 70]);
});

test('a piece that is scanned while its style is read again stays on the bill', async () => {
  vi.spyOn(AppAlert, 'alert').mockReturnValue();
  await store.addDetailItem(sizes[1]);
  const { fetchSPUGoodsItemWithID } = GoodsSvc;
  vi.spyOn(GoodsSvc, 'fetchSPUGoodsItemWithID').mockImplementation(async (id) => {
    const style = await fetchSPUGoodsItemWithID(id);
    await store.addDetailItem(sizes[1]);
    await store.addDetailItem(sizes[2]);
    return style;
  });
  await store.renewGoods({ spuIds: [shirt.spuID] });
  expect(store.totalNum).toBe(3);
});

test.each([
  ['an empty bill', () => undefined, false],
  ['a remark', (form: typeof store) => Object.assign(form, { rem: '送到楼上' }), false],
  ['goods', (form: typeof store) => form.addDetailItem(shirt), true],
])('%s as a draft', async (_reason, fill, isOffered) => {
  await runInAction(() => fill(store));
  await store.cacheFormData();
  store.stashDetailItem(sizes[1]);
  await store.keepPicked();
  const { formCacheData, stashData } = await store.loadCacheData();
  expect(Boolean(formCacheData)).toBe(isOffered);
  expect(Boolean(await store.loadFormCacheData({ allowRemarkOnly: true }))).toBe(
    isOffered || store.rem !== '',
  );
  store.reset();
  store.restorePicked(stashData.unconfirmedSPUDetails);
  expect(store.unConfirmDetailsItems).toMatchObject([{ num: 1, realPrice: 100 }]);
});

test.each([
  ['0', 'his own'],
  ['1', 'the colleague’s'],
])('a colleague’s bill that goes on as a new one is, with the parameter %s, %s', async (value) => {
  const { userId } = stores.commonStore;
  const colleague = new StaffItem({ id: userId + 1, name: '王小燕', mobile: '', code: '' });
  runInAction(() => {
    stores.commonStore.roleParams = { [RoleParamKeys.MODIFY_SALE_BILL_OWNER]: value };
  });
  store.setStaffs([colleague]);
  await store.goOnAsNew();
  runInAction(() => {
    stores.commonStore.roleParams = {};
  });
  expect(store.formData().main.ownerId).toBe(value === '0' ? userId : colleague.id);
});
