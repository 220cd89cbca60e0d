import type { Page } from '@playwright/test';

/** Types codes all at once, as fast as a scanner does: key by key, a busy machine would be too slow. */
export const scan = (page: Page, ...codes: string[]) =>
  page.evaluate((all) => {
    for (const key of all.flatMap((code) => [...code, 'Enter'])) {
      document.body.dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true }));
    }
  }, codes);
