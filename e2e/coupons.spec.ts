import type { Page } from '@playwright/test';
import { saveParam } from '../server/params';
import { records } from '../server/record';
import { login } from './login';
import { scan } from './scan';
import { expect, test } from './shop';

const boss = { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' };

const button = (page: Page, name: string | RegExp) =>
  page.getByRole('button', { name, exact: true }).filter({ visible: true });
const shown = (page: Page, text: string) =>
  page.getByText(text, { exact: true }).filter({ visible: true });

async function fill(page: Page, row: RegExp, text: string) {
  await button(page, row).click();
  await page.locator('input:focus').fill(text);
  await button(page, '确定').click();
  await expect(button(page, row)).toContainText(text);
}

test('a coupon is made for a customer, and pays at the till even after it was stopped', async ({
  page,
  server,
}) => {
  expect(server.port).toBeGreaterThan(0);
  // Nobody has a discount of his own.
  saveParam('shop', boss.shopId, 'sales_discount_mode', '3', boss);
  saveParam('unit', boss.unitId, 'sales_discount_mode', '3', boss);
  const [{ id: custId, userName, mobile }] = records('sc_user_cust', {}, boss);
  await login(page);
  await page.getByRole('tab', { name: '营销' }).click();
  await button(page, '优惠券').click();

  await button(page, '新增').click();
  await button(page, '满减券').click();
  await fill(page, /^优惠券名称/, '新年礼券');
  await fill(page, /^单据金额/, '100');
  await fill(page, /^优惠金额/, '30');
  await fill(page, /^有效天数/, '30');
  await button(page, /^发放客户/).click();
  await page.getByPlaceholder('客户姓名/手机号').fill(mobile);
  await page.getByRole('checkbox', { name: new RegExp(mobile) }).click();
  await button(page, '确定').click();
  await button(page, '确定').last().click();
  await expect(button(page, /^发放客户/)).toContainText('1人');
  await button(page, '保存').click();
  const made = page.getByRole('checkbox', { name: /新年礼券/ });
  await expect(shown(page, '新年礼券')).toBeVisible();

  await button(page, '批量停用').click();
  await made.click();
  await button(page, '停用').click();
  await button(page, '确定').click();
  await expect(shown(page, '新年礼券')).toBeHidden();
  await page.getByRole('tab', { name: '已停用' }).click();
  await expect(shown(page, '新年礼券')).toBeVisible();

  await button(page, '返回').click();
  await page.getByRole('tab', { name: '首页' }).click();
  await button(page, '新增 销售').click();
  await button(page, '选择客户').click();
  await page.getByPlaceholder('搜索姓名、手机号、备注').fill(mobile);
  await shown(page, userName).click();
  const shirts = records('dres_style_detail', {}, boss).slice(0, 2);
  await scan(page, ...shirts.map(({ barcode }) => String(barcode)));
  const due = page.getByTestId('due').filter({ visible: true });
  await expect(due).toContainText('138.00');
  await button(page, '选择优惠券').click();
  await page.getByRole('checkbox', { name: /新年礼券/ }).click();
  await button(page, '确定').click();
  await expect(due).toContainText('108.00');
  await button(page, '去收款').click();
  await button(page, /^确认收款/).click();
  await expect(button(page, '再开一单')).toBeVisible();
  const [coupon] = records('coupon', { title: '新年礼券' }, boss);
  const held = records('custCoupon', { coupId: coupon.id }, boss);
  expect(held).toEqual([expect.objectContaining({ custId, flag: 3 })]);
});
