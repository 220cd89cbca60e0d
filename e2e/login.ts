import type { Page } from '@playwright/test';
import { demoLogins } from '../server/demo/seed';
import type { TextKey } from '../src/core/texts/i18n';
import { expect } from './shop';

type Login = Pick<(typeof demoLogins)[0], 'account' | 'password'>;

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true });

/** Opens the application and goes as far as the login form, on a device that knows nobody. */
export async function openLogin(page: Page, address = '/') {
  await page.goto(address);
  await button(page, '同意并继续').click();
  await expect(page.getByRole('heading', { name: '验证码登录' })).toBeVisible();
}

export async function fillPassword(page: Page, { account, password }: Login) {
  await page.getByPlaceholder('请输入手机号或账号').fill(account);
  await page.getByPlaceholder('请输入密码').fill(password);
}

/** Logs in on the form that asks for a password. */
export async function fillLogin(page: Page, who: Login = demoLogins[0]) {
  await fillPassword(page, who);
  await page.getByRole('checkbox').filter({ visible: true }).check();
  // Nobody's finger types so fast: it would be taken for one that taps twice.
  await button(page, '登录').press('Enter');
}

/** Logs in as the owner of the demonstration shop, or as who is given, and waits for the shop. */
export async function login(page: Page, who: Login = demoLogins[0]) {
  await openLogin(page);
  await button(page, '密码登录').click();
  await fillLogin(page, who);
  await page.getByText('同步完成').waitFor();
}

/** The same in another language, of which it gets the texts. */
export async function loginIn(page: Page, texts: Record<TextKey, string>) {
  const named = (key: TextKey) => button(page, texts[key]);
  await page.goto('/');
  await named('agreeAndGoOn').click();
  await named('loginByPassword').click();
  await page.getByPlaceholder(texts.inputAccount).fill(demoLogins[0].account);
  await page.getByPlaceholder(texts.inputPassword, { exact: true }).fill(demoLogins[0].password);
  await page.getByRole('checkbox').filter({ visible: true }).check();
  await named('logIn').click();
  await page.getByText(texts.syncFinish).waitFor();
}
