import type { Page } from '@playwright/test';
import { records, update } from '../server/core/records/record';
import { clearPapers, printedPapers } from '../server/print/printedPapers';
import { login } from './login';
import { scanFirst } from './scan';
import { expect, test } from './shop';

const boss = { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' };

const button = (page: Page, name: string | RegExp) =>
  page.getByRole('button', { name, exact: true }).filter({ visible: true });

async function sell(page: Page) {
  await scanFirst(page, String(records('dres_style_detail', {}, boss)[0].barcode));
  await expect(page.getByTestId('due').filter({ visible: true })).not.toHaveText(' ¥0.00');
  await button(page, '去收款').click();
  await button(page, /^确认收款/).click();
  await expect(button(page, '再开一单')).toBeVisible();
  const [{ billNo }] = records('sale', { flag: 1, shopId: boss.shopId }, boss).slice(-1);
  return billNo;
}

test('a shop without a printer sets one up after a sale, and the next sale prints by itself, once', async ({
  page,
  server,
}) => {
  expect(server.port).toBeGreaterThan(0);
  clearPapers();
  for (const { id } of records('printTemplate', {}, boss)) {
    update('printTemplate', id, { flag: -1 }, boss);
  }
  await login(page);
  await button(page, '新增 销售').click();
  const first = await sell(page);
  await button(page, '打印').click();
  await button(page, '去设置').click();
  await page.getByText('基本设置').click();
  await page.getByRole('switch').filter({ visible: true }).first().click();
  await page.goBack();
  await button(page, '添加打印机').click();
  await button(page, '云盒打印').click();
  await page.getByPlaceholder('请输入云盒编号').fill('YH888');
  await page.getByText('请选择打印机类型').click();
  await page.getByText('云打印盒').click();
  await page.getByPlaceholder('请输入配置名称').fill('前台小票');
  await button(page, '保存').click();
  await expect(page.getByText('前台小票').filter({ visible: true })).toBeVisible();
  await page.goBack();
  await button(page, '打印').click();
  await expect
    .poll(() => printedPapers().map(({ markup }) => markup))
    .toEqual([expect.stringContaining(first)]);

  await button(page, '再开一单').click();
  const second = await sell(page);
  await expect.poll(() => printedPapers()[0].markup).toContain(second);
  await button(page, '完成').click();
  await expect(button(page, '新增 销售')).toBeVisible();
  expect(printedPapers()).toHaveLength(2);
});
