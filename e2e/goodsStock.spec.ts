import type { Page } from '@playwright/test';
import { logIn } from '../server/testShop';
import { login } from './login';
import { expect, test } from './shop';

const button = (page: Page, name: string | RegExp) =>
  page.getByRole('button', { name, exact: true }).filter({ visible: true }).last();
const text = (page: Page, words: string | RegExp) =>
  page.getByText(words, { exact: true }).filter({ visible: true }).last();

test('a miscounted size is put right from the list of goods, which says who did it', async ({
  page,
}) => {
  await login(page);
  const [goods] = logIn().ask('vx-dres-spu-list', { searchToken: 'K1001' }).rows;
  await text(page, '货品').click();
  await page.getByPlaceholder('名称/款号/条码').filter({ visible: true }).fill(goods.code);
  await button(page, `${goods.name} ${goods.code}`).click();
  await button(page, '编辑').click();
  // The rows of the page behind have the same names.
  await expect(text(page, '编辑货品')).toBeVisible();
  await expect(button(page, '保存')).toBeEnabled();
  await text(page, '现有库存').click();

  const size = page.getByRole('textbox', { name: / M$/ }).filter({ visible: true }).first();
  const before = Number(await size.inputValue());
  await size.fill(String(before + 3));
  await button(page, '保存').click();
  await expect(text(page, String(goods.invNum + 3))).toBeVisible();

  // The head office sends these goods, and their stock has a page of its own.
  await button(page, '返回').click();
  await text(page, '库存').click();
  await expect(text(page, '门店库存')).toBeVisible();
  await text(page, '调整记录').click();
  await expect(text(page, `${before} -> ${before + 3}`)).toBeVisible();

  for (let pages = 0; pages < 3; pages += 1) await button(page, '返回').click();
  await expect(button(page, `${goods.name} 进销存`)).toContainText(`库存 ${goods.invNum + 3}`);
  await button(page, `${goods.name} 进销存`).click();
  await text(page, '调整记录').click();
  await expect(text(page, `${before} -> ${before + 3}`)).toBeVisible();
});
