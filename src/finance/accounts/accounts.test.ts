import '../../core/saving/watchChanges';
import { runInAction } from 'mobx';
import { beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { post } from '../../../server/core/records/ledger';
import { dateText } from '../../../server/core/records/record';
import { payByScan } from '../../../server/demo/payByScan';
import { demoSecurityCode } from '../../../server/demo/seedUnit';
import { payTopUp } from '../../../server/testShop';
import { OrderQRCodePayDialog } from '../../bill/refund/OrderQRCodePayDialog';
import { SecurityCodePrompt } from '../../bill/refund/SecurityCodePrompt';
import { ask, openTestShop, openTestShopAs, setParameters } from '../../bill/testShop';
import { AppAlert } from '../../components/popup/AppAlert';
import { EventBus } from '../../core/events/EventBus';
import { EventConst } from '../../core/events/EventConst';
import { Generals } from '../../core/rights/Generals';
import { stores } from '../../core/stores';
import { i18n, updateLanguage } from '../../core/texts/i18n';
import { NetClient } from '../../net/NetClient';
import type { AccountRecord } from '../accountApi';
import { AccountEditStore } from './AccountEditStore';
import { AccountRecordStore } from './AccountRecordStore';
import { AccountRecordType } from './AccountRecordType';
import { accountRecordKind, accountRecordTitle } from './accountRecordKinds';
import { balanceText } from './balanceText';
import { type MoneyOrder, OrderDetailStore } from './OrderDetailStore';
import { refundOrder } from './refundOrder';

vi.mock('../../bill/refund/OrderQRCodePayDialog', () => ({
  OrderQRCodePayDialog: { show: vi.fn(), dismiss: vi.fn() },
}));

const CARD = { acctType: 13, chanId: 10000 };
const { post: send } = NetClient;

const account = (name: string) => {
  const found = stores.accountsStore.filterAccounts.find((one) => one.name === name);
  if (!found) throw new Error(`No account ${name}`);
  return found;
};
const defaults = () =>
  stores.accountsStore.filterAccounts
    .filter((one) => one.defaultFlag === 1)
    .map(({ name }) => name);

beforeAll(() => openTestShop());
beforeEach(async () => {
  vi.restoreAllMocks();
  await stores.accountsStore.showStopped(true);
});

test('a new default account takes what is due on the open sale, until it is stopped', async () => {
  const sale = stores.saleEditorStore;
  const store = new AccountEditStore();
  expect(store.isComplete).toBe(false);
  store.change({ ...CARD, name: '备用金卡', balMoney: 500 });
  await store.setAsDefaultAccount(true);
  await store.saveAccount();
  expect(store.hasChanges).toBe(false);
  expect(account('备用金卡')).toMatchObject({ ...CARD, balMoney: 500, payCap: 4 });
  expect(defaults()).toEqual(['备用金卡']);
  await sale.preparePayment();
  expect(sale.accounts.usual?.name).toBe('备用金卡');

  const edited = new AccountEditStore(account('备用金卡'));
  expect(edited.asksBeforeStop).toBe(true);
  expect(await edited.switchUseEnable(false)).toBe('现金');
  expect([edited.isInUse, edited.isDefault, defaults()]).toEqual([false, false, ['现金']]);
  await expect(edited.setAsDefaultAccount(true)).rejects.toThrow('默认');
  expect(edited.isDefault).toBe(false);
  const records = new AccountRecordStore(account('备用金卡'));
  await records.reload();
  expect(records.dataSource).toMatchObject([{ bizType: 5801, money: 500, balMoney: 500 }]);
});

test('the mark of the only default account passes on, and an edit leaves it alone', async () => {
  const cash = new AccountEditStore(account('现金'));
  cash.change({ name: '现金抽屉' });
  expect(await cash.setAsDefaultAccount(false)).toBe('微信');
  await cash.saveAccount();
  expect(defaults()).toEqual(['微信']);
  expect(await new AccountEditStore(account('现金抽屉')).setAsDefaultAccount(true)).toBeUndefined();
  expect(defaults()).toEqual(['现金抽屉']);
  const restored = new AccountEditStore(account('现金抽屉'));
  restored.change({ name: '现金' });
  await restored.saveAccount();
});

test('an account that was just stopped can still be renamed, also where the list hides it', async () => {
  await stores.accountsStore.showStopped(false);
  const store = new AccountEditStore(account('支付宝'));
  await store.switchUseEnable(false);
  store.change({ name: '旧支付宝' });
  await store.saveAccount();
  const stopped = stores.accountsStore.selectedAccount;
  expect(stopped).toMatchObject({ name: '旧支付宝', flag: 0 });
  const again = new AccountEditStore(stopped);
  await again.switchUseEnable(true);
  again.change({ name: '支付宝' });
  await again.saveAccount();
  expect(account('支付宝').flag).toBe(1);
});

test('an account that fills itself stays in use', async () => {
  const store = new AccountEditStore(account('扫码收款'));
  await expect(store.switchUseEnable(false)).rejects.toThrow('不能停用');
  expect(store.isInUse).toBe(true);
});

test('a lost answer makes no second account, and what was corrected since counts', async () => {
  const store = new AccountEditStore();
  store.change({ ...CARD, name: '定期', balMoney: 500 });
  vi.spyOn(NetClient, 'post').mockImplementationOnce(async (...params) => {
    await send(...params);
    throw new Error('没有网络');
  });
  await expect(store.saveAccount()).rejects.toThrow('没有网络');
  store.change({ balMoney: 600 });
  await store.saveAccount();
  const saved = stores.accountsStore.filterAccounts.filter(({ name }) => name === '定期');
  expect(saved.map(({ balMoney }) => balMoney)).toEqual([600]);
});

test('the cash that a shop opens with is its opening balance, and no income', async () => {
  const added = new AccountEditStore();
  added.change({ acctType: 12, chanId: 0, name: '抽屉' });
  await added.saveAccount();
  const store = new AccountEditStore(account('抽屉'));
  expect([store.hasOpening, store.hasChanges]).toEqual([true, false]);
  store.change({ balMoney: 250 });
  await store.saveAccount();
  expect(account('抽屉').balMoney).toBe(250);
  const records = new AccountRecordStore(account('抽屉'));
  await records.reload();
  expect(records.dataSource.map(({ bizType, money }) => [bizType, money])).toEqual([
    [AccountRecordType.opening, 250],
  ]);
  // It stands above the list as what was there, and nowhere as money that came in.
  expect(records.sumItems.map(({ value }) => value)).toEqual(
    [250, 0, 0, 250].map((money) => balanceText(money)),
  );
  records.setDirection('in');
  await records.reload();
  expect(records.dataSource).toEqual([]);
  expect(new AccountEditStore(account('现金')).hasOpening).toBe(false);
});

test('a range of records never runs backwards', () => {
  const store = new AccountRecordStore(account('现金'));
  store.setDate('start', new Date(2030, 4, 7));
  expect([store.startDate, store.endDate]).toEqual(['2030-05-07', '2030-05-07']);
});

test('a recharge by cash is given back although scan pay is closed', async () => {
  const compId = ask('vx-mdm-saveCustomer', { userName: '周一', mobile: '13877770001' }).val;
  const payways = [
    { typeId: 1, accountId: account('现金').id, money: 100, payFlag: 1, tallyType: 1 },
  ];
  const main = { hashKey: 'cash', shopId: 11, compId, rechargeMoney: 100, proDate: '2026-05-01' };
  const { val } = ask('vx-mdm-payForRechargeMoney', { isPend: '0', main, payways });
  const store = new OrderDetailStore(val);
  await store.loadOrderDetail();
  expect([store.kind, store.canRefund, store.isPaidOnline]).toEqual(['recharge', true, false]);
  const payment = store.detailInfo as MoneyOrder;
  const elsewhere = new OrderDetailStore(val, {
    ...payment,
    main: { ...payment.main, flag: undefined },
  });
  expect([elsewhere.isCancelled, elsewhere.canRefund]).toEqual([false, true]);
  runInAction(() => {
    stores.commonStore.tenantParams.rofa_close_scan_pay = '1';
  });
  expect(stores.commonStore.scanPayClosed).toBe(true);
  await stores.accountsStore.loadAccountsList();
  const before = account('现金').balMoney;
  const { id, ver } = payment.main;
  expect((await store.refund({ seen: { id, ver } })).code).toBe(0);
  await stores.accountsStore.loadAccountsList();
  expect(account('现金').balMoney).toBe(before - 100);
  await store.loadOrderDetail();
  expect([store.isCancelled, store.canRefund]).toEqual([true, false]);
  runInAction(() => {
    stores.commonStore.tenantParams.rofa_close_scan_pay = '0';
  });
});

test('a recharge of which a part is spent goes back after a question', async () => {
  await setParameters({ sales_bill_allow_balance: '1', rofa_enable_verification: '0' });
  const compId = ask('vx-mdm-saveCustomer', { userName: '周三', mobile: '13877770003' }).val;
  const payways = [
    { typeId: 1, accountId: account('现金').id, money: 100, payFlag: 1, tallyType: 1 },
  ];
  const main = { hashKey: 'spent', shopId: 11, compId, rechargeMoney: 100, proDate: dateText() };
  const { val } = ask('vx-mdm-payForRechargeMoney', { isPend: '0', main, payways });
  const spent = ['balance', 'stored'] as const;
  post(
    val + 1000,
    dateText(),
    spent.map((what) => ({ what, a: compId, num: -40 })),
  );
  const store = new OrderDetailStore(val);
  await store.loadOrderDetail();
  const asked = vi.spyOn(AppAlert, 'alert').mockImplementation((_title, _message, buttons) => {
    (buttons as { onPress?: () => void }[])?.at(-1)?.onPress?.();
  });
  const onRefunded = vi.fn();
  await refundOrder(store, onRefunded);
  expect(onRefunded).toHaveBeenCalledOnce();
  expect(asked.mock.calls.map(String).join()).toContain('是否继续');
});

test('online money goes back with the code, and once there is cover without another tap', async () => {
  const online = account('扫码收款');
  const compId = ask('vx-mdm-saveCustomer', { userName: '周二', mobile: '13877770002' }).val;
  const payways = [{ typeId: 16384, accountId: online.id, money: 900, payFlag: 0, tallyType: 2 }];
  const main = { hashKey: 'scan', shopId: 11, compId, rechargeMoney: 900, proDate: dateText() };
  const { val } = ask('vx-mdm-payForRechargeMoney', { isPend: '0', main, payways });
  payByScan(ask, val, { kind: 'recharge' });
  post(0, dateText(), [{ what: 'account', a: online.id, num: -online.balMoney - 100 }]);
  const store = new OrderDetailStore(val);
  await store.loadOrderDetail();
  vi.spyOn(AppAlert, 'alert').mockImplementation((_title, _message, buttons) => {
    (buttons as { onPress?: () => void }[])?.at(-1)?.onPress?.();
  });
  const code = vi.spyOn(SecurityCodePrompt, 'show').mockResolvedValueOnce(undefined);
  const pay = vi.spyOn(OrderQRCodePayDialog, 'show').mockReturnValue();
  const onRefunded = vi.fn();
  await refundOrder(store, onRefunded);
  expect([code.mock.calls.length, pay.mock.calls.length]).toEqual([1, 0]);

  code.mockResolvedValueOnce(demoSecurityCode);
  await refundOrder(store, onRefunded);
  const [[{ qrcodeURL }]] = pay.mock.calls;
  expect(onRefunded).not.toHaveBeenCalled();
  expect(payTopUp(qrcodeURL)).toContain('已退款');
  EventBus.emit(EventConst.RefundRecharge, [{ op: 'recharge', billId: val + 1 }]);
  expect(onRefunded).not.toHaveBeenCalled();
  EventBus.emit(EventConst.RefundRecharge, [{ op: 'recharge', billId: val }]);
  EventBus.emit(EventConst.RefundRecharge, [{ op: 'recharge', billId: val }]);
  expect(onRefunded).toHaveBeenCalledOnce();
  await store.loadOrderDetail();
  expect(store.canRefund).toBe(false);
});

test.each([
  ['zh-Hans-CN', '销售单（已作废）'],
  ['es', 'Venta (anulación)'],
  ['ru', 'Продажа (аннулировано)'],
])('money of a cancelled sale is called so in %s', async (language, title) => {
  const before = i18n.locale;
  await updateLanguage(language);
  const record = { bizType: AccountRecordType.sale1, isTakenBack: true };
  expect(accountRecordTitle(record as AccountRecord)).toBe(title);
  await updateLanguage(before);
});

test('who may not know what goods cost isn’t shown it, though the server tells it', async () => {
  const store = new AccountRecordStore(account('现金'));
  store.setDate('start', new Date('2020-01-01'));
  store.pageSize = 0;
  const shown = async () => {
    await store.reload();
    const [costs, others] = [true, false].map((isCost) =>
      store.dataSource.filter(
        ({ bizType }) => Boolean(accountRecordKind(bizType)?.isCost) === isCost,
      ),
    );
    return [costs[0].money, others[0].money, others[0].balMoney, store.sumItems[3].value].map(
      (value) => value !== undefined && value !== '***',
    );
  };
  expect(await shown()).toEqual([true, true, true, true]);
  vi.spyOn(stores.commonStore, 'hasGeneralPermission').mockImplementation(
    (general) => general !== Generals.purprice,
  );
  expect(await shown()).toEqual([false, true, false, false]);
});

test('who may not see balances is told none, nor the sums from which they follow', async () => {
  vi.spyOn(AppAlert, 'alert').mockReturnValue();
  await openTestShopAs('13800000003');
  const { balMoney } = account('现金');
  expect(balMoney).toBeUndefined();
  expect(new AccountEditStore(account('现金')).asksBeforeStop).toBe(true);
  const store = new AccountRecordStore(account('现金'));
  expect(store.sumItems.map(({ value }) => value)).toEqual(['***', '***', '***', '***']);
  await expect(store.reload()).rejects.toThrow('权限');
});
