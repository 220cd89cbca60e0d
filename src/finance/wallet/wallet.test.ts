import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { post, total } from '../../../server/core/records/ledger';
import { insert, records } from '../../../server/core/records/record';
import { signBankContract, walletOf } from '../../../server/finance/wallet';
import { ask, openTestShop } from '../../bill/testShop';
import { OnlinePayFlowStore } from './OnlinePayFlowStore';
import { SignPolling } from './SignPolling';
import { WalletManagerStore } from './WalletManagerStore';
import { WithDrawStore } from './WithDrawStore';
import { walletApi } from './walletApi';

const SESSION = { unitId: 1, shopId: 11, userId: 101, id: '', isBoss: true, origin: '' };

afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

describe('a withdrawal', () => {
  let store: WithDrawStore;
  const balance = () => total('account', walletOf(11, SESSION)?.id ?? 0);
  const taken = () => records('withdrawal', { state: 0, money: 100 }, SESSION).length;

  beforeEach(async () => {
    await openTestShop();
    const paid = insert('sale', { form: {} }, SESSION);
    post(paid.id, '2026-12-01', [{ what: 'account', a: walletOf(11, SESSION)?.id ?? 0, num: 500 }]);
    const wallet = new WalletManagerStore();
    await wallet.fetchData();
    signBankContract((await wallet.fetchSignState()).signData);
    store = new WithDrawStore(wallet);
  });

  test.each([0, -1, 0.001])('of %d is refused before it is sent', async (money) => {
    const send = vi.spyOn(walletApi, 'fetchWithdrawApply');
    store.setMoney(money);
    await expect(store.submit()).rejects.toThrow('提现金额');
    expect(send).not.toHaveBeenCalled();
  });

  test('pressed twice takes the money once', async () => {
    const before = balance();
    store.setMoney(100);
    await Promise.all([store.submit(), store.submit()]);
    expect([balance(), taken()]).toEqual([before - 100, 1]);
  });

  const loseAnswer = () => {
    const { fetchWithdrawApply } = walletApi;
    vi.spyOn(walletApi, 'fetchWithdrawApply').mockImplementationOnce(async (params) => {
      await fetchWithdrawApply(params);
      throw new Error('lost');
    });
  };

  test('of all there is, pressed again after a lost answer, is told to be done', async () => {
    loseAnswer();
    store.takeAll();
    await expect(store.submit()).rejects.toThrow('lost');
    await store.wallet.fetchData();
    expect([balance(), store.balance]).toEqual([0, 0]);
    await expect(store.submit()).resolves.toHaveProperty('billNo');
    store.setMoney(1);
    await expect(store.submit()).rejects.toThrow('超过钱包余额');
  });

  test('over a lost answer takes it once too, and another amount then is a word to the user', async () => {
    const before = balance();
    loseAnswer();
    store.setMoney(100);
    await expect(store.submit()).rejects.toThrow('lost');
    // Left and opened again, with another amount in mind.
    store = new WithDrawStore(store.wallet);
    store.setMoney(120);
    await expect(store.submit()).rejects.toThrow('已保存');
    expect([balance(), taken()]).toEqual([before - 100, 1]);
  });
});

test.each([
  ['signed at once', [1], [true], 1],
  ['signed after a while, over a failed request', [0, undefined, 2, 1], [true], 4],
  ['refused', [0, -1], [false], 2],
  ['refused otherwise', [-2], [false], 1],
])('%s: the asking ends with the answer', async (_what, answers, settled, asked) => {
  vi.useFakeTimers();
  const request = vi.fn(async () => {
    const status = answers[request.mock.calls.length - 1];
    if (status === undefined) throw new Error('offline');
    return { status };
  });
  const onSettled = vi.fn();
  new SignPolling(request).start(onSettled);
  await vi.advanceTimersByTimeAsync(20_000);
  expect(onSettled.mock.calls.flat()).toEqual(settled);
  expect(request).toHaveBeenCalledTimes(asked);
});

test('whoever leaves hears nothing more, and only the last signing is asked for', async () => {
  vi.useFakeTimers();
  let answer: (state: { status: number }) => void = () => undefined;
  const request = vi.fn(
    () =>
      new Promise<{ status: number }>((resolve) => {
        answer = resolve;
      }),
  );
  const onSettled = vi.fn();
  const polling = new SignPolling(request);
  polling.start(onSettled);
  polling.stop();
  answer({ status: 1 });
  await vi.advanceTimersByTimeAsync(10_000);
  expect([onSettled.mock.calls.length, request.mock.calls.length]).toEqual([0, 1]);

  polling.start(onSettled);
  answer({ status: 0 });
  await vi.advanceTimersByTimeAsync(1000);
  polling.start(onSettled);
  await vi.advanceTimersByTimeAsync(10_000);
  expect(request).toHaveBeenCalledTimes(3);
});

test('two payments of the same second are both listed', async () => {
  await openTestShop();
  ask('vx-rofa-payNotifyConfig-save', { payFlowQry: 1, staffIds: '101' });
  const store = new OnlinePayFlowStore(10);
  await store.reload();
  // Early in the day the demonstration shop was paid just now, too.
  const before = store.dataSource.length;
  for (const num of [30, 40]) {
    const { id } = insert('sale', { form: {} }, SESSION);
    post(id, '2026-12-01', [{ what: 'account', a: walletOf(11, SESSION)?.id ?? 0, num }]);
  }
  await store.reload();
  expect(new Set(store.dataSource.map(({ key }) => key)).size).toBe(before + 2);
});
