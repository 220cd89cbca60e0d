/*
 * Runs ScanPayWait together with its real store on fake timers, replacing the two payment
 * requests, the location and the alert. A test hands in codes, moves the clock, changes what the
 * status request answers and presses buttons of the latest question. It then counts charges,
 * questions and outcomes. The mocks are shared by the tests, so they are cleared before each one.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { Alert } from '../../../components/popup/Alert';
import type { CommonStore } from '../../../core/CommonStore';
import { stores } from '../../../core/stores';
import { KZError } from '../../../net/KZError';
import { NetErrorType } from '../../../net/NetErrorType';
import { LocationReader } from '../../../platform/location';
import { OnlinePayModel } from '../../payment/OnlinePayModel';
import { onlinePayApi } from '../../payment/onlinePayApi';
import { ScanPayWait } from './ScanPayWait';

const launch = vi.spyOn(onlinePayApi, 'onlinePay');
const check = vi.spyOn(onlinePayApi, 'checkPayStatus');
const closeQuestion = vi.fn(async () => undefined);
const ask = vi.spyOn(Alert, 'alert').mockReturnValue({ close: closeQuestion });
const onSuccess = vi.fn();
const onFail = vi.fn();
const close = vi.fn(async () => undefined);

const CODE = '134567890123456780';

/**
 * The async variant also lets promises settle between timers, which the launch and the polling
 * after it need.
 */
const seconds = (count: number) => vi.advanceTimersByTimeAsync(count * 1000);
/**
 * Presses a button of the question asked last, even if that has been closed since. Index 0 leaves
 * or confirms, index 1 waits on; a button without onPress does nothing.
 */
const press = (index: number) => ask.mock.lastCall?.[0].buttons?.[index].onPress?.();
const answer = (val: boolean) => ({ code: 0, data: { val } });

let wait: ScanPayWait;

beforeEach(() => {
  vi.useFakeTimers();
  vi.clearAllMocks();
  stores.commonStore = { scanPayClosed: false } as CommonStore;
  vi.spyOn(LocationReader, 'getLocation').mockResolvedValue({});
  // By default the charge is accepted but no money has come, so a wait stays open until a test
  // changes the status answer.
  launch.mockReset().mockResolvedValue(answer(false));
  check.mockReset().mockResolvedValue(answer(false));
  const model = Object.assign(new OnlinePayModel(), { billId: 7, value: 138 });
  wait = new ScanPayWait(model, { close, onSuccess, onFail });
});

test('two readers that read the same code charge the customer once', async () => {
  wait.takeCode(CODE);
  wait.takeCode(CODE);
  await seconds(3);
  expect(launch).toHaveBeenCalledTimes(1);
  check.mockResolvedValue(answer(true));
  await seconds(3);
  expect([onSuccess.mock.calls.length, onFail.mock.calls.length]).toEqual([1, 0]);
});

// A business refusal puts the code among the refused ones, and until the message is confirmed no
// scanned code is taken. Hence one charge and one alert after the first loop. Afterwards CODE is
// still refused, the goods code has 13 digits instead of 16 to 24, and the link isn't all digits,
// so just the last one is charged.
test('a refused code that stays before the camera is neither charged nor told again', async () => {
  const refusal = new KZError(NetErrorType.BusinessError, '付款码无效', { errorCode: -1 });
  launch.mockRejectedValueOnce(refusal);
  wait.takeCode(CODE);
  await seconds(2);
  const next = '289012345678901234';
  // The next one waits until the refusal was read.
  for (const code of [CODE, next, CODE]) {
    wait.takeCode(code);
    await seconds(2);
  }
  expect([launch.mock.calls.length, ask.mock.calls.length]).toEqual([1, 1]);
  expect(ask.mock.lastCall?.[0].message).toBe('付款码无效');
  press(0);
  // What lies about at the till can't pay.
  for (const code of [CODE, '6900000000014', 'https://shop.test/1345678901234567', next]) {
    wait.takeCode(code);
    await seconds(2);
  }
  expect(launch.mock.calls.map(([{ payCode }]) => payCode)).toEqual([CODE, next]);
});

// Six digits would fail the pattern for scanned codes, but typed ones aren't checked against it.
test('a code that somebody types counts, whatever it looks like', async () => {
  wait.enterCode('888888');
  await seconds(1);
  expect(launch).toHaveBeenCalledTimes(1);
});

test('money that comes while the long wait is in question counts, whatever is pressed then', async () => {
  wait.takeCode(CODE);
  // Counting starts when the code reaches the store, so it can't have got to 60 yet.
  await seconds(59);
  expect(ask).not.toHaveBeenCalled();
  await seconds(2);
  // Waiting on restarts the count at 0, so a second question is due after another 60 seconds.
  press(1);
  await seconds(61);
  expect(ask).toHaveBeenCalledTimes(2);
  check.mockResolvedValue(answer(true));
  await seconds(3);
  expect(closeQuestion).toHaveBeenCalled();
  // This presses "back" on a question already closed; the wait is settled, so it must not add a
  // failure to the success.
  press(0);
  await seconds(61);
  expect([onSuccess.mock.calls.length, onFail.mock.calls.length]).toEqual([1, 0]);
  expect(close).toHaveBeenCalledTimes(1);
});

test('who waits on after a refusal, though he was about to leave, can scan the next code', async () => {
  const refusal = new KZError(NetErrorType.BusinessError, '付款码无效', { errorCode: -1 });
  launch.mockRejectedValueOnce(refusal);
  wait.takeCode(CODE);
  await seconds(2);
  // This question replaces the refusal, whose button can then no longer be pressed, so asking must
  // itself end the pause in scanning.
  wait.askToLeave();
  press(1);
  wait.takeCode('289012345678901234');
  await seconds(2);
  expect(launch).toHaveBeenCalledTimes(2);
});

test('nobody waits for the money of a bill that was cancelled elsewhere', async () => {
  wait.takeCode(CODE);
  await seconds(2);
  // A void bill has to reach the store as MoneyGoesBack, the one polling error that it reports as
  // a failure.
  check.mockResolvedValue({ code: 0, data: { val: false, isVoid: true } });
  await seconds(3);
  expect([onSuccess.mock.calls.length, onFail.mock.calls.length]).toEqual([0, 1]);
});

test('who gives up is told so once, and a code that waits is forgotten', async () => {
  wait.takeCode('');
  wait.takeCode(CODE);
  wait.askToLeave();
  press(0);
  // 70 seconds would be enough for a delayed code to be charged and for the long wait question to
  // appear.
  await seconds(70);
  expect(launch).not.toHaveBeenCalled();
  expect([onSuccess.mock.calls.length, onFail.mock.calls.length]).toEqual([0, 1]);
});

test('a wait that ends with its session asks and tells the next user nothing', async () => {
  wait.takeCode(CODE);
  await seconds(5);
  // Unlike leaving through a question, end() settles the wait without telling either callback.
  wait.end();
  check.mockClear().mockResolvedValue(answer(true));
  await seconds(70);
  const calls = [check, ask, onSuccess, onFail].map(({ mock }) => mock.calls.length);
  expect(calls).toEqual([0, 0, 0, 0]);
});
