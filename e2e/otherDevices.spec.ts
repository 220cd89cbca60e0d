import type { Page } from '@playwright/test';
import { total } from '../server/core/records/ledger';
import { records } from '../server/core/records/record';
import { demoLogins } from '../server/demo/seed';
import { login } from './login';
import { scanFirst } from './scan';
import { expect, test } from './shop';

const boss = { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' };
const CLERK = { ...demoLogins[0], account: '13800000003' };

test.use({ isOpen: true });

test('another device of the network has the shop in its browser: goods, pictures, camera', async ({
  page,
}) => {
  const refused: string[] = [];
  page.on('requestfailed', (request) => refused.push(request.url()));
  await login(page);
  await page.getByText('货品', { exact: true }).first().click();
  const picture = page.locator('img[src*="/doc/stream/"]').first();
  await expect(picture).toBeVisible();
  expect(await picture.evaluate((image: HTMLImageElement) => image.naturalWidth)).toBeGreaterThan(
    0,
  );
  expect(await page.evaluate(() => Boolean(navigator.mediaDevices))).toBe(true);
  expect(refused.filter((url) => url.startsWith('http:'))).toEqual([]);
});

test('two devices sell in one shop at once', async ({ page: till, browser, contextOptions }) => {
  const other = await browser.newContext(contextOptions);
  const phone = await other.newPage();
  const [{ barcode, tenantSpuId, colorId, sizeId }] = records('dres_style_detail', {}, boss);
  const books = () => [
    records('sale', { flag: 1 }, boss).length,
    total('stock', boss.shopId, tenantSpuId, colorId, sizeId),
  ];
  const [sales, stock] = books();
  const button = (page: Page, name: string | RegExp) =>
    page.getByRole('button', { name }).filter({ visible: true });

  await Promise.all([login(till), login(phone, CLERK)]);
  const devices = [till, phone];
  for (const page of devices) await button(page, '新增 销售').click();
  for (const page of devices) await scanFirst(page, String(barcode));
  for (const page of devices) await button(page, '去收款').click();
  await Promise.all(devices.map((page) => button(page, /^确认收款/).click()));
  for (const page of devices) await expect(page.getByText('销售成功')).toBeVisible();
  expect(books()).toEqual([sales + 2, stock - 2]);
  await other.close();
});
