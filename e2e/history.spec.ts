import type { Page } from '@playwright/test';
import { login } from './login';
import { salesOfToday } from './salesOfToday';
import { sellElsewhere } from './sellElsewhere';
import { expect, test } from './shop';
import { yuan } from './yuan';

const shown = (page: Page, text: string) =>
  page.getByText(text, { exact: true }).filter({ visible: true });
const button = (page: Page, name: string) =>
  page.getByRole('button', { name, exact: true }).filter({ visible: true });
const bills = (page: Page) => page.getByTestId('history-bill').filter({ visible: true });
const sums = (page: Page) => page.getByTestId('sum-bar').filter({ visible: true });

/** Home's figures for the day stand below the list, too. */
async function expectSumsOfToday(page: Page) {
  const { salesBillNum, totalMoney } = salesOfToday();
  await expect(sums(page)).toContainText(`单数${salesBillNum} `);
  await expect(sums(page)).toContainText(yuan(totalMoney));
}

test('a wrong sale is found among today’s, cancelled, and gone from the sums', async ({ page }) => {
  await login(page);
  const billNo = sellElsewhere('林小满');
  await shown(page, '销售').first().click();
  await expectSumsOfToday(page);

  const search = page.getByPlaceholder('单号、客户、款号、备注').filter({ visible: true });
  await search.fill('林小满');
  await search.press('Enter');
  await expect(bills(page)).toHaveCount(1);
  await expect(sums(page)).toContainText(yuan(100));

  await bills(page).click();
  await page.getByLabel('更多').filter({ visible: true }).click();
  await shown(page, '作废单据').click();
  await button(page, '作废单据').click();
  await expect(shown(page, '单据已作废').first()).toBeVisible();
  if (!(await search.isVisible())) await button(page, '返回').click();
  await expect(bills(page)).toHaveCount(0);

  await search.fill('');
  await expectSumsOfToday(page);
  await button(page, '筛选').click();
  await page.getByRole('switch', { name: '仅看已作废单据' }).click();
  await button(page, '确定').click();
  await expect(bills(page).filter({ hasText: billNo })).toBeVisible();
});

test('an order is found by what is still to come, and stays found while one looks elsewhere', async ({
  page,
}) => {
  await login(page);
  await shown(page, '销售').first().click();
  const goTo = async (from: string, to: string) => {
    await button(page, from).click();
    await page.getByRole('menuitem', { name: to, exact: true }).click();
  };
  await goTo('销售单', '销售订单');
  // It begins with all of which something is still to come.
  await button(page, '筛选').click();
  await button(page, '未发货').click();
  await button(page, '确定').click();
  await expect(bills(page)).toHaveCount(1);
  await expect(sums(page)).toContainText(/未发货.?4 件/);
  await goTo('销售订单', '充值单');
  await expect(sums(page)).toContainText('扫码·支付失败');
  await goTo('充值单', '销售订单');
  await expect(bills(page)).toHaveCount(1);
});
