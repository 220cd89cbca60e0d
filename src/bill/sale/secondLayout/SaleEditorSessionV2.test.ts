// @vitest-environment jsdom
import { afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { CustomerQuery } from '../../../db/CustomerQuery';
import type { GoodsItem } from '../../../db/GoodsItem';
import { GoodsSvc } from '../../../db/GoodsSvc';
import { GoodsApi } from '../../../goods/GoodsApi';
import { LineChanges } from '../../lineCard/LineChanges';
import { openTestShop, setParameters } from '../../testShop';
import type { SaleEditorStore } from '../SaleEditorStore';
import { onBottomButtonClick } from '../screen/onBottomButtonClick';
import { commitSuspendBill } from '../screen/suspendBill';
import { answer, openSaleStack, ready } from '../screen/testSaleStack';
import { SaleEditorSessionV2 } from './SaleEditorSessionV2';

let store: SaleEditorStore;
let goods: GoodsItem;
let stack: ReturnType<typeof openSaleStack>;

beforeAll(async () => {
  store = await openTestShop();
  const found = await GoodsSvc.fetchGoodsItemsWithParams({ limit: 40 });
  goods = Object.assign(found.find(({ special }) => !special) as GoodsItem, { price1: 200 });
});

beforeEach(() => {
  stack = openSaleStack(SaleEditorSessionV2);
});

afterEach(() => stack.close());

test('the bills that wait for a customer open above the editor', async () => {
  await setParameters({ rofa_sales_pend_bill_notify: '1' });
  const editor = await stack.open();
  await ready(editor);
  const [{ id, userName: name }] = await CustomerQuery.getCustomerItems();
  await store.buyer.choose({ id, name });
  await store.addDetailItem(goods);
  await commitSuspendBill(editor);
  await store.buyer.choose({ id, name });
  expect(await answer('去解挂')).toBe(`${name}有1条挂单待解挂`);
  await vi.waitFor(() =>
    expect(stack.opened).toEqual([['BillPendingScreen', { billType: 'sale', custId: id }]]),
  );
});

test('a bill is paid with the quantity that is still being checked', async () => {
  await setParameters({ invinout_checknum: '1', inv_check_allownegative: '0' });
  const editor = await stack.open();
  await ready(editor);
  await store.addDetailItem(goods);
  let tellStock = () => {};
  vi.spyOn(GoodsApi, 'fetchGoodsInventory').mockImplementation(
    () =>
      new Promise((resolve) => {
        tellStock = () => resolve({ [goods.key]: { stockNum: 9 } });
      }),
  );
  const changes = new LineChanges(store.detailItems[0], store);
  editor.lineEntries.add(changes.changeNum(() => 5));
  const openPayment = vi.spyOn(editor, 'openPayment').mockImplementation(() => {
    expect(store.totalNum).toBe(5);
  });
  const paying = onBottomButtonClick(editor);
  await vi.waitFor(() => expect(GoodsApi.fetchGoodsInventory).toHaveBeenCalled());
  tellStock();
  await paying;
  expect(openPayment).toHaveBeenCalled();
});
