import type { Page } from '@playwright/test';
import { find, records } from '../server/core/records/record';
import { login } from './login';
import { scan } from './scan';
import { expect, test } from './shop';
import { untilSeen } from './untilSeen';

const boss = { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' };

const button = (page: Page, name: string | RegExp) =>
  page.getByRole('button', { name, exact: true }).filter({ visible: true });
const shown = (page: Page, text: string | RegExp) =>
  page.getByText(text, { exact: true }).filter({ visible: true }).last();

async function search(page: Page, name: string) {
  await page.getByRole('search').click();
  await page.getByPlaceholder('搜索货品、客户、功能').fill(name);
  await button(page, name).first().click();
}

test('goods that a batch has stopped are said to be so at the till', async ({ page, server }) => {
  expect(server.port).toBeGreaterThan(0);
  const [sku] = records('dres_style_detail', {}, boss);
  const style = find('dres_style', sku.tenantSpuId, boss);
  await login(page);
  await search(page, '货品列表');
  await button(page, '批量').click();
  await page.getByRole('tab', { name: '批量停用' }).click();
  await page.getByPlaceholder('名称/款号/条码').last().fill(style?.code);
  await shown(page, '未选择，将操作筛选出的全部1款').waitFor();
  await page.getByRole('checkbox').filter({ visible: true }).first().click();
  await button(page, '批量停用').click();
  await button(page, '停用').click();
  await button(page, '我知道了').last().click();
  await shown(page, '未选择，将操作筛选出的全部0款').waitFor();

  await page.goto('/');
  await button(page, '新增 销售').click();
  await expect(page.getByText('扫描条码或选择货品')).toBeVisible();
  // The till hears of it by itself, though not before it has started.
  const isStopped = shown(page, `${style?.name}（${style?.code}）已停用`);
  await untilSeen(isStopped, () => scan(page, sku.barcode));
});
