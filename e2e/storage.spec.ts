import type { Page } from '@playwright/test';
import { count, records } from '../server/core/records/record';
import { testControl } from '../server/core/testControl';
import { wholesalerPath } from '../server/main';
import { login } from './login';
import { photoOfTicket } from './photoOfTicket';
import { scanFirst } from './scan';
import { expect, test } from './shop';

const boss = { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' };

const button = (page: Page, name: string) =>
  page.getByRole('button', { name, exact: true }).filter({ visible: true });
const text = (page: Page, words: string | RegExp) =>
  page.getByText(words, { exact: true }).filter({ visible: true });

/** One of the wholesaler's sales, on its way into stock. */
async function openBill(page: Page, place = 1) {
  await button(page, '店铺菜单').click();
  await text(page, '供应商小票').click();
  await text(page, '锦绣服饰批发').nth(place).click();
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
  // The supplier's bill says that it is paid.
  await text(page, '仍记为欠款').click();
  // Its goods have no sale price yet.
  await text(page, '继续入库').click();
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
  await scanFirst(page, records('dres_style_detail', {}, boss).at(-1)?.barcode);
  await expect(page.getByTestId('bill-line').filter({ visible: true })).toHaveCount(1);
});

test('goods whose codes are taken get others, and leave out barcodes that are in use', async ({
  page,
}) => {
  await page.goto(wholesalerPath);
  await page.locator('form:has(input[value="clash"]) button').click();
  await page.locator('.done').waitFor();
  await login(page);
  await openBill(page, 0);
  await text(page, '直接入库').click();
  const styles = count('dres_style', {}, boss);
  await button(page, '一键换新款号').click();
  await button(page, '确认入库').click();
  await text(page, '继续入库').click();
  await text(page, '一键处理').click();
  await expect(text(page, '进货成功')).toBeVisible();
  expect(count('dres_style', {}, boss)).toBe(styles + 3);
});

test('a photographed ticket is corrected where it was misread, and put into stock', async ({
  page,
}) => {
  const photo = await photoOfTicket(page);
  await login(page);
  await button(page, '店铺菜单').click();
  await text(page, '供应商小票').click();
  await text(page, '拍小票入库').click();
  const chooser = page.waitForEvent('filechooser');
  await button(page, '从相册选择').click();
  await (await chooser).setFiles([photo]);
  await button(page, '去入库').click();
  await text(page, '直接入库').click();
  await button(page, '确认入库').click();
  await text(page, /请先选择颜色和尺码/).waitFor();
  await text(page, '确定').click();
  await button(page, '尺码').first().click();
  await text(page, 'XL').click();
  await button(page, '确认入库').click();
  await text(page, '选择账户').click();
  await button(page, '关闭').waitFor();
  await button(page, '确认入库').click();
  await expect(text(page, '进货成功')).toBeVisible();
});
