import type { Page } from '@playwright/test';
import { login } from './login';
import { expect, test } from './shop';

const button = (page: Page, name: string) =>
  page.getByRole('button', { name, exact: true }).filter({ visible: true });
const remark = (page: Page) => page.getByPlaceholder('备注');
const frame = (page: Page) => page.frameLocator('iframe');

/** From a half-filled bill into the help, and one step further there. */
async function openDevicePage(page: Page) {
  await button(page, '帮助').click();
  await frame(page).getByRole('link', { name: '检查网页' }).click();
  await expect(frame(page).getByRole('button', { name: '获取定位' })).toBeVisible();
}

test.beforeEach(async ({ page }) => {
  await page.goto('/?gallery=navigation');
  await button(page, '开单').click();
  await remark(page).fill('周五取货');
});

test('help goes back through its own steps, then to the form as it was left', async ({ page }) => {
  await openDevicePage(page);
  await button(page, '返回').click();
  await expect(frame(page).getByRole('heading', { name: '没有网络' })).toBeVisible();
  await button(page, '返回').click();
  await expect(page.locator('iframe')).toHaveCount(0);
  await expect(remark(page)).toHaveValue('周五取货');

  await openDevicePage(page);
  await button(page, '关闭').click();
  await expect(page.locator('iframe')).toHaveCount(0);
  await expect(remark(page)).toHaveValue('周五取货');
  // The steps within the page are gone with it: one press of the browser's Back leads home.
  await expect.poll(() => page.evaluate(() => history.state?.backPlaces?.length)).toBe(1);
  await page.goBack();
  await expect(page.getByRole('heading', { name: '首页' })).toBeVisible();
});

test('a page gets position, pictures and a video, and hears what the device lacks', async ({
  page,
  context,
}) => {
  await openDevicePage(page);
  const ask = (name: string) => frame(page).getByRole('button', { name }).click();
  const answer = frame(page).locator('output');

  await ask('获取定位');
  await expect(answer).toContainText('未开启定位权限');
  await context.setGeolocation({ latitude: 31.2, longitude: 121.5 });
  await context.grantPermissions(['geolocation']);
  await ask('获取定位');
  await expect(answer).toContainText('"longitude":121.5');

  const saved: string[] = [];
  page.on('download', (download) => saved.push(download.suggestedFilename()));
  await ask('保存三张图片');
  await expect.poll(() => saved.length).toBe(3);
  await ask('保存视频');
  await expect.poll(() => saved.at(-1)).toMatch(/\.mp4$/);

  await ask('打开微信小程序');
  await expect(page.getByText('此版本打不开小程序')).toBeVisible();
  await button(page, '确定').click();
  await ask('打开支付宝小程序');
  await expect(page.getByText('打开失败，请先安装支付宝')).toBeVisible();
  await expect(button(page, '复制链接')).toBeVisible();
});

test('the service chat opens from the menu and leads back by itself', async ({ page }) => {
  await login(page);
  await page.getByRole('button', { name: '店铺菜单', exact: true }).click();
  await page.getByText('在线客服', { exact: true }).filter({ visible: true }).click();
  const chat = page.frameLocator('iframe');
  await expect(chat.getByText('在线客服')).toBeVisible();
  await chat.getByRole('button', { name: '返回' }).click();
  await expect(page.locator('iframe')).toHaveCount(0);
});
