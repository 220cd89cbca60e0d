import { createStore, del, get, keys, set } from 'idb-keyval';

// Local storage ends at 5 million characters, which drafts and caches would share.
const store = createStore('quillo', 'keyValue');

export const kvStore = {
  get: (key: string): Promise<string | undefined> => get(key, store),
  set: (key: string, text: string): Promise<void> => set(key, text, store),
  remove: (key: string): Promise<void> => del(key, store),
  keys: (): Promise<readonly string[]> => keys(store),
};
