// @vitest-environment jsdom
import { expect, test } from 'vitest';
import { BillType } from '../bill/BillType';
import { BillPayingScreenStore } from '../bill/paying/BillPayingScreenStore';
import { PurchaseDetailsStore } from '../purchase/details/PurchaseDetailsStore';
import { PurchaseEditorStore } from '../purchase/PurchaseEditorStore';
import { buy, payLee } from './goodsDeeds';
import { openTill, type Till } from './openTill';

const visit = openTill();

/** Two coats came for 400; there is one more or less by now, and cash is tapped before the button is pressed. */
async function correctTapping(id: number, more: number) {
  const details = new PurchaseDetailsStore(id);
  await details.updateBillItem();
  const store = new PurchaseEditorStore();
  await store.loadEditor(details.bill as never, 'edit');
  if (more) await store.addDetailItem(store.detailItems[0].goodsItem, more);
  const page = new BillPayingScreenStore({ store, type: BillType.PURCHASE }, () => true);
  await page.refresh();
  const [cash] = store.accounts.items;
  page.moveTo(cash);
  await page.onPayingConfirm();
  page.close();
}

const PAID: Record<string, (till: Till) => Promise<number>> = {
  'had got 300 of it before': async (till) => {
    await payLee(till, 300);
    return buy(till, 'coat', { S: 2 });
  },
  'got all of it later': async (till) => {
    const id = await buy(till, 'coat', { S: 2 }, { onCredit: true });
    await payLee(till, 400);
    return id;
  },
};

test('a coat more is paid by what Lee has got in advance, and no tap pays it again', () =>
  visit(async (till) => {
    await till.logIn('owner');
    await payLee(till, 1000);
    const id = await buy(till, 'coat', { S: 2 });
    till.begin();
    await correctTapping(id, 1);
    expect(till.changes()).toEqual({ 'owed to Lee': 200, 'coat in stock': 1 });
  }));

test.each(
  Object.keys(PAID).flatMap((paid) => [
    [paid, 'as it was', 0, {}],
    [paid, 'a coat more', 1, { drawer: -200, 'coat in stock': 1 }],
  ]) as [string, string, number, object][],
)('Lee %s: nobody pays him that again when the purchase becomes %s', (paid, _change, more, right) =>
  visit(async (till) => {
    await till.logIn('owner');
    const id = await PAID[paid](till);
    till.begin();
    await correctTapping(id, more);
    expect(till.changes()).toEqual(right);
  }),
);

test.each([
  ['got it later', true, 'settledBesides', 400],
  ['was paid at once, and has got something in advance since', false, 'payFromCredit', 200],
])('where Lee %s, a changed purchase says so', (_paid, onCredit, title, money) =>
  visit(async (till) => {
    await till.logIn('owner');
    const id = await buy(till, 'coat', { S: 2 }, { onCredit });
    await payLee(till, 400);
    const details = new PurchaseDetailsStore(id);
    await details.updateBillItem();
    const store = new PurchaseEditorStore();
    await store.loadEditor(details.bill as never, 'edit');
    if (!onCredit) await store.addDetailItem(store.detailItems[0].goodsItem, 1);
    const page = new BillPayingScreenStore({ store, type: BillType.PURCHASE }, () => true);
    await page.refresh();
    expect([store.creditTitle, store.creditMoney]).toEqual([title, money]);
    page.close();
  }),
);
