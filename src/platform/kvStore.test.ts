import { expect, test, vi } from 'vitest';
import { kvStore } from './kvStore.android';

const { former, present } = vi.hoisted(() => {
  const storeOf = (texts: Map<string, string>) => ({
    getItem: async (key: string) => texts.get(key) ?? null,
    setItem: async (key: string, text: string) => void texts.set(key, text),
    removeItem: async (key: string) => void texts.delete(key),
    getAllKeys: async () => [...texts.keys()],
  });
  return { former: storeOf(new Map([['draft', 'old']])), present: storeOf(new Map()) };
});
vi.mock('@react-native-async-storage/async-storage', () => ({ default: former }));
vi.mock('expo-sqlite/kv-store', () => ({ default: present }));

test('Android finds what an earlier version kept, until it is changed or removed', async () => {
  expect(await kvStore.get('draft')).toBe('old');
  await kvStore.set('draft', 'new');
  expect([await kvStore.get('draft'), await kvStore.keys()]).toEqual(['new', ['draft']]);
  await kvStore.remove('draft');
  expect(await kvStore.get('draft')).toBeUndefined();
});
