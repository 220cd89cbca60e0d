import type { Locator, Page } from '@playwright/test';
import { saveParam } from '../server/core/params';
import { transaction } from '../server/core/records/db';
import { total } from '../server/core/records/ledger';
import { insert, type Rec, records, update } from '../server/core/records/record';
import { DictType } from '../src/db/DictType';
import { openPicker } from './openPicker';
import { placeOf } from './placeOf';
import { scanInto } from './scan';
import { expect, test } from './shop';
import { yuan } from './yuan';

const boss = { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' };

const button = (page: Page, name: string | RegExp) =>
  page.getByRole('button', { name }).filter({ visible: true });
const field = (page: Page, name: string) =>
  page.getByRole('textbox', { name, exact: true }).filter({ visible: true });
const search = (page: Page) => page.getByPlaceholder('名称/款号/拼音');
const lines = (page: Page) => page.getByTestId('bill-line').filter({ visible: true });
const due = (page: Page) => page.getByTestId('due').filter({ visible: true });

/** Goes from one thing to the next, as somebody without a mouse does. */
async function tabTo(page: Page, target: Locator) {
  await expect(async () => {
    await page.keyboard.press('Tab');
    await expect(target).toBeFocused({ timeout: 1 });
  }).toPass({ intervals: [0] });
}

async function pressByKey(page: Page, name: string | RegExp) {
  await tabTo(page, button(page, name).last());
  await page.keyboard.press('Enter');
}

const codesOf = (typeId: number, count: number) =>
  records('sc_dict', { typeId, flag: 1 }, boss)
    .sort((a, b) => a.showOrder - b.showOrder)
    .slice(0, count);

const joined = (entries: Rec[]) => entries.map(({ codeValue }) => codeValue).join();

test('two styles among 10,000 are found by letters, class and price and sold without a mouse', async ({
  page,
  server,
}) => {
  expect(server.port).toBeGreaterThan(0);
  const colors = codesOf(DictType.color, 12);
  const sizes = codesOf(DictType.size, 10);
  const [top, otherTop] = records('dres_style_class', { parentId: 0 }, boss);
  const [{ id: classId }] = records('dres_style_class', { parentId: top.id }, boss);
  const [plain] = records('dres_style', { priceBySku: 0, special: 0 }, boss);
  const [coat] = records('dres_style', { priceBySku: 1, special: 0 }, boss);
  const codepy = 'YNZMCY';
  const unlike: Partial<Rec>[] = [
    { code: 'GRID12', colorIds: joined(colors), sizeIds: joined(sizes), stdprice1: 1200 },
    { classId: otherTop.id, stdprice1: 1200 },
    { codepy: 'DK', stdprice1: 1200 },
  ];
  transaction(() => {
    update('dres_style', coat.id, { codepy, classId, stdprice1: 1300 }, boss);
    for (let n = 0; n < 10_000; n += 1) {
      const id = 1_000_000 + n;
      const style = { ...plain, id, tenantSpuId: id, code: `Z${n}`, codepy, classId };
      insert('dres_style', { ...style, stdprice1: 100 + (n % 900), ...unlike[n] }, boss);
    }
  });

  await openPicker(page);
  await search(page).pressSequentially('ynzm', { delay: 50 });
  await button(page, '全部分类').click();
  await page.getByRole('checkbox', { name: top.name, exact: true }).click();
  await button(page, '筛选').click();
  await field(page, '价格区间 min').fill('1200');
  await page.getByText('确定', { exact: true }).click();
  await expect(button(page, '库存')).toHaveText([RegExp(coat.code), /GRID12/]);

  await pressByKey(page, /GRID12/);
  await tabTo(page, page.getByRole('switch', { name: '多选颜色' }).filter({ visible: true }));
  await page.keyboard.press('Space');
  for (const { codeName } of [colors[0], colors[11]]) await pressByKey(page, codeName);
  await tabTo(page, field(page, '全部尺码'));
  await page.keyboard.type('1');
  await page.keyboard.press('Enter');
  await expect(field(page, sizes[0].codeName)).toHaveAttribute('placeholder', '2');
  await page.keyboard.press('Tab');
  await expect(page.getByText('合计数量：20')).toBeVisible();
  await page.keyboard.press('Shift+Tab');
  for (const index of sizes.keys()) {
    await page.keyboard.type(String(10 + index));
    await page.keyboard.press(index % 2 ? 'Enter' : 'Tab');
  }
  await expect(page.getByText('合计数量：290')).toBeVisible();
  await pressByKey(page, '确定');

  await pressByKey(page, RegExp(coat.code));
  const quantity = page.getByRole('textbox').filter({ visible: true });
  await tabTo(page, quantity.first());
  await page.keyboard.type('2');
  await page.keyboard.press('Enter');
  await page.keyboard.type('3');
  await page.keyboard.press('Shift+Tab');
  await page.keyboard.type('150');
  await pressByKey(page, '确定');
  await pressByKey(page, '完成');

  await expect(lines(page)).toHaveCount(22);
  const [, { stdprice1 }] = records('dres_shop_sku', { tenantSpuId: coat.id }, boss);
  const sum = 290 * 1200 + 2 * 150 + 3 * stdprice1;
  await expect(due(page)).toHaveText(yuan(sum));
});

test('a swipe shows the stock of other shops, a tap picks goods and another puts them back', async ({
  page,
  server,
}) => {
  expect(server.port).toBeGreaterThan(0);
  // Each colour and size is a row of its own.
  saveParam('shop', boss.shopId, 'merge_color_and_size', '0', boss);
  await openPicker(page);
  const rows = page.getByRole('checkbox').filter({ visible: true });
  const { x, y } = await placeOf(rows.nth(1));
  await page.mouse.move(x / 4, y);
  await page.mouse.down();
  await page.mouse.move(x, y, { steps: 10 });
  await page.mouse.up();
  await expect(page.getByText('万象城店')).toBeVisible();
  await button(page, '关闭').click();

  await rows.nth(0).click();
  await rows.nth(1).click();
  await rows.nth(1).click();
  const name = String(await rows.nth(0).getAttribute('aria-label'));
  await expect(rows.nth(0)).toBeChecked();
  await expect(rows.nth(1)).not.toBeChecked();
  await page.getByRole('textbox', { name: '数量' }).click();
  await page.keyboard.type('12');
  await button(page, '完成').click();
  const [, , color, size] = name.split(' ');
  await expect(lines(page)).toHaveText([RegExp(`${color} · ${size}.* × 12$`)]);
});

test('a refused quantity isn’t passed over, and prices per size are typed beside it', async ({
  page,
  server,
}) => {
  expect(server.port).toBeGreaterThan(0);
  saveParam('shop', boss.shopId, 'invinout_checknum', '1', boss);
  saveParam('unit', boss.unitId, 'inv_check_allownegative', '0', boss);
  const [style] = records('dres_style', { priceBySku: 1 }, boss);
  const stocked = records('dres_shop_sku', { tenantSpuId: style.id }, boss).find(
    ({ colorId, sizeId }) => total('stock', boss.shopId, style.id, colorId, sizeId) > 0,
  );
  const [colorName, sizeName] = [stocked?.colorId, stocked?.sizeId].map(
    (codeValue) => records('sc_dict', { codeValue }, boss)[0].codeName,
  );
  const name = `${colorName}/${sizeName}`;
  await openPicker(page);
  await search(page).fill(style.code);
  await button(page, style.code).click();
  await page.getByRole('button', { name: colorName, exact: true }).click();
  const quantity = field(page, name);
  await expect(page.getByText(/^库存 [1-9]/).first()).toBeVisible();
  await quantity.click();
  await page.keyboard.type('9999');
  await button(page, '确定').click();
  const refusal = page.getByRole('dialog').filter({ hasText: '库存不足' });
  await refusal.getByText('确定').click();
  await expect(quantity).toHaveValue('');

  await quantity.click();
  await page.keyboard.type('-2');
  await tabTo(page, field(page, `${name} 零售价`));
  await page.keyboard.type('150');
  await button(page, '确定').click();
  await button(page, '完成').click();
  await expect(lines(page)).toHaveText([RegExp(`${colorName} · ${sizeName}.*150 × -2$`)]);

  await lines(page).click();
  await field(page, '数量').click();
  await page.keyboard.type('-3');
  await button(page, '数量 减少').click();
  await button(page, '确定').click();
  await expect(lines(page)).toHaveText([/150 × -4$/]);
});

test('whoever types numbers for several colours finds the next size where he saw it', async ({
  page,
  server,
}) => {
  expect(server.port).toBeGreaterThan(0);
  const [{ code }] = records('dres_style', { priceBySku: 0, special: 0 }, boss);
  await openPicker(page);
  await search(page).fill(code);
  await button(page, code).click();
  await page.getByRole('switch', { name: '多选颜色' }).filter({ visible: true }).click();
  for (const name of ['白色', '藏青', '墨绿', '卡其', '杏色']) await button(page, name).click();
  const { y } = await placeOf(field(page, 'M'));
  await field(page, 'S').click();
  await page.keyboard.type('20');
  await field(page, 'M').click();
  await expect(page.getByText('5 个颜色 × 20')).toBeVisible();
  expect((await placeOf(field(page, 'M'))).y).toBe(y);
});

test('a piece that is scanned into the search of goods is on their bill', async ({ page }) => {
  const [{ barcode }] = records('dres_style_detail', {}, boss);
  await openPicker(page);
  await scanInto(search(page), barcode);
  await expect(page.getByText(/成功添加/)).toBeVisible();
  await button(page, '完成').click();
  await expect(lines(page)).toHaveCount(1);
});
