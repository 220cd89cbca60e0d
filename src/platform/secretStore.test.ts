// @vitest-environment jsdom
import { getMany, keys } from 'idb-keyval';
import { expect, test, vi } from 'vitest';
import { secretStore } from './secretStore';

test('a secret is there after a restart and lies nowhere in the clear', async () => {
  await secretStore.set('session', 'abc-会话');
  vi.resetModules();
  const restarted = await import('./secretStore');
  expect(await restarted.secretStore.get('session')).toBe('abc-会话');

  const store = (await import('idb-keyval')).createStore('quillo-secret', 'keyValue');
  const [key, sealed] = await getMany<CryptoKey & { bytes: ArrayBuffer }>(await keys(store), store);
  expect(key?.extractable).toBe(false);
  expect(new TextDecoder().decode(sealed?.bytes)).not.toContain('abc');

  await secretStore.remove('session');
  expect(await secretStore.get('session')).toBeUndefined();
});
