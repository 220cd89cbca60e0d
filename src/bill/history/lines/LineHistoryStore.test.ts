import { beforeAll, expect, test } from 'vitest';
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
