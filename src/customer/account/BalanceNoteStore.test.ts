import { afterEach, beforeAll, expect, test, vi } from 'vitest';
import { ask, openTestShop } from '../../bill/testShop';
import { UNKNOWN_SUM } from '../../components/list/ListBaseStore';
import { CustomerApiSvc } from '../CustomerApiSvc';
import { CustomerBillType } from '../customerTypes';
import { TargetType } from '../TargetType';
import { BalanceNoteStore } from './BalanceNoteStore';

beforeAll(() => openTestShop());
afterEach(() => vi.restoreAllMocks());

test.each([
  [TargetType.customer, 'vx-rofa-sales-bill-list'],
  [TargetType.supplier, 'vx-trade-purBill-findBill'],
])(
  'the statement of a %s has the bills of its days, and finds one by its number',
  async (type, method) => {
    const bills: { compId: number; billNo: string }[] = ask(method, { flag: 1, pageSize: 50 }).rows;
    const bill = bills.find(({ compId }) => compId > 0);
    if (!bill) throw new Error('No bill has a party');
    const store = new BalanceNoteStore(type, { id: bill.compId, name: '' });
    await store.reload();
    expect(store.dataSource).toContainEqual(expect.objectContaining({ billNo: bill.billNo }));
    const { endMoney } = store.sumInfo;
    expect(store.dataSource[0].balance).toBe(endMoney);
    store.setSearchToken(bill.billNo);
    await store.reload();
    expect(store.dataSource).toMatchObject([{ billNo: bill.billNo }]);
  },
);

test('a sale and a payment that have the same number both stand on a statement', async () => {
  const bill = { id: 7, proDate: '2026-03-01 10:00:00', billNo: 'A', shopId: 11 };
  const rows = [CustomerBillType.sale1, CustomerBillType.recharge].map((bizType) => ({
    ...bill,
    bizType,
  }));
  const answer = { code: 0, msg: '', data: { rows } };
  vi.spyOn(CustomerApiSvc, 'searchCustomerBalanceNoteList').mockResolvedValue(answer);
  const store = new BalanceNoteStore(TargetType.customer, { id: 1, name: '' });
  await store.reload();
  expect(store.dataSource).toHaveLength(2);
});

test('nobody has no balance: a statement has figures once its customer is chosen', async () => {
  const store = new BalanceNoteStore(TargetType.customer);
  await store.reload();
  expect(new Set(store.sumItems.map(({ value }) => value))).toEqual(new Set([UNKNOWN_SUM]));
});
