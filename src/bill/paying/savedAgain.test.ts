import { runInAction } from 'mobx';
import { beforeAll, expect, test, vi } from 'vitest';
import { type Counted, post, total } from '../../../server/core/records/ledger';
import { AppAlert } from '../../components/popup/AppAlert';
import { minus } from '../../core/numbers/DecimalMath';
import { stores } from '../../core/stores';
import { GoodsItem } from '../../db/GoodsItem';
import { GoodsSvc } from '../../db/GoodsSvc';
import { BillCustomPayModelType } from '../BillCustomPayModelType';
import { BillType } from '../BillType';
import { BillModel } from '../editor/BillModel';
import { PayMode, PayType } from '../StoredPayRules';
import type { SaleEditorStore } from '../sale/SaleEditorStore';
import { ask, openTestShop, removeAll, setParameters } from '../testShop';
import { BillPayingScreenStore } from './BillPayingScreenStore';

const { balancePay, storedGiftPay } = BillCustomPayModelType;
const OF_CUSTOMER = ['balance', 'stored', 'gift'] as const satisfies Counted[];
type Funds = Partial<Record<(typeof OF_CUSTOMER)[number], number>>;

let store: SaleEditorStore;
let shirt: GoodsItem;
let customers: { id: number; name: string }[];
let page: BillPayingScreenStore;
let funded = 0;

vi.spyOn(AppAlert, 'alert').mockReturnValue();

function itemOf(name: string) {
  const item = store.accounts.items.find(({ account }) => account.name === name);
  if (!item) throw new Error(`No account ${name}`);
  return item;
}

const tap = (name: string) => () => page.moveTo(itemOf(name));
const tapStored = (type: BillCustomPayModelType) => () => {
  const model = page.customPayModels.find((one) => one.type === type);
  if (model) page.fillStoredMoney(model);
};
const WAYS: Record<string, () => unknown> = {
  现金: tap('现金'),
  微信: tap('微信'),
  储值: tapStored(balancePay),
  赠送金: tapStored(storedGiftPay),
  不付款: () => page.clear(),
};

/** All the money that a bill can move. */
const books = () => [
  ...stores.accountsStore.filterAccounts.map(({ id, name }) => ({
    name,
    num: total('account', id),
  })),
  ...customers.flatMap(({ id, name }) =>
    OF_CUSTOMER.map((what) => ({ name: `${name} ${what}`, num: total(what, id) })),
  ),
];

/** What the deeds move once somebody has brought a shirt to the till, or brings it back. */
async function movedBy(funds: Funds, num: number, deeds: () => Promise<unknown>) {
  funded += 1;
  const flows = customers.flatMap(({ id }, index) =>
    OF_CUSTOMER.map((what) => {
      return { what, a: id, num: minus((!index && funds[what]) || 0, total(what, id)) };
    }),
  );
  post(-funded, store.date, flows);
  store.reset();
  await store.buyer.choose(customers[0]);
  await store.addDetailItem(shirt, num);
  await openPage();
  const before = books();
  await deeds();
  const changes = books().map(({ name, num }, index) => [name, minus(num, before[index].num)]);
  return Object.fromEntries(changes.filter(([, change]) => change));
}

function openPage() {
  page?.close();
  page = new BillPayingScreenStore({ store, type: BillType.SALE }, () => true);
  return page.refresh();
}

async function saveAndEdit(change?: () => unknown) {
  const paid = await page.onPayingConfirm();
  const detail = ask('vx-rofa-getBillFull', { id: paid?.data.val, isPend: 0 });
  const bill = new BillModel(detail.main);
  runInAction(() => bill.applyDetail(detail));
  page.close();
  await store.loadEditor(bill, 'edit');
  await change?.();
  await openPage();
}

beforeAll(async () => {
  store = await openTestShop();
  removeAll('activity');
  const [goods] = await GoodsSvc.fetchGoodsItemsWithParams({ limit: 1 });
  shirt = GoodsItem.copy(goods, { price1: 80 });
  customers = ['先付错了', '其实是他'].map((name) => {
    return { id: ask('vx-mdm-saveCustomer', { userName: name }).val, name };
  });
  await setParameters({ sales_discount_mode: '3', stored_pay_first: '0' });
  const typed = PayType.CustomAmount;
  const rule = { payMode: PayMode.SeparatePay, giftPayMode: typed, storeValuePayMode: typed };
  ask('vx-fin-acct-finAcctComp-saveRechargePayMode', rule);
});

test.each<[string, Funds]>([
  ['enough with the shop', { stored: 200, gift: 100 }],
  ['a part of it with the shop', { stored: 30, gift: 10 }],
  ['nothing with the shop', {}],
])('a tap pays a saved sale as it does a new one, for who has %s', async (_what, funds) => {
  const names = Object.keys(WAYS);
  // What nobody pays, his own money pays: that is on the saved sale.
  for (const way of funds.stored ? names.slice(0, -1) : names) {
    for (const right of names) {
      const [now, later] = [() => undefined, saveAndEdit].map((save) => async () => {
        WAYS[way]();
        await save();
        WAYS[right]();
        expect(await page.onPayingConfirm()).toBeDefined();
      });
      const expected = await movedBy(funds, 1, now);
      expect.soft(await movedBy(funds, 1, later), `${way}, ${right}`).toEqual(expected);
    }
  }
});

