import type { Page } from '@playwright/test';
import { total } from '../server/core/records/ledger';
import { records } from '../server/core/records/record';
import { wholesalerPath } from '../server/main';
import { adjustStock } from '../server/stock/methods/stockAdjust';
import { tryAnswers } from './answers';
import { keepOnly, kept } from './deviceStore';
import { login } from './login';
import { scan } from './scan';
import { expect, test } from './shop';

const shop = { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' };
const wholesaler = { ...shop, unitId: 3, shopId: 31 };

const button = (page: Page, name: string) =>
  page.getByRole('button', { name, exact: true }).filter({ visible: true }).last();
const text = (page: Page, words: string | RegExp) =>
  page.getByText(words, { exact: true }).filter({ visible: true }).last();

test('what runs short is scanned, asked of the wholesaler, sent by him and taken into stock', async ({
  page,
}) => {
  const sku = records('dres_style_detail', {}, wholesaler).find(
    ({ tenantSpuId, colorId, sizeId }) => total('stock', 31, tenantSpuId, colorId, sizeId) > 9,
  );
  await login(page);
  await button(page, '快捷功能').click();
  await button(page, '全部功能').click();
  await expect(button(page, '上游铺货入库')).toBeVisible();
  await button(page, '向上游要货').click();
  await expect(text(page, '锦绣服饰批发')).toBeVisible();
  await scan(page, sku?.barcode, '404404404', sku?.barcode, sku?.barcode);
  await expect(text(page, '合计3件')).toBeVisible();
  await button(page, '保存').click();
  await expect(text(page, '查看要货单')).toBeVisible();

  await page.goto(wholesalerPath);
  const [bill] = records('chainAskBill', { side: 'out' }, shop).slice(-1);
  const form = page.locator('form', { has: page.locator('[value="sendAsked"]') });
  await form.getByRole('combobox').selectOption({ label: `${bill.billNo}：3件` });
  await form.getByRole('button').click();
  await expect(page.getByText(`${bill.billNo}：要货3件，发货3件`)).toBeVisible();

  await page.goto('/');
  await button(page, '快捷功能').click();
  await button(page, '全部功能').click();
  await button(page, '上游铺货入库').click();
  const [{ distBillNo }] = records('chainAskBill', { id: bill.id }, shop);
  await text(page, new RegExp(distBillNo)).click();
  await button(page, '去入库').click();
  await button(page, '保存').click();
  await expect(text(page, '入库完成')).toBeVisible();
  expect(records('purchase', { flag: 1 }, shop).at(-1)).toMatchObject({ totalNum: 3 });
});

test('what is asked for is chosen from the upstream’s own list', async ({ page }) => {
  await login(page);
  await button(page, '快捷功能').click();
  await button(page, '全部功能').click();
  await button(page, '向上游要货').click();
  await expect(text(page, '锦绣服饰批发')).toBeVisible();
  await text(page, '选择货品').click();
  await text(page, '灯芯绒衬衫').click();
  await button(page, '酒红色').click();
  await button(page, 'M 增加').click();
  await button(page, '确定').click();
  await button(page, '完成').click();
  await expect(text(page, '酒红色 · M')).toBeVisible();
  await expect(text(page, '合计1件')).toBeVisible();
});

test('who asks the wholesaler for more than he has gets on with either answer', async ({
  page,
}) => {
  const [{ barcode, tenantSpuId, colorId, sizeId }] = records('dres_style_detail', {}, wholesaler);
  adjustStock(wholesaler.shopId, [{ tenantSpuId, colorId, sizeId, commitNum: 1 }], wholesaler);
  await login(page);
  const before = await kept(page);
  const ask = async () => {
    await keepOnly(page, before);
    await button(page, '快捷功能').click();
    await button(page, '全部功能').click();
    await button(page, '向上游要货').click();
    await expect(text(page, '锦绣服饰批发')).toBeVisible();
    await scan(page, barcode, barcode);
    await expect(text(page, '合计2件')).toBeVisible();
    await button(page, '保存').click();
    await expect(button(page, '自动修改')).toBeVisible();
  };
  await ask();
  expect(await tryAnswers(page, ask)).toEqual({ 自动修改: true, 坚持提交: true });
});
