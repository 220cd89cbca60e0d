/*
 * Drives `SaveKey` and `saveStep` with senders that succeed, get refused or lose their answer, and
 * compares the hash keys they were given: an equal key means the same save, a new one another
 * save. Open saves and the last sender of a key outlive a single `SaveKey`, so a second instance
 * with the same name plays another page or a later visit. Where a former save is asked about, a
 * spy on `SavedRecordSvc.find` gives its fate.
 */
import { beforeAll, expect, test, vi } from 'vitest';
import { ALREADY_SAVED } from '../../net/alreadySaved';
import { KZError } from '../../net/KZError';
import { NetErrorType } from '../../net/NetErrorType';
import { SavedRecordSvc } from '../../net/SavedRecordSvc';
import { stores } from '../stores';
import { SaveKey } from './SaveKey';
import { saveStep } from './saveStep';

beforeAll(() => {
  stores.userStore = { user: null } as never;
  stores.commonStore = {} as never;
});

/**
 * What comes back for a key that was done before; `val` is the id that the next attempt gets as
 * `savedId`.
 */
const refusal = (val?: number) =>
  new KZError(NetErrorType.BusinessError, '', {
    errorCode: ALREADY_SAVED,
    extErrorInfo: { data: { val } },
  });
const lost = () => new KZError(NetErrorType.TimeOut, '超时');

// 0 and undefined are there because the second refusal must end the save even if the first one
// brought no usable id.
test.each([0, undefined, 7])(
  'a save that came to %s and lost its answer is told once, not asked for ever',
  async (val) => {
    const saveKey = new SaveKey();
    const send = vi.fn().mockRejectedValue(refusal(val));
    await expect(saveKey.save(send)).rejects.toThrow('已保存');
    const [[former]] = send.mock.calls;
    // The first refusal leads to one more attempt with the same key and the id; the second one
    // settles the key and is told.
    expect(send.mock.calls).toEqual([
      [former, undefined],
      [former, val],
    ]);
    // The key was settled, so this is a new save with a key of its own.
    await expect(saveKey.save(send)).rejects.toThrow('已保存');
    expect(send.mock.lastCall?.[0]).not.toBe(former);
  },
);

test('who may save another one is told how; of what there is once there can’t be another', async () => {
  const tell = async (isUnique: boolean) => {
    const saveKey = new SaveKey(undefined, undefined, { isUnique });
    const { message } = await saveKey.save(() => Promise.reject(refusal())).catch((error) => error);
    return message.includes('如需再保存一份');
  };
  expect([await tell(false), await tell(true)]).toEqual([true, false]);
});

test('a page that lies beneath goes on with its own save, whatever another one did meanwhile', async () => {
  const keys: string[] = [];
  const send = (outcome: unknown) => async (hashKey: string, savedId?: number) => {
    keys.push(hashKey);
    if (outcome) throw outcome;
    return savedId;
  };
  // The question gets through, but nothing is known of the save.
  const fate = vi.spyOn(SavedRecordSvc, 'find').mockResolvedValue({ data: {} });
  const [below, above] = [new SaveKey('style'), new SaveKey('style')];
  await expect(below.save(send(lost()))).rejects.toThrow('可能已经保存');
  // Nothing has arrived: the key may still do so, and the page above takes it over.
  await above.save(send(undefined));
  // The page above has finished the shared key, so the one beneath has to take a new one.
  await below.save(send(undefined));
  expect([keys[0] === keys[1], keys[1] === keys[2]]).toEqual([true, false]);

  await expect(below.save(send(lost()))).rejects.toThrow();
  fate.mockResolvedValue({ data: { val: 5, billNo: 'A5' } });
  // The save of the page beneath is found here, so this call only tells of it and never sends:
  // `keys` doesn't grow.
  await expect(above.save(send(undefined))).rejects.toThrow('A5');
  await above.save(send(undefined));
  await below.save(send(undefined));
  // Telling it above settled the name but left the page beneath as sender of its key, so it goes
  // on with keys[3] while the page above got a new one.
  expect([keys[4] === keys[3], keys[5] === keys[3]]).toEqual([false, true]);
  fate.mockRestore();
});

test('who can’t hear what became of his former save hears that it may be there, and sends no other', async () => {
  const fate = vi.spyOn(SavedRecordSvc, 'find').mockRejectedValue(lost());
  const send = vi.fn().mockRejectedValue(lost());
  // The second visit finds the open key, asks what became of it, and fails there before it sends.
  for (const _visit of [1, 2]) {
    await expect(new SaveKey('recharge 7').save(send)).rejects.toThrow('可能已经保存');
  }
  expect(send).toHaveBeenCalledOnce();
  fate.mockRestore();
});

test('a step is the same one until its record has taken another', async () => {
  const keys: string[] = [];
  const take = (step: string, outcome?: unknown) =>
    saveStep('transfer 5', step, async (hashKey) => {
      keys.push(hashKey);
      if (outcome) throw outcome;
    });
  await expect(take('receive', lost())).rejects.toThrow();
  await take('receive');
  await expect(take('receive', lost())).rejects.toThrow();
  await take('return');
  await take('receive');
  // Each key becomes the index of its first use: the retry repeats 0, a receipt after a finished
  // one is new (2), and the last is 4 and not 2, because the return came between.
  const numbers = keys.map((key) => keys.indexOf(key));
  expect(numbers).toEqual([0, 0, 2, 3, 4]);
});

test('two tills with one login that begin in the same moment don’t take each other’s save for their own', async () => {
  // Only the date stands still, so both keys are made at the same time.
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 60_000 });
  const own = (await import('./newHashKey')).newHashKey();
  // Fresh modules share no state with the first ones, like a second till; their stores need a user
  // again.
  vi.resetModules();
  (await import('../stores')).stores.userStore = { user: null } as never;
  const other = (await import('./newHashKey')).newHashKey();
  vi.useRealTimers();
  // With this part equal, the keys can't differ merely by the moment.
  expect(Math.floor(Number(other.split(' ').at(-1)))).toBe(
    Math.floor(Number(own.split(' ').at(-1))),
  );
  expect(other).not.toBe(own);
});

test('a page that goes on to another customer begins another save, also where nobody knows the question', async () => {
  const notFound = new KZError(NetErrorType.HttpError, '404', {
    response: { status: 404, data: '' },
  });
  const fate = vi.spyOn(SavedRecordSvc, 'find').mockRejectedValue(notFound);
  let customer = 'payment of 1';
  const saveKey = new SaveKey(() => customer);
  const keys: string[] = [];
  const send = (outcome?: Error) => async (hashKey: string) => {
    keys.push(hashKey);
    if (outcome) throw outcome;
  };
  await expect(saveKey.save(send(lost()))).rejects.toThrow();
  customer = 'payment of 2';
  await saveKey.save(send());
  // Who comes back to the first one has its key again, and may get its answer.
  customer = 'payment of 1';
  // The old key is sent again and succeeds, but that may be the former save's answer, so the user
  // is told that it was saved.
  await expect(new SaveKey(() => customer).save(send())).rejects.toThrow('已保存');
  expect([keys[0] === keys[1], keys[0] === keys[2]]).toEqual([false, true]);
  fate.mockRestore();
});
