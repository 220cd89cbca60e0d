import type { Page } from '@playwright/test';
import { linesOf } from '../server/bill/billLines';
import { saveParam } from '../server/core/params';
import { total } from '../server/core/records/ledger';
import { type Rec, records } from '../server/core/records/record';
import { demoLogins } from '../server/demo/seed';
import { DictType } from '../src/db/DictType';
import { login } from './login';
import { chooseSupplier, openPurchase } from './openPurchase';
import { scan, scanFirst } from './scan';
import { expect, test } from './shop';

const boss = { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' };

/** Takes goods in without seeing what they cost. */
const [, , , receiver] = demoLogins;

const button = (page: Page, name: string | RegExp) =>
  page.getByRole('button', { name, exact: true }).filter({ visible: true });
const shown = (page: Page, text: string | RegExp) =>
  page.getByText(text, { exact: true }).filter({ visible: true });

/** Two styles of one supplier, with a barcode and one price. */
function goodsOfSupplier() {
  const styles = records('dres_style', { flag: 1, servFlag: 0 }, boss).filter(
    ({ suppId, priceBySku }) => suppId && !priceBySku,
  );
  const details = records('dres_style_detail', {}, boss);
  const [first] = styles;
  const own = styles.filter(({ suppId }) => suppId === first.suppId).slice(0, 2);
  const [supplier] = records('sc_org_supp', { id: first.suppId }, boss);
  const goods = own.map(({ id, purPrice, code }) => {
    const sku = details.find(({ tenantSpuId }) => tenantSpuId === id) as Rec<'dres_style_detail'>;
    return { ...sku, purPrice, code };
  });
  return { supplier, goods };
}

const captionOf = (typeId: number, codeValue: number) =>
  records('sc_dict', { typeId, codeValue }, boss)[0].codeName;

const stock = ({ tenantSpuId, colorId, sizeId }: Rec) =>
  total('stock', boss.shopId, tenantSpuId, colorId, sizeId);
const owed = ({ id }: Rec) => -total('balance', id);

test('goods are scanned in, one goes back, and half is paid', async ({ page, server }) => {
  expect(server.port).toBeGreaterThan(0);
  const { supplier, goods } = goodsOfSupplier();
  const [shirt, other] = goods;
  const before = [stock(shirt), owed(supplier)];
  await login(page);
  await openPurchase(page);
  await chooseSupplier(page, supplier);
  await scanFirst(page, ...Array.from({ length: 10 }, () => shirt.barcode), other.barcode);
  await expect(page.getByTestId('bill-line').filter({ visible: true })).toHaveCount(2);
  // The latest style stands first.
  await page.getByTestId('bill-line').filter({ visible: true }).first().click();
  const num = page.getByRole('textbox', { name: '数量' }).filter({ visible: true });
  await num.fill('-1');
  await num.press('Enter');
  await button(page, '确定').click();
  await button(page, '去付款').click();
  const due = 10 * shirt.purPrice - other.purPrice;
  const half = Math.round(due / 2);
  await page.getByRole('textbox', { name: '银行卡' }).fill(String(half));
  await page.getByRole('textbox', { name: '现金' }).fill('0');
  await button(page, /^确认付款/).click();
  await expect(shown(page, '进货成功')).toBeVisible();
  expect([stock(shirt), owed(supplier)]).toEqual([before[0] + 10, before[1] + due - half]);
});

test('four pieces go back to their supplier, counted by taps', async ({ page, server }) => {
  expect(server.port).toBeGreaterThan(0);
  const { supplier, goods } = goodsOfSupplier();
  const [shirt] = goods;
  const { colorId, sizeId } = shirt;
  const colorName = captionOf(DictType.color, colorId);
  const before = [stock(shirt), owed(supplier)];
  await login(page);
  await page.getByRole('search').click();
  await page.getByPlaceholder('搜索货品、客户、功能').fill('退货');
  await button(page, '采购退货').click();
  await expect(page.getByRole('heading', { name: '采购退货单' })).toBeVisible();
  await chooseSupplier(page, supplier);
  await button(page, '选择货品').click();
  await page.getByPlaceholder('名称/款号/拼音').fill(shirt.code);
  await page.getByText(shirt.code).filter({ visible: true }).last().click();
  await button(page, new RegExp(`^${colorName}`)).click();
  const size = captionOf(DictType.size, sizeId);
  for (let num = 1; num <= 4; num += 1) await button(page, `${size} 增加`).click();
  await expect(page.getByRole('textbox', { name: size, exact: true })).toHaveValue('4');
  await button(page, '确定').last().click();
  await button(page, '完成').click();
  await button(page, '去收款').click();
  await button(page, /^抵扣欠款/).click();
  await expect(shown(page, '进货退货成功')).toBeVisible();
  expect([stock(shirt), owed(supplier)]).toEqual([before[0] - 4, before[1] - 4 * shirt.purPrice]);
});

test('goods come cheaper than their page says, and cost that from now on', async ({
  page,
  server,
}) => {
  expect(server.port).toBeGreaterThan(0);
  const { supplier, goods } = goodsOfSupplier();
  const [{ barcode, purPrice, tenantSpuId }] = goods;
  await login(page);
  await openPurchase(page);
  await chooseSupplier(page, supplier);
  await scanFirst(page, barcode);
  await page.getByTestId('bill-line').filter({ visible: true }).first().click();
  const price = page.getByRole('textbox', { name: '单价' }).filter({ visible: true });
  await price.fill(String(purPrice - 1));
  await price.press('Enter');
  await button(page, '确定').click();
  await button(page, '去付款').click();
  await button(page, /^确认付款/).click();
  await button(page, /更新进货价/).click();
  await expect(button(page, /更新进货价/)).toHaveCount(0);
  const [style] = records('dres_style', { id: tenantSpuId }, boss);
  expect(style.purPrice).toBe(purPrice - 1);
});

test('who came from an empty purchase to what the shop lacks doesn’t go back to it', async ({
  page,
  server,
}) => {
  expect(server.port).toBeGreaterThan(0);
  const { supplier } = goodsOfSupplier();
  await login(page);
  await openPurchase(page);
  await chooseSupplier(page, supplier);
  await shown(page, '补货建议').click();
  // Until there are rows, the only box is the one that takes them all.
  await page.getByRole('checkbox').filter({ visible: true }).nth(1).click();
  await button(page, '生成补货单').click();
  await button(page, '还没到货：向供应商订货').click();
  await expect(shown(page, '采购订单').first()).toBeVisible();
  const [order] = records('purchaseOrder', {}, boss).slice(-1);
  await expect(shown(page, order.billNo)).toBeVisible();
  await page.goBack();
  await expect(button(page, '新增 进货')).toBeVisible();
});

test('an order arrives in two parts', async ({ page, server }) => {
  expect(server.port).toBeGreaterThan(0);
  saveParam('shop', boss.shopId, 'auto_fill_sales_deliver', '0', boss);
  const [order] = records('purchaseOrder', { doneFlag: 0, flag: 1 }, boss);
  const [{ tenantSpuId, colorId, sizeId }] = linesOf(order.id);
  const [sku] = records('dres_style_detail', { tenantSpuId, colorId, sizeId }, boss);
  const before = records('purchase', {}, boss).length;
  await login(page);
  await button(page, /^进货/).first().click();
  await shown(page, '采购单').click();
  await shown(page, '采购订单').click();
  await shown(page, order.billNo).click();

  await button(page, '入库').click();
  await button(page, /未入库 40/).click();
  await button(page, /增加$/).first().click();
  await button(page, '确认入库').click();
  await button(page, '不付款').click();
  // What is read here doesn't get onto the bill that is being paid.
  await scan(page, sku.barcode);
  await button(page, '确定').click();
  await button(page, /^确认/).click();
  await button(page, '完成').click();
  await expect(shown(page, '部分入库')).toBeVisible();

  await button(page, '入库').click();
  await expect(page.getByText(/未入库 39/).filter({ visible: true })).toBeVisible();
  await button(page, '全选').click();
  await button(page, '确认入库').click();
  await button(page, /^确认/).click();
  await button(page, '完成').click();
  await expect(shown(page, '全部入库')).toBeVisible();
  await expect(button(page, '入库')).toHaveCount(0);
  expect(records('purchase', {}, boss)).toHaveLength(before + 2);
});

test('who may not see prices buys, and the shop owes the right sum', async ({ page, server }) => {
  expect(server.port).toBeGreaterThan(0);
  const { supplier, goods } = goodsOfSupplier();
  const before = owed(supplier);
  await login(page, receiver);
  await openPurchase(page);
  await chooseSupplier(page, supplier);
  await scanFirst(page, goods[0].barcode, goods[0].barcode);
  await expect(page.getByText(/合计2/).filter({ visible: true })).toBeVisible();
  await expect(page.getByText(/¥\d/).filter({ visible: true })).toHaveCount(0);
  await button(page, '保存').click();
  await expect(shown(page, '进货成功')).toBeVisible();
  expect(owed(supplier) - before).toBe(2 * goods[0].purPrice);
});
