import type { Page } from '@playwright/test';
import { login } from './login';
import { expect, test } from './shop';

const button = (page: Page, name: string) =>
  page.getByRole('button', { name, exact: true }).filter({ visible: true });

/** Which buttons of these names are in sight, but have another button above their middle. */
const covered = (page: Page, names: string) =>
  page.evaluate((pattern) => {
    const isInSight = (element: Element, x: number, y: number): boolean => {
      const frame = element.parentElement;
      if (!frame) return x > 0 && y > 0 && x < innerWidth && y < innerHeight;
      const { left, top, right, bottom } = frame.getBoundingClientRect();
      const isCut = getComputedStyle(frame).overflowY !== 'visible';
      return (!isCut || (x > left && x < right && y > top && y < bottom)) && isInSight(frame, x, y);
    };
    return [...document.querySelectorAll('[role=button]')].flatMap((element) => {
      const { left, top, width, height } = element.getBoundingClientRect();
      const [x, y] = [left + width / 2, top + height / 2];
      const name = element.ariaLabel ?? element.textContent ?? '';
      if (!width || !RegExp(pattern).test(name) || !isInSight(element, x, y)) return [];
      const above = document.elementFromPoint(x, y)?.closest('[role=button]');
      const isOther = above && !above.contains(element) && !element.contains(above);
      return isOther ? [name] : [];
    });
  }, names);

/** In windows of many heights, each row stands once where the floating buttons are. */
async function expectNoneCovered(page: Page, names: string) {
  for (let height = 640; height <= 860; height += 20) {
    await page.setViewportSize({ width: 390, height });
    await expect.poll(() => covered(page, names), `${height} high`).toEqual([]);
  }
}

test('no button lies below those that float over home and over lists', async ({ page }) => {
  await login(page);
  await expect(button(page, '新增 进货')).toBeVisible();
  await expectNoneCovered(page, '^新增 ');
  await page.getByRole('tab', { name: '营销' }).click();
  await button(page, '优惠券').click();
  await expect(button(page, '复制').first()).toBeVisible();
  await expectNoneCovered(page, '^(复制|发放|分享)$');
});
