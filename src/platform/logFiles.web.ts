import { createStore, del, entries, get, update } from 'idb-keyval';

const store = createStore('quillo-log', 'days');

/** One text a day. */
export const logFiles = {
  append: (day: string, text: string): Promise<void> =>
    update(day, (old = '') => old + text, store),

  async read(day: string): Promise<string> {
    return (await get(day, store)) ?? '';
  },

  remove: (day: string): Promise<void> => del(day, store),

  /** Bytes by day. */
  async sizes(): Promise<Record<string, number>> {
    const days = await entries<string, string>(store);
    return Object.fromEntries(days.map(([day, text]) => [day, text.length]));
  },
};
