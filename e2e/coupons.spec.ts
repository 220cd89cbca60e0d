import type { Page } from '@playwright/test';
import { saveParam } from '../server/core/params';
import { records, update } from '../server/core/records/record';
import { login } from './login';
import { placeOf } from './placeOf';
import { scanFirst } from './scan';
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
  await scanFirst(page, ...shirts.map(({ barcode }) => String(barcode)));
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

test('a sale brings what its rule promises; more is given by hand, and taken back', async ({
  page,
  server,
}) => {
  expect(server.port).toBeGreaterThan(0);
  const [{ userName, mobile }] = records('sc_user_cust', {}, boss);
  // The shop hasn't had such a rule yet.
  for (const { id } of records('couponPlan', { planKind: 'billedCoupsPlan' }, boss)) {
    update('couponPlan', id, { flag: -1 }, boss);
  }
  await login(page);
  await page.getByRole('tab', { name: '营销' }).click();
  await button(page, '优惠券').click();
  await button(page, '自动发券').click();
  await button(page, /^消费送券/).click();
  await button(page, /^按档位送券/).click();
  await fill(page, /^消费金额/, '100');
  await button(page, '选择优惠券').click();
  await page.getByRole('checkbox', { name: '满300减40' }).click();
  await button(page, '确定').click();
  await button(page, '满300减40 +').click();
  await button(page, '保存').click();
  await expect(button(page, /^按档位送券/)).toContainText('生效中');

  for (const name of ['按比例送券', '会员日送券', '新增']) {
    await expect(page.getByText(name).filter({ visible: true }).first()).toBeVisible();
    await button(page, '返回').click();
  }
  await page.getByRole('tab', { name: '首页' }).click();
  await button(page, '新增 销售').click();
  await button(page, '选择客户').click();
  await page.getByPlaceholder('搜索姓名、手机号、备注').fill(mobile);
  await shown(page, userName).click();
  const shirts = records('dres_style_detail', {}, boss).slice(0, 2);
  await scanFirst(page, ...shirts.map(({ barcode }) => String(barcode)));
  await button(page, '去收款').click();
  await button(page, /^确认收款/).click();
  await expect(button(page, '再开一单')).toBeVisible();

  await button(page, '完成').click();
  await shown(page, '客户').first().click();
  await page.getByPlaceholder('搜索名称、手机号').fill(mobile);
  await page.keyboard.press('Enter');
  await shown(page, userName).click();
  await button(page, /优惠券$/).click();
  const held = shown(page, '满300减40');
  await expect(held).toHaveCount(2);
  await button(page, '发放优惠券').click();
  await page.getByRole('checkbox', { name: '满300减40' }).click();
  await button(page, '发放').click();
  await expect(held).toHaveCount(3);
  const { x, y } = await placeOf(held.first());
  await page.mouse.move(x + 150, y);
  await page.mouse.down();
  await page.mouse.move(x - 50, y, { steps: 10 });
  await page.mouse.up();
  await button(page, '作废').click();
  await button(page, '继续').click();
  await expect(held).toHaveCount(2);
});
