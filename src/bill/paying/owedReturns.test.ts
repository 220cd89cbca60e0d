import { runInAction } from 'mobx';
import { beforeAll, expect, test, vi } from 'vitest';
import { total } from '../../../server/core/records/ledger';
import { AppAlert } from '../../components/popup/AppAlert';
import { minus } from '../../core/numbers/DecimalMath';
import { Features } from '../../core/rights/Features';
import { stores } from '../../core/stores';
import { moneyText } from '../../core/texts/moneyText';
import { CustomerQuery } from '../../db/CustomerQuery';
import { GoodsItem } from '../../db/GoodsItem';
import { GoodsSvc } from '../../db/GoodsSvc';
import { KZError } from '../../net/KZError';
import { NetErrorType } from '../../net/NetErrorType';
import { BillType } from '../BillType';
import { BillApiSvc } from '../editor/BillApiSvc';
import type { BillCustomer } from '../editor/BillCustomer';
import { BillModel } from '../editor/BillModel';
import type { SaleEditorStore } from '../sale/SaleEditorStore';
import { ask, openTestShopAs } from '../testShop';
import { BillPayingScreenStore } from './BillPayingScreenStore';

let store: SaleEditorStore;
let shirt: GoodsItem;
let trousers: GoodsItem;
let buyers: BillCustomer[];
let page: BillPayingScreenStore;

const alert = vi.spyOn(AppAlert, 'alert').mockReturnValue();
/** The answer by its place. */
const press =
  (index: number): typeof AppAlert.alert =>
  (_title, _message, buttons) =>
    buttons?.[index]?.onPress?.();

beforeAll(async () => {
  // He sells and refunds, and may cancel nothing.
  await openTestShopAs('13800000003', Features.sale.refund);
  store = stores.saleEditorStore;
  const goods = await GoodsSvc.fetchGoodsItemsWithParams({ limit: 60 });
  const plain = goods.filter(({ special }) => !special);
  const styles = [...new Map(plain.map((item) => [item.spuID, item])).values()];
  [shirt, trousers] = styles.sort((a, b) => b.price1 - a.price1);
  const customers = await CustomerQuery.getCustomerItems();
  buyers = customers
    .filter(({ id }) => !total('balance', id) && !total('stored', id))
    .map(({ id, userName }) => ({ id, name: userName }));
});

const cash = () => {
  const found = store.accounts.items.find(({ account }) => account.name === '现金');
  if (!found) throw new Error('No cash');
  return found;
};

async function openPage() {
  page = new BillPayingScreenStore({ store, type: BillType.SALE }, () => true);
  await page.refresh();
  return store.totalMoney;
}

async function open(buyer: BillCustomer, ...lines: [GoodsItem, number][]) {
  page?.close();
  store.reset();
  await store.buyer.choose(buyer);
  for (const [goods, num] of lines) await store.addDetailItem(GoodsItem.copy(goods), num);
  return openPage();
}

async function pay(money?: number) {
  if (money !== undefined) page.setAmount(cash(), money);
  const paid = await page.onPayingConfirm();
  if (!paid) throw new Error(alert.mock.lastCall?.slice(0, 2).join(': '));
  return paid.data.val as number;
}

const balance = ({ id }: BillCustomer) => total('balance', id);

test('who brings back what he has partly paid gets that, and owes nothing for it any more', async () => {
  const buyer = buyers[0];
  const price = await open(buyer, [shirt, 1]);
  await pay(40);
  // What he owes for other goods is no matter of these.
  const others = await open(buyer, [trousers, 1]);
  await pay(0);
  expect(await open(buyer, [shirt, -1])).toBe(price);
  page.moveTo(cash());
  const { owe, dueMoney, takenMoney } = page.payingStore;
  expect([cash().value, owe, dueMoney, takenMoney]).toEqual([40, 0, 40, 40]);
  expect(store.billResult()).toMatchObject({ totalMoney: 40, totalSum: 40 });
  // More is asked about, before the shop refuses it.
  alert.mockClear().mockImplementation(press(0));
  page.setAmount(cash(), price);
  expect(await page.onPayingConfirm()).toBeUndefined();
  expect(alert).toHaveBeenCalledOnce();
  alert.mockReturnValue();
  await pay(40);
  expect(balance(buyer)).toBe(-others);
});

