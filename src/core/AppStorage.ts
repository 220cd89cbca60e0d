import { kvStore } from '../platform/kvStore';

interface Entry {
  data: unknown;
  expiresAt: number | null;
}

interface SaveOptions {
  key: string;
  data: unknown;
  /** Milliseconds until the entry counts as gone; null or nothing keeps it for good. */
  expires?: number | null;
}

function loadError(name: 'NotFoundError' | 'ExpiredError', key: string) {
  const error = new Error(`${name}: ${key}`);
  error.name = name;
  return error;
}

/** Values that outlive the application. Loading rejects with "NotFoundError" or "ExpiredError". */
export const AppStorage = {
  async load<T = unknown>({ key }: { key: string }): Promise<T> {
    const text = await kvStore.get(key);
    if (text === undefined) throw loadError('NotFoundError', key);
    const { data, expiresAt }: Entry = JSON.parse(text);
    if (expiresAt !== null && expiresAt <= Date.now()) throw loadError('ExpiredError', key);
    return data as T;
  },

  async save({ key, data, expires = null }: SaveOptions) {
    const expiresAt = expires === null ? null : Date.now() + expires;
    await kvStore.set(key, JSON.stringify({ data, expiresAt } satisfies Entry));
  },

  /** The same with data that are written out already. */
  async saveText(key: string, text: string) {
    await kvStore.set(key, `{"data":${text},"expiresAt":null}`);
  },

  async remove({ key }: { key: string }) {
    await kvStore.remove(key);
  },

  /** The keys that begin so. */
  async keys(prefix: string) {
    return (await kvStore.keys()).filter((key) => key.startsWith(prefix));
  },
};
