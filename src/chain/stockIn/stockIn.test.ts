// @vitest-environment jsdom
import { runInAction } from 'mobx';
import { beforeAll, expect, onTestFinished, test, vi } from 'vitest';
import { callAs } from '../../../server/call';
import { sendingForm } from '../../../server/chain/sendingForm';
import { asUpstream, buyerAt, upstreamsOf } from '../../../server/chain/upstreams';
import type { Session } from '../../../server/core/people/session';
import { total } from '../../../server/core/records/ledger';
import { dateText, get, records, update } from '../../../server/core/records/record';
import { testControl } from '../../../server/core/testControl';
import { localAdapter } from '../../../server/testShop';
import { openTestShop, stopElsewhere, stopUnheard } from '../../bill/testShop';
import { AppAlert } from '../../components/popup/AppAlert';
import { Toast } from '../../components/popup/Toast';
import { registerUnsavedPage } from '../../duo/DuoContextDraft';
import { testStack } from '../../navigation/testStack';
import { NetClient } from '../../net/NetClient';
import { ChainBillPayingStore, type ChainPayParams } from './ChainBillPayingStore';
import { ChainDistBillDetailStore } from './ChainDistBillDetailStore';
import { ChainGoodsStockInPriceStore } from './ChainGoodsStockInPriceStore';
import { ChainGoodsStockInStore } from './ChainGoodsStockInStore';
import { ChainPurchaseStore } from './ChainPurchaseStore';
import type { DistributionBill, DistributionLine } from './DistributionBill';
import { distBillDetailStore } from './distBillDetailStore';
import { getChainStockPageOffset } from './getChainStockPageOffset';
import { explainRefusal, leaveStockIn } from './leaveStockIn';
import { stockInTabs } from './stockInTabs';
import { WrStockInDetailsStore } from './WrStockInDetailsStore';

