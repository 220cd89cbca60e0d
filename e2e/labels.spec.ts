import type { Page } from '@playwright/test';
import { printedPapers } from '../server/print/printedPapers';
import { login } from './login';
import { scanFirst } from './scan';
import { expect, test } from './shop';

const button = (page: Page, name: string | RegExp) =>
  page.getByRole('button', { name }).filter({ visible: true });

test('a label is printed for goods from the list, and its barcode rings them up', async ({
  page,
  server,
}) => {
  expect(server.port).toBeGreaterThan(0);
  await login(page);
  await page.getByRole('search').click();
  await page.getByPlaceholder('搜索货品、客户、功能').fill('标签打印');
  await button(page, '标签打印').first().click();
  // Name, colour and size.
  const goods = page.getByRole('checkbox', { name: /\S \S+ \S/ }).first();
  const name = String(await goods.getAttribute('aria-label'));
  await goods.click();
  await button(page, /增加$/).first().click();
  await button(page, '打印(2)').click();
  await expect(page.getByText('标签已打印')).toBeVisible();

  const [{ markup }] = printedPapers();
  expect(markup).toContain('! 0 200 200 240 2');
  const [, barcode] = /^BARCODE 128 .* (\S+)\r$/m.exec(markup) ?? [];
  await page.goto('/');
  await button(page, '新增 销售').click();
  await scanFirst(page, barcode);
  const line = page.getByTestId('bill-line').filter({ visible: true });
  const [, color, size] = name.split(' ');
  await expect(line).toContainText(`${color} · ${size}`);
});
