import type { Page } from '@playwright/test';
import { login } from './login';
import { navigationOf } from './navigationOf';
import { placeOf } from './placeOf';
import { expect, test } from './shop';

/** A finger on the glass: unlike made events, the browser itself may take it for a scroll or a way back. */
async function swipe(page: Page, from: [number, number], to: [number, number]) {
  const finger = await page.context().newCDPSession(page);
  const send = (type: 'touchStart' | 'touchMove' | 'touchEnd', points: [number, number][]) =>
    finger.send('Input.dispatchTouchEvent', {
      type,
      touchPoints: points.map(([x, y]) => ({ x, y })),
    });
  await send('touchStart', [from]);
  for (let step = 1; step <= 12; step += 1) {
    const at = (axis: 0 | 1) => from[axis] + ((to[axis] - from[axis]) * step) / 12;
    await send('touchMove', [[at(0), at(1)]]);
  }
  await send('touchEnd', []);
  await finger.detach();
}

test('pictures turn under a finger, also after one was zoomed', async ({ page }) => {
  await page.goto('/?gallery=pictures');
  await page.getByLabel('查看图片').first().click();
  await expect(page.getByText('1 / 5')).toBeVisible();
  await swipe(page, [340, 400], [40, 410]);
  await expect(page.getByText('2 / 5')).toBeVisible();
  const width = () =>
    page
      .locator('img')
      .evaluateAll((all) => Math.max(...all.map((one) => one.getBoundingClientRect().width)));
  await page.mouse.dblclick(200, 400);
  await expect.poll(width).toBe(4 * 390);
  await swipe(page, [340, 400], [140, 410]);
  await expect(page.getByText('2 / 5')).toBeVisible();
  await page.mouse.dblclick(200, 400);
  await expect.poll(width).toBe(390);
  await swipe(page, [340, 400], [40, 410]);
  await expect(page.getByText('3 / 5')).toBeVisible();
});

test('the search turns its pages under a finger, and stays open', async ({ page }) => {
  await login(page);
  await page.getByRole('search').click();
  await page.getByPlaceholder('搜索货品、客户、功能').fill('lhy');
  const tab = (name: string) =>
    page.getByRole('tab', { name, exact: true }).filter({ visible: true });
  await expect(page.getByText('刘海燕').first()).toBeVisible();
  await swipe(page, [340, 600], [40, 610]);
  await expect(tab('货品')).toHaveAttribute('aria-selected', 'true');
  await swipe(page, [340, 600], [40, 610]);
  await expect(tab('客户')).toHaveAttribute('aria-selected', 'true');
  for (const name of ['货品', '全部', '全部']) {
    await swipe(page, [40, 600], [340, 610]);
    await expect(tab(name)).toHaveAttribute('aria-selected', 'true');
  }
});

test('where the calendar is higher than the window, its end can be chosen', async ({ page }) => {
  await page.setViewportSize({ width: 390, height: 440 });
  await page.goto('/?gallery=filters');
  await page.getByText('全部时间').click();
  await page.getByText('按月').click();
  await page.getByText('12月', { exact: true }).click();
  await expect(page.getByTestId('result')).toContainText(/start.*-12-01.*end.*-12-31/);
});

test('on a turned phone a finger gets to the end of pages that are higher', async ({ page }) => {
  await login(page);
  await page.setViewportSize({ width: 844, height: 390 });
  const open = async (route: string) =>
    (await navigationOf(page)).evaluate((navigation, name) => navigation.navigate(name), route);
  await open('BalanceNoteScreen');
  const field = page.getByPlaceholder('搜索单号');
  await field.waitFor();
  await swipe(page, [420, 340], [420, 60]);
  await expect(field).toBeInViewport({ ratio: 1 });
  await open('NewbieTaskDoneScreen');
  const goOn = page.getByRole('button', { name: '继续', exact: true });
  await goOn.waitFor();
  await swipe(page, [420, 340], [420, 60]);
  await expect(goOn).toBeInViewport({ ratio: 1 });
  await goOn.click();
  await expect(field).toBeVisible();
});

test('a banner is pushed away sideways or up, and opens nothing', async ({ page }) => {
  await page.goto('/?gallery=popups');
  for (const to of [
    [-140, 0],
    [0, -40],
  ]) {
    await page.getByText('错误', { exact: true }).click();
    const banner = page.getByText('收款失败');
    await expect(banner).toBeVisible();
    const { x, y } = await placeOf(banner);
    await swipe(page, [x + 20, y + 8], [x + 20 + to[0], y + 8 + to[1]]);
    await expect(page.getByText('收款失败')).toHaveCount(0);
  }
});
