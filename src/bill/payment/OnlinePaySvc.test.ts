/*
 * Drives the payment service with network calls, popups and speech stubbed, on a clock that the
 * tests move by hand. A payment sends one launch request and then asks for its status until it is
 * paid, void, cancelled or given up, so the replies given to `launch` and `check` decide which
 * path a test takes. `outcome` moves the clock and tells how the payment stands. The spies and
 * stores are shared, and most are set anew before each test.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { AppAlert } from '../../components/popup/AppAlert';
import type { CommonStore } from '../../core/CommonStore';
import { LocalEventKeys, LocalSettings } from '../../core/parameters/LocalSettings';
import { stores } from '../../core/stores';
import { t, updateLanguage } from '../../core/texts/i18n';
import type { AccountsStore } from '../../finance/AccountsStore';
import { cancelled } from '../../net/cancelled';
import { KZError } from '../../net/KZError';
import { NetErrorType } from '../../net/NetErrorType';
import { LocationReader, type Position } from '../../platform/location';
import { NativeConfigBridge } from '../../platform/NativeConfigBridge';
import { speech } from '../../platform/speech';
import { BillType } from '../BillType';
import { OnlinePayModel } from './OnlinePayModel';
import { OnlinePaySvc } from './OnlinePaySvc';
import { onlinePayApi } from './onlinePayApi';

const launch = vi.spyOn(onlinePayApi, 'onlinePay');
const check = vi.spyOn(onlinePayApi, 'checkPayStatus');
/**
 * Gets no default reply below, so a test that reaches it has to queue one for each call; otherwise
 * the spy calls the real method.
 */
const refund = vi.spyOn(onlinePayApi, 'refund');
const alert = vi.spyOn(AppAlert, 'alert').mockImplementation(() => undefined);
const speak = vi.spyOn(speech, 'speak').mockImplementation(() => undefined);
const loadAccountsList = vi.fn();
/**
 * Read when the location is asked for, so a test sets it before paying. It keeps its value for the
 * tests that follow.
 */
let position: Position = {};

/**
 * The cast lets a test send values that the type forbids, such as 1 or 'true'.
 */
const reply = (val: unknown) => ({ code: 0, data: { val: val as boolean } });
const refused = (errorCode: number) =>
  new KZError(NetErrorType.BusinessError, 'refused', { errorCode });
const bill = (billType?: BillType) =>
  Object.assign(new OnlinePayModel(), { billId: 7, value: 12.5, billType });

/** Whether the payment succeeds, and with what it fails. */
async function outcome(payment: Promise<void>, seconds = 5) {
  // Both endings become text before the clock moves, so a payment that fails meanwhile leaves no
  // unhandled rejection.
  const settled = payment.then(
    () => 'paid',
    (error: Error) => error.message,
  );
  // The async variant lets promises settle between timers. With a pause of 1.5 s, five seconds
  // leave room for asks at 0, 1.5, 3 and 4.5 s.
  await vi.advanceTimersByTimeAsync(seconds * 1000);
  // A settled payment wins because it comes first; 'waiting' wins only while it is pending. The
  // same payment can be passed in again to let more time go by.
  return Promise.race([settled, 'waiting']);
}

beforeEach(async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  // A new object each time, so neither a closed scan pay nor a currency set by one test reaches
  // the next.
  stores.commonStore = { scanPayClosed: false } as CommonStore;
  stores.accountsStore = { loadAccountsList } as unknown as AccountsStore;
  vi.spyOn(LocationReader, 'getLocation').mockImplementation(async () => position);
  vi.spyOn(NativeConfigBridge, 'identifierForVendor').mockResolvedValue('till-1');
  vi.spyOn(speech, 'engines').mockResolvedValue([{}] as never);
  // The reset also drops queued replies and implementations of earlier tests, while `mockClear`
  // below keeps the silent stubs.
  launch.mockReset().mockResolvedValue(reply(1));
  check.mockReset().mockResolvedValue(reply(true));
  alert.mockClear();
  speak.mockClear();
  loadAccountsList.mockClear();
});
afterEach(() => vi.useRealTimers());

test.each([
  [undefined, 'salesbill-launchMisOnlinePay', 'salesbill-checkMisPayFlag'],
  [BillType.RECHARGE, 'viprecharge-launchMisOnlinePay', 'viprecharge-checkMisPayFlag'],
  [
    BillType.TIMES_CARD,
    'cardRechargeBill-launchMisOnlinePay',
    'cardRechargeBill-checkOnlinePayFlag',
  ],
  [BillType.OPEN_SVIP, 'svipBill-launchMisOnlinePay', 'svipBill-checkMisPayFlag'],
])('a bill of kind %s is charged by its own methods', async (type, launched, asked) => {
  // Half a position: coordinates are sent only when both are there, so the request must have no
  // longitude.
  position = { longitude: 120.1 };
  expect(await outcome(OnlinePaySvc.onlinePay('1316', bill(type)))).toBe('paid');
  const [sent] = launch.mock.calls[0];
  expect(sent).toMatchObject({
    apiKey: `vx-rofa-${launched}`,
    billId: 7,
    payCode: '1316',
    deviceId: 'till-1',
  });
  expect(sent).not.toHaveProperty('longitude');
  expect(check.mock.calls[0][0]).toEqual({ apiKey: `vx-rofa-${asked}`, billId: 7 });
});

