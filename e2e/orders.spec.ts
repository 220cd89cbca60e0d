import type { Page } from '@playwright/test';
import { records } from '../server/core/records/record';
import { login } from './login';
import { expect, test } from './shop';

const boss = { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' };

const button = (page: Page, name: string | RegExp) =>
  page.getByRole('button', { name, exact: true }).filter({ visible: true });
const shown = (page: Page, text: string | RegExp) =>
  page.getByText(text, { exact: true }).filter({ visible: true });

test('an order goes out in two parts, and its deposit pays first', async ({ page, server }) => {
  expect(server.port).toBeGreaterThan(0);
  const [order] = records('order', { doneFlag: 0, flag: 1, shopId: boss.shopId }, boss);
  await login(page);
  await shown(page, '销售').first().click();
  await button(page, '销售单').click();
  await page.getByRole('menuitem', { name: '销售订单', exact: true }).click();
  await button(page, '筛选').click();
  await button(page, '近30天').click();
  await button(page, '确定').click();
  await shown(page, order.billNo).click();

  // What the shop has of it is counted already; one style stays behind.
  await button(page, '发货').click();
  await button(page, '清空').last().click();
  await button(page, '确认发货').click();
  await expect(shown(page, '定金抵扣：¥100.00')).toBeVisible();
  await button(page, /^确认收款/).click();
  await expect(shown(page, '选择日期')).toBeVisible();
  await button(page, '完成').click();
  await expect(shown(page, '部分发货')).toBeVisible();

  await button(page, '发货').click();
  await button(page, '全选').first().click();
  await button(page, '确认发货').click();
  await button(page, /^确认收款/).click();
  await expect(shown(page, '订单已全部发货')).toBeVisible();
  await button(page, '完成').click();
  await expect(shown(page, '全部发货')).toBeVisible();
  await expect(button(page, '发货')).toHaveCount(0);
});
