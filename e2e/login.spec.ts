import type { Page } from '@playwright/test';
import { call } from '../server/call';
import { testControl } from '../server/core/testControl';
import { demoLogins } from '../server/demo/seed';
import { codeSentTo } from './codeSentTo';
import { fillPassword, login, openLogin } from './login';
import { expect, test } from './shop';
import { stored } from './stored';

const [boss] = demoLogins;
/** She shows the application to others. */
const PRESENTER = '13800000012';
const person = (account: string) => ({ ...boss, account });
const WITHOUT_INDUSTRY = person('13800000006');
const ON_ONE_DEVICE = person('13800000007');

const button = (page: Page, name: string) =>
  page.getByRole('button', { name, exact: true }).filter({ visible: true });
const heading = (page: Page, name: string | RegExp) =>
  page.getByRole('heading', { name, exact: true }).filter({ visible: true });
const inShop = (page: Page) => expect(button(page, '店铺菜单')).toBeVisible();
/** The first time in a shop its goods come first. */
const synced = (page: Page) => expect(page.getByText('同步完成')).toBeVisible();

async function logInWithPassword(page: Page, who: typeof boss) {
  await openLogin(page);
  await page.getByRole('checkbox').check();
  await button(page, '密码登录').click();
  await fillPassword(page, who);
  await button(page, '登录').click();
}

async function logInWithCode(page: Page, account: string, meanwhile = () => {}) {
  await page.getByRole('checkbox').check();
  await page.getByPlaceholder('请输入手机号').fill(account);
  await button(page, '获取验证码').click();
  const box = page.getByLabel('请输入验证码');
  await expect(box).toBeVisible();
  meanwhile();
  await box.fill(await codeSentTo(account));
}

test.describe('in the dark', () => {
  test.use({ colorScheme: 'dark' });

  test('the privacy policy can be read before one agrees to it', async ({ page }) => {
    await page.goto('/');
    await page.getByRole('link', { name: '隐私政策' }).click();
    const white = 'rgb(255, 255, 255)';
    await expect(page.frameLocator('iframe').locator('body')).toHaveCSS('color', white);
    await expect(page.locator('iframe')).not.toHaveCSS('background-color', white);
  });
});

test('a first start asks for consent, sends a code, and the next one is in the shop', async ({
  page,
}) => {
  await page.goto('/');
  await button(page, '不同意').click();
  await expect(page.getByText('需要您同意后才能继续使用')).toBeVisible();
  await page.getByRole('link', { name: '隐私政策' }).click();
  await expect(page.frameLocator('iframe').getByText('我们处理的信息')).toBeVisible();
  await button(page, '返回').click();
  expect(testControl.calls('vx-mdm-session-valid')).toHaveLength(0);
  await button(page, '同意并继续').click();

  await page.getByPlaceholder('请输入手机号').fill(boss.account);
  await button(page, '获取验证码').click();
  await expect(page.getByText('138 0000 0001')).toBeVisible();
  const box = page.getByLabel('请输入验证码');
  await box.fill('000000');
  await button(page, '我知道了').click();
  await expect(box).toBeFocused();
  await page.keyboard.type(await codeSentTo(boss.account));
  await inShop(page);

  await page.reload();
  await inShop(page);
  testControl.set('*', { drop: 'before' });
  await page.reload();
  await expect(page.getByText(/网络连接错误/)).toBeVisible();
  testControl.set('*');
  await button(page, '重新加载').click();
  await inShop(page);
});

test('a number without an account and a wrong password are told', async ({ page }) => {
  await logInWithPassword(page, { ...boss, password: 'wrong1' });
  await expect(page.getByText('账号或密码错误')).toBeVisible();
  await button(page, '我知道了').click();
  await button(page, '验证码登录').click();
  await page.getByPlaceholder('请输入手机号').fill('13900000000');
  await button(page, '获取验证码').click();
  const box = page.getByLabel('请输入验证码');
  await expect(box).toBeVisible();
  await box.fill(await codeSentTo('13900000000'));
  await expect(page.getByText('您的手机号尚未注册')).toBeVisible();
  await button(page, '查看应用介绍').click();
  await expect(heading(page, '帮助中心')).toBeVisible();
});

