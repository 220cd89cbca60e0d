import type { Page } from '@playwright/test';
import { total } from '../server/core/records/ledger';
import { type Rec, records } from '../server/core/records/record';
import { login } from './login';
import { scan } from './scan';
import { expect, test } from './shop';

const boss = { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' };

const button = (page: Page, name: string | RegExp) =>
  page.getByRole('button', { name, exact: true }).filter({ visible: true });
const shown = (page: Page, text: string | RegExp) =>
  page.getByText(text, { exact: true }).filter({ visible: true });

const stock = ({ tenantSpuId, colorId, sizeId }: Rec) =>
  total('stock', boss.shopId, tenantSpuId, colorId, sizeId);

test('what is scanned in a quick check becomes the stock', async ({ page, server }) => {
  expect(server.port).toBeGreaterThan(0);
  const plain = new Set(records('dres_style', { flag: 1, servFlag: 0 }, boss).map(({ id }) => id));
  const [shirt] = records('dres_style_detail', {}, boss).filter(
    (sku) => plain.has(sku.tenantSpuId) && stock(sku) !== 3,
  );
  await login(page);
  await button(page, '快捷功能').click();
  await button(page, '盘点').click();
  await button(page, '快速盘点').click();
  await button(page, '新增盘点单').waitFor();
  await scan(page, shirt.barcode, shirt.barcode, shirt.barcode);
  await shown(page, '盘点数3件').waitFor();
  await button(page, '保存').click();
  await button(page, '完成').click();
  // Back at the plan, which lists the count.
  await page.getByTestId('check-bill').filter({ visible: true }).waitFor();
  await button(page, '处理').click();
  await shown(page, '选择处理日期').waitFor();
  await button(page, '处理').last().click();
  await button(page, '撤销处理').waitFor();
  expect(stock(shirt)).toBe(3);
});
