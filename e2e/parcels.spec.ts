import type { Page } from '@playwright/test';
import { insert, records, update } from '../server/core/records/record';
import { login } from './login';
import { expect, test } from './shop';

const boss = { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' };
const SHORT = '万象城3楼';

const button = (page: Page, name: string | RegExp) =>
  page.getByRole('button', { name, exact: true }).filter({ visible: true });
const shown = (page: Page, text: string | RegExp) =>
  page.getByText(text, { exact: true }).filter({ visible: true });

test('a sale goes out by express, and the parcel is taken back', async ({ page, server }) => {
  expect(server.port).toBeGreaterThan(0);
  const known = new Set(records('receiverAddress', { flag: 1 }, boss).map(({ custId }) => custId));
  const sales = records('sale', { flag: 1, shopId: boss.shopId }, boss);
  const [sale] = sales.filter(({ compId, logisFlag }) => known.has(compId) && !logisFlag).slice(-1);
  update('shop', boss.shopId, { detailAddr: SHORT }, boss);
  await login(page);
  await shown(page, '销售').first().click();
  await page.getByPlaceholder('单号、客户、款号、备注').fill(sale.billNo);
  await shown(page, sale.billNo).click();

  // His usual address is there already.
  await button(page, '更多').click();
  await page.getByRole('menuitem', { name: '快递发货' }).click();
  await expect(shown(page, /默认/)).toBeVisible();
  await shown(page, '请选择快递公司').click();
  await button(page, '顺丰速运').click();
  await page.getByRole('textbox').filter({ visible: true }).fill('1.5');
  await button(page, '发货并打印(1)').click();

  // The carrier can't find the shop: its page is one press away, and everything is still there after it.
  await button(page, '修改门店地址').click();
  await expect(shown(page, SHORT)).toBeVisible();
  update('shop', boss.shopId, { detailAddr: '浙江省杭州市上城区人民路168号' }, boss);
  await button(page, '返回').click();
  await button(page, '发货并打印(1)').click();
  await expect(page.getByRole('dialog')).toContainText('快递已下单');
  await page.getByRole('dialog').getByRole('button', { name: '返回' }).click();

  await button(page, '更多').click();
  await page.getByRole('menuitem', { name: '快递发货' }).click();
  await expect(shown(page, '1.5kg')).toBeVisible();
  await button(page, '取消快递').click();
  await button(page, '确定').click();
  await button(page, '更多').click();
  await page.getByRole('menuitem', { name: '快递发货' }).click();
  await expect(button(page, '发货并打印(1)')).toBeVisible();
});

test('two sales of a customer go in one parcel', async ({ page }) => {
  const sales = records('sale', { flag: 1, shopId: boss.shopId, srcType: 1 }, boss);
  const ofCustomer = (id: number) => sales.filter(({ compId }) => compId === id);
  const custId = records('sc_user_cust', { flag: 1 }, boss).find(({ id }) => ofCustomer(id)[1])?.id;
  const [first, second] = ofCustomer(custId ?? 0);
  const place = {
    province: '浙江省',
    city: '杭州市',
    district: '西湖区',
    detailAddress: '文三路90号',
  };
  const receiver = { contactName: '林晚', contactPhone: '13700001111', isDefault: 1 };
  insert('receiverAddress', { custId, ...receiver, ...place }, boss);
  update('shop', boss.shopId, { detailAddr: '浙江省杭州市上城区人民路168号' }, boss);
  await login(page);
  await shown(page, '销售').first().click();
  await button(page, '快递发货').click();
  // Whoever searches for a whole number has chosen its sale.
  for (const [index, { billNo }] of [first, second].entries()) {
    const search = page.getByPlaceholder('单号、客户、款号、备注').filter({ visible: true });
    await search.click();
    await search.fill(billNo);
    await shown(page, billNo).first().click();
    await shown(page, `已选 ${index + 1} 单`).waitFor();
  }
  await button(page, '去发货').click();
  await shown(page, '请选择快递公司').click();
  await button(page, '顺丰速运').click();
  await page.getByRole('textbox').filter({ visible: true }).fill('1.5');
  await button(page, '发货并打印(2)').click();
  await expect(page.getByRole('dialog')).toContainText('快递已下单');
  const parcels = [first, second].map(({ id }) => records('parcel', { relBillId: id }, boss)[0]);
  expect(parcels[1].waybillNo).toBe(parcels[0].waybillNo);
});
