import { runInAction } from 'mobx';
import { beforeAll, expect, test, vi } from 'vitest';
import { addFlows } from '../../../server/core/records/ledger';
import { AppAlert } from '../../components/popup/AppAlert';
import { minus, plus } from '../../core/numbers/DecimalMath';
import { stores } from '../../core/stores';
import { DbSyncSvc } from '../../db/DbSyncSvc';
import { GoodsItem } from '../../db/GoodsItem';
import { GoodsSvc } from '../../db/GoodsSvc';
import { ProviderQuery } from '../../db/ProviderQuery';
import { PurchaseEditorStore } from '../../purchase/PurchaseEditorStore';
import { BillCustomPayModelType } from '../BillCustomPayModelType';
import { BillType } from '../BillType';
import type { BillCustomer } from '../editor/BillCustomer';
import { BillModel } from '../editor/BillModel';
import { type Deed, type PayingStory, payingStories } from '../payment/payingStories';
import { PendingBillSvc } from '../pending/PendingBillSvc';
import { PayMode, PayType } from '../StoredPayRules';
import type { SaleEditorStore } from '../sale/SaleEditorStore';
import { ask, openTestShop, removeAll, setParameters, stopElsewhere } from '../testShop';
import { BillPayingScreenStore } from './BillPayingScreenStore';
import { switchScoreDeduction } from './points/deductScore';
import { ScanPayWaitDialog } from './scanPay/ScanPayWaitDialog';
import type { UsedVoucher } from './vouchers/VerifyCouponsStore';

// It ships its sources, which only the application's bundler reads.
vi.mock('react-native-qrcode-svg', () => ({ default: () => null }));

const ACCOUNTS: Record<string, string> = {
  cash: '现金',
  WeChat: '微信',
  Alipay: '支付宝',
  card: '银行卡',
  scan: '扫码收款',
};
const OWN: Record<string, BillCustomPayModelType> = {
  purse: BillCustomPayModelType.balancePay,
  gifts: BillCustomPayModelType.storedGiftPay,
};
const PURCHASES = ['purchase', 'purchase order', 'sent back'];

let sale: SaleEditorStore;
let bill: SaleEditorStore | PurchaseEditorStore;
let page: BillPayingScreenStore;
let goods: GoodsItem;
let others: GoodsItem[];
let supplier: { id: number; name: string };
let story: PayingStory;

vi.spyOn(AppAlert, 'alert').mockImplementation((_title, _message, buttons) => {
  const change = buttons?.find(({ text }) => text?.startsWith('找零'));
  (change ?? buttons?.at(-1))?.onPress?.();
});
// The customer shows his code at once.
vi.spyOn(ScanPayWaitDialog, 'show').mockImplementation(async ({ model, onSuccess }) => {
  const { billId } = model;
  ask('vx-rofa-salesbill-launchMisOnlinePay', { billId, payCode: '134567890123456780' });
  for (const _isPaid of [false, true]) ask('vx-rofa-salesbill-checkMisPayFlag', { billId });
  onSuccess();
});

const isSale = () => !PURCHASES.includes(story.kind);
const isOrder = () => story.kind.endsWith('order');

function account(name: string) {
  const found = bill.accounts.items.find((item) => item.account.name === ACCOUNTS[name]);
  if (!found) throw new Error(`No account ${name}`);
  return found;
}

function model(name: string) {
  const found = page.customPayModels.find(({ type }) => type === OWN[name]);
  if (!found) throw new Error(`No ${name}`);
  return found;
}

async function openPage() {
  const type = isSale() ? BillType.SALE : BillType.PURCHASE;
  page = new BillPayingScreenStore({ store: bill, type }, () => true);
  await page.refresh();
}

async function payAfter(change: () => unknown) {
  page.close();
  await change();
  await openPage();
}

function newCustomer(name: string): BillCustomer {
  return { id: ask('vx-mdm-saveCustomer', { userName: name }).val, name };
}

const setPrice = (price: number) =>
  runInAction(() => {
    bill.detailItems[0].realPrice = price;
  });

const lineOf = (price: number) => bill.detailItems.find(({ realPrice }) => realPrice === price);

