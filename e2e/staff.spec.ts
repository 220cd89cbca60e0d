import type { Page } from '@playwright/test';
import { demoLogins } from '../server/demo/seed';
import { codeSentTo } from './codeSentTo';
import { login, openLogin } from './login';
import { expect, test } from './shop';

const button = (page: Page, name: string | RegExp) =>
  page.getByRole('button', { name, exact: true }).filter({ visible: true });
const text = (page: Page, words: string | RegExp) =>
  page.getByText(words, { exact: true }).filter({ visible: true });

async function openMenu(page: Page, entry: string) {
  await button(page, '店铺菜单').click();
  await text(page, entry).click();
}

async function answer(page: Page, value: string) {
  await page.getByRole('textbox').last().fill(value);
  await button(page, '确定').click();
}

test('somebody is hired, allowed to log in, and at the login again when he leaves', async ({
  page,
  browser,
  baseURL,
}) => {
  const mobile = '13700000001';
  await login(page);
  await openMenu(page, '员工');
  await button(page, '新增').click();
  await page.getByRole('textbox', { name: '姓名', exact: true }).fill('方晴');
  await page.getByRole('textbox', { name: '手机号', exact: true }).fill(mobile);
  await text(page, '请选择职位').click();
  await text(page, '店员').last().click();
  await button(page, '保存').click();
  await expect(text(page, '方晴还不能登录，现在就授权吗？')).toBeVisible();
  await button(page, '绑定授权').click();
  await button(page, '发送验证码').click();
  const code = await codeSentTo(mobile);
  await text(page, '请输入验证码').click();
  await answer(page, code);
  await button(page, '绑定').click();
  await button(page, '返回').last().click();
  await openMenu(page, '登录授权');
  await expect(text(page, `登录账号: ${mobile}`)).toBeVisible();

  const phone = await (await browser.newContext({ baseURL })).newPage();
  await openLogin(phone);
  await phone.getByPlaceholder('请输入手机号').fill(mobile);
  await phone.getByRole('checkbox').filter({ visible: true }).check();
  await button(phone, '获取验证码').click();
  const box = phone.getByLabel('请输入验证码');
  await expect(box).toBeVisible();
  await box.fill(await codeSentTo(mobile));
  await expect(button(phone, '店铺菜单')).toBeVisible();

  await button(page, '取消授权 方晴').click();
  await button(page, '确定').click();
  await expect(text(phone, '您在此店铺的登录授权已取消')).toBeVisible();

  await button(page, '绑定授权').last().click();
  await text(page, '请选择员工').click();
  await text(page, '方晴').last().click();
  await expect(text(page, mobile)).toBeVisible();
});

test('figures taken from a position send its holders to the login, with the reason', async ({
  page,
  browser,
  baseURL,
}) => {
  const phone = await (await browser.newContext({ baseURL })).newPage();
  await login(phone, demoLogins[2]);
  await login(page);
  await openMenu(page, '职位');
  await text(page, '店员').click();
  await text(page, '通用权限').click();
  await page.getByRole('switch', { name: '查看客户余额' }).click();
  await button(page, '保存').click();
  await button(page, '确定').click();
  await expect(text(page, '保存成功')).toBeVisible();
  await expect(text(phone, /“店员”的权限已变更/)).toBeVisible();
  await button(phone, '确定').click();
  await expect(phone.getByRole('heading', { name: '密码登录' })).toBeVisible();
});

test('a tap goes to another shop', async ({ page }) => {
  await login(page);
  await openMenu(page, '切换门店');
  await text(page, '万象城店').click();
  await button(page, '店铺菜单').click();
  // Home names the shop behind the menu, too.
  await expect(button(page, /^万象城店/)).toBeVisible();
});
