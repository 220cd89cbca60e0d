import type { Page } from '@playwright/test';
import { insert, records } from '../server/record';
import { DictType } from '../src/db/DictType';
import { openBill } from './openBill';
import { expect, test } from './shop';

const boss = { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' };

const codesOf = (typeId: number, count: number) =>
  records('sc_dict', { typeId, flag: 1 }, boss)
    .sort((a, b) => a.showOrder - b.showOrder)
    .slice(0, count);

/** Goes from field to field, as somebody without a mouse does. */
async function tabTo(page: Page, name: string) {
  const target = page.getByLabel(name, { exact: true }).filter({ visible: true }).last();
  await expect(async () => {
    await page.keyboard.press('Tab');
    await expect(target).toBeFocused({ timeout: 1 });
  }).toPass({ intervals: [0] });
}

async function openStyle(page: Page, code: string) {
  await page.getByPlaceholder('名称/款号/拼音').fill(code);
  await page.getByRole('button', { name: code }).click();
  await expect(page.getByRole('heading', { name: '录入数量' })).toBeVisible();
}

const lines = (page: Page) => page.getByTestId('line');

test('twelve colours by ten sizes are filled without a mouse, as fast as one types', async ({
  page,
}) => {
  const [{ id, tenantSpuId, ...style }] = records('dres_style', { priceBySku: 0 }, boss);
  const colors = codesOf(DictType.color, 12);
  const sizes = codesOf(DictType.size, 10);
  const codes = (entries: typeof colors) => entries.map(({ codeValue }) => codeValue).join();
  insert(
    'dres_style',
    { ...style, code: 'GRID12', colorIds: codes(colors), sizeIds: codes(sizes), special: 0 },
    boss,
  );
  await openBill(page, { common: { goodsSelectionMode: '1' } });
  await openStyle(page, 'GRID12');

  for (const { codeName } of [colors[0], colors[11]]) {
    await tabTo(page, codeName);
    await page.keyboard.press('Enter');
  }
  await tabTo(page, sizes[0].codeName);
  for (const index of sizes.keys()) {
    await page.keyboard.type(String(10 + index));
    await page.keyboard.press(index % 2 ? 'Enter' : 'Tab');
  }
  await expect(page.getByText('合计数量：290')).toBeVisible();
  await page.getByRole('button', { name: '确定' }).press('Enter');
  await page.getByRole('button', { name: '完成' }).click();
  await expect(lines(page)).toHaveCount(20);
  await expect(lines(page).last()).toContainText(
    `GRID12 ${colors[11].codeName} ${sizes[9].codeName} 19 `,
  );
});

test('a refused quantity isn’t passed over, and prices per size are typed beside it', async ({
  page,
}) => {
  const [style] = records('dres_style', { priceBySku: 1 }, boss);
  await openBill(page, { common: { goodsSelectionMode: '1', invinoutChecknum: '1' } });
  await openStyle(page, style.code);
  const quantity = page.getByRole('textbox').filter({ visible: true }).nth(1);
  const name = String(await quantity.getAttribute('aria-label'));
  await quantity.click();
  await page.keyboard.type('9999');
  await page.getByRole('button', { name: '确定' }).click();
  const refusal = page.getByRole('dialog').filter({ hasText: '库存不足' });
  await refusal.getByText('确定').click();
  await expect(quantity).toHaveValue('');

  await quantity.click();
  await page.keyboard.type('-2');
  await tabTo(page, `${name} 零售价`);
  await page.keyboard.type('150');
  await page.getByRole('button', { name: '确定' }).click();
  await page.getByRole('button', { name: '完成' }).click();
  await expect(lines(page)).toHaveText([`${style.code} ${name.replace('/', ' ')} -2 -300`]);

  await lines(page).click();
  await page.getByRole('textbox', { name: '数量' }).click();
  await page.keyboard.type('-3');
  await page.getByRole('button', { name: '数量 减少' }).click();
  await page.getByRole('button', { name: '确定' }).click();
  await expect(lines(page)).toHaveText([/ -4 -600$/]);
});
