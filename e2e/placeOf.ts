import { expect, type Locator } from '@playwright/test';

/** Where something lies, once it has come to rest there. */
export async function placeOf(target: Locator) {
  // Waits until it does. A page that has just opened may draw it anew meanwhile.
  await expect(() => target.scrollIntoViewIfNeeded()).toPass();
  const place = await target.boundingBox();
  if (!place) throw new Error('It has gone');
  return place;
}
