import { beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { sentCode } from '../../../../server/core/people/smsCodes';
import { type Counted, post, total } from '../../../../server/core/records/ledger';
import { AppAlert } from '../../../components/popup/AppAlert';
import { minus } from '../../../core/numbers/DecimalMath';
import { stores } from '../../../core/stores';
import { CustomerQuery } from '../../../db/CustomerQuery';
import { GoodsItem } from '../../../db/GoodsItem';
import { GoodsSvc } from '../../../db/GoodsSvc';
import { KZError } from '../../../net/KZError';
import { NetErrorType } from '../../../net/NetErrorType';
import { BillType } from '../../BillType';
import { BillApiSvc } from '../../editor/BillApiSvc';
import type { BillCustomer } from '../../editor/BillCustomer';
import type { SaleEditorStore } from '../../sale/SaleEditorStore';
import { openTestShop, setParameters } from '../../testShop';
import { BillPayingScreenStore } from '../BillPayingScreenStore';
import { deductScore } from '../points/deductScore';
import { ScanPayWaitDialog } from '../scanPay/ScanPayWaitDialog';
import { StoredPayCodeDialog } from '../stored/StoredPayCodeDialog';
import { PayEntry } from './PayEntry';

const ACCOUNTS = ['现金', '微信', '银行卡', '扫码收款'];
const OF_CUSTOMER: Counted[] = ['balance', 'stored', 'gift', 'score'];

let store: SaleEditorStore;
let shirt: GoodsItem;
let customer: BillCustomer;
let page: BillPayingScreenStore;
let funded = 0;

const account = (name: string) => {
  const found = store.accounts.items.find((item) => item.account.name === name);
  if (!found) throw new Error(`No account ${name}`);
  return found;
};

/** How a cashier says what pays: in the fields of the page, or with the keys of the sheet. */
interface Face {
  pay(amounts: Record<string, number>): void;
  payStored(amount: number): void;
}

const faces: Record<string, () => Face> = {
  page: () => ({
    pay(amounts) {
      for (const [name, amount] of Object.entries(amounts)) page.setAmount(account(name), amount);
      page.amountTyped();
    },
    payStored(amount) {
      page.payStored(store.storedPayment.models[0], amount);
    },
  }),
  sheet() {
    const entry = new PayEntry(page);
    const type = (amount: number) => {
      for (const key of String(amount)) entry.press(key);
    };
    return {
      pay(amounts) {
        for (const [name, amount] of Object.entries(amounts)) {
          if (entry.current !== account(name)) entry.choose(account(name));
          type(amount);
        }
      },
      payStored(amount) {
        entry.choose(store.storedPayment.models[0]);
        type(amount);
      },
    };
  },
};

const answerOnline = (isPaid: boolean) =>
  vi.spyOn(ScanPayWaitDialog, 'show').mockImplementationOnce(async ({ onSuccess, onFail }) => {
    if (isPaid) onSuccess();
    else onFail?.();
  });

/** The server has the bill, but its answer is lost; the cashier tries again. */
function loseAnswer() {
  const { saveSaleBill } = BillApiSvc;
  vi.spyOn(BillApiSvc, 'saveSaleBill').mockImplementationOnce(async (form) => {
    await saveSaleBill(form);
    throw new KZError(NetErrorType.TimeOut, '请求超时');
  });
}

interface Case {
  pay: (face: Face) => void;
  /** What the shop and the customer have more afterwards. The shirt costs 100.60. */
  booked: Record<string, number>;
  isPaid?: boolean;
}

const cases: Record<string, Case> = {
  cash: { pay: () => undefined, booked: { 现金: 100.6, score: 100.6 } },
  'three accounts': {
    pay: (face) => face.pay({ 现金: 50, 微信: 30, 银行卡: 20.6 }),
    booked: { 现金: 50, 微信: 30, 银行卡: 20.6, score: 100.6 },
  },
  'stored money with its code': {
    pay: (face) => face.payStored(40),
    booked: { stored: -40, 现金: 60.6, score: 100.6 },
  },
  points: {
    pay() {
      deductScore(store, { money: 2, score: 200 });
    },
    booked: { 现金: 98.6, score: 98.6 - 200 },
  },
  'erased change': {
    pay: () => page.eraseMoney('eraseDecimal'),
    booked: { 现金: 100, score: 100 },
  },
  'an online payment': {
    pay(face) {
      face.pay({ 现金: 0, 扫码收款: 100.6 });
      answerOnline(true);
    },
    // The sale counts once the payment service tells of the money.
    booked: { stock: 0 },
  },
  'an online payment that is given up': {
    pay(face) {
      face.pay({ 现金: 0, 扫码收款: 100.6 });
      answerOnline(false);
    },
    booked: { stock: 0 },
    isPaid: false,
  },
  'a save without an answer': {
    pay: loseAnswer,
    booked: { 现金: 100.6, score: 100.6 },
  },
};

beforeAll(async () => {
  store = await openTestShop();
  await stores.commonStore.loadScoreGenerateRules();
  const [goods] = await GoodsSvc.fetchGoodsItemsWithParams({ limit: 1 });
  shirt = GoodsItem.copy(goods, { price1: 100.6 });
  const [buyer] = await CustomerQuery.getCustomerItems();
  customer = { id: buyer.id, name: buyer.userName, mobile: buyer.mobile };
  await setParameters({
    sales_discount_mode: '3',
    stored_pay_first: '0',
    sales_pay_stored_value_need_verify: '1',
    sale_bill_score_mode: '{"mode":"0","scoreGrades":[]}',
  });
  vi.spyOn(StoredPayCodeDialog, 'show').mockImplementation(async ({ mobile, onConfirm }) => {
    await onConfirm(String(sentCode(mobile, 'pay')));
  });
  vi.spyOn(AppAlert, 'alert').mockImplementation((_title, _message, buttons) => {
    buttons?.find(({ text }) => text === '再次确认')?.onPress?.();
  });
});

beforeEach(async () => {
  funded += 1;
  const flow = (what: Counted, num: number) => ({
    what,
    a: customer.id,
    num: num - total(what, customer.id),
  });
  post(-funded, store.date, [
    flow('stored', 60),
    flow('balance', 0),
    flow('gift', 0),
    flow('score', 500),
  ]);
  store.reset();
  await store.buyer.choose(customer);
  await store.addDetailItem(shirt);
  page = new BillPayingScreenStore({ store, type: BillType.SALE }, () => true);
  await page.refresh();
});

const books = () => ({
  stock: total('stock', stores.commonStore.shopId, shirt.spuID, shirt.colorID, shirt.sizeID),
  ...Object.fromEntries([
    ...stores.accountsStore.filterAccounts
      .filter(({ name }) => ACCOUNTS.includes(name))
      .map(({ id, name }) => [name, total('account', id)]),
    ...OF_CUSTOMER.map((what) => [what, total(what, customer.id)]),
  ]),
});

test.each(Object.keys(cases).flatMap((name) => Object.keys(faces).map((face) => [name, face])))(
  '%s, paid on the %s',
  async (name, face) => {
    const { pay, booked, isPaid = true } = cases[name];
    const before: Record<string, number> = books();
    pay(faces[face]());
    expect(page.payingStore.owe).toBe(0);
    const paid = await page.onPayingConfirm();
    expect(paid?.isPaid).toBe(isPaid);
    const after: Record<string, number> = books();
    const changes = Object.keys(after)
      .map((what) => [what, minus(after[what], before[what])] as const)
      .filter(([, num]) => num);
    expect(Object.fromEntries(changes)).toEqual(booked.stock === 0 ? {} : { stock: -1, ...booked });
    expect(store.details.size).toBe(0);
  },
);
