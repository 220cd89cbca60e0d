import type { Page } from '@playwright/test';

/** Until what is drawn stays as it is. Something may move for ever. */
export const drawn = (page: Page, quietMs: number) =>
  page.evaluate(
    (quiet) =>
      new Promise<void>((resolve) => {
        const end = () => {
          observer.disconnect();
          resolve();
        };
        let timer = setTimeout(end, quiet);
        const observer = new MutationObserver(() => {
          clearTimeout(timer);
          timer = setTimeout(end, quiet);
        });
        observer.observe(document.body, { subtree: true, childList: true, characterData: true });
        setTimeout(end, quiet * 10);
      }),
    quietMs,
  );
