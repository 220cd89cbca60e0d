import type { Page } from '@playwright/test';
import { total } from '../server/core/records/ledger';
import { type Rec, records } from '../server/core/records/record';
import { login } from './login';
import { scan, scanFirst } from './scan';
import { expect, test } from './shop';

const boss = { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' };
const [HERE, THERE] = [11, 12];

const button = (page: Page, name: string) =>
  page.getByRole('button', { name, exact: true }).filter({ visible: true });
const shown = (page: Page, text: string) =>
  page.getByText(text, { exact: true }).filter({ visible: true });

const stock = (shop: number, { tenantSpuId, colorId, sizeId }: Rec) =>
  total('stock', shop, tenantSpuId, colorId, sizeId);

async function openTransfers(page: Page) {
  await login(page);
  await shown(page, '货品').first().click();
  await shown(page, '货品列表').click();
  await shown(page, '调拨').click();
  await shown(page, '调拨出库').waitFor();
}

test('what is sent leaves the stock of this shop once', async ({ page }) => {
  await openTransfers(page);
  const [shirt] = records('dres_style_detail', {}, boss).filter((sku) => stock(HERE, sku) > 2);
  const before = stock(HERE, shirt);
  await button(page, '新增').click();
  await shown(page, '选择').click();
  await shown(page, '万象城店').last().click();
  await scanFirst(page, shirt.barcode, shirt.barcode);
  await shown(page, '合计2件').waitFor();
  await button(page, '保存').click();
  await shown(page, '已发出，待对方入库').waitFor();
  expect(stock(HERE, shirt)).toBe(before - 2);
});

for (const counted of [2, 1]) {
  test(`a delivery of which ${counted} of 2 pieces are counted brings as many after one question`, async ({
    page,
  }) => {
    await openTransfers(page);
    const sent = { shopId: THERE, otherShopId: HERE, orderBy: 'id' };
    const lines: Rec[] = records('transfer', sent, boss).find(
      ({ totalNum }) => totalNum === 2,
    )?.billDetails;
    const before = lines.map((line) => stock(HERE, line));
    await shown(page, '调拨入库').click();
    await page.getByTestId('shop-bill').filter({ visible: true }).first().click();
    await button(page, '扫码验货').click();
    await shown(page, '已清点 0 / 2').waitFor();
    const skus = records('dres_style_detail', {}, boss);
    for (const { tenantSpuId, colorId, sizeId } of lines.slice(0, counted)) {
      const sku = skus.find(
        (one) =>
          one.tenantSpuId === tenantSpuId && one.colorId === colorId && one.sizeId === sizeId,
      );
      await scan(page, sku?.barcode);
    }
    await shown(page, `已清点 ${counted} / 2`).waitFor();
    await button(page, '调入').last().click();
    await button(page, '确定').click();
    await expect
      .poll(() => lines.map((line) => stock(HERE, line)))
      .toEqual(before.map((num, place) => num + Number(place < counted)));
  });
}
