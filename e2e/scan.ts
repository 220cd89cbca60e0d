import type { Locator, Page } from '@playwright/test';

/** Types codes all at once, as fast as a scanner does: key by key, a busy machine would be too slow. */
function type(target: Element, codes: string[]) {
  for (const key of codes.flatMap((code) => [...code, 'Enter'])) {
    target.dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true }));
  }
}

export const scan = (page: Page, ...codes: string[]) => page.locator('body').evaluate(type, codes);

/** Scans the first goods of a bill. Until it asks for them, another page may still have what is read. */
export async function scanFirst(page: Page, ...codes: string[]) {
  await page.getByText('扫描条码或选择货品').filter({ visible: true }).waitFor();
  await scan(page, ...codes);
}

/** Scans while the cursor stands in a field. */
export const scanInto = (field: Locator, ...codes: string[]) => field.evaluate(type, codes);
