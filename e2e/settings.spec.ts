import type { Page } from '@playwright/test';
import { records, update } from '../server/core/records/record';
import { demoLogins } from '../server/demo/seed';
import { login } from './login';
import { scanFirst } from './scan';
import { expect, test } from './shop';

const boss = { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' };

const button = (page: Page, name: string) =>
  page.getByRole('button', { name, exact: true }).filter({ visible: true });
const text = (page: Page, words: string) =>
  page.getByText(words, { exact: true }).filter({ visible: true });

test('the owner finds a setting by a word, and it holds for a sale that is open elsewhere', async ({
  page,
  browser,
  baseURL,
}) => {
  const [{ barcode, tenantSpuId }] = records('dres_style_detail', {}, boss);
  update('dres_style', tenantSpuId, { stdprice1: 99.5, priceBySku: 0 }, boss);
  const till = await (await browser.newContext({ baseURL })).newPage();
  await login(till, { ...demoLogins[0], account: '13800000003' });
  await button(till, '新增 销售').click();
  await scanFirst(till, barcode);
  const due = till.getByTestId('due').filter({ visible: true });
  await expect(due).toHaveText(' ¥99.50');

  await login(page);
  await button(page, '店铺菜单').click();
  await text(page, '设置').last().click();
  await text(page, '功能搜索').click();
  await page.getByPlaceholder('输入关键字，例如“条码”').fill('抹零');
  await text(page, '单据取整').click();
  await text(page, '向下取整').click();
  await expect(due).toHaveText(' ¥99.00');
});