/** One more of the same goods, where they cost as much, or of others. */
async function addPiece(price: number) {
  const isBack = ['return', 'sent back'].includes(story.kind);
  const known = lineOf(price)?.goodsItem ?? (price === story.price ? goods : undefined);
  const item = GoodsItem.copy(known ?? others[price % others.length], { price1: price });
  await bill.addDetailItem(item, isBack ? -1 : 1);
  const line = bill.detailItems.find(({ goodsItem }) => goodsItem.key === item.key);
  runInAction(() => {
    if (line) line.realPrice = price;
  });
}

function knownLine(price: number) {
  const line = lineOf(price);
  if (!line) throw new Error(`Nothing costs ${price}`);
  return line;
}

async function scanBack(price: number) {
  const { goodsItem } = knownLine(price);
  await bill.addDetailItem(goodsItem, -1);
  const [back] = bill.linesLike({ goodsItem, num: -1 });
  runInAction(() => {
    back.realPrice = price;
  });
}

function takePiece(price: number) {
  const line = knownLine(price);
  runInAction(() => {
    if (Math.abs(line.num) === 2) line.num /= 2;
    else bill.deleteDetailItem(line.key);
  });
}

async function putAside() {
  const { val } = (await bill.suspend()).data;
  bill.reset();
  await bill.loadEditor(await PendingBillSvc.load(val), 'pending');
}

async function reopenSaved() {
  const paid = await page.onPayingConfirm();
  if (!paid) throw new Error(`Not saved: ${vi.mocked(AppAlert.alert).mock.lastCall?.slice(0, 2)}`);
  const id = paid.data.val;
  if (!isSale()) await DbSyncSvc.execTasks(['sc_org_supp'], true);
  const key = isSale()
    ? ['vx-rofa-getBillFull', 'vx-rofa-loadOrderDetails']
    : ['vx-rofa-loadOrderDetail', 'vx-rofa-loadPurchaseOrderDetails'];
  const detail = ask(key[Number(isOrder())], { id, isPend: 0 });
  const saved = new BillModel(detail.main);
  runInAction(() => {
    saved.applyDetail(detail);
    bill.isOrder = isOrder();
  });
  await bill.loadEditor(saved, 'edit');
  await openPage();
}

async function run({ name, num }: Deed) {
  if (name in ACCOUNTS) {
    const item = account(name);
    if (num === undefined) page.moveTo(item);
    else {
      // A touch of an empty field comes first.
      if (!item.value) page.tapAmount(item);
      page.setAmount(item, num);
    }
  } else if (name in OWN) {
    if (num === undefined) page.fillStoredMoney(model(name));
    else page.payStored(model(name), num);
  } else if (name.endsWith(' stops')) {
    await stopElsewhere(account(name.replace(' stops', '')).account.id);
  } else {
    const deeds: Record<string, () => unknown> = {
      back: () => payAfter(() => undefined),
      costs: () => payAfter(() => setPrice(num ?? 0)),
      another: () => payAfter(() => addPiece(num ?? 0)),
      goes: () => payAfter(() => takePiece(num ?? 0)),
      returns: () => payAfter(() => scanBack(num ?? 0)),
      'a tenth less': () => payAfter(() => bill.updateDiscount(0.9)),
      off: () => page.changeFavorMoney(String(num)),
      to: () => page.eraseMoney('eraseTo', num),
      units: () => page.eraseMoney('eraseUnit'),
      'the rest goes': () => page.wipeRest(),
      fee: () => page.changeOtherCost(String(num)),
      waits: () => payAfter(putAside),
      saved: reopenSaved,
      Ben: () => payAfter(() => sale.buyer.choose(newCustomer('Ben'), async () => false)),
      debt: () => sale.buyer.repayDebt(true),
      'no debt': () => sale.buyer.repayDebt(false),
      later: () => page.clear(),
      points: () => switchScoreDeduction(sale, true),
      voucher: () =>
        page.setPlatformCoupons([{ coupon: { dealMarketPrice: 20 }, useCount: 1 } as UsedVoucher]),
    };
    await deeds[name]();
  }
}

