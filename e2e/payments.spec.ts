import type { Page } from '@playwright/test';
import { demoSecurityCode } from '../server/demo/seedUnit';
import { login } from './login';
import { expect, test } from './shop';

const button = (page: Page, name: string | RegExp) =>
  page.getByRole('button', { name, exact: true }).filter({ visible: true });
const text = (page: Page, words: string | RegExp) =>
  page.getByText(words, { exact: true }).filter({ visible: true });
const field = (page: Page, name: string) =>
  page.getByRole('textbox', { name, exact: true }).filter({ visible: true });

test('a customer recharges by scan pay, gets his gift with the money, and all of it can go back', async ({
  page,
}) => {
  await login(page);
  await text(page, '客户').first().click();
  await page
    .getByText(/^1\d{10}$/)
    .filter({ visible: true })
    .first()
    .click();
  await button(page, '充值').click();
  await field(page, '扫码收款').fill('500');
  await button(page, /^确认充值 ¥550\.00/).click();
  await button(page, '输入付款码').click();
  await page.getByPlaceholder('付款码数字').fill('280000000000000001');
  await button(page, '确定').click();
  await expect(text(page, '充值成功')).toBeVisible();
  await button(page, '再开一单').click();
  // Customers of the demonstration shop may have a gift from before.
  await expect(text(page, /^本金¥500\.00\/赠送¥[57]0\.00$/)).toBeVisible();

  await text(page, '收支记录').last().click();
  await page.getByTestId('history-bill').filter({ visible: true }).first().click();
  await button(page, '作废').click();
  await button(page, '作废单据').click();
  await page.getByPlaceholder('请输入安全码').fill(demoSecurityCode);
  await button(page, '确定').click();
  await expect(text(page, '单据已作废').first()).toBeVisible();
});

test('who lost the answer to a recharge, and the page with it, hears that the money is booked', async ({
  page,
}) => {
  await login(page);
  const openRecharge = async () => {
    await text(page, '客户').first().click();
    await text(page, /^1\d{10}$/)
      .first()
      .click();
    await button(page, '充值').click();
  };
  await openRecharge();
  await field(page, '现金').fill('100');
  await page.route('**/api.do**', async (route) => {
    const isSaved = route.request().postData()?.includes('payForRechargeMoney');
    if (!isSaved) return route.fallback();
    await route.fetch();
    await route.abort();
  });
  await button(page, /^确认充值/).click();
  await expect(page.getByText('可能已经保存')).toBeVisible();
  await page.unroute('**/api.do**');
  await page.reload();
  await openRecharge();
  await expect(page.getByText(/¥100\.00 CZ\d+/)).toBeVisible();
  await button(page, '确定').click();
  await expect(text(page, /¥100\.00/)).toBeVisible();
});

test('a supplier is paid, and is owed less by as much', async ({ page }) => {
  await login(page);
  await text(page, '客户').first().click();
  await page.getByRole('tab', { name: '供应商' }).click();
  await text(page, '新增').click();
  await field(page, '名称').fill('南风制衣');
  await field(page, '期初余额').fill('1000');
  await text(page, '保存').click();
  await text(page, '南风制衣').click();
  await button(page, '付款').click();
  await field(page, '银行卡').fill('400');
  await button(page, '确认付款 ¥400.00').click();
  await expect(text(page, '付款成功')).toBeVisible();
  await button(page, '再开一单').click();
  await expect(text(page, '欠款 ¥600.00')).toBeVisible();
  await field(page, '银行卡').fill('100');
  await button(page, '确认付款 ¥100.00').click();
  await button(page, '完成').click();
  await expect(text(page, '供应商详情')).toBeVisible();
  await expect(text(page, '欠款 ¥500.00')).toBeVisible();

  await text(page, '收支记录').click();
  await page.getByTestId('history-bill').filter({ visible: true }).first().click();
  await button(page, '编辑').click();
  await field(page, '银行卡').fill('50');
  await button(page, '确认付款 ¥50.00').click();
  await expect(text(page, '¥50.00').first()).toBeVisible();
});
