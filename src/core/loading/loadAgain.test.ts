import { expect, test, vi } from 'vitest';
import { KZError } from '../../net/KZError';
import { NetErrorType } from '../../net/NetErrorType';
import { stores } from '../stores';
import { setupLogger } from '../usage/AppLogger';
import { againLater, loadAgain, loadDue, loadInBackground } from './loadAgain';

setupLogger();
Object.assign(stores, { commonStore: {}, userStore: {} });

test('a network that returns while loads still wait in vain isn’t missed', async () => {
  let cut = (_error: Error) => {};
  const waiting = new Promise((_resolve, reject) => {
    cut = reject;
  });
  const load = vi.fn().mockReturnValueOnce(waiting).mockResolvedValue('there');
  againLater(load);
  const loads = loadAgain();
  loadAgain();
  cut(new Error('timeout'));
  await loads;
  expect(load).toHaveBeenCalledTimes(2);
});

test('what was lost comes with the next page', async () => {
  const lost = new KZError(NetErrorType.TimeOut, '');
  const load = vi.fn().mockRejectedValueOnce(lost).mockResolvedValue('there');
  await loadInBackground(load);
  await loadDue();
  expect(load).toHaveBeenCalledTimes(2);
});

test('a line that returns waits for no pause, also where something still loads', async () => {
  const refused = vi.fn().mockRejectedValueOnce(new KZError(NetErrorType.BusinessError, ''));
  await loadInBackground(refused);
  await loadDue();
  expect(refused).toHaveBeenCalledTimes(1);
  againLater(async () => {
    loadAgain();
    loadDue();
  });
  await loadDue();
  expect(refused).toHaveBeenCalledTimes(2);
});

test.each([
  ['a server that was busy', new KZError(NetErrorType.BusinessError, ''), false],
  ['a fault of the server', new KZError(NetErrorType.HttpError, ''), false],
  ['an answer that nobody understands', new TypeError('rows'), false],
  ['what its page has told', new KZError(NetErrorType.BusinessError, ''), true],
])('%s is asked again, but not with each page', async (_what, error, isTold) => {
  vi.useFakeTimers();
  const load = vi.fn().mockRejectedValue(error);
  const tell = () => load().catch((failure: unknown) => againLater(tell, failure));
  await loadInBackground(isTold ? tell : load);
  // A page opens each second for an hour.
  for (let page = 0; page < 3600; page += 1) {
    vi.advanceTimersByTime(1000);
    await loadDue();
  }
  expect(load.mock.calls.length).toBeGreaterThan(5);
  expect(load.mock.calls.length).toBeLessThan(40);
  load.mockClear();
  load.mockResolvedValue('there');
  vi.advanceTimersByTime(120_000);
  await loadDue();
  expect(load).toHaveBeenCalledTimes(1);
  load.mockClear();
  vi.advanceTimersByTime(3_600_000 * 24);
  await loadDue();
  expect(load).not.toHaveBeenCalled();
  vi.useRealTimers();
});

test('what a server refuses for good doesn’t pile up with each bill, while what got lost all comes', async () => {
  vi.useFakeTimers();
  const ask = vi.fn().mockRejectedValue(new KZError(NetErrorType.BusinessError, ''));
  const bills = Array.from({ length: 500 });
  for (const _bill of bills) await loadInBackground(() => ask());
  ask.mockClear();
  vi.advanceTimersByTime(120_000);
  await loadDue();
  expect(ask.mock.calls.length).toBeLessThan(50);
  ask.mockResolvedValue('there');
  await loadAgain();

  const read = vi.fn().mockRejectedValue(new KZError(NetErrorType.TimeOut, ''));
  for (const _bill of bills) await loadInBackground(() => read());
  read.mockReset();
  await loadDue();
  expect(read).toHaveBeenCalledTimes(bills.length);
  vi.useRealTimers();
});

test('a server that was down for a while leaves nothing out that the shop has asked it for', async () => {
  vi.useFakeTimers();
  const isDown = new KZError(NetErrorType.HttpError, '');
  const loads = Array.from({ length: 70 }, () => vi.fn().mockRejectedValue(isDown));
  for (const load of loads) await loadInBackground(load);
  for (let page = 0; page < 10; page += 1) {
    vi.advanceTimersByTime(60_000);
    await loadDue();
  }
  for (const load of loads) load.mockReset();
  vi.advanceTimersByTime(120_000);
  await loadDue();
  for (const load of loads) expect(load).toHaveBeenCalledTimes(1);
  vi.useRealTimers();
});

test('what a server can’t answer just then doesn’t wait behind what it refuses with each bill', async () => {
  vi.useFakeTimers();
  const refusal = new KZError(NetErrorType.BusinessError, '');
  async function sellForMinutes(count: number) {
    for (let bill = 0; bill < count; bill += 1) {
      await loadInBackground(() => Promise.reject(refusal));
      vi.advanceTimersByTime(60_000);
      await loadDue();
    }
  }
  await sellForMinutes(300);
  const busy = vi.fn().mockRejectedValueOnce(refusal).mockResolvedValue('there');
  await loadInBackground(busy);
  await sellForMinutes(1);
  expect(busy).toHaveBeenCalledTimes(2);
  vi.useRealTimers();
});

test('what got lost in an hour without a line comes a few at a time: the next sale doesn’t wait behind it', async () => {
  let running = 0;
  let most = 0;
  const load = vi.fn(async () => {
    running += 1;
    most = Math.max(most, running);
    await new Promise((resolve) => setImmediate(resolve));
    running -= 1;
  });
  for (let print = 0; print < 200; print += 1) againLater(() => load());
  await loadAgain();
  expect(load).toHaveBeenCalledTimes(200);
  expect(most).toBeLessThan(5);
});

test('what a server refused before doesn’t wait behind what is slow either', async () => {
  let end = () => {};
  const slow = new Promise<void>((resolve) => {
    end = resolve;
  });
  againLater(() => slow);
  const refused = vi.fn().mockRejectedValueOnce(new KZError(NetErrorType.HttpError, ''));
  await loadInBackground(refused);
  const back = loadAgain();
  await expect.poll(() => refused.mock.calls.length).toBe(2);
  end();
  await back;
});

test('what got lost comes with the line, also behind what is slow or refused by now', async () => {
  const lost = new KZError(NetErrorType.TimeOut, '');
  const refusal = new KZError(NetErrorType.BusinessError, '');
  let end = () => {};
  const slow = new Promise<void>((resolve) => {
    end = resolve;
  });
  const answers = [() => slow, ...Array.from({ length: 40 }, () => () => Promise.reject(refusal))];
  const loads = answers.map((answer) => vi.fn(answer).mockRejectedValueOnce(lost));
  const wanted = vi.fn().mockRejectedValueOnce(lost).mockResolvedValue('there');
  for (const load of [...loads, wanted]) await loadInBackground(load);
  const back = loadAgain();
  await expect.poll(() => wanted.mock.calls.length).toBe(2);
  end();
  await back;
});

test('a line that is gone again isn’t waited for by one after the other', async () => {
  const load = vi.fn().mockRejectedValue(new KZError(NetErrorType.TimeOut, ''));
  for (let print = 0; print < 200; print += 1) againLater(() => load());
  await loadAgain();
  expect(load.mock.calls.length).toBeLessThan(10);
  load.mockReset();
  await loadAgain();
  expect(load).toHaveBeenCalledTimes(200);
});
