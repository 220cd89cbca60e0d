import { beforeEach, expect, test } from 'vitest';
import { type Stores, stores } from '../stores';
import { NewestRequest } from './NewestRequest';

beforeEach(() => {
  stores.commonStore = { unitId: 1, shopId: 2 } as Stores['commonStore'];
  stores.userStore = { user: { userId: 3 } } as Stores['userStore'];
});

function deferred<T>() {
  let resolve = (_value: T) => {};
  let reject = (_reason: Error) => {};
  const promise = new Promise<T>((onResolve, onReject) => {
    resolve = onResolve;
    reject = onReject;
  });
  return { promise, resolve, reject };
}

test('an answer that comes late is dropped, and so is its failure', async () => {
  const requests = new NewestRequest();
  const shown: string[] = [];
  const first = deferred<string>();
  const second = deferred<string>();
  const third = deferred<string>();
  const runs = [first, second, third].map(({ promise }) =>
    requests.apply(promise, (answer) => shown.push(answer)),
  );

  third.resolve('third');
  await runs[2];
  expect(requests.isRunning).toBe(false);
  first.resolve('first');
  second.reject(new Error('offline'));
  await Promise.all(runs);
  expect(shown).toEqual(['third']);
});

test('the newest failure reaches who asked', async () => {
  const requests = new NewestRequest();
  const run = requests.apply(Promise.reject(new Error('offline')), () => undefined);
  expect(requests.isRunning).toBe(true);
  await expect(run).rejects.toThrow('offline');
  expect(requests.isRunning).toBe(false);
});

test.each([
  ['the request is dropped', (requests: NewestRequest) => requests.drop()],
  ['the shop changes', () => Object.assign(stores.commonStore, { shopId: 4 })],
])('an answer is dropped when %s', async (_reason, change) => {
  const requests = new NewestRequest();
  const shown: string[] = [];
  const answer = deferred<string>();
  const run = requests.apply(answer.promise, (text) => shown.push(text));
  change(requests);
  answer.resolve('late');
  await run;
  expect(shown).toEqual([]);
  expect(requests.isRunning).toBe(false);
});
