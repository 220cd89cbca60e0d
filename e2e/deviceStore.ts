import { expect, type Page } from '@playwright/test';

/** All that the device keeps in its own store, which also has the bills that were left. */
export const kept = (page: Page) =>
  page.evaluate(
    () =>
      new Promise<[string, string][]>((resolve) => {
        const opening = indexedDB.open('quillo');
        opening.onsuccess = () => {
          const store = opening.result.transaction('keyValue').objectStore('keyValue');
          const keys = store.getAllKeys();
          const values = store.getAll();
          values.onsuccess = () => {
            opening.result.close();
            resolve(keys.result.map((key, index) => [String(key), values.result[index]]));
          };
        };
      }),
  );

/** The device is as it was then. */
export async function keepOnly(page: Page, entries: [string, string][]) {
  // Here the application doesn't run. Where a bill is left, a question comes first, and the way may end with it.
  await expect(() => page.goto('/favicon.ico')).toPass();
  await page.evaluate(
    (all) =>
      new Promise<void>((resolve) => {
        const opening = indexedDB.open('quillo');
        opening.onsuccess = () => {
          const change = opening.result.transaction('keyValue', 'readwrite');
          const store = change.objectStore('keyValue');
          store.clear();
          for (const [key, value] of all) store.put(value, key);
          change.oncomplete = () => {
            opening.result.close();
            resolve();
          };
        };
      }),
    entries,
  );
  await page.goto('/');
}
