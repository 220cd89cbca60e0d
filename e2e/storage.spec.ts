import type { Page } from '@playwright/test';
import { count, records } from '../server/core/record';
import { testControl } from '../server/core/testControl';
import { login } from './login';
import { scan } from './scan';
import { expect, test } from './shop';

const boss = { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' };

const button = (page: Page, name: string) =>
  page.getByRole('button', { name, exact: true }).filter({ visible: true });
const text = (page: Page, words: string | RegExp) =>
  page.getByText(words, { exact: true }).filter({ visible: true });

/** The wholesaler's newest plain sale, on its way into stock. */
async function openBill(page: Page) {
  await button(page, '店铺菜单').click();
  await text(page, '供应商小票').click();
  await text(page, '锦绣服饰批发').nth(1).click();
  await button(page, '去入库').click();
}

test('a supplier’s bill that never arrived is sent again after a restart, and its goods are sold at once', async ({
  page,
}) => {
  await login(page);
  await openBill(page);
  await text(page, '直接入库').click();
  const before = count('purchase', {}, boss);
  testControl.set('vx-rofa-commitScanData', { drop: 'before' });
  await button(page, '确认入库').click();
  await text(page, /单据可能已保存/).waitFor();
  await page.reload();
  testControl.reset();
  await openBill(page);
  await button(page, '确认上次提交').click();
  await button(page, '重新提交').click();
  await expect(text(page, '进货成功')).toBeVisible();
  expect(count('purchase', {}, boss)).toBe(before + 1);

  await button(page, '完成').click();
  await page.reload();
  await button(page, '新增 销售').click();
  await expect(button(page, '去收款')).toBeVisible();
  await scan(page, records('dres_style_detail', {}, boss).at(-1)?.barcode);
  await expect(page.getByTestId('bill-line').filter({ visible: true })).toHaveCount(1);
});
