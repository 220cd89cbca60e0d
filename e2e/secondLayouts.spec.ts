import type { Page } from '@playwright/test';
import { saveParam } from '../server/core/params';
import { total } from '../server/core/records/ledger';
import { records } from '../server/core/records/record';
import { login } from './login';
import { navigationOf } from './navigationOf';
import { placeOf } from './placeOf';
import { expect, test } from './shop';

const boss = { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' };

const button = (page: Page, name: string | RegExp) =>
  page.getByRole('button', { name, exact: true }).filter({ visible: true });
const lines = (page: Page) => page.getByTestId('bill-line').filter({ visible: true });
const due = (page: Page) => page.getByTestId('due').filter({ visible: true });
const goods = (page: Page) =>
  page.getByRole('checkbox', { name: /K1008/ }).filter({ visible: true });
const search = (page: Page) => page.getByPlaceholder('名称/款号/拼音').filter({ visible: true });
const sales = () => records('sale', { flag: 1 }, boss);

/** Opens a new sale in the layout that the preferences offer, with a row for each colour and size in its picker. */
async function openSale(page: Page) {
  saveParam('shop', boss.shopId, 'merge_color_and_size', '0', boss);
  await login(page);
  const pages = await navigationOf(page);
  await pages.evaluate(({ navigate }) => navigate('LocalSettingScreen'));
  await page.getByRole('switch', { name: '在单据上直接改数量和价格' }).click();
  await button(page, '保存设置').click();
  await expect(page.getByText('保存成功')).toBeVisible();
  await pages.evaluate(({ goBack }) => goBack());
  await button(page, '新增 销售').click();
  await expect(button(page, '去收款')).toBeVisible();
}

test('a sale with a typed discount, a gift and a returned piece is saved like any other', async ({
  page,
  server,
}) => {
  expect(server.port).toBeGreaterThan(0);
  await openSale(page);
  await button(page, '选择货品').click();
  const [style] = records('dres_style', { code: 'K1008' }, boss);
  const stock = () =>
    records('dres_style_detail', { tenantSpuId: style.id }, boss)
      .map(({ colorId, sizeId }) => total('stock', boss.shopId, style.id, colorId, sizeId))
      .reduce((sum, num) => sum + num);
  const before = { stock: stock(), sales: sales().length };
  await search(page).fill(style.code);

  await goods(page).nth(0).click();
  await button(page, /^单价/).click();
  await page.getByRole('textbox', { name: '折扣(%)' }).click();
  await page.keyboard.type('85');
  await button(page, '.').click();
  await button(page, '.').click();
  await expect(page.getByRole('alert')).toHaveText('请输入数字');
  await button(page, '确定').click();
  await expect(page.getByRole('alert')).toBeHidden();

  await goods(page).nth(1).click();
  await page.getByRole('textbox', { name: '数量' }).first().click();
  await page.keyboard.type('-1');
  await page.keyboard.press('Enter');
  const { x, y } = await placeOf(goods(page).nth(2));
  await page.mouse.move(x, y);
  await page.mouse.down();
  await page.mouse.move(x / 4, y, { steps: 10 });
  await page.mouse.up();
  await button(page, '加赠品').click();
  await expect(lines(page)).toHaveCount(3);
  await button(page, '完成').click();

  // Two more of the first, on the bill itself.
  await expect(lines(page)).toHaveCount(3);
  const more = lines(page).filter({ hasText: '85%' }).getByRole('button', { name: /增加$/ });
  await more.click();
  await more.click();
  const sum = style.stdprice1 * (3 * 0.85 - 1);
  await expect(due(page)).toHaveText(` ¥${sum.toFixed(2)}`);
  await button(page, '去收款').click();
  await button(page, /^确认收款/).click();
  await button(page, '再开一单').click();
  // The next bill begins where the goods of this one were chosen.
  await expect(search(page)).toHaveValue('');
  await button(page, '返回').click();
  await expect(page.getByText('扫描条码或选择货品')).toBeVisible();
  await expect(button(page, /^营业员/)).toBeVisible();

  const [saved] = sales().slice(-1);
  expect(sales()).toHaveLength(before.sales + 1);
  expect(Number(saved.totalMoney)).toBeCloseTo(sum, 2);
  expect(stock()).toBe(before.stock - 3 + 1 - 1);
});

test('on a tablet the goods stand beside the bill, also beside the next one', async ({ page }) => {
  await page.setViewportSize({ width: 1280, height: 800 });
  await openSale(page);
  await search(page).fill('K1008');
  await goods(page).nth(0).click();
  await button(page, '完成').click();
  const bill = page.getByTestId('left').last().getByTestId('bill-line');
  await expect(bill).toHaveCount(1);

  // Put aside and taken up again, it comes back to this editor.
  await button(page, '挂单').click();
  await expect(bill).toHaveCount(0);
  await button(page, '挂单').click();
  await button(page, /无客户.*¥469.00/)
    .first()
    .click();
  await expect(button(page, /^营业员/)).toBeVisible();
  await expect(bill).toHaveCount(1);

  // What is only ticked comes along.
  await search(page).fill('K1008');
  await goods(page).nth(1).click();
  await button(page, '去收款').click();
  await button(page, '收款').click();
  await button(page, '再开一单').click();
  await expect(lines(page)).toHaveCount(0);
  await expect(search(page)).toHaveValue('K1008');
  expect(Number(sales().at(-1)?.totalNum)).toBe(2);
});
