import type { Page } from '@playwright/test';
import { saveParam } from '../server/core/params';
import { total } from '../server/core/records/ledger';
import { dateText, type Rec, records } from '../server/core/records/record';
import { logIn } from '../server/testShop';
import { login } from './login';
import { chooseSupplier, openPurchase } from './openPurchase';
import { scanFirst } from './scan';
import { expect, test } from './shop';
import { yuan } from './yuan';

const boss = { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' };

// The lists begin with the day of the server.
test.use({ timezoneId: Intl.DateTimeFormat().resolvedOptions().timeZone });

const button = (page: Page, name: string | RegExp) =>
  page.getByRole('button', { name, exact: true }).filter({ visible: true });
const shown = (page: Page, text: string | RegExp) =>
  page.getByText(text, { exact: true }).filter({ visible: true });

const stock = ({ tenantSpuId, colorId, sizeId }: Rec) =>
  total('stock', boss.shopId, tenantSpuId, colorId, sizeId);

/** Goods of one price that a supplier brings. */
function stockedShirt() {
  const styles = new Map(
    records('dres_style', { flag: 1, servFlag: 0 }, boss).map((style) => [style.id, style]),
  );
  return records('dres_style_detail', {}, boss).find((sku) => {
    const { suppId, special, priceBySku } = styles.get(sku.tenantSpuId) ?? {};
    return suppId && !special && !priceBySku && stock(sku) > 5;
  }) as Rec;
}

// It knows no more than the contract, and refuses forms that are built otherwise.
const told: string[] = [];
const { error } = console;
test.beforeAll(() => {
  process.env.BY_CONTRACT = '1';
  console.error = (...words: unknown[]) => {
    if (String(words[0]).startsWith('vx-')) told.push(String(words[0]));
    error(...words);
  };
});
test.afterAll(() => {
  delete process.env.BY_CONTRACT;
  console.error = error;
});

test('a shop lives its day with another business server', async ({ page, server }) => {
  expect(server.port).toBeGreaterThan(0);
  saveParam('shop', boss.shopId, 'auto_fill_sales_deliver', '1', boss);
  const shirt = stockedShirt();
  const [{ suppId }] = records('dres_style', { id: shirt.tenantSpuId }, boss);
  const [supplier] = records('sc_org_supp', { id: suppId }, boss);
  const before = stock(shirt);
  await login(page);

  await test.step('it sells three pieces', async () => {
    await button(page, '新增 销售').click();
    await scanFirst(page, shirt.barcode, shirt.barcode, shirt.barcode);
    await expect(page.getByTestId('bill-line').filter({ visible: true })).toHaveCount(1);
    await button(page, '去收款').click();
    await button(page, /^确认收款/).click();
    await expect(button(page, '再开一单')).toBeVisible();
    expect(stock(shirt)).toBe(before - 3);
  });

  await test.step('one of them comes back', async () => {
    const sales = records('sale', { flag: 1 }, boss).sort((one, other) => other.id - one.id);
    await page.goto('/');
    await shown(page, '销售').first().click();
    await page.getByTestId('history-bill').filter({ hasText: sales[0].billNo }).click();
    await button(page, '退货').click();
    await page.getByRole('checkbox').filter({ hasText: '可退 3' }).click();
    await button(page, '退货(1)').click();
    await button(page, '确认退款').click();
    await expect(shown(page, /^退款成功/)).toBeVisible();
    expect(stock(shirt)).toBe(before - 2);
  });

  await test.step('an order goes out', async () => {
    const [order] = records('order', { doneFlag: 0, flag: 1, shopId: boss.shopId }, boss);
    await page.goto('/');
    await shown(page, '销售').first().click();
    await button(page, '销售单').click();
    await page.getByRole('menuitem', { name: '销售订单', exact: true }).click();
    await button(page, '筛选').click();
    await button(page, '近30天').click();
    await button(page, '确定').click();
    await shown(page, order.billNo).click();
    await button(page, '发货').click();
    await button(page, '确认发货').click();
    await button(page, /^确认收款/).click();
    await expect(shown(page, '订单已全部发货')).toBeVisible();
    const delivery = records('sale', { relBillId: order.id }, boss)[0];
    expect(delivery).toMatchObject({ totalNum: order.totalNum, totalMoney: order.totalMoney });
  });

  const now = stock(shirt);
  await test.step('goods come in', async () => {
    await page.goto('/');
    await openPurchase(page);
    await chooseSupplier(page, supplier);
    await scanFirst(page, shirt.barcode, shirt.barcode);
    await button(page, '去付款').click();
    await button(page, /^确认付款/).click();
    await expect(shown(page, '进货成功')).toBeVisible();
    expect(stock(shirt)).toBe(now + 2);
  });

  await test.step('and two pieces leave for the other shop', async () => {
    await page.goto('/');
    await shown(page, '货品').first().click();
    await shown(page, '货品列表').click();
    await shown(page, '调拨').click();
    await shown(page, '调拨出库').waitFor();
    await button(page, '新增').click();
    await shown(page, '选择').click();
    await shown(page, '万象城店').last().click();
    await scanFirst(page, shirt.barcode, shirt.barcode);
    await shown(page, '合计2件').waitFor();
    await button(page, '保存').click();
    await shown(page, '已发出，待对方入库').waitFor();
    expect(stock(shirt)).toBe(now);
  });

  await test.step('and the evening’s figures say so', async () => {
    await page.goto('/');
    await page.getByRole('tab', { name: '经营日记' }).click();
    const today = { startDate: dateText(), endDate: dateText() };
    const { salesMoney } = logIn().ask('vx-rofa-area-diary-for-diary', today).salesDiary;
    await expect(shown(page, yuan(salesMoney)).first()).toBeVisible();
    await button(page, '经营汇总').click();
    await expect(shown(page, /^记名消费客户/).first()).toBeVisible();
  });

  expect(told).toEqual([]);
});
