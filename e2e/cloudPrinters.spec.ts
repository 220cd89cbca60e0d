import type { Page } from '@playwright/test';
import { clearPapers, printedPapers } from '../server/print/printedPapers';
import { login } from './login';
import { expect, test } from './shop';

const button = (page: Page, name: string) =>
  page.getByRole('button', { name, exact: true }).filter({ visible: true });

test('a new cloud printer gets the shop’s Wi-Fi, and prints its first paper', async ({ page }) => {
  clearPapers();
  await login(page);
  // This phone has Wi-Fi, and new printers around it.
  await page.goto('/?printers');
  await page.getByRole('search').click();
  await page.getByPlaceholder('搜索货品、客户、功能').fill('打印设置');
  await button(page, '打印设置').first().click();
  await button(page, '添加打印机').click();
  await button(page, '云盒打印').click();
  await page.getByPlaceholder('请输入云盒编号').fill('QP20001');
  await page.getByPlaceholder('请输入配置名称').fill('门口小票');
  await button(page, '保存').click();
  await button(page, '去配网').click();

  await expect(page.getByPlaceholder('Wi-Fi名称')).toHaveValue('木子服饰');
  await page.getByPlaceholder('Wi-Fi密码').fill('12345678');
  await button(page, '开始配网').click();
  await expect(page.getByText('打印机已上线')).toBeVisible();
  await button(page, '打印测试页').click();
  await button(page, '打印').click();
  await expect.poll(() => printedPapers().map(({ printer }) => printer)).toEqual(['云盒 QP20001']);
});
