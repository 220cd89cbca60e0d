import { beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { type Counted, post, total } from '../../../server/core/ledger';
import { AppAlert } from '../../components/popup/AppAlert';
import { minus } from '../../core/DecimalMath';
import { stores } from '../../core/stores';
import { CustomerQuery } from '../../db/CustomerQuery';
import { GoodsItem } from '../../db/GoodsItem';
import { GoodsSvc } from '../../db/GoodsSvc';
import { BillType } from '../BillType';
import type { SaleEditorStore } from '../sale/SaleEditorStore';
import { openTestShop, setParameters } from '../testShop';
import { BillPayingScreenStore } from './BillPayingScreenStore';
import { switchScoreDeduction } from './points/deductScore';
import { PayEntry } from './sheet/PayEntry';

const ACCOUNTS = ['现金', '微信', '支付宝', '银行卡'];
const OF_CUSTOMER = ['balance', 'stored', 'gift', 'score'] as const satisfies Counted[];

let store: SaleEditorStore;
let shirt: GoodsItem;
let customer: { id: number; name: string };
let page: BillPayingScreenStore;
let funded = 0;

vi.spyOn(AppAlert, 'alert').mockReturnValue();

function account(name: string) {
  const item = store.accounts.items.find((one) => one.account.name === name);
  if (!item) throw new Error(`No account ${name}`);
  return item;
}

const books = () =>
  new Map<string, number>([
    ...store.rootStore.accountsStore.filterAccounts
      .filter(({ name }) => ACCOUNTS.includes(name))
      .map(({ id, name }) => [name, total('account', id)] as const),
    ...OF_CUSTOMER.map((what) => [what, total(what, customer.id)] as const),
  ]);

function changesSince(before: Map<string, number>) {
  const changes = [...books()].map(([what, num]) => [what, minus(num, before.get(what) ?? 0)]);
  return Object.fromEntries(changes.filter(([, num]) => num));
}

function endow(funds: Partial<Record<(typeof OF_CUSTOMER)[number], number>>) {
  funded += 1;
  const flows = OF_CUSTOMER.map((what) => {
    const num = minus(funds[what] ?? 0, total(what, customer.id));
    return { what, a: customer.id, num };
  });
  post(-funded, store.date, flows);
}

/** Opens the payment of a shirt for 80.00. */
async function open(funds: Parameters<typeof endow>[0] = {}) {
  page?.close();
  endow(funds);
  store.reset();
  await store.setCustomer(customer);
  await store.addDetailItem(shirt);
  page = new BillPayingScreenStore({ store, type: BillType.SALE }, () => true);
  await page.refresh();
}

beforeAll(async () => {
  store = await openTestShop();
  await stores.commonStore.loadScoreGenerateRules();
  const [goods] = await GoodsSvc.fetchGoodsItems(undefined, undefined, 1, 0);
  shirt = GoodsItem.copy(goods, { price1: 80 });
  const [buyer] = await CustomerQuery.getCustomerItems();
  customer = { id: buyer.id, name: buyer.userName };
  await setParameters({
    sales_discount_mode: '3',
    sale_bill_score_mode: '{"mode":"0","scoreGrades":[]}',
  });
});

beforeEach(() => setParameters({ stored_pay_first: '0' }));

const type = (amounts: Record<string, number>) => {
  for (const [name, amount] of Object.entries(amounts)) page.setAmount(account(name), amount);
};
const payStored = (amount: number) => page.payStored(store.customPayModels[0], amount);
const wipeOff = () => page.changeFavorMoney('2');

test.each<[string, { funds?: object; storedFirst?: boolean; steps: () => void; booked: object }]>([
  [
    'amounts on two accounts stay when change is wiped off, but for the difference',
    { steps: () => type({ 现金: 30, 微信: 50 }), booked: { 现金: 28, 微信: 50 } },
  ],
  [
    'what nobody typed gives way',
    { steps: () => type({ 微信: 50 }), booked: { 现金: 28, 微信: 50 } },
  ],
  [
    'stored money that was typed stays',
    { funds: { stored: 60 }, steps: () => payStored(50), booked: { stored: -50, 现金: 28 } },
  ],
  [
    'stored money that was typed stays beside points',
    {
      funds: { stored: 60, score: 1000 },
      steps() {
        payStored(50);
        switchScoreDeduction(store, true);
      },
      booked: { stored: -50, 现金: 18, score: 68 - 1000 },
    },
  ],
  [
    'a part on another account comes out of the cash where stored money pays first',
    {
      ...{ funds: { stored: 50 }, storedFirst: true },
      steps() {
        const entry = new PayEntry(page);
        entry.choose(account('微信'));
        for (const key of '20') entry.press(key);
      },
      booked: { stored: -50, 微信: 20, 现金: 8 },
    },
  ],
  [
    'stored money that the shop proposes gives way to what is typed',
    {
      ...{ funds: { stored: 500 }, storedFirst: true },
      steps: () => type({ 微信: 20 }),
      booked: { stored: -58, 微信: 20 },
    },
  ],
  ['what is to be paid later stays so', { steps: () => page.clear(), booked: { balance: -78 } }],
  [
    'an old debt that is to be paid back is',
    {
      funds: { balance: -40 },
      steps: () => store.setAllReturn(true),
      booked: { 现金: 118, balance: 40 },
    },
  ],
])('%s', async (_what, { funds, storedFirst, steps, booked }) => {
  if (storedFirst) await setParameters({ stored_pay_first: '1' });
  await open(funds);
  steps();
  const before = books();
  // The field of the change still has the focus when the cashier presses the button.
  page.look();
  wipeOff();
  expect(await page.onPayingConfirm()).toBeUndefined();
  expect(changesSince(before)).toEqual({});
  page.look();
  expect((await page.onPayingConfirm())?.isPaid).toBe(true);
  expect(changesSince(before)).toEqual({ score: 78, ...booked });
});
