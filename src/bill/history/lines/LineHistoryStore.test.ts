import { beforeAll, expect, test } from 'vitest';
import { stores } from '../../../core/stores';
import { ask, openTestShop } from '../../testShop';
import { PurchaseDetailsHistoryStore } from './PurchaseDetailsHistoryStore';
import { SaleDetailHistoryStore } from './SaleDetailHistoryStore';

beforeAll(() => openTestShop());

test.each([
  ['sold', () => new SaleDetailHistoryStore()],
  ['bought', () => new PurchaseDetailsHistoryStore()],
])('a line of what was %s shows the picture of its style', async (_done, make) => {
  const { rows: styles } = ask('vx-syncdata', { table: 'dres_style', pageSize: 9999 });
  const store = make();
  store.openWith({ date: { start: '2000-01-01', end: '2099-12-31' } } as never);
  await store.reload();
  const [line] = store.dataSource.filter(({ docId }) => docId);
  const style = styles.find(({ code }: { code: string }) => line.sku.startsWith(code));
  expect(style.docId.split(',')).toContain(line.docId);
});

test('a line that was sold says what was taken off it, and comes to what reports count', async () => {
  const [{ tenantSpuId, colorId, sizeId }] = ask('vx-syncdata', {
    table: 'dres_style_detail',
    pageSize: 1,
  }).rows;
  const line = { tenantSpuId, colorId, sizeId, num: 2, price: 69 };
  const { shopId } = stores.commonStore;
  const accountId = stores.accountsStore.availableAccounts[0].id;
  const sell = (hashKey: string, realPrice: number, totalMoney: number, num = 2) =>
    ask('vx-rofa-saveBill', {
      isPend: 0,
      details: [{ ...line, num, realPrice, money: num * realPrice }],
      payways: [{ typeId: 1, accountId, money: totalMoney, payFlag: 1, tallyType: 1 }],
      main: { hashKey, shopId, compId: 0, totalMoney, favorMoney: num * realPrice - totalMoney },
    }).billNo;
  const sold = [
    sell('at 80 %', 55.2, 110),
    sell('for a price of its own', 50, 100),
    sell('brought back', 50, -50, -1),
  ];
  const store = new SaleDetailHistoryStore();
  await store.reload();
  const found = sold.map((billNo) => {
    const { arithmetic, sum } = store.dataSource.find((row) => row.billNo === billNo) ?? {};
    return `${arithmetic} = ${sum}`.replaceAll(/[¥\s]/g, '');
  });
  expect(found).toEqual([
    '2件×69.00×80%-0.40=110.00',
    '2件×69.00-38.00=100.00',
    '-1件×50.00=-50.00',
  ]);
});
