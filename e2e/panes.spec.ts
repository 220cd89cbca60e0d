import type { Page } from '@playwright/test';
import { saveParam } from '../server/params';
import { login } from './login';
import { expect, test } from './shop';

const boss = { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' };

const button = (page: Page, name: string | RegExp) =>
  page.getByRole('button', { name, exact: true }).filter({ visible: true });
const left = (page: Page) => page.getByTestId('left').last();
const right = (page: Page) => page.getByTestId('right').last();
const alone = (page: Page) => page.getByTestId('over').last();

test('a record opens beside the search, another takes its place, and back leads the same way', async ({
  page,
}) => {
  await login(page);
  await page.getByRole('search').click();
  const field = page.getByPlaceholder('搜索货品、客户、功能');
  await field.fill('陈');
  const customers = page.getByText(/^139\d{8}$/).filter({ visible: true });
  await customers.nth(0).click();
  await expect(right(page).getByText('客户详情')).toBeVisible();
  await expect(left(page).getByPlaceholder('搜索货品、客户、功能')).toHaveValue('陈');
  await customers.nth(1).click();
  await expect(right(page).getByText('客户详情')).toBeVisible();
  await right(page).getByRole('button', { name: '返回' }).click();
  await expect(right(page).getByPlaceholder('搜索货品、客户、功能')).toHaveValue('陈');
  await right(page).getByRole('button', { name: '返回' }).click();
  await expect(alone(page).getByRole('switch', { name: '显示金额' })).toBeVisible();
});

test('a bill and its goods share the window, and nothing unsaved is lost', async ({ page }) => {
  // Each colour and size is a row of its own.
  saveParam('shop', boss.shopId, 'merge_color_and_size', '0', boss);
  await login(page);
  await button(page, '新增 销售').click();
  await right(page).getByRole('checkbox').first().click();
  await right(page).getByRole('button', { name: '完成' }).click();
  const line = page.getByTestId('bill-line').filter({ visible: true });
  await expect(line).toHaveCount(1);

  await button(page, '快捷功能').click();
  await button(page, '新增客户').click();
  await expect(page.getByText('请先完成或取消当前开单')).toBeVisible();
  await button(page, '关闭').click();
  await button(page, '店铺菜单').click();
  await button(page, '退出登录').click();
  await expect(page.getByText('请先完成或取消当前开单')).toBeVisible();
  await page.keyboard.press('Escape');
  await button(page, '首页').click();
  await button(page, '取消').click();

  await left(page).getByRole('button', { name: '选择客户' }).click();
  const search = page.getByPlaceholder('搜索姓名、手机号、备注');
  await search.fill('陈');
  for (const [width, height] of [
    [800, 1280],
    [500, 800],
    [1280, 800],
  ]) {
    await page.setViewportSize({ width, height });
    await expect(search).toHaveValue('陈');
  }
  await left(page).getByRole('button', { name: '返回' }).click();
  await expect(line).toHaveCount(1);
  await expect(right(page).getByRole('checkbox').first()).toBeVisible();
});
