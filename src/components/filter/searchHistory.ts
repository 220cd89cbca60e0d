import { AppStorage } from '../../core/AppStorage';
import { stores } from '../../core/stores';

const MOST = 5;

function storageKey(historyKey: string): string {
  return `searchHistory_${historyKey}${stores.commonStore?.userId}`;
}

/** The shop can do without. */
const isKept = () => stores.commonStore.enableShowSearchHistory;

/** What the user searched for before, newest first. Each search field has a history of its own. */
export const searchHistory = {
  async load(historyKey: string): Promise<string[]> {
    if (!isKept()) return [];
    const entries = await AppStorage.load({ key: storageKey(historyKey) }).catch(() => []);
    return Array.isArray(entries) ? entries.slice(0, MOST) : [];
  },

  async add(historyKey: string, text: string) {
    const entry = text.trim();
    if (!entry || !isKept()) return;
    const others = (await searchHistory.load(historyKey)).filter((other) => other !== entry);
    const data = [entry, ...others].slice(0, MOST);
    await AppStorage.save({ key: storageKey(historyKey), data });
  },

  async clear(historyKey: string) {
    await AppStorage.remove({ key: storageKey(historyKey) });
  },
};
