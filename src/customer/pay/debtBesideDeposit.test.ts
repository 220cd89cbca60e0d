import { beforeAll, expect, test } from 'vitest';
import { post } from '../../../server/core/records/ledger';
import { dateText } from '../../../server/core/records/record';
import { BillType } from '../../bill/BillType';
import { BillPayingScreenStore } from '../../bill/paying/BillPayingScreenStore';
import { ask, openTestShop } from '../../bill/testShop';
import { stores } from '../../core/stores';
import { GoodsSvc } from '../../db/GoodsSvc';
import { CollectionStore } from './CollectionStore';
import { partyBalance } from './partyBalance';

beforeAll(() => openTestShop());

/** Owes 420, and has paid as much in advance for goods that he has ordered. */
async function debtorWithDeposit() {
  const name = `有定金的欠款客户${Math.random()}`;
  const { val: id } = ask('vx-mdm-saveCustomer', { userName: name });
  post(id, dateText(), [{ what: 'balance', a: id, num: -420 }]);
  const [shirt] = await GoodsSvc.fetchGoodsItemsWithParams({ limit: 1 });
  const { spuID: tenantSpuId, colorID: colorId, sizeID: sizeId } = shirt;
  const goods = { tenantSpuId, colorId, sizeId, num: 10, price: 69, realPrice: 69, money: 690 };
  const accountId = stores.accountsStore.availableAccounts[0].id;
  ask('vx-rofa-saveSaleOrder', {
    isPend: 0,
    details: [goods],
    payways: [{ typeId: 1, accountId, money: 420, payFlag: 1, tallyType: 1 }],
    main: { hashKey: name, shopId: stores.commonStore.shopId, compId: id, totalMoney: 690 },
  });
  const balance = () => ask('vx-acct-get-balanceAndScore', { traderKind: 2, traderId: id }).balance;
  return { customer: { id, name }, shirt, balance };
}

test('a debt is asked whole: the deposit beside it pays for ordered goods', async () => {
  const { customer, balance } = await debtorWithDeposit();
  const store = new CollectionStore(customer);
  await store.load();
  expect([store.totalMoney, partyBalance(store)]).toEqual([420, '欠款 ¥420.00']);
  expect(partyBalance({ ...store, kind: 'recharge' })).toMatch(
    /欠款 ¥420.00.*另有订单定金 ¥420.00/,
  );
  await store.submit();
  expect(balance()).toBe(420);
});

test('so it is where it is paid with a sale', async () => {
  const { customer, shirt, balance } = await debtorWithDeposit();
  const { saleEditorStore: store } = stores;
  await store.buyer.choose(customer);
  await store.addDetailItem(shirt);
  const page = new BillPayingScreenStore({ store, type: BillType.SALE }, () => true);
  await page.refresh();
  store.buyer.repayDebt(true);
  expect(page.handedOver).toBe(420 + shirt.price1);
  expect(await page.onPayingConfirm()).toBeDefined();
  expect(balance()).toBe(420);
});
