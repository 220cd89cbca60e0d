/*
 * Checks what a user who may not see customers' numbers or balances can still do at a till. The
 * first test finds a customer by number, lets him pay from his stored money with a code and
 * compares the ledger. The second one follows an order up to the question whether the customer has
 * enough. Both write the real balance with `post` on the server's side and then look at what the
 * client's stores make of it, and they use one store, so the second test resets it.
 */
import { runInAction } from 'mobx';
import { beforeAll, expect, test, vi } from 'vitest';
import { sentCode } from '../../../server/core/people/smsCodes';
import { post, total } from '../../../server/core/records/ledger';
import { logIn } from '../../../server/testShop';
import { AppAlert } from '../../components/popup/AppAlert';
import { stores } from '../../core/stores';
import { CustomerApiSvc } from '../../customer/CustomerApiSvc';
import { CustomerSelectionStore } from '../../customer/picker/CustomerSelectionStore';
import { DbSyncSvc } from '../../db/DbSyncSvc';
import { GoodsSvc } from '../../db/GoodsSvc';
import { findCustomers } from '../../home/search/finders';
import { BillType } from '../BillType';
import { BillPayingScreenStore } from '../paying/BillPayingScreenStore';
import { saveWithConsent } from '../paying/settle/saveWithConsent';
import { StoredPayCodeDialog } from '../paying/stored/StoredPayCodeDialog';
import { openTestShopAs, setParameters } from '../testShop';
import type { SaleEditorStore } from './SaleEditorStore';
import { checkAvailableThenPay } from './screen/onBottomButtonClick';
import type { SaleEditor } from './screen/SaleEditor';

const MOBILE = '13912345678';

let store: SaleEditorStore;

beforeAll(async () => {
  // He may see neither customers' numbers nor what they have.
  await openTestShopAs('13800000005');
  store = stores.saleEditorStore as SaleEditorStore;
});

test('a till finds customers whose numbers it may not show, and takes their money unseen', async () => {
  const boss = logIn();
  // The customer is saved by another user, in a login of its own, since the one at the till may
  // not see the full number.
  const custId = boss.ask('vx-mdm-saveCustomer', { userName: '林一', mobile: MOBILE }).val;
  const data = [{ ownerId: 11, code: 'sales_pay_stored_value_need_verify', val: '1' }];
  boss.ask('vx-config-saveSystemParam', { ownerKind: '9', data });
  post(-1, '2026-01-01', [{ what: 'stored', a: custId, num: 4321 }]);
  await setParameters({});
  // The new customer has to reach the device before the picker looks for him.
  await DbSyncSvc.execTask('sc_user_cust', true);

  const picker = new CustomerSelectionStore('customer');
  // The last four digits or the whole number find him, and the number stays masked either way. A
  // mere beginning, tried below, finds nobody, so numbers can't be felt out digit by digit.
  for (const text of ['5678', MOBILE]) {
    await picker.setFilterText(text);
    expect(picker.dataSource).toMatchObject([{ id: custId, mobile: '***5678' }]);
  }
  expect(await findCustomers(MOBILE, 5)).toMatchObject([{ id: custId }]);
  await picker.setFilterText('1391234');
  expect(picker.dataSource).toEqual([]);

  const [shirt] = await GoodsSvc.fetchGoodsItemsWithParams({ limit: 1 });
  await picker.setFilterText(MOBILE);
  await store.buyer.choose(picker.dataSource[0]);
  // The balance reads 0 at first. On the paying page it equals what is due, which tells that the
  // money is enough but not that there are 4321.
  expect(store.customer).toMatchObject({ balance: 0 });
  await store.addDetailItem(shirt);
  const page = new BillPayingScreenStore({ store, type: BillType.SALE }, () => true);
  await page.refresh();
  expect(store.customer?.balance).toBe(store.totalMoney);
  page.changeOtherCost('7');
  // The other cost raises the total, and the balance follows only after a while, hence the wait.
  await vi.waitFor(() => expect(store.customer?.balance).toBe(store.totalMoney));

  store.storedPayment.pay(page.customPayModels[0].type, store.totalMoney);
  vi.spyOn(StoredPayCodeDialog, 'show').mockImplementation(async ({ onConfirm }) => {
    await onConfirm(String(sentCode(MOBILE, 'pay')));
  });
  // The amount is kept before saving, to be compared with what the ledger has lost.
  const due = store.totalMoney;
  await saveWithConsent(store);
  expect(total('stored', custId)).toBe(4321 - due);
});

test('an order asks for a recharge only where the customer has too little for it', async () => {
  const custId = logIn().ask('vx-mdm-saveCustomer', { userName: '林二' }).val;
  post(-2, '2026-01-01', [{ what: 'stored', a: custId, num: 4321 }]);
  const [shirt] = await GoodsSvc.fetchGoodsItemsWithParams({ limit: 1 });
  store.reset();
  // Comes after the reset, and puts this one parameter in place of all the shop's others.
  runInAction(() => {
    store.isOrder = true;
    stores.commonStore.tenantParams = { rofa_balance_inc_order_rest_money: '1' };
  });
  await store.buyer.choose({ id: custId, name: '林二' });
  await store.addDetailItem(shirt);

  const say = vi.spyOn(AppAlert, 'alert').mockReturnValue(undefined);
  // Its promise never settles, so what waits for it never runs, and the test only counts how often
  // payment was about to begin.
  const goOn = vi.fn(() => new Promise(() => undefined));
  const editor = { store, scannerSvc: { betweenCodes: goOn } } as unknown as SaleEditor;
  await checkAvailableThenPay(editor);
  expect([say.mock.calls.length, goOn.mock.calls.length]).toEqual([0, 1]);

  // Leaves 4321 - 4320 = 1, too little for the shirt. The counts go on from the check before: one
  // alert more, and no further step towards payment.
  post(-3, '2026-01-01', [{ what: 'stored', a: custId, num: -4320 }]);
  await checkAvailableThenPay(editor);
  expect([say.mock.calls.length, goOn.mock.calls.length]).toEqual([1, 1]);

  // Nobody says that a customer has too little when his balance can't be read.
  vi.spyOn(CustomerApiSvc, 'fetchScoreAndBalance').mockRejectedValue(new Error('没有网络'));
  await checkAvailableThenPay(editor);
  expect([say.mock.calls.length, goOn.mock.calls.length]).toEqual([1, 2]);
});