test('what a wrong customer has paid with his own money is his again, and nobody has paid it', async () => {
  const moved = await movedBy({ stored: 200 }, 1, async () => {
    WAYS.储值();
    await saveAndEdit(() => store.buyer.choose(customers[1]));
    expect([store.accounts.total, page.payingStore.owe]).toEqual([0, 80]);
    await page.onPayingConfirm();
  });
  expect(moved).toEqual({ '其实是他 balance': -80 });
});

test('a sale that had repaid the debt of a wrong customer says that he owes it again', async () => {
  await movedBy({ balance: -50 }, 1, async () => {
    store.buyer.repayDebt(true);
    await saveAndEdit(() => store.buyer.choose(customers[1]));
    vi.mocked(AppAlert.alert).mockImplementationOnce((...[, , buttons]) => {
      buttons?.at(-1)?.onPress?.();
    });
    expect(await page.onPayingConfirm()).toBeUndefined();
  });
  expect(vi.mocked(AppAlert.alert).mock.lastCall?.[1]).toBe(
    '【先付错了】仍记为欠款 ¥50.00\n多收了¥50.00。退给“其实是他”，还是存入余额？',
  );
});

test('nobody gets money back who still owes some: who types only what came now is asked', async () => {
  const moved = await movedBy({}, 1, async () => {
    page.setAmount(store.accounts.items[0], 60);
    await saveAndEdit(() => store.addDetailItem(shirt, 1));
    page.setAmount(store.accounts.items[0], 20);
    const question = new Promise((resolve) => {
      vi.mocked(AppAlert.alert).mockImplementationOnce((...[, text, buttons]) => {
        buttons?.[0].onPress?.();
        resolve(text);
      });
    });
    expect(await page.onPayingConfirm()).toBeUndefined();
    expect(await question).toMatch(/还差 ¥140.00 .*退回 ¥40.00.*此前已付 ¥60.00/);
    page.setAmount(store.accounts.items[0], 80);
    expect(await page.onPayingConfirm()).toBeDefined();
  });
  expect(moved).toEqual({ 现金: 80, '先付错了 balance': -80 });
});

test.each([1, 2])(
  'who adds goods (%s) to a paid sale and types what they cost is asked before the rest is let off',
  async (num) => {
    const asked = vi.mocked(AppAlert.alert);
    const moved = await movedBy({}, 1, async () => {
      const [cash] = store.accounts.items;
      page.setAmount(cash, 80);
      await saveAndEdit(() => store.addDetailItem(shirt, num));
      asked.mockClear();
      page.setAmount(store.accounts.items[0], 80 * num);
      asked.mockImplementationOnce((...[, , buttons]) => buttons?.[0].onPress?.());
      expect(await page.onPayingConfirm(num > 1)).toBeUndefined();
      expect(asked.mock.lastCall?.[1]).toBe(
        `前后一共只付 ¥${80 * num}.00，其中此前已付 ¥80.00，确定吗？`,
      );
      expect(store.favorMoney).toBe(0);
      page.setAmount(store.accounts.items[0], 80 * (num + 1));
      expect(await page.onPayingConfirm()).toBeDefined();
    });
    expect([moved, asked.mock.calls.length]).toEqual([{ 现金: 80 * (num + 1) }, 1]);
  },
);

test.each<[string, number, number, () => unknown, string[]]>([
  ['nothing is typed', 120, 1, () => undefined, []],
  ['another part of it comes', 60, 0, () => page.setAmount(itemOf('现金'), 100), []],
  ['a part comes on another account', 160, 2, () => page.setAmount(itemOf('微信'), 20), []],
  [
    'only what comes is typed, with an old debt',
    160,
    3,
    () => {
      store.buyer.repayDebt(true);
      page.setAmount(itemOf('现金'), 290);
    },
    ['前后一共只付 ¥290.00，其中此前已付 ¥160.00，确定吗？'],
  ],
])('a sale is paid again, and %s', async (_reason, first, more, pay, questions) => {
  const asked = vi.mocked(AppAlert.alert);
  await movedBy({ balance: -50 }, 2, async () => {
    page.setAmount(itemOf('现金'), first);
    await saveAndEdit(() => more && store.addDetailItem(shirt, more));
    asked.mockClear();
    pay();
    asked.mockImplementationOnce((...[, , buttons]) => buttons?.[0].onPress?.());
    await page.onPayingConfirm();
  });
  expect(asked.mock.calls.map(([, message]) => message)).toEqual(questions);
});

test('what comes back lowers what its customer owes, and no money moves', async () => {
  const moved = await movedBy({ balance: -975 }, -1, async () => {
    expect(page.payingStore.laterButtonTitle).toBe('抵扣欠款');
    await page.onPayingConfirm();
  });
  expect(moved).toEqual({ '先付错了 balance': expect.any(Number) });
});