// Undecided failures go on to polling, where the default reply says paid. The others reject at
// launch with their own message.
test.each([
  ['the customer types his password', refused(-11), 'paid'],
  ['the answer takes too long', new KZError(NetErrorType.TimeOut, 'slow'), 'paid'],
  ['the connection breaks', new KZError(NetErrorType.UnknownError, 'reset'), 'paid'],
  [
    'a gateway loses patience',
    new KZError(NetErrorType.HttpError, '504', { response: { status: 504, data: '' } }),
    'paid',
  ],
  ['there is no network', new KZError(NetErrorType.NotInternet, 'offline'), 'offline'],
  ['the server refuses', refused(-1), 'refused'],
])('when %s after the code was scanned', async (_reason, failure, result) => {
  launch.mockRejectedValue(failure);
  expect(await outcome(OnlinePaySvc.onlinePay('1316', bill()))).toBe(result);
});

test('only a plain yes counts, and the user decides how long to wait', async () => {
  // Neither value is strictly `true`, so both count as unpaid; the timeouts after them are
  // swallowed and polling goes on.
  check.mockResolvedValueOnce(reply('true')).mockResolvedValueOnce(reply(1));
  check.mockRejectedValue(new KZError(NetErrorType.TimeOut, 'slow'));
  const payment = OnlinePaySvc.onlinePay('1316', bill());
  // A period lasts 30 s: at 29 s no popup is due, at 31 s the first one is open.
  expect(await outcome(payment, 29)).toBe('waiting');
  expect(alert).not.toHaveBeenCalled();
  expect(await outcome(payment, 2)).toBe('waiting');

  // Presses a button of the latest popup: 1 starts another period, 0 gives up and fails with the
  // popup's own message.
  const press = (index: number) => alert.mock.lastCall?.[2]?.[index].onPress?.('');
  press(1);
  expect(await outcome(payment, 31)).toBe('waiting');
  expect(alert).toHaveBeenCalledTimes(2);
  const asked = check.mock.calls.length;
  press(0);
  expect(await outcome(payment, 10)).toBe(alert.mock.lastCall?.[1]);
  expect(check).toHaveBeenCalledTimes(asked);
  expect(speak).not.toHaveBeenCalled();
});

test('a cancelled payment ends at once and says nothing', async () => {
  check.mockImplementation(async (_params, handle) => {
    // Polling keeps the handle it started with, so it meets the abort at its next ask, at 3 s,
    // although `cancel` has already put a new handle in place.
    if (handle?.signal.aborted) throw cancelled();
    return reply(false);
  });
  const payment = OnlinePaySvc.onlinePay('1316', bill());
  expect(await outcome(payment, 2)).toBe('waiting');
  OnlinePaySvc.cancel();
  expect(await outcome(payment, 2)).toBe('cancel request');
  expect(alert).not.toHaveBeenCalled();
});

test('nobody is asked to wait on for a bill that was cancelled meanwhile', async () => {
  check.mockResolvedValue({ code: 0, data: { isVoid: true } });
  expect(await outcome(OnlinePaySvc.onlinePay('1316', bill()))).toBe(t('paidBillIsVoid'));
  expect(alert).not.toHaveBeenCalled();
});

test.each([
  ['zh-Hans-CN', '在线支付成功收款12.5欧元', 'zh-CN'],
  ['en', '€12.50 received online', 'en-US'],
])('received money is announced where the device is set to, in %s', async (language, ...said) => {
  await updateLanguage(language);
  const euros = { curMoneyUnit: '欧元', curMoneySymbol: '€', priceScale: 2 };
  Object.assign(stores.commonStore, euros);
  await LocalSettings.setLocalSettingByKey(LocalEventKeys.ONLINE_PLAY_MUSIC, '1');
  await outcome(OnlinePaySvc.onlinePay('1316', bill()));
  // The payment resolves without waiting for the announcement, so the speech may come later.
  await vi.waitFor(() => expect(speak).toHaveBeenCalledWith(...said));
  // The language outlasts the test, and the last test expects Chinese messages.
  await updateLanguage('zh-Hans-CN');
});

test('a refund that the channel refuses leaves the accounts alone', async () => {
  // A refusal arrives as a normal reply, not as an error, and goes back to the caller; only code 0
  // reloads the accounts.
  refund.mockResolvedValueOnce({ code: 400, subCode: 401, data: { rechargeUrl: 'x' } });
  expect(await OnlinePaySvc.refund(undefined, 9, BillType.RECEIPT)).toMatchObject({ code: 400 });
  expect(refund).toHaveBeenLastCalledWith({ finIoId: 9 }, false);
  expect(loadAccountsList).not.toHaveBeenCalled();
  refund.mockResolvedValueOnce({ code: 0, data: {} });
  await OnlinePaySvc.refund(7, 9, BillType.RECHARGE);
  expect(refund).toHaveBeenLastCalledWith({ billId: 7, finIoId: 9 }, true);
  expect(loadAccountsList).toHaveBeenCalled();
});

test('nothing is charged or given back while scan pay is closed', async () => {
  stores.commonStore = { scanPayClosed: true } as CommonStore;
  await expect(OnlinePaySvc.onlinePay('1316', bill())).rejects.toThrow('扫码收款暂不可用');
  await expect(OnlinePaySvc.refund(7)).rejects.toThrow('扫码退款暂不可用');
  expect(launch).not.toHaveBeenCalled();
});
