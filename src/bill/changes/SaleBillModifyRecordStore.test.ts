import { beforeAll, expect, test } from 'vitest';
import { DateUtl, shopNow } from '../../core/numbers/DateUtl';
import { GoodsSvc } from '../../db/GoodsSvc';
import type { SaleEditorStore } from '../sale/SaleEditorStore';
import { ask, openTestShop } from '../testShop';
import { linesOfChange, SaleBillModifyRecordStore } from './SaleBillModifyRecordStore';

let store: SaleEditorStore;

beforeAll(async () => {
  store = await openTestShop();
});

test('a sale that somebody moved to another day says so', async () => {
  const [shirt] = await GoodsSvc.fetchGoodsItemsWithParams({ limit: 1 });
  await store.addDetailItem(shirt);
  store.setPayAccounts();
  const id = Number((await store.save()).data.val);
  const today = store.date;
  const month = 30 * 24 * 3600 * 1000;
  const former = DateUtl.dateStr(new Date(shopNow().getTime() - month));
  const { main, ...sale } = ask('vx-rofa-getBillFull', { id, isPend: 0 });
  ask('vx-rofa-saveBill', { ...sale, isPend: 0, main: { ...main, proDate: former } });
  const changes = new SaleBillModifyRecordStore(id);
  await changes.reload();
  expect(linesOfChange(changes.dataSource[0])).toEqual([
    { type: 'edit', items: [[`营业日期: ${today} → ${former}`]] },
  ]);
});

test('changed money and pieces are written as on the bill', async () => {
  const [shirt] = await GoodsSvc.fetchGoodsItemsWithParams({ limit: 1 });
  await store.reset();
  await store.addDetailItem(shirt);
  store.setPayAccounts();
  const id = Number((await store.save()).data.val);
  const { main, details, payways, ...sale } = ask('vx-rofa-getBillFull', { id, isPend: 0 });
  const [line] = details;
  ask('vx-rofa-saveBill', {
    ...sale,
    isPend: 0,
    main: { ...main, totalMoney: 1134.4, totalNum: 2 },
    details: [{ ...line, num: 2, realPrice: 567.2, money: 1134.4 }],
    payways: [{ ...payways[0], money: 1134.4 }],
  });
  const changes = new SaleBillModifyRecordStore(id);
  await changes.reload();
  expect(linesOfChange(changes.dataSource[0])).toEqual([
    {
      type: 'edit',
      items: [
        ['应收金额: ¥70.00 → ¥1,134.40', '数量: 1 → 2'],
        ['账户: 现金', '金额: ¥70.00 → ¥1,134.40'],
        expect.arrayContaining(['单价: ¥70.00 → ¥567.20', '金额: ¥70.00 → ¥1,134.40']),
      ],
    },
  ]);
});
