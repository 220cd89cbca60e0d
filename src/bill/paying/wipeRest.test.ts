import { expect, test, vi } from 'vitest';
import { AppAlert } from '../../components/popup/AppAlert';
import { minus } from '../../core/numbers/DecimalMath';
import { stores } from '../../core/stores';
import { GoodsSvc } from '../../db/GoodsSvc';
import { BillType } from '../BillType';
import { openTestShopAs } from '../testShop';
import { BillPayingScreenStore } from './BillPayingScreenStore';

test('a clerk is offered to let off what is change of the bill, and hears whom to ask about more', async () => {
  await openTestShopAs('13800000003');
  const { saleEditorStore: store } = stores;
  const [shirt] = await GoodsSvc.fetchGoodsItemsWithParams({ limit: 1 });
  await store.addDetailItem(shirt, 5);
  const page = new BillPayingScreenStore({ store, type: BillType.SALE }, () => true);
  await page.refresh();
  await vi.waitFor(() => expect(page.wipeZeroLimit).toBe(0));
  const due = store.totalMoney;
  const [cash] = store.accounts.items;

  // As the question's first button does.
  const said: unknown[] = [];
  vi.spyOn(AppAlert, 'alert').mockImplementation((_title, message, buttons) => {
    said.push(message);
    buttons?.find(({ text }) => text?.startsWith('抹零'))?.onPress?.();
  });
  page.setAmount(cash, minus(due, 19.2));
  expect(await page.onPayingConfirm()).toBeUndefined();
  expect(said).toEqual([expect.stringContaining('请先选择客户')]);
  expect(page.eraseMoney('eraseTo', minus(due, 19.2))).toBe('抹零不能超过¥9.99，更多请找老板');
  expect(store.favorMoney).toBe(0);

  page.setAmount(cash, minus(due, 9));
  expect(await page.onPayingConfirm()).toBeDefined();
});
