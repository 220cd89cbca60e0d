import { beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { total } from '../../../../server/core/records/ledger';
import { payByScan } from '../../../../server/demo/payByScan';
import { AppAlert } from '../../../components/popup/AppAlert';
import { stores } from '../../../core/stores';
import { CustomerQuery } from '../../../db/CustomerQuery';
import { GoodsSvc } from '../../../db/GoodsSvc';
import { frontNavigation } from '../../../navigation/frontNavigation';
import { KZError } from '../../../net/KZError';
import { NetClient } from '../../../net/NetClient';
import { NetErrorType } from '../../../net/NetErrorType';
import { BillType } from '../../BillType';
import type { BillEditorParams } from '../../editor/BillEditorSession';
import type { LoadedBill } from '../../editor/LoadedBill';
import { onlinePayApi } from '../../payment/onlinePayApi';
import type { SaleEditorStore } from '../../sale/SaleEditorStore';
import { ask, openTestShop, openTestShopAs } from '../../testShop';
import { BillPayingScreenStore } from '../BillPayingScreenStore';
import { leaveSettledBill } from '../leaveSettledBill';
import { awaitedPayments } from '../scanPay/awaitedPayments';
import { ScanPayWaitDialog } from '../scanPay/ScanPayWaitDialog';
import { resumePayments } from './collectPayment';

let store: SaleEditorStore;

const alert = vi.spyOn(AppAlert, 'alert').mockReturnValue();
const wait = vi.spyOn(ScanPayWaitDialog, 'show');
const told = () => String(alert.mock.lastCall?.[1]);
const press = (text: string) =>
  alert.mock.lastCall?.[2]?.find((button) => button.text === text)?.onPress?.();

const flagOf = (id: number) => ask('vx-rofa-getBillFull', { id, isPend: 0 }).main.flag;

/** Sells something to be paid online, as far as the wait for the money. */
async function sellOnline(customer?: { id: number; name: string }, cash = 0) {
  store.reset();
  if (customer) await store.buyer.choose(customer);
  const [goods] = await GoodsSvc.fetchGoodsItemsWithParams({ limit: 1 });
  await store.addDetailItem(goods);
  const page = new BillPayingScreenStore({ store, type: BillType.SALE }, () => true);
  await page.refresh();
  const online = store.accounts.items.find(({ account }) => account.name === '扫码收款');
  const notes = store.accounts.items.find(({ account }) => account.name === '现金');
  if (cash) page.setAmount(notes as NonNullable<typeof notes>, cash);
  page.moveTo(online as NonNullable<typeof online>);
  const end = page.onPayingConfirm();
  await vi.waitFor(() => expect(wait).toHaveBeenCalled());
  return { id: wait.mock.lastCall?.[0].model.billId as number, end };
}

beforeAll(async () => {
  store = await openTestShop();
});

beforeEach(() => {
  alert.mockClear();
  wait.mockReset();
});

test('an application that ended while money was awaited waits for it again', async () => {
  const { id } = await sellOnline();
  wait.mockClear();
  const resumed = resumePayments();
  await vi.waitFor(() => expect(wait.mock.lastCall?.[0].model).toMatchObject({ billId: id }));
  wait.mock.lastCall?.[0].onSuccess();
  await resumed;
  expect(told()).toMatch(/扫码收款¥[\d.]+已到账/);
  wait.mockClear();
  await resumePayments();
  expect(wait).not.toHaveBeenCalled();
});

test('who has paid online owes nothing of it on the page that follows', async () => {
  const [{ id, userName }] = await CustomerQuery.getCustomerItems();
  const before = total('balance', id);
  const { end } = await sellOnline({ id, name: userName });
  wait.mock.lastCall?.[0].onSuccess();
  expect(Number((await end)?.data.balance)).toBe(before);
});

test('nobody can say whether it came: the device asks again at the next start', async () => {
  const { id } = await sellOnline();
  wait.mockClear();
  const state = vi
    .spyOn(onlinePayApi, 'checkPayStatus')
    .mockRejectedValueOnce(new Error('offline'));
  await resumePayments();
  expect(told()).toContain('无法确认');
  state.mockResolvedValueOnce({ data: { val: true } } as never);
  await resumePayments();
  expect(told()).toContain('已到账');
  state.mockRestore();
  expect(flagOf(id)).toBe(1);
});

/** The wait is given up, and the page of the payment goes on. */
async function giveUp(end: ReturnType<BillPayingScreenStore['onPayingConfirm']>) {
  wait.mock.lastCall?.[0].onFail?.();
  const settled = await end;
  const navigation = { goBack: vi.fn() };
  const route = { params: { type: BillType.SALE } };
  await leaveSettledBill(settled as never, { navigation, route } as never);
}

test('the payment that was given up can be tried again on the same sale', async () => {
  const { id, end } = await sellOnline();
  await giveUp(end);
  press('重新扫码收款');
  await vi.waitFor(() => expect(wait).toHaveBeenCalledTimes(2));
  expect(wait.mock.lastCall?.[0].model.billId).toBe(id);
  wait.mock.lastCall?.[0].onSuccess();
  await vi.waitFor(() => expect(told()).toContain('已到账'));
});

test('a sale that was cancelled while its money was awaited isn’t asked about any more', async () => {
  const { id } = await sellOnline();
  ask('vx-rofa-cancellationBill', { id });
  const attempt = { billId: id, payCode: '134567890123456780' };
  expect(() => ask('vx-rofa-salesbill-launchMisOnlinePay', attempt)).toThrow('没有待支付');
  wait.mockClear();
  await resumePayments();
  expect(told()).toContain('原路退回');
  alert.mockClear();
  await resumePayments();
  expect(alert).not.toHaveBeenCalled();
  expect(wait).not.toHaveBeenCalled();
});

test('as long as nobody can tell whether the money came, the sale stays in force', async () => {
  const { id, end } = await sellOnline();
  await giveUp(end);
  const state = vi
    .spyOn(onlinePayApi, 'checkPayStatus')
    .mockRejectedValueOnce(new Error('offline'));
  press('退回收银');
  await vi.waitFor(() => expect(told()).toContain('无法确认'));
  expect(flagOf(id)).toBe(1);
  state.mockResolvedValueOnce({ data: { val: true } } as never);
  await resumePayments();
  expect(told()).toContain('已到账');
  state.mockRestore();
});

test.each([{ val: false }, { val: false, isVoid: true }])(
  'a sale that was paid at another till meanwhile stays sold, where the server says %o',
  async (data) => {
    const open = vi.spyOn(frontNavigation, 'navigate').mockClear().mockReturnValue();
    const { id, end } = await sellOnline();
    await giveUp(end);
    const { main, details, payways } = ask('vx-rofa-getBillFull', { id, isPend: 0 });
    const { rows } = ask('vx-fin-acct-list-by-tenantReal', { shopId: main.shopId });
    const cash = rows.find(({ name }: { name: string }) => name === '现金');
    const [{ money }] = payways;
    ask('vx-rofa-saveBill', {
      isPend: 0,
      main: { ...main, hashKey: 'paid at another till' },
      details,
      payways: [{ typeId: 1, accountId: cash.id, money, payFlag: 1, tallyType: 1 }],
      fin: {},
    });
    const state = vi.spyOn(onlinePayApi, 'checkPayStatus').mockResolvedValue({ data } as never);
    press('退回收银');
    await vi.waitFor(() => expect(told()).toContain('已由他人修改'));
    state.mockRestore();
    expect([flagOf(id), open.mock.calls.length]).toEqual([1, 0]);
    const awaited = await awaitedPayments.list();
    expect(awaited.map(({ data }) => data.val)).not.toContain(id);
  },
);

test('what was given in notes beside a payment that failed is all that is paid when the sale is at the till again', async () => {
  const open = vi.spyOn(frontNavigation, 'navigate').mockClear().mockReturnValue();
  const { end } = await sellOnline(undefined, 20);
  await giveUp(end);
  press('退回收银');
  await vi.waitFor(() => expect(open).toHaveBeenCalled());
  const [, { takenBack }] = open.mock.lastCall as unknown as [string, BillEditorParams];
  await store.loadDraft(takenBack as LoadedBill);
  const page = new BillPayingScreenStore({ store, type: BillType.SALE }, () => true);
  await page.refresh();
  const paid = store.accounts.filled.map(({ account, value }) => [account.name, value]);
  expect([paid, page.payingStore.owe]).toEqual([[['现金', 20]], store.totalMoney - 20]);
  page.close();
  open.mockRestore();
});

test('a sale whose payment is given up is taken back by whoever made it, with its customer and goods', async () => {
  const [{ id: custId, userName }] = await CustomerQuery.getCustomerItems();
  await openTestShopAs('13800000003');
  store = stores.saleEditorStore;
  const open = vi.spyOn(frontNavigation, 'navigate').mockReturnValue();
  const { id, end } = await sellOnline({ id: custId, name: userName });
  await giveUp(end);
  expect(told()).toContain('未到账');
  press('退回收银');
  await vi.waitFor(() => expect(open).toHaveBeenCalled());
  expect(flagOf(id)).toBe(-1);

  const [editor, { takenBack }] = open.mock.lastCall as unknown as [string, BillEditorParams];
  await store.loadDraft(takenBack as LoadedBill);
  const { customer, totalNum, type, savedBill, sent } = store;
  expect([editor, customer?.id, totalNum]).toEqual(['SaleBillEditor', custId, 1]);
  expect([type, savedBill, sent]).toEqual(['add', undefined, undefined]);
  store.setPayAccounts();
  const { data } = await store.save();
  expect(flagOf(data.val)).toBe(1);
  // Once it is paid, he may not cancel it.
  expect(() => ask('vx-rofa-cancellationBill', { id: data.val })).toThrow('权限');
  await resumePayments();
  expect(wait).toHaveBeenCalledTimes(1);
});

test('a sale that was taken back without an answer is at the till again, also after a restart', async () => {
  const open = vi.spyOn(frontNavigation, 'navigate').mockClear().mockReturnValue();
  const { id, end } = await sellOnline();
  await giveUp(end);
  const { post } = NetClient;
  const net = vi.spyOn(NetClient, 'post').mockImplementation(async (path, params, options) => {
    const answer = await post(path, params, options);
    if (params?.apiKey !== 'vx-rofa-cancellationBill') return answer as never;
    throw new KZError(NetErrorType.TimeOut, '请求超时');
  });
  press('退回收银');
  await vi.waitFor(() => expect(alert).toHaveBeenCalledTimes(2));
  net.mockRestore();
  expect([flagOf(id), open.mock.calls.length]).toEqual([-1, 0]);
  await resumePayments();
  const [, params] = open.mock.lastCall as unknown as [string, BillEditorParams];
  expect(params.takenBack?.details).toHaveLength(1);
  await resumePayments();
  expect(open).toHaveBeenCalledTimes(1);
});

test('goods of a sale that somebody else has cancelled meanwhile come back to the till, too', async () => {
  const open = vi.spyOn(frontNavigation, 'navigate').mockClear().mockReturnValue();
  const { id, end } = await sellOnline();
  await giveUp(end);
  ask('vx-rofa-cancellationBill', { id });
  press('退回收银');
  await vi.waitFor(() => expect(open).toHaveBeenCalled());
  const [, params] = open.mock.lastCall as unknown as [string, BillEditorParams];
  expect(params.takenBack?.details).toHaveLength(1);
});

test('who leaves with the goods though his phone didn’t pay owes them, and may still pay them', async () => {
  const [{ id: custId, userName }] = await CustomerQuery.getCustomerItems();
  const before = total('balance', custId);
  const { id, end } = await sellOnline({ id: custId, name: userName });
  await giveUp(end);
  press('暂不收款');
  await vi.waitFor(() => expect(total('balance', custId)).toBeLessThan(before));
  await vi.waitFor(async () => expect(await awaitedPayments.list()).toEqual([]));
  payByScan(ask, id);
  expect(total('balance', custId)).toBe(before);
});

test('a till whose server doesn’t take an unpaid sale back can go on', async () => {
  const { id, end } = await sellOnline();
  await giveUp(end);
  const labels = () => alert.mock.lastCall?.[2]?.map(({ text }) => text);
  expect(labels()).toEqual(['退回收银', '重新扫码收款']);
  const { post } = NetClient;
  const net = vi.spyOn(NetClient, 'post').mockImplementation(async (path, params, options) => {
    if (params?.apiKey !== 'vx-rofa-cancellationBill') return post(path, params, options) as never;
    throw new KZError(NetErrorType.BusinessError, '没有权限');
  });
  press('退回收银');
  await vi.waitFor(() => expect(labels()).toHaveLength(3));
  net.mockRestore();
  alert.mock.lastCall?.[2]?.at(-1)?.onPress?.();
  expect(flagOf(id)).toBe(1);
});
