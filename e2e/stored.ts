import type { Page } from '@playwright/test';

/** Everything that the browser keeps in the clear. */
export const stored = (page: Page) =>
  page.evaluate(async () => {
    const read = (name: string) =>
      new Promise<unknown[]>((resolve) => {
        const opening = indexedDB.open(name);
        opening.onsuccess = () => {
          const db = opening.result;
          const all = [...db.objectStoreNames].map(
            (store) =>
              new Promise((done) => {
                const asked = db.transaction(store).objectStore(store).getAll();
                asked.onsuccess = () => done(asked.result);
              }),
          );
          Promise.all(all).then((values) => {
            db.close();
            resolve(values);
          });
        };
      });
    const databases = await indexedDB.databases();
    const contents = await Promise.all(databases.map(({ name }) => read(String(name))));
    return JSON.stringify([contents, { ...localStorage }, { ...sessionStorage }, document.cookie]);
  });
