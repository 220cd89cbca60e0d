import type { Page } from '@playwright/test';
import { login } from './login';
import { expect, test } from './shop';

const button = (page: Page, name: string | RegExp) =>
  page.getByRole('button', { name, exact: true }).filter({ visible: true }).last();
const shown = (page: Page, text: string) => page.getByText(text).filter({ visible: true });

test('an expense of a new category stands in its day and on its account', async ({ page }) => {
  await login(page);
  await button(page, '店铺菜单').click();
  await button(page, '收支').click();
  await button(page, '新增').click();
  await page.getByRole('tab', { name: '支出' }).filter({ visible: true }).click();
  await shown(page, '请选择支出类型').click();
  await expect(page.getByRole('heading', { name: '收支类型' })).toBeVisible();
  await button(page, '新增').click();
  await page.getByPlaceholder('请输入类型名称').fill('停车费');
  await button(page, '确定').click();
  await expect(shown(page, '停车费')).toBeVisible();
  await shown(page, '请选择账户').click();
  await button(page, /^支付宝/).click();
  await page.getByRole('textbox', { name: '金额' }).filter({ visible: true }).fill('25');
  await button(page, '保存').click();
  await expect(button(page, /停车费.*支付宝.*-¥25\.00/)).toBeVisible();
});
