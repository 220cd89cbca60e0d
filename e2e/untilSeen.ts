import type { Locator } from '@playwright/test';
import { expect } from './shop';

/**
 * For what may be lost on its way: does it again, and waits twice as long for what comes of it. With the
 * same time for each try, a slow machine would never be done.
 */
export async function untilSeen(target: Locator, act: () => Promise<unknown>) {
  let patienceMs = 250;
  await expect(async () => {
    patienceMs *= 2;
    await act();
    await expect(target).toBeVisible({ timeout: patienceMs });
  }).toPass();
}
