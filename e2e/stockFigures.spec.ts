import type { Page } from '@playwright/test';
import { linesOf } from '../server/bill/billLines';
import { total } from '../server/core/records/ledger';
import { records } from '../server/core/records/record';
import { login } from './login';
import { expect, test } from './shop';

const boss = { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' };

const button = (page: Page, name: string | RegExp) =>
  page.getByRole('button', { name, exact: true }).filter({ visible: true });
const shown = (page: Page, text: string) =>
  page.getByText(text, { exact: true }).filter({ visible: true });

test('what sells well is ordered in the number wanted, and taken in', async ({ page }) => {
  await login(page);
  await page.getByRole('tab', { name: '经营日记' }).click();
  await button(page, '货品分析').click();
  await button(page, '爆款').click();
  await button(page, '补货').click();
  const num = page.getByRole('textbox', { name: '进货数' }).filter({ visible: true }).first();
  await num.fill('7');
  await num.press('Enter');
  await button(page, '生成补货单').click();
  await button(page, '还没到货：向供应商订货').click();
  await expect(button(page, '采购订单')).toBeVisible();

  const [order] = records('purchaseOrder', {}, boss).slice(-1);
  const [{ tenantSpuId, colorId, sizeId, num: ordered }] = linesOf(order.id);
  expect(ordered).toBe(7);
  const stock = () => total('stock', boss.shopId, tenantSpuId, colorId, sizeId);
  const before = stock();
  await shown(page, order.billNo).click();
  await button(page, '入库').click();
  await button(page, '确认入库').click();
  await button(page, '不付款').click();
  await button(page, /^确认/).click();
  await button(page, '完成').click();
  await expect(shown(page, '全部入库')).toBeVisible();
  expect(stock()).toBe(before + 7);
});

test('home’s change of stock leads to its movements, and they to their bills', async ({ page }) => {
  await login(page);
  await shown(page, '库存变动').click();
  const sale = page
    .getByRole('button', { name: /XS\d{6}/ })
    .filter({ visible: true })
    .first();
  const billNo = /XS\d+/.exec((await sale.textContent()) ?? '')?.[0] ?? '';
  await sale.click();
  await expect(shown(page, billNo)).toBeVisible();
});
