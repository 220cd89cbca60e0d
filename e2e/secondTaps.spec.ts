import type { Locator, Page } from '@playwright/test';
import { total } from '../server/core/records/ledger';
import { records } from '../server/core/records/record';
import { login } from './login';
import { navigationOf } from './navigationOf';
import { openPurchase } from './openPurchase';
import { pageParams } from './routes';
import { scanFirst } from './scan';
import { expect, test } from './shop';
import { BOSS, changesSince, counted } from './till/books';

/** Somebody taps again since nothing seemed to happen. */
const PAUSES_MS = [550, 800, 1000];

const button = (page: Page, name: string | RegExp) =>
  page.getByRole('button', { name, exact: true }).filter({ visible: true });

const scanShirt = (page: Page) =>
  scanFirst(page, String(records('dres_style_detail', {}, BOSS)[0].barcode));

const debtor = () =>
  records('sc_user_cust', { flag: 1 }, BOSS).find(({ id }) => total('balance', id) < 0);

async function openPage(page: Page, name: string, own?: object) {
  const given = [name, { ...pageParams()[name], ...own }] as const;
  await (await navigationOf(page)).evaluate((pages, to) => pages.navigate(...to), given);
}

/** Where one press opens the page on which the next one moves money or goods. */
const ROADS: Record<string, [open: (page: Page) => Promise<unknown>, press: string]> = {
  sale: [
    async (page) => {
      await button(page, '新增 销售').click();
      await scanShirt(page);
    },
    '去收款',
  ],
  purchase: [
    async (page) => {
      await openPurchase(page);
      await scanShirt(page);
    },
    '去付款',
  ],
  supplier: [(page) => openPage(page, 'CustomerDetailScreen'), '付款'],
  debt: [(page) => openPage(page, 'CustomerDetailsV2Screen', { custId: debtor()?.id }), '收款'],
  order: [(page) => openPage(page, 'OrderDeliveryScreen'), '确认发货'],
};

/** No pause is made up for the second tap: it strikes whatever lies there by then. */
async function tapTwice(page: Page, target: Locator, pauseMs: number) {
  const box = await target.boundingBox();
  if (!box) throw new Error('Nothing is there to tap');
  const [clientX, clientY] = [box.x + box.width / 2, box.y + box.height / 2];
  await page.mouse.click(clientX, clientY);
  await page.waitForTimeout(pauseMs);
  await page.evaluate(
    (place) =>
      document
        .elementFromPoint(place.clientX, place.clientY)
        ?.dispatchEvent(new MouseEvent('click', { bubbles: true, cancelable: true, ...place })),
    { clientX, clientY },
  );
}

const CASES = Object.entries(ROADS).flatMap(([road, [open, press]]) =>
  PAUSES_MS.map((pauseMs) => ({ road, open, press, pauseMs })),
);

for (const { road, open, press, pauseMs } of CASES) {
  test(`"${press}" tapped again after ${pauseMs} ms pays no ${road}`, async ({ page }) => {
    await login(page);
    await open(page);
    await expect(button(page, press)).toBeInViewport();
    const before = counted();
    await tapTwice(page, button(page, press), pauseMs);
    await expect(button(page, /^确认(收|付)款/)).toBeVisible();
    await page.waitForTimeout(1000);
    expect(changesSince(before)).toEqual({});
  });
}
