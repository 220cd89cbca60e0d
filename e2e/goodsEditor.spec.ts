import type { Page } from '@playwright/test';
import { openPicker } from './openPicker';
import { scan } from './scan';
import { expect, test } from './shop';

const button = (page: Page, name: string) =>
  page.getByRole('button', { name, exact: true }).filter({ visible: true }).last();
const field = (page: Page, name: string) =>
  page.getByRole('textbox', { name, exact: true }).filter({ visible: true }).last();
const shown = (page: Page, text: string | RegExp) =>
  page.getByText(text, { exact: true }).filter({ visible: true }).last();

test('goods that are added during a sale are sold a moment later', async ({ page }) => {
  await openPicker(page);
  // What he had looked for is called otherwise.
  await page.getByPlaceholder('名称/款号/拼音').fill('围脖');
  await button(page, '新增').click();
  await field(page, '名称').fill('真丝方巾');
  await button(page, '返回').click();
  await shown(page, '继续编辑').click();
  await page.getByRole('button', { name: /^分类/ }).click();
  await button(page, '无').click();
  // Clothes come in some, this doesn't.
  await page.getByRole('switch', { name: '区分颜色尺码' }).click();
  await field(page, '零售价').fill('88');
  await field(page, '条码').fill('6925000012349');
  await field(page, '库存').fill('5');
  await button(page, '保存').click();
  // The cashier only says how many.
  await field(page, '均码').fill('1');
  await button(page, '确定').click();
  await button(page, '完成').click();
  await expect(shown(page, '真丝方巾')).toBeVisible();
  await expect(shown(page, /88 × 1/)).toBeVisible();
  await scan(page, '6925000012349');
  await expect(shown(page, /88 × 2/)).toBeVisible();
});
