import type { Locator, Page } from '@playwright/test';

/** Types codes all at once, as fast as a scanner does: key by key, a busy machine would be too slow. */
function type(target: Element, codes: string[]) {
  for (const key of codes.flatMap((code) => [...code, 'Enter'])) {
    target.dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true }));
  }
}

export const scan = (page: Page, ...codes: string[]) => page.locator('body').evaluate(type, codes);

/** Scans while the cursor stands in a field. */
export const scanInto = (field: Locator, ...codes: string[]) => field.evaluate(type, codes);