test('an account that is in use elsewhere asks before it ends that session', async ({ page }) => {
  const { account: mobile, password } = ON_ONE_DEVICE;
  const { data } = call({ apiKey: 'vx-mdm-rofa-loginByPassword', mobile, password });
  const isOtherIn = () =>
    call({ apiKey: 'vx-mdm-session-valid', sessionId: data.sessionId }).data.val;
  await logInWithPassword(page, ON_ONE_DEVICE);
  await button(page, '取消').click();
  expect(isOtherIn()).toBe(true);
  await button(page, '登录').click();
  await button(page, '确定').click();
  await inShop(page);
  expect(isOtherIn()).toBe(false);
});

test('whoever another device overtakes needs no second code', async ({ page }) => {
  const { account: mobile, password } = ON_ONE_DEVICE;
  await openLogin(page);
  await logInWithCode(page, mobile, () =>
    call({ apiKey: 'vx-mdm-rofa-loginByPassword', mobile, password }),
  );
  await button(page, '确定').click();
  await inShop(page);
});

test('a bookmark opens a sale after the login, and sample shops can be tried', async ({ page }) => {
  await openLogin(page, '/?action=sale_bill');
  await logInWithCode(page, PRESENTER);
  await synced(page);
  await expect(heading(page, /^销售单/)).toBeVisible();
  await button(page, '返回').click();

  await button(page, '店铺菜单').click();
  await button(page, '演示中心').click();
  await page.getByRole('radio', { name: '解放街店' }).click();
  await button(page, '确定').click();
  await expect(page.getByText('当前行业:解放街店')).toBeVisible();
  await page.reload();
  await inShop(page);
  await expect(heading(page, /^销售单/)).toHaveCount(0);
  await button(page, '店铺菜单').click();
  await expect(page.getByText('解放街店').filter({ visible: true })).toBeVisible();

  // Nobody knows in which shop the session is: the user logs in anew, and reads why.
  testControl.set('vx-mdm-rofa-change-unit', { drop: 'after' });
  await button(page, '演示中心').click();
  await page.getByRole('radio', { name: '人民路店' }).click();
  await button(page, '确定').click();
  await expect(heading(page, '验证码登录')).toBeVisible();
  await expect(page.getByText(/网络连接错误/)).toBeVisible();
});

test('who has no industry chooses one, and can log out unless the network is gone', async ({
  page,
}) => {
  await logInWithPassword(page, WITHOUT_INDUSTRY);
  await expect(heading(page, '选择行业')).toBeVisible();
  testControl.set('vx-mdm-user-logout', { drop: 'before' });
  await button(page, '使用其他账号').click();
  await button(page, '确定').click();
  await expect(page.getByText(/网络连接错误/)).toBeVisible();
  await button(page, '确定').click();

  testControl.set('vx-mdm-user-logout');
  await button(page, '使用其他账号').click();
  await button(page, '确定').click();
  await expect(heading(page, '密码登录')).toBeVisible();
  await page.reload();
  await fillPassword(page, WITHOUT_INDUSTRY);
  await button(page, '登录').click();
  await page.getByRole('radio', { name: '服装' }).click();
  await button(page, '进入店铺').click();
  await inShop(page);
  await page.reload();
  await inShop(page);
});

test('a phone logs in with its own number', async ({ page }) => {
  await page.goto(`/?phone=${boss.account}`);
  await button(page, '同意并继续').click();
  await page.getByRole('checkbox').check();
  await button(page, '本机登录').click();
  await inShop(page);
});

test('neither password nor session lies in storage, the log or an address', async ({ page }) => {
  const addresses: string[] = [];
  page.on('request', (request) => addresses.push(request.url()));
  await login(page);
  const sessionId = String(testControl.calls('vx-config-syncUserFuncs')[0].sessionId);
  expect(sessionId.length).toBeGreaterThan(20);
  await expect.poll(() => stored(page)).toContain('同步');
  const traces = [...addresses, await stored(page)].join('\n');
  expect(traces).toContain(boss.account);
  expect(traces).not.toContain(sessionId);
  expect(traces).not.toContain(boss.password);
});