async function begin({ kind, price, has, isStranger }: PayingStory) {
  page?.close();
  if (!isSale()) {
    bill = new PurchaseEditorStore();
    stores.purchaseEditorStore = bill;
    runInAction(() => {
      bill.isOrder = isOrder();
    });
    const { val: id } = ask('vx-mdm-saveSupplier', { name: `Lee ${Math.random()}` });
    supplier = { id, name: 'Lee' };
    addFlows(id, sale.date, [{ what: 'balance', a: id, num: -(has.owes ?? 0) }]);
    (bill as PurchaseEditorStore).setSupplier({ ...supplier });
    await (bill as PurchaseEditorStore).loadBalance();
    await bill.addDetailItem(goods, kind === 'sent back' ? -1 : 1);
    setPrice(price);
    return openPage();
  }
  bill = sale;
  sale.reset();
  runInAction(() => {
    sale.isOrder = false;
  });
  const anna = newCustomer('Anna');
  const shirt = GoodsItem.copy(goods, { price1: price });
  if (kind === 'return') {
    await sale.buyer.choose(anna);
    await sale.addDetailItem(shirt);
    await openPage();
    await page.onPayingConfirm();
    sale.reset();
  }
  const { first = 0, has: stored = first, gifts: gift = 0, points: score = 0, owes = 0 } = has;
  await setParameters({ stored_pay_first: first ? '1' : '0' });
  const flows = Object.entries({ stored, gift, score, balance: -owes }).filter(([, num]) => num);
  addFlows(
    Number(anna.id),
    sale.date,
    flows.map(([what, num]) => ({ what: what as 'stored', a: Number(anna.id), num })),
  );
  runInAction(() => {
    sale.isOrder = isOrder();
  });
  if (!isStranger) await sale.buyer.choose(anna);
  await sale.addDetailItem(shirt, kind === 'return' ? -1 : 1);
  return openPage();
}

/** What the page says, with the change already given. */
function shown() {
  const { accounts } = bill;
  const { owe, openRest } = page.payingStore;
  const names = Object.fromEntries(Object.entries(ACCOUNTS).map(([name, own]) => [own, name]));
  const filled = accounts.filled.map((item) => [names[item.account.name], item.value]);
  const said: Record<string, number> = Object.fromEntries(filled);
  const { change } = page;
  if (change) said.cash = minus(said.cash, change);
  // Notes that go back whole are no change.
  if (change && said.cash) said.change = change;
  if (owe > 0) said.open = minus(owe, openRest, accounts.unplaced);
  if (owe < 0 && !change) said['too much'] = -owe;
  said.waiting = accounts.unplaced;
  if (isSale()) {
    const { storedPayment, scorePayment, vouchers } = sale;
    said.purse = plus(storedPayment.moneyOf(BillCustomPayModelType.balancePay), openRest);
    said.gifts = storedPayment.moneyOf(BillCustomPayModelType.storedGiftPay);
    said.points = scorePayment.paid.money;
    said.voucher = vouchers.money;
  }
  return Object.fromEntries(Object.entries(said).filter(([, money]) => money));
}

beforeAll(async () => {
  sale = await openTestShop();
  await DbSyncSvc.execTasks(['sc_org_supp'], true);
  await stores.commonStore.loadScoreGenerateRules();
  removeAll('activity');
  const found = await GoodsSvc.fetchGoodsItemsWithParams({ limit: 200 });
  [goods, ...others] = new Map(found.map((one) => [one.spuID, one])).values();
  [supplier] = await ProviderQuery.getProviderItems();
  await setParameters({
    sales_discount_mode: '3',
    sale_bill_score_mode: '{"mode":"0","scoreGrades":[]}',
  });
  ask('vx-fin-acct-finAcctComp-saveRechargePayMode', {
    payMode: PayMode.SeparatePay,
    giftPayMode: PayType.CustomAmount,
    storeValuePayMode: PayType.CustomAmount,
  });
});

async function tell(one: PayingStory) {
  story = one;
  await begin(one);
  for (const deed of one.deeds) await run(deed);
  expect(shown()).toEqual(one.right);
}

test.each(payingStories())('$title', tell);
