import type { Page } from '@playwright/test';
import { closeListeners } from '../server/core/background/push';
import { records, update } from '../server/core/records/record';
import { demoLogins } from '../server/demo/seed';
import { logIn } from '../server/testShop';
import { fillPassword, login, openLogin } from './login';
import { expect, test } from './shop';

const ON_ONE_DEVICE = { ...demoLogins[0], account: '13800000007' };
const boss = { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' };

const button = (page: Page, name: string) =>
  page.getByRole('button', { name, exact: true }).filter({ visible: true });

async function openGoods(page: Page) {
  await button(page, '新增 销售').click();
  await button(page, '选择货品').click();
  await expect(page.getByText(/^库存/).filter({ visible: true }).first()).toBeVisible();
}

test('whose account logs in elsewhere is told in the middle of a bill, and ends at the login', async ({
  page,
  browser,
  baseURL,
}) => {
  await login(page, ON_ONE_DEVICE);
  await openGoods(page);
  const other = await (await browser.newContext({ baseURL })).newPage();
  await openLogin(other);
  await button(other, '密码登录').click();
  await fillPassword(other, ON_ONE_DEVICE);
  await other.getByRole('checkbox').filter({ visible: true }).check();
  await button(other, '登录').click();
  await button(other, '确定').click();

  await expect(page.getByText('您的账号已在其他设备登录')).toBeVisible();
  const requests: string[] = [];
  page.on('request', (request) => requests.push(request.url()));
  await page.keyboard.press('Escape');
  await expect(page.getByRole('heading', { name: '密码登录' })).toBeVisible();
  await expect(other.getByText('同步完成')).toBeVisible();
  await other.context().close();
  expect(requests).toEqual([]);
});

test('goods that change elsewhere change on the open list, also after a broken connection', async ({
  page,
}) => {
  const { ask } = logIn();
  const rename = (name: string) => {
    for (const { id } of records('dres_style', {}, boss)) update('dres_style', id, { name }, boss);
    ask('vx-rofa-hasTodo');
  };
  await login(page);
  await openGoods(page);
  rename('羊绒大衣');
  await expect(page.getByText('羊绒大衣').first()).toBeVisible();
  closeListeners();
  rename('真丝衬衫');
  await expect(page.getByText('真丝衬衫').first()).toBeVisible();
});

test('a task that ends is told on all of the user’s devices, and read on one it is read on all', async ({
  page,
  browser,
  baseURL,
}) => {
  const other = await (await browser.newContext({ baseURL })).newPage();
  await Promise.all([login(page), login(other)]);
  await button(other, '消息中心').click();
  const count = other.getByText(/^\d+条未读消息$/);
  const before = await count.innerText();

  const { ask } = logIn();
  const [style] = records('dres_style', { flag: 1, servFlag: 0, special: 0 }, boss);
  ask('vx-dres-spu-disableByWhere', { spuRange: { tenantSpuIds: String(style.id) } });
  const row = other.getByRole('button', { name: /任务已完成/ });
  await expect(row.getByRole('img', { name: '未读' })).toBeVisible();
  await expect(count).not.toHaveText(before);
  await page.getByText('批量停用货品').click();
  await expect(page.getByRole('heading', { name: '启用停用记录' })).toBeVisible();
  await expect(row.getByRole('img', { name: '未读' })).toBeHidden();
  await expect(count).toHaveText(before);
  await other.context().close();
});

test('what comes while another window is in front waits there, and the computer tells it where that is wanted', async ({
  page,
  context,
}) => {
  await context.grantPermissions(['notifications']);
  await page.addInitScript(() => {
    const told: Notification[] = [];
    class Told extends EventTarget {
      static permission = 'granted';
      static requestPermission = async () => 'granted';
      constructor(readonly title: string) {
        super();
        told.push(this as never);
      }
      close() {}
    }
    Object.assign(window, { Notification: Told, told });
  });
  const look = (state: 'hidden' | 'visible') =>
    page.evaluate((visibilityState) => {
      Object.defineProperty(document, 'visibilityState', {
        configurable: true,
        get: () => visibilityState,
      });
      document.dispatchEvent(new Event('visibilitychange'));
    }, state);
  const told = () => page.evaluate(() => (window as never as { told: EventTarget[] }).told.length);
  const { ask } = logIn();
  const styles = records('dres_style', { flag: 1, servFlag: 0, special: 0 }, boss);
  const finishTask = () =>
    ask('vx-dres-spu-disableByWhere', { spuRange: { tenantSpuIds: String(styles.pop()?.id) } });
  const banner = page.getByRole('alert').filter({ hasText: '批量停用货品' });

  await login(page);
  await look('hidden');
  const isHeard = page.waitForResponse((answer) =>
    String(answer.request().postData()).includes('getUnreadMsgCount'),
  );
  finishTask();
  await isHeard;
  await expect(banner).toHaveCount(0);
  await look('visible');
  await expect(banner).toBeVisible();
  expect(await told()).toBe(0);
  await page.reload();

  await button(page, '店铺菜单').click();
  await page.getByText('设置', { exact: true }).filter({ visible: true }).last().click();
  await page.getByText('本机偏好设置').filter({ visible: true }).click();
  await page.getByRole('switch', { name: /系统通知提醒/ }).click();
  await button(page, '保存设置').click();
  await look('hidden');
  finishTask();
  await expect.poll(told).toBe(1);
  await page.evaluate(() =>
    (window as never as { told: EventTarget[] }).told[0].dispatchEvent(new Event('click')),
  );
  await look('visible');
  await expect(page.getByRole('heading', { name: '启用停用记录' })).toBeVisible();
  await expect(banner).toHaveCount(0);
});
