import type { Page } from '@playwright/test';
import { saveParam } from '../server/core/params';
import { total } from '../server/core/records/ledger';
import { insert, type Rec, records } from '../server/core/records/record';
import { testControl } from '../server/core/testControl';
import { returnPriceOf } from '../server/sale/returnPrice';
import { login } from './login';
import { scan, scanFirst } from './scan';
import { expect, test } from './shop';
import { stored } from './stored';
import { yuan } from './yuan';

const boss = { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' };

const button = (page: Page, name: string | RegExp) =>
  page.getByRole('button', { name, exact: true }).filter({ visible: true });
const lines = (page: Page) => page.getByTestId('bill-line').filter({ visible: true });
const due = (page: Page) => page.getByTestId('due').filter({ visible: true });
const field = (page: Page, name: string) =>
  page.getByRole('textbox', { name }).filter({ visible: true });

/** One colour and size of each of several styles, at their usual price and in stock. */
function stockedGoods() {
  const found = new Map<number, Rec>();
  for (const detail of records('dres_style_detail', {}, boss)) {
    const { tenantSpuId, colorId, sizeId } = detail;
    const [style] = records('dres_style', { id: tenantSpuId }, boss);
    const stock = total('stock', boss.shopId, tenantSpuId, colorId, sizeId);
    if (found.has(tenantSpuId) || style.special || style.priceBySku || stock < 5) continue;
    found.set(tenantSpuId, { ...detail, price: style.stdprice1 });
    if (found.size === 7) break;
  }
  return [...found.values()];
}

const priceOf = (...goods: Rec[]) => goods.reduce((sum, { price }) => sum + price, 0);

async function openSale(page: Page) {
  await button(page, '新增 销售').click();
  await expect(button(page, '去收款')).toBeVisible();
}

async function chooseCustomer(page: Page, name: string) {
  await button(page, '选择客户').click();
  await page.getByPlaceholder('搜索姓名、手机号、备注').fill(name);
  await page.getByText(name, { exact: true }).last().click();
}

test('ten quick scans are on the bill or refused; the bill is changed, put aside and taken up', async ({
  page,
  server,
}) => {
  expect(server.port).toBeGreaterThan(0);
  saveParam('shop', boss.shopId, 'invinout_checknum', '1', boss);
  saveParam('unit', boss.unitId, 'inv_check_allownegative', '0', boss);
  const goods = stockedGoods();
  const [first, second] = goods;
  const { id: _id, price: _price, ...soldOut } = first;
  insert('dres_style_detail', { ...soldOut, colorId: 1, barcode: '7000000000011' }, boss);
  const codes = goods.map(({ barcode }) => barcode);
  const customer = records('sc_user_cust', {}, boss).find(({ discount }) => discount === 1) as Rec;
  await login(page);

  // The first codes come while the bill still loads.
  testControl.set('vx-qtr-groupon-platforms', { delayMs: 1500 });
  await openSale(page);
  await scan(page, ...codes.slice(0, 5), '404404404', codes[0], '7000000000011');
  await scan(page, ...codes.slice(5));
  // Of one colour there is none: it could only come back.
  await expect(page.getByText(/已无库存/)).toBeVisible();
  await button(page, '取消').click();
  await expect(page.getByText('没有找到该条码的货品\n(404404404)')).toBeVisible();
  await button(page, '确定').click();
  await expect(lines(page)).toHaveCount(7);
  const sum = priceOf(first, ...goods);
  await expect(due(page)).toHaveText(yuan(sum));

  await chooseCustomer(page, customer.userName);
  await expect(page.getByText(customer.userName, { exact: true })).toBeVisible();

  // The newest goods come first.
  await lines(page).last().click();
  await field(page, '单价').fill('10');
  await button(page, '确定').click();
  await lines(page).nth(5).click();
  await field(page, '数量').fill('-1');
  await button(page, '确定').click();
  const returned = { ...second, id: 0, compId: customer.id };
  const back = returnPriceOf(returned, boss) ?? second.price;
  const changed = yuan(sum - 2 * first.price + 20 - second.price - back);
  await expect(due(page)).toHaveText(changed);

  await button(page, '挂单').click();
  await expect(lines(page)).toHaveCount(0);
  await expect(due(page)).toHaveText(yuan(0));

  await chooseCustomer(page, customer.userName);
  await expect(page.getByText(`${customer.userName}有1条挂单待解挂`)).toBeVisible();
  await button(page, '去解挂').click();
  // Beside the list the sale has his name, too.
  await page.getByText(/^GD\d+/).click();
  await expect(due(page)).toHaveText(changed);
  await expect(lines(page)).toHaveCount(7);
});

test('what a killed application was working on is there again, once', async ({ page, context }) => {
  const [first, second] = stockedGoods();
  await login(page);
  await openSale(page);
  await scan(page, first.barcode, second.barcode);
  await expect(lines(page)).toHaveCount(2);
  await expect.poll(() => stored(page)).toMatch(RegExp(`tenantSpuId\\W+${second.tenantSpuId}\\D`));
  await page.close();

  const next = await context.newPage();
  await next.goto('/');
  await openSale(next);
  await expect(next.getByText('已恢复上次未完成的单据')).toBeVisible();
  await expect(due(next)).toHaveText(yuan(priceOf(first, second)));
  await button(next, '返回').click();
  await button(next, '离开').click();

  await openSale(next);
  await scanFirst(next, second.barcode);
  await expect(due(next)).toHaveText(yuan(second.price));
});
