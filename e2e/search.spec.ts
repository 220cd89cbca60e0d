import type { Page } from '@playwright/test';
import { get, records } from '../server/core/records/record';
import { demoLogins } from '../server/demo/seed';
import { login } from './login';
import { expect, test } from './shop';

const boss = { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' };

const shown = (page: Page, text: string | RegExp) =>
  page.getByText(text, { exact: true }).filter({ visible: true });
const button = (page: Page, name: string | RegExp) =>
  page.getByRole('button', { name, exact: true }).filter({ visible: true });
const field = (page: Page) => page.getByPlaceholder('搜索货品、客户、功能');
const tab = (page: Page, name: string) =>
  page.getByRole('tab', { name, exact: true }).filter({ visible: true });

async function openSearch(page: Page) {
  await page.getByRole('search').click();
  await expect(field(page)).toBeFocused();
}

test('goods, people and functions are found while typing', async ({ page }) => {
  await login(page);
  await openSearch(page);
  const [style] = records('dres_style', {}, boss);
  const detail = records('dres_style_detail', { tenantSpuId: style.id }, boss).at(-1);
  for (const text of [style.code, style.codepy, String(detail?.barcode)]) {
    await field(page).fill(text);
    await expect(shown(page, style.name).first()).toBeVisible();
  }

  await field(page).fill('');
  await field(page).pressSequentially('lhy', { delay: 80 });
  await expect(shown(page, '刘海燕').first()).toBeVisible();
  await expect(shown(page, style.name)).toHaveCount(0);
  await tab(page, '客户').click();
  await expect(shown(page, '刘海燕').first()).toBeVisible();

  await field(page).fill('新增');
  await expect(shown(page, '暂无数据')).toBeVisible();
  await tab(page, '全部').click();
  await button(page, '功能 查看更多').click();
  await expect(button(page, '新增供应商')).toBeVisible();
  await button(page, '新增供应商').click();
  await expect(shown(page, '供应商编码')).toBeVisible();
  await button(page, '返回').last().click();
  await expect(field(page)).toHaveValue('新增');

  // What led somewhere is offered again.
  await button(page, '清空').click();
  await button(page, '新增').click();
  await expect(button(page, '新增供应商')).toBeVisible();
  await button(page, '返回').last().click();
  await expect(page.getByRole('search')).toBeVisible();
});

test('a word that was searched for leads on to the sales of any day that have it', async ({
  page,
}) => {
  const sale = records('sale', { flag: 1 }, boss).find(({ compId }) => compId > 0);
  const { userName } = get('sc_user_cust', sale?.compId, boss);
  await login(page);
  await openSearch(page);
  await field(page).fill(userName);
  await button(page, `在销售单中搜索“${userName}”`).click();
  const bills = page.getByTestId('history-bill').filter({ visible: true });
  await expect(bills.first()).toContainText(userName);
});

test('the shop’s menu opens its screens and logs out', async ({ page }) => {
  await login(page);
  await button(page, '店铺菜单').click();
  await button(page, '收支').click();
  await expect(page.getByRole('heading', { name: '收支' })).toBeVisible();
  await button(page, '返回').last().click();
  await button(page, '店铺菜单').click();
  await button(page, '钱包').click();
  await expect(page.getByRole('heading', { name: '钱包' })).toBeVisible();
  await button(page, '返回').last().click();
  await button(page, '店铺菜单').click();
  await button(page, '退出登录').click();
  await page.getByRole('button', { name: '确定', exact: true }).click();
  await expect(page.getByRole('heading', { name: '密码登录' })).toBeVisible();
  await expect(page.getByPlaceholder('请输入手机号或账号')).toHaveValue(demoLogins[0].account);
});

test('bills that were put aside are found by their name and taken up', async ({ page }) => {
  await login(page);
  await openSearch(page);
  await field(page).fill('挂单');
  await button(page, '挂单').click();
  const [bill] = records('pend', { shopId: boss.shopId }, boss);
  await page.getByText(bill.billNo).click();
  await expect(page.getByTestId('bill-line').filter({ visible: true }).first()).toBeVisible();
});

test('a clerk finds and opens only what he may see', async ({ page }) => {
  await login(page, demoLogins[2]);
  await openSearch(page);
  await expect(tab(page, '客户')).toBeVisible();
  await expect(tab(page, '供应商')).toHaveCount(0);
  await expect(tab(page, '设置')).toHaveCount(0);
  await button(page, '返回').last().click();
  await button(page, '店铺菜单').click();
  await expect(button(page, '切换门店')).toBeVisible();
  await expect(button(page, '职位')).toHaveCount(0);
});
