import type { Page } from '@playwright/test';
import { login } from './login';
import { placeOf } from './placeOf';
import { expect, test } from './shop';

const button = (page: Page, name: string | RegExp) =>
  page.getByRole('button', { name, exact: true }).filter({ visible: true });
const title = (page: Page, name: string) =>
  page.getByRole('heading', { name }).filter({ visible: true });
const remark = (page: Page) => page.getByPlaceholder('备注');

async function openBill(page: Page) {
  await page.goto('/?gallery=navigation');
  await button(page, '开单').click();
  await remark(page).fill('周五取货');
}

test('a sheet, a page above and every way back keep what was typed', async ({ page }) => {
  await openBill(page);
  await button(page, '选择').click();
  await page.goBack();
  await expect(button(page, '面板按钮')).toHaveCount(0);
  await button(page, '选择').click();
  await page.mouse.click(200, 300);
  await expect(button(page, '面板按钮')).toHaveCount(0);

  await button(page, '结算').click();
  await button(page, '返回').click();
  await expect(remark(page)).toHaveValue('周五取货');
  await button(page, '结算').click();
  await button(page, '回到单据').click();
  await expect(remark(page)).toHaveValue('周五取货');
  await expect(page.getByText('客户：王芳')).toBeVisible();

  await button(page, '结算').click();
  await button(page, '完成').click();
  await expect(title(page, '首页')).toBeVisible();
});

test('the browser’s Back leads back one screen at a time and never forward again', async ({
  page,
}) => {
  await openBill(page);
  await button(page, '结算').click();
  await page.goBack();
  await expect(remark(page)).toHaveValue('周五取货');
  await page.goForward();
  await expect(remark(page)).toBeVisible();
  // The application has taken that step back itself.
  await page.waitForFunction(() => history.state?.backPlaces?.length === 1);
  await page.goBack();
  await expect(title(page, '首页')).toBeVisible();
});

test('the browser’s Back closes what lies over the first page', async ({ page }) => {
  await login(page);
  await button(page, '快捷功能').click();
  const menu = page.getByRole('dialog', { name: '快捷功能' });
  await expect(menu).toBeVisible();
  await page.goBack();
  await expect(menu).toHaveCount(0);
  await expect(button(page, '新增 销售')).toBeVisible();
});

test('titles that are too long for the header leave its buttons free', async ({ page }) => {
  await page.goto('/?gallery=navigation');
  await button(page, '货品').click();
  await page.setViewportSize({ width: 180, height: 500 });
  const right = async () => {
    const [bar, save] = await Promise.all([
      page.getByRole('tablist').boundingBox(),
      button(page, '保存').boundingBox(),
    ]);
    return bar && save && bar.x + bar.width <= save.x;
  };
  await expect.poll(right).toBe(true);
});

test('a long press on the back arrow asks and goes home', async ({ page }) => {
  await openBill(page);
  await button(page, '返回').click({ delay: 800 });
  await button(page, '取消').click();
  await expect(remark(page)).toHaveValue('周五取货');
  await button(page, '返回').click({ delay: 800 });
  await button(page, '返回首页').click();
  await expect(title(page, '首页')).toBeVisible();
});

test('two quick taps act once', async ({ page }) => {
  await openBill(page);
  await button(page, '保存 0').dblclick();
  await expect(button(page, '保存 1')).toBeVisible();
  await button(page, '结算').click();
  await button(page, '返回').dblclick();
  await expect(remark(page)).toHaveValue('周五取货');
});

test('the side menu opens screens, and a missing one says so by name', async ({ page }) => {
  await page.goto('/?gallery=navigation');
  await button(page, '菜单').click();
  await button(page, '菜单里的开单').click();
  await expect(remark(page)).toBeVisible();
  await button(page, '返回').click();
  await button(page, '还没有的页面').click();
  await expect(page.getByText('SomeLaterScreen')).toBeVisible();
  await button(page, '返回').click();
  await expect(title(page, '首页')).toBeVisible();
});

test('pages under one header keep what was typed', async ({ page }) => {
  await page.goto('/?gallery=navigation');
  await button(page, '货品').click();
  await page.getByPlaceholder('备注 edit').fill('薄款');
  await page.getByRole('tab', { name: '统计' }).click();
  await expect(page.getByPlaceholder('备注 statistics')).toBeInViewport();
  await expect(button(page, '保存')).toHaveCount(0);
  await page.getByRole('tab', { name: '资料' }).click();
  await expect(page.getByPlaceholder('备注 edit')).toBeInViewport();
  await expect(page.getByPlaceholder('备注 edit')).toHaveValue('薄款');
  // The tab key goes on into the page beside it.
  await page.getByPlaceholder('备注 statistics').focus();
  await expect(page.getByPlaceholder('备注 edit')).toBeInViewport({ ratio: 1 });
  await page.getByRole('tab', { name: '统计' }).click();
  await expect(page.getByPlaceholder('备注 statistics')).toBeInViewport();
  await page.goBack();
  await expect(title(page, '首页')).toBeVisible();
});

test('while a page reads what isn’t answered, its back button works, and nothing else', async ({
  page,
}) => {
  await login(page);
  await page.getByRole('search').click();
  await page.getByPlaceholder('搜索货品、客户、功能').fill('条码生成规则');
  await expect(button(page, '条码生成规则').first()).toBeVisible();
  await page.route('**/api.do**', () => {});
  await button(page, '条码生成规则').first().click();
  await expect(page.getByRole('status')).toBeVisible();
  await expect(title(page, '条码生成规则')).toBeVisible();
  const search = page.getByPlaceholder('搜索货品、客户、功能');
  const back = button(page, '返回').last();
  const { x, y, width, height } = await placeOf(back);
  await page.mouse.click(x + width + 60, y + height / 2);
  await expect(title(page, '条码生成规则')).toBeVisible();
  await back.click({ timeout: 10_000 });
  await expect(title(page, '条码生成规则')).toHaveCount(0);
  await expect(page.getByRole('status')).toHaveCount(0);
  await expect(search).toBeVisible();
});
