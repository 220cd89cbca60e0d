import type { Page } from '@playwright/test';
import { login } from './login';

/** Opens a new sale and the picker of its goods. */
export async function openPicker(page: Page) {
  await login(page);
  await page.getByRole('button', { name: '新增 销售' }).click();
  await page.getByRole('button', { name: '选择货品' }).click();
}