test.each([
  ['comes off what he owes for others', 5, true],
  ['lies on his balance where he owes nothing else', 6, false],
])('what nobody gives back of a return %s', async (_case, who, owesMore) => {
  const buyer = buyers[who];
  const price = await open(buyer, [shirt, 1]);
  await pay(40);
  if (owesMore) {
    await open(buyer, [trousers, 1]);
    await pay(0);
  }
  await open(buyer, [shirt, -1]);
  page.setAmount(cash(), 0);
  const [title, texts] = owesMore
    ? ['抵扣欠款', [`已抵扣欠款 ${moneyText(price)}`]]
    : ['确认存入余额', [`已抵扣欠款 ${moneyText(minus(price, 40))}`, '存入余额 ¥40.00']];
  expect([page.payingStore.laterButtonTitle, store.payTexts]).toEqual([title, texts]);
  expect(page.payingStore.noPayTitle).toBe('存入余额');
});

test('a refund that is rounded down asks before the rest of it lies on his balance', async () => {
  const buyer = buyers[7];
  await open(buyer, [shirt, 1]);
  await pay();
  const price = await open(buyer, [shirt, -1]);
  alert.mockClear().mockImplementation(press(0));
  page.setAmount(cash(), minus(price, 0.34));
  expect(await page.onPayingConfirm()).toBeUndefined();
  expect(alert.mock.lastCall?.[1]).toContain(`还有 ¥0.34 没退，将存入“${buyer.name}”的余额`);
  alert.mockImplementation(press(1));
  await pay();
  expect(balance(buyer)).toBe(0.34);
  // The button itself says that all of it stays there.
  alert.mockClear();
  await open(buyer, [shirt, -1]);
  await pay(0);
  expect(alert).not.toHaveBeenCalled();
  alert.mockReturnValue();
});

test('the debt for goods that come back ends first, also where others are taken for them or the bill settles it', async () => {
  const buyer = buyers[1];
  const price = await open(buyer, [shirt, 1]);
  const sale = await pay(40);
  const other = await open(buyer, [shirt, -1], [trousers, 1]);
  expect(other).toBeGreaterThan(0);
  const paidBack = Math.max(0, Math.round((40 - (price - other)) * 100) / 100);
  expect(cash().value).toBe(paidBack);

  await open(buyer, [shirt, -1]);
  page.setVerifiedBills({ billIds: String(sale), balance: 40 - price });
  expect([store.totalMoney, cash().value]).toEqual([40, 40]);
  await pay();
  expect(balance(buyer)).toBe(0);
});

test('what one customer owes for goods is nothing to the next, though nobody can tell what he owes', async () => {
  const [, , debtor, other] = buyers;
  const price = await open(debtor, [shirt, 1]);
  await pay(40);
  await open(other, [shirt, 1]);
  await pay();
  await open(debtor, [shirt, -1]);
  expect(cash().value).toBe(40);

  const lost = new KZError(NetErrorType.TimeOut, '');
  const calculate = vi.spyOn(BillApiSvc, 'calculateSale').mockRejectedValue(lost);
  page.close();
  await store.buyer.choose(other);
  await openPage();
  calculate.mockRestore();
  expect([store.totalMoney, cash().value]).toEqual([price, price]);
});

test('a return that is opened again says the same, whatever its customer has paid since', async () => {
  const buyer = buyers[4];
  const price = await open(buyer, [shirt, 1]);
  await pay(40);
  await open(buyer, [trousers, 1]);
  await pay(0);
  await open(buyer, [shirt, -1]);
  page.moveTo(cash());
  const id = await pay();
  await open(buyer, [shirt, 1]);
  store.buyer.repayDebt(true);
  await pay();
  expect(balance(buyer)).toBe(0);

  page.close();
  store.reset();
  const detail = ask('vx-rofa-getBillFull', { id, isPend: 0 });
  const bill = new BillModel(detail.main);
  runInAction(() => bill.applyDetail(detail));
  await store.loadEditor(bill, 'edit');
  await openPage();
  expect([store.endedDebt, page.payingStore.owe]).toEqual([price - 40, 0]);
});
