import type { Page } from '@playwright/test';
import { insert } from '../server/core/record';
import { demoLogins } from '../server/demo/seed';
import { fillPassword, login, openLogin } from './login';
import { expect, takeTimeBetweenPresses, test } from './shop';

const BOSS = { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' };
const HOUR_MS = 3_600_000;

const button = (page: Page, name: string) =>
  page.getByRole('button', { name, exact: true }).filter({ visible: true });

test('a message stands over home only, and stays away for a week on request', async ({ page }) => {
  const msg = { mainTitle: '新课上线', mainText: '三节课学会换季备货。' };
  const rules = { alertRules: { alertType: 1, dayNum: 9 } };
  insert('popupMessage', { msgType: 1, msg, ...rules }, BOSS);
  const message = page.getByRole('heading', { name: '新课上线' });
  const comeBackAfter = async (hours: number) => {
    await page.clock.setSystemTime(Date.now() + hours * HOUR_MS);
    await button(page, '新增 销售').click();
    await expect(message).toHaveCount(0);
    await button(page, '返回').click();
  };
  await login(page);
  await page.clock.setSystemTime(Date.now());
  // The clock that can be set has replaced the one with the pauses.
  await page.evaluate(takeTimeBetweenPresses);
  await expect(message).toBeVisible();
  await button(page, '关闭').click();

  await comeBackAfter(2);
  await expect(message).toBeVisible();
  await page.getByRole('checkbox', { name: '近期不再提醒' }).click();
  await button(page, '关闭').click();
  await comeBackAfter(24);
  await expect(button(page, '快捷功能')).toBeVisible();
  await expect(message).toHaveCount(0);
  await comeBackAfter(8 * 24);
  await expect(message).toBeVisible();
});

test('a link opens its page once, after the login that came in between', async ({ page }) => {
  await openLogin(page, '/action/sale_bill');
  await button(page, '密码登录').click();
  await fillPassword(page, demoLogins[0]);
  await page.getByRole('checkbox').filter({ visible: true }).click();
  await button(page, '登录').click();
  await expect(page.getByRole('heading', { name: '销售单' })).toBeVisible();
  expect(new URL(page.url()).pathname).toBe('/');
  await page.reload();
  await expect(button(page, '快捷功能')).toBeVisible();
});
