import type { Page } from '@playwright/test';
import type { Rec } from '../server/core/records/record';
import { expect } from './shop';

const button = (page: Page, name: string) =>
  page.getByRole('button', { name, exact: true }).filter({ visible: true });

export async function openPurchase(page: Page) {
  await button(page, '新增 进货').click();
  const byHand = button(page, '手工开单');
  // A choice comes before it where there are other ways to put goods into stock.
  await expect(button(page, '选择供应商').or(byHand)).toBeVisible();
  if (await byHand.isVisible()) await byHand.click();
}

export async function chooseSupplier(page: Page, { name }: Rec) {
  await button(page, '选择供应商').click();
  await page.getByPlaceholder(/搜索/).filter({ visible: true }).fill(name);
  await page.getByText(name, { exact: true }).last().click();
}
