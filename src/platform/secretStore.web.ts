import { createStore, del, get, set, update } from 'idb-keyval';

interface Sealed {
  iv: Uint8Array<ArrayBuffer>;
  bytes: ArrayBuffer;
}

const store = createStore('quillo-secret', 'keyValue');
const KEY = 'key';

/** The browser keeps the key, and gives nobody its bytes. */
async function sealingKey(): Promise<CryptoKey> {
  const known = await get(KEY, store);
  if (known) return known;
  const algorithm = { name: 'AES-GCM', length: 256 };
  const made = await crypto.subtle.generateKey(algorithm, false, ['encrypt', 'decrypt']);
  // Another tab may have been quicker.
  await update(KEY, (old) => old ?? made, store);
  return (await get(KEY, store)) as CryptoKey;
}

export const secretStore = {
  async get(key: string): Promise<string | undefined> {
    const sealed = await get<Sealed>(`text-${key}`, store);
    if (!sealed) return undefined;
    const algorithm = { name: 'AES-GCM', iv: sealed.iv };
    const bytes = await crypto.subtle.decrypt(algorithm, await sealingKey(), sealed.bytes);
    return new TextDecoder().decode(bytes);
  },

  async set(key: string, text: string): Promise<void> {
    const iv = crypto.getRandomValues(new Uint8Array(12));
    const algorithm = { name: 'AES-GCM', iv };
    const bytes = await crypto.subtle.encrypt(
      algorithm,
      await sealingKey(),
      new TextEncoder().encode(text),
    );
    await set(`text-${key}`, { iv, bytes } satisfies Sealed, store);
  },

  remove: (key: string): Promise<void> => del(`text-${key}`, store),
};