const shop: Session = { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' };

beforeAll(async () => {
  await openTestShop();
  testControl.start(true);
  NetClient.setRequestConfig({ adapter: localAdapter });
});

const line = (fields: Partial<DistributionLine> = {}): DistributionLine => ({
  id: 1,
  dresCode: 'A10',
  dresName: 'zz',
  num: 1,
  price: 10,
  money: 10,
  chainSpuId: 1,
  chainSkuId: 2,
  ...fields,
});
const bill = (fields: Partial<DistributionBill> = {}): DistributionBill => ({
  distBillId: 5,
  billNo: 'XS1',
  distBillVer: 3,
  chainUniCode: 'C',
  chainOrgId: 41,
  upUniCode: 'U',
  upUnitId: 4,
  totalNum: 1,
  proDate: '2026-01-01',
  ...fields,
});
const paying = (fields: Partial<ChainPayParams> = {}, totalMoney = 100) =>
  new ChainBillPayingStore({
    details: [line({ money: totalMoney, price: totalMoney })],
    prices: [],
    rem: '',
    proDate: '2026-01-01',
    chainBillInfo: bill(),
    isReturn: false,
    isWr: false,
    ...fields,
  });

/** Puts the money on the first account; nothing on the others. */
function enter(store: ChainBillPayingStore, money: number) {
  store.payAllOn(store.payAccounts[0]);
  store.accounts.setAmount(store.payAccounts[0].account, money);
  for (const { account } of store.payAccounts.slice(1)) store.accounts.setAmount(account, 0);
}

test('a tap on an account brings all that is due there, whichever amounts were tapped and typed before', () => {
  const store = paying();
  const [first, second, third, fourth] = store.payAccounts;
  store.accounts.setAmount(first.account, 60);
  store.accounts.setAmount(second.account, 40);
  store.accounts.touch(third.account.id);
  store.payAllOn(fourth);
  expect(store.accounts.filled).toMatchObject([{ account: { id: fourth.account.id }, value: 100 }]);
});

test.each<[string, Partial<ChainPayParams>, total: number, paid: number, says: string]>([
  ['all of it is paid', {}, 100, 100, '确认付款 ¥100'],
  ['nothing is due', {}, 0, 0, '确认付款 ¥0'],
  ['all of it is owed', {}, 100, 0, '欠款 ¥100'],
  ['more is paid than due', {}, 100, 120, '付款 ¥120, 存入余额 ¥20'],
  ['an old debt is paid, too', { balance: -5 }, 100, 120, '付款 ¥120, 归还欠款 ¥5, 存入余额 ¥15'],
  ['credit and debt cover the rest', { balance: 10 }, 100, 60, '付款 ¥60, 余额抵扣 ¥10, 欠款 ¥30'],
  ['credit covers all', { balance: 500 }, 100, 60, '付款 ¥60, 余额抵扣 ¥40'],
  ['credit covers all, and nothing is paid', { balance: 500 }, 100, 0, '余额抵扣 ¥100'],
  ['credit and debt cover all', { balance: 10 }, 100, 0, '余额抵扣 ¥10, 欠款 ¥90'],
  ['a debt is no credit', { balance: -500 }, 100, 60, '付款 ¥60, 欠款 ¥40'],
  [
    'what a changed bill came to before takes nothing of the credit',
    { balance: 10, chainBillInfo: bill({ former: { balance: -80 } }) },
    100,
    0,
    '余额抵扣 ¥90, 欠款 ¥10',
  ],
  ['all of it comes back', { isReturn: true }, -100, 100, '确认收到退款 ¥100'],
  ['nothing comes back yet', { isReturn: true }, -100, 0, '未退 ¥100'],
  ['a part comes back', { isReturn: true }, -100, 60, '收到退款 ¥60, 未退 ¥40'],
  ['all of it is off a debt', { isReturn: true, balance: -500 }, -100, 0, '抵扣欠款 ¥100'],
  [
    'some of it is off a debt, and some still to come',
    { isReturn: true, balance: -30 },
    -100,
    60,
    '收到退款 ¥60, 抵扣欠款 ¥30, 未退 ¥10',
  ],
])('the button says that %s', (_reason, params, money, paid, says) => {
  const store = paying(params, money);
  enter(store, paid);
  expect(store.confirmButtonTitle).toBe(says);
});

test.each<[string, number, Partial<DistributionBill>, money: number, says: string]>([
  ['more is owed', -500, {}, 0, '抵扣欠款 ¥100'],
  ['as much is owed', -100, {}, 0, '抵扣欠款 ¥100'],
  // Nobody brings cash to whom he owes something.
  ['less is owed', -40, {}, 60, '收到退款 ¥60, 抵扣欠款 ¥40'],
  ['nothing is owed', 30, {}, 100, '确认收到退款 ¥100'],
  ['all was given back all the same', -500, { paidMoney: -100 }, 100, '确认收到退款 ¥100'],
  ['a part was', -500, { paidMoney: -30 }, 30, '收到退款 ¥30, 抵扣欠款 ¥70'],
])('for goods that go back while %s, so much cash is proposed', (...given) => {
  const [, balance, noted, money, says] = given;
  const page = paying({ isReturn: true, balance, chainBillInfo: bill(noted) }, -100);
  expect([page.totalSum, page.confirmButtonTitle]).toEqual([money, says]);
});

test.each<[string, Partial<ChainPayParams>, object, object]>([
  [
    'of the head office',
    {},
    { srcType: '10', totalMoney: 100, partnerBillId: 5, distBillVer: 3, compId: '' },
    { chainSkuId: 2, realPrice: 10, discount: 1 },
  ],
  [
    'of a linked wholesaler that was in stock',
    { isWr: true, chainBillInfo: bill({ purBillId: 9 }) },
    { srcType: 19, purBillId: 9 },
    { isPublic: 0, tenantSpuId: 7, id: 1 },
  ],
  [
    'of goods that go back',
    { isReturn: true, details: [line({ num: -1, money: -100 })] },
    { totalMoney: -100 },
    { num: -1 },
  ],
])('the form of a bill %s', (_reason, params, main, detail) => {
  const details = [line({ money: 100, isPublic: 0, tenantSpuId: 7, colorId: 3 })];
  const form = paying({ details, ...params }).formData();
  expect(form).toMatchObject({ main, details: [detail] });
  const isLink = Boolean(params.isWr);
  expect('tenantSpuId' in form.details[0]).toBe(isLink);
  expect('purBillId' in form.main).toBe(isLink);
  expect(form.details[0]).not.toHaveProperty('colorId');
  expect(form.payways).toMatchObject([{ money: params.isReturn ? -100 : 100, payFlag: 1 }]);
});

test('lines of one style at two prices are two groups', () => {
  const lines = [line(), line({ price: 12, money: 0.1 }), line({ num: 2, money: 0.2 })];
  const store = new ChainPurchaseStore(undefined, bill(), lines, [], {}, false);
  expect(store.dealResult).toMatchObject([
    { price: 10, totalNum: 3, totalMoney: 10.2, goodsLines: [{ num: 1 }, { num: 2 }] },
    { price: 12, totalNum: 1 },
  ]);
  expect(store.payParams.codeRepeatStrategy).toBeUndefined();
});

test('a search shows the lines that match with their sums, and nothing new where none does', () => {
  const toast = vi.spyOn(Toast, 'show').mockReturnValue(undefined as never);
  const store = new ChainDistBillDetailStore(bill());
  const other = line({ chainSpuId: 2, dresCode: 'B1', dresName: 'xA1y', num: 0, money: 0.2 });
  runInAction(() => {
    store.chainDistBillModel = {
      details: [line({ money: 0.1 }), other],
      payways: [],
      prices: [],
      main: { ...bill(), salesNum: 7 },
    };
  });
  const search = (token: string) => {
    store.setSearchToken(token);
    store.searchDistBillLines();
    return store.searchDetails.length;
  };
  expect([search('A1'), store.sums.backMoney]).toEqual([2, 0.2]);
  expect([search('B1'), store.sums]).toMatchObject([1, { salesNum: 0, totalNum: 0 }]);
  expect([search('none'), toast.mock.calls.length]).toEqual([1, 1]);
  expect([search(''), store.sums]).toMatchObject([2, { salesNum: 7, backNum: 0 }]);
});

test('differences stand by style, in the order of their first lines', () => {
  const store = new WrStockInDetailsStore();
  const change = { color: '黑', size: 'S', beforeNum: 1, afterNum: 2 };
  const groups = store.formatDetails([1, 2, 1].map((chainSpuId) => ({ ...change, chainSpuId })));
  expect(groups.map(({ chainSpuId, details }) => [chainSpuId, details.length])).toEqual([
    [1, 2],
    [2, 1],
  ]);
});

test('prices are edited in a copy, and each type has its own', async () => {
  const types = [1, 2].map((codeValue) => ({ codeValue, codeName: `售价${codeValue}` }));
  const store = new ChainGoodsStockInPriceStore({ stdprice1: 99 }, types);
  await store.initialPriceType();
  store.result.stdprice1 = 1;
  expect(store.result).toEqual({ stdprice1: 99, stdprice2: undefined });
});

test('goods whose price was cleared keep the one that they have', () => {
  const store = new ChainDistBillDetailStore(bill());
  store.originSpuPrices = [{ chainSpuId: 1, tenantSpuId: 7, stdprice1: 99, stdprice2: 88 }];
  store.setPrices(1, { stdprice1: undefined, stdprice2: 0 });
  expect(store.spuPrices).toMatchObject([{ stdprice1: 99, stdprice2: 0 }]);
});

test('of goods that the shop has, only prices that somebody changed here are said', () => {
  const store = new ChainDistBillDetailStore(bill());
  store.originSpuPrices = [{ chainSpuId: 1, tenantSpuId: 7, stdprice1: 87, stdprice2: 70 }];
  store.chainDistBillModel = { ...store.chainDistBillModel, details: [line({ chainSpuId: 1 })] };
  store.setPrices(1, { stdprice1: 87, stdprice2: 70 });
  expect([store.isTouched, store.details]).toEqual([false, [line({ chainSpuId: 1 })]]);
  store.setPrices(1, { stdprice1: 87, stdprice2: 65 });
  expect(store.details).toEqual([{ ...line({ chainSpuId: 1 }), stdprice2: 65 }]);
});

test('what was entered for a delivery can’t be lost any more once it is in stock', () => {
  const store = new ChainDistBillDetailStore(bill());
  store.decide('A1', { type: 'new', code: 'A2' });
  expect(store.isTouched).toBe(true);
  store.chainDistBillModel = { ...store.chainDistBillModel, main: { doneFlag: 1 } as never };
  expect(store.isTouched).toBe(false);
});

test('a style that is bound to own goods shows what these are sold for', () => {
  const store = new ChainDistBillDetailStore(bill());
  const own = { tenantSpuId: 7, name: '店内货品', prices: { stdprice1: 199 } };
  runInAction(() => {
    store.originSpuPrices = [{ chainSpuId: 1, stdprice1: 0 }];
    store.codeRepeatMap = new Map([
      ['A1', { ...own, chainSpuId: 1, dresCode: 'A1', dresName: '总部货品' }],
    ]);
  });
  store.setPrices(1, { stdprice1: 59 });
  store.decide('A1', { type: 'bind', tenantSpuId: 7 }, own.prices);
  expect(store.pricesOf(1)).toMatchObject({ stdprice1: 199 });
  store.decide('A1', { type: 'new', code: 'A2' });
  expect(store.pricesOf(1)).toMatchObject({ stdprice1: 0 });
});

test('pages of tabs lie side by side, and each list says which bills it wants', async () => {
  const offsets = [[2], [0, 1], [-1], []].map((place) => getChainStockPageOffset(375, ...place));
  expect(offsets).toEqual([750, 375, 0, 0]);
  const post = vi.spyOn(NetClient, 'post');
  await new ChainGoodsStockInStore(2).reload();
  expect(post.mock.lastCall?.[1]?.jsonParam).toMatchObject({ flag: 2, searchToken: '' });
});

/** The head office sends some pieces of three colours and sizes, or changes what it sent. */
function send(num: number, main = {}) {
  const [office] = upstreamsOf(shop, 'chain');
  const there = asUpstream(office, shop);
  const skus = records('dres_style_detail', {}, there).slice(0, 3);
  const form = sendingForm(
    skus.map((sku) => [sku, num]),
    buyerAt(office, shop),
    there,
    main,
  );
  expect(callAs(there, 'vx-rofa-saveBill', form).code).toBe(0);
  return office;
}

test('who pays for a bill that has changed meanwhile sees it as it is, and isn’t asked whether to stay', async () => {
  send(2);
  const list = new ChainGoodsStockInStore(1);
  await list.reload();
  const [row] = list.dataSource;
  const detail = distBillDetailStore(row, { isWr: false });
  await detail.loadDistBillDetail();
  const page = paying({ ...detail.stockInParams, isReturn: false });
  enter(page, 10);
  send(3, { id: row.distBillId, ver: row.distBillVer });
  const error = await page.save().catch((refused: unknown) => refused);
  const beneath = ['TabNavigator', 'ChainGoodsStockInScreen', 'ChainDistBillDetailScreen'];
  const names = [...beneath, 'ChainPurchaseScreen', 'ChainBillPayingScreen'];
  const stack = testStack(names);
  for (const name of names.slice(1)) stack.push(name);
  const [{ key }] = stack.getState().routes.slice(-1);
  // What has ended has nothing to lose.
  const hasChanges = () => !page.isOver;
  onTestFinished(registerUnsavedPage({ route: { key, name: '' }, hasChanges }));
  explainRefusal(error, stack as never, page.end);
  expect(stack.names()).toEqual(beneath);
});

test('a delivery goes from the list into stock, half of it paid, though its first answer is lost', async () => {
  const office = send(2);
  const before = total('balance', office.suppId);

  const tabs = await stockInTabs();
  expect(tabs.map(({ isWr }) => isWr)).toEqual([false, false, true, true]);
  const { store: list, isWr } = tabs[0];
  await list.reload();
  const detail = distBillDetailStore(list.dataSource[0], { isWr });
  await detail.loadDistBillDetail();
  const [{ chainSpuId }] = detail.blocks;
  detail.setPrices(chainSpuId, { stdprice1: 259 });

  const params = detail.stockInParams;
  const { suppItem, chainBillInfo, details, prices, codeRepeatStrategy } = params;
  const purchase = new ChainPurchaseStore(
    suppItem,
    chainBillInfo,
    details,
    prices,
    codeRepeatStrategy,
    isWr,
  );
  const page = new ChainBillPayingStore(purchase.payParams);
  enter(page, 294);
  testControl.set('vx-rofa-savePurchaseBill', { drop: 'after', times: 1 });
  onTestFinished(page.accounts.watchStopped());
  await expect(page.save()).rejects.toThrow();
  await stopElsewhere(page.accounts.filled[0].account.id);
  const { val } = await page.save();
  const [own] = records('dres_style', { chainSpuId }, shop);
  expect(own).toMatchObject({ stdprice1: 259, suppId: office.suppId });
  expect(total('balance', office.suppId) - before).toBe(-294);
  await list.reload();
  const { distBillId } = chainBillInfo;
  expect(list.dataSource.some((row) => row.distBillId === distBillId)).toBe(false);
  const { store: done } = tabs[1];
  await done.reload();
  expect(done.dataSource[0]).toMatchObject({ distBillId, purBillId: val });
});

test('goods that the head office sends at another price cost that from now on, if the user wants it', async () => {
  const takeIn = async () => {
    send(1);
    const list = new ChainGoodsStockInStore(1);
    await list.reload();
    const detail = distBillDetailStore(list.dataSource[0], { isWr: false });
    await detail.loadDistBillDetail();
    const { suppItem, chainBillInfo, details, prices } = detail.stockInParams;
    const page = new ChainPurchaseStore(suppItem, chainBillInfo, details, prices, {}, false);
    return { page, details, reply: await page.quickStorage() };
  };
  const [{ chainSpuId, price }] = (await takeIn()).details;
  const own = () => records('dres_style', { chainSpuId }, shop)[0];
  update('dres_style', own().id, { purPrice: 420 }, shop);
  const { page, reply } = await takeIn();
  expect(own().purPrice).toBe(420);
  const alert = vi.spyOn(AppAlert, 'alert').mockReturnValue();
  onTestFinished(() => alert.mockRestore());
  const stack = testStack(['IndexTabScreen', 'SaleBillEditor', 'ChainPurchaseScreen']);
  for (const name of ['SaleBillEditor', 'ChainPurchaseScreen']) stack.push(name);
  const [, { key }] = stack.getState().routes;
  onTestFinished(registerUnsavedPage({ route: { key, name: '' }, hasChanges: () => true }));
  leaveStockIn(stack as never, page, reply, false);
  // The sale beside it isn't finished yet.
  expect(stack.names()).toEqual(['IndexTabScreen', 'SaleBillEditor']);
  await vi.waitFor(() => expect(alert).toHaveBeenCalled(), 5000);
  const [, question, buttons] = alert.mock.calls[0];
  expect(question).toContain('420');
  buttons?.find(({ text }) => text === '更新进货价')?.onPress?.();
  await vi.waitFor(() => expect(own().purPrice).toBe(price), 5000);
});

test('money on an account that was stopped unheard waits for another one once the purchase is refused', async () => {
  const page = paying();
  const { accounts } = page;
  const [{ account }] = accounts.filled;
  onTestFinished(accounts.watchStopped());
  stopUnheard(account.id);
  await expect(page.save()).rejects.toThrow();
  await vi.waitFor(() => expect(accounts.stoppedNote).toContain(account.name));
});

test('what was paid for a delivery is no refund when its sender takes back more than he sent', async () => {
  const office = send(2);
  const before = total('balance', office.suppId);
  const list = new ChainGoodsStockInStore(1);
  const pageOf = async (distBillId?: number) => {
    await list.reload();
    const [first] = list.dataSource;
    const row = list.dataSource.find((one) => one.distBillId === distBillId) ?? first;
    const detail = distBillDetailStore(row, { isWr: false });
    await detail.loadDistBillDetail();
    const { suppItem, chainBillInfo, details, prices } = detail.stockInParams;
    const { payParams } = new ChainPurchaseStore(
      suppItem,
      chainBillInfo,
      details,
      prices,
      {},
      false,
    );
    return { row, page: new ChainBillPayingStore(payParams) };
  };
  const { row, page } = await pageOf();
  const yesterday = Date.now() - 86_400_000;
  vi.useFakeTimers({ toFake: ['Date'], now: yesterday });
  onTestFinished(() => void vi.useRealTimers());
  page.renewDate();
  enter(page, page.totalMoney);
  await page.save();
  vi.useRealTimers();
  expect(total('balance', office.suppId)).toBe(before);
  // More comes, and nobody pays now: what he has paid stays so.
  send(3, { id: row.distBillId, ver: row.distBillVer });
  const { row: changed, page: more } = await pageOf(row.distBillId);
  more.accounts.payNothing();
  await more.save();
  expect(total('balance', office.suppId) - before).toBe(page.totalMoney - more.totalMoney);
  // Still more comes, and that is paid: the purchase has one amount, of which its editor loses nothing.
  send(4, { id: row.distBillId, ver: changed.distBillVer });
  const { row: last, page: most } = await pageOf(row.distBillId);
  const { dueMoney } = most;
  enter(most, dueMoney);
  const { val: id } = await most.save();
  const { form, laterMoney } = get('purchase', id, shop);
  expect(form.payways).toMatchObject([{ money: most.totalMoney }]);
  expect(laterMoney).toMatchObject([{ money: -dueMoney, day: dateText() }]);
  expect(total('balance', office.suppId)).toBe(before);
  send(-1, { id: row.distBillId, ver: last.distBillVer });
  const { page: back } = await pageOf(row.distBillId);
  const [paid, due] = [most.totalMoney, back.totalMoney];
  expect([back.paidBefore, back.confirmButtonTitle]).toEqual([-paid, `未退 ¥${paid + due}`]);
  await back.save();
  expect(total('balance', office.suppId) - before).toBe(paid + due);
});

test('an exchange of which the head office lets off more than it costs is taken in to the shop’s credit', async () => {
  const [office] = upstreamsOf(shop, 'chain');
  const there = asUpstream(office, shop);
  const [sku] = records('dres_style_detail', {}, there);
  const swap = [1, -1].map((num): [typeof sku, number] => [sku, num]);
  const main = { favorMoney: 5, totalMoney: -5 };
  const form = sendingForm(swap, buyerAt(office, shop), there, main);
  const { val } = callAs(there, 'vx-rofa-saveBill', form).data;
  const list = new ChainGoodsStockInStore(1);
  await list.reload();
  const row = list.dataSource.find(({ distBillId }) => distBillId === val) as DistributionBill;
  const detail = distBillDetailStore(row, { isWr: false });
  await detail.loadDistBillDetail();
  const { suppItem, chainBillInfo, details, prices } = detail.stockInParams;
  const before = total('balance', office.suppId);
  await new ChainPurchaseStore(suppItem, chainBillInfo, details, prices, {}, false).quickStorage();
  expect(total('balance', office.suppId) - before).toBe(5);
});
