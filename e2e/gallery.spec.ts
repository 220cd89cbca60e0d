import type { Page } from '@playwright/test';
import { expect, test } from './shop';

async function turn(page: Page, unit: string, by: number, last: string) {
  const wheel = page.getByTestId(`wheel-${unit}`);
  await wheel.hover();
  await page.mouse.wheel(0, by);
  await expect(wheel.getByRole('radio', { checked: true })).toHaveText(last);
}

test('a date and a time are chosen on wheels', async ({ page }) => {
  await page.goto('/?gallery=choices');
  await page.getByText('hour', { exact: true }).click();
  const days = page.getByTestId('wheel-date');
  await days.getByText('10', { exact: true }).click();
  await expect(days.getByRole('radio', { checked: true })).toHaveText('10');
  await turn(page, 'month', -3000, '01');
  await page.getByText('下一步').click();
  await turn(page, 'hour', 3000, '23');
  await page.getByText('返回', { exact: true }).click();
  await page.getByText('下一步').click();
  await page.getByText('确定', { exact: true }).click();
  await expect(page.getByText(/-01-10 23:00:00$/)).toBeVisible();
});

test('a spinner blocks the screen, but not the alert above it', async ({ page }) => {
  await page.goto('/?gallery=popups');
  const options = page.getByText('选项', { exact: true });
  await page.getByText('加载时询问').click();
  await page.getByText('停止', { exact: true }).click();
  await expect(page.getByText('已停止')).toBeVisible();
  await options.click();
  await page.getByText('拍照').click();
  await expect(page.getByText('选择了 0')).toBeVisible();

  await page.getByText('加载时询问').click();
  await page.getByText('继续', { exact: true }).click();
  await expect(page.getByText('设备没有响应')).toHaveCount(0);
  await expect(page.getByText('正在删除')).toBeVisible();
  const isInReach = await options.evaluate((element) => {
    const { x, y, width, height } = element.getBoundingClientRect();
    return element.contains(document.elementFromPoint(x + width / 2, y + height / 2));
  });
  expect(isInReach).toBe(false);
});

test('a value that breaks a rule keeps its dialog open', async ({ page }) => {
  await page.goto('/?gallery=inputDialog');
  await page.getByText('积分 120', { exact: true }).click();
  await page.getByPlaceholder('请输入积分').fill('1.5');
  await page.getByText('确定', { exact: true }).click();
  await expect(page.getByText('请输入整数')).toBeVisible();
  await page.getByPlaceholder('请输入积分').fill('150');
  await page.getByText('确定', { exact: true }).click();
  await expect(page.getByText('修改积分')).toBeHidden();
  await expect(page.getByText('积分 150', { exact: true })).toBeVisible();
});
