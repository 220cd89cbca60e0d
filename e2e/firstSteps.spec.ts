import type { Page } from '@playwright/test';
import { insert } from '../server/core/records/record';
import { demoLogins } from '../server/demo/seed';
import { fillPassword, login, openLogin } from './login';
import { endQuestions, expect, test } from './shop';

const BOSS = { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' };
const HOUR_MS = 3_600_000;

/** The page's clock can be put forward, while presses keep their pauses. */
function letTimePass() {
  const Real = Date;
  const now = () => Real.now() + ((globalThis as { aheadMs?: number }).aheadMs ?? 0);
  globalThis.Date = class extends Real {
    constructor(...parts: []) {
      super(...((parts.length ? parts : [now()]) as []));
    }
    static override now = now;
  } as DateConstructor;
}

/** Time passes for the page and for the shop, whose clock each answer tells. Gives what puts both forward. */
async function clockOf(page: Page) {
  let aheadMs = 0;
  const later = (time: string) =>
    new Date(Date.parse(`${time.replace(' ', 'T')}Z`) + aheadMs).toISOString().slice(0, 19);
  await page.addInitScript(letTimePass);
  await page.route(/api\.do/, async (route) => {
    const response = await route.fetch();
    const json = await response.json();
    if (json.shopTime) json.shopTime = later(json.shopTime);
    await route.fulfill({ response, json });
  });
  return async (hours: number) => {
    aheadMs = hours * HOUR_MS;
    await page.evaluate((ms) => Object.assign(globalThis, { aheadMs: ms }), aheadMs);
  };
}

const button = (page: Page, name: string) =>
  page.getByRole('button', { name, exact: true }).filter({ visible: true });

test('a message stands over home only, and stays away for a week on request', async ({ page }) => {
  const msg = { mainTitle: '新课上线', mainText: '三节课学会换季备货。' };
  const rules = { alertRules: { alertType: 1, dayNum: 9 } };
  insert('popupMessage', { msgType: 1, msg, ...rules }, BOSS);
  const message = page.getByRole('heading', { name: '新课上线' });
  const putForward = await clockOf(page);
  const comeBackAfter = async (hours: number) => {
    await button(page, '新增 销售').click();
    // Until the bill is there nobody leaves it.
    await expect(page.getByText('扫描条码或选择货品')).toBeVisible();
    await expect(message).toHaveCount(0);
    await putForward(hours);
    await button(page, '返回').click();
  };
  await login(page);
  await expect(message).toBeVisible();
  await button(page, '关闭').click();

  await comeBackAfter(2);
  await expect(message).toBeVisible();
  await page.getByRole('checkbox', { name: '近期不再提醒' }).click();
  await button(page, '关闭').click();
  // Asked for only where there is no message to show.
  const poster = page.waitForResponse((answer) =>
    Boolean(answer.request().postData()?.includes('vx-camp-getPoster')),
  );
  await comeBackAfter(24);
  await poster;
  await expect(message).toHaveCount(0);
  await comeBackAfter(8 * 24);
  await expect(message).toBeVisible();
});

test('a link opens its page once, after the login that came in between', async ({ page }) => {
  await openLogin(page, '/action/sale_bill');
  await button(page, '密码登录').click();
  await fillPassword(page, demoLogins[0]);
  await page.getByRole('checkbox').filter({ visible: true }).check();
  await button(page, '登录').click();
  await expect(page.getByRole('heading', { name: '销售单' })).toBeVisible();
  expect(new URL(page.url()).pathname).toBe('/');
  await page.reload();
  await expect(button(page, '快捷功能')).toBeVisible();
});

test.describe('a new shop', () => {
  test.use({ isNewShop: true });

  test('how prices follow from costs is shown, up to the rule that is saved', async ({
    page,
    server,
  }) => {
    expect(server.port).toBeGreaterThan(0);
    endQuestions();
    const text = (words: string) =>
      page.getByText(words, { exact: true }).filter({ visible: true }).last();
    await login(page);
    await button(page, '全部任务').click();
    await text('设置售价比例').click();
    await expect(text('打开这里，售价按进价自动计算')).toBeVisible();
    await page.getByRole('switch', { name: '自动计算售价' }).filter({ visible: true }).click();
    await expect(text('在这里填写售价是进价的百分之几')).toBeVisible();
    await button(page, '新增规则').click();
    await button(page, '确定').click();
    await expect(text('比例设好后，点保存')).toBeVisible();
    await button(page, '保存').click();
    await expect(text('您已学会“设置售价比例”')).toBeVisible();
  });

  test('the first sale is shown from “+” to “paid”, and counts from then on', async ({
    page,
    server,
  }) => {
    expect(server.port).toBeGreaterThan(0);
    endQuestions();
    const bubble = (words: string) =>
      page.getByText(words, { exact: true }).filter({ visible: true });
    await login(page);
    await expect(page.getByText('已完成 3/')).toBeVisible();
    await button(page, '全部任务').click();
    await page.getByText('开一张销售单', { exact: true }).filter({ visible: true }).last().click();
    await expect(bubble('点这里开一张销售单')).toBeVisible();
    await button(page, '新增 销售').click();
    await expect(bubble('点这里选择货品')).toBeVisible();
    await button(page, '选择货品').click();
    await expect(bubble('点一款货品')).toBeVisible();
    await page.getByText('K1008').filter({ visible: true }).click();
    await expect(bubble('先点一个颜色')).toBeVisible();
    await button(page, '牛仔蓝').click();
    await expect(bubble('点“+”填写数量')).toBeVisible();
    await page.getByRole('button', { name: /增加$/ }).filter({ visible: true }).first().click();
    await expect(bubble('点“+”填写数量')).toHaveCount(0);
    await button(page, '确定').click();
    await button(page, '完成').click();
    await expect(bubble('点这里去收款')).toBeVisible();
    await button(page, '去收款').click();
    await expect(bubble('点这里确认收款')).toBeVisible();
    await page
      .getByRole('button', { name: /^确认收款/ })
      .filter({ visible: true })
      .click();
    await expect(page.getByRole('heading', { name: '做得好！' })).toBeVisible();
    await expect(page.getByText('已完成 4/').filter({ visible: true })).toBeVisible();
  });
});
