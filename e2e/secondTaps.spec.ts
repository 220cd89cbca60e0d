import type { Page } from '@playwright/test';
import { total } from '../server/core/records/ledger';
import { records } from '../server/core/records/record';
import { login } from './login';
import { navigationOf } from './navigationOf';
import { openPurchase } from './openPurchase';
import { pageParams } from './routes';
import { scanFirst } from './scan';
import { expect, test } from './shop';
import { BOSS, changesSince, counted } from './till/books';

/** Somebody taps again since nothing seemed to happen: after the first tap, or when the page has just come. */
const PAUSES = [
  ['400 ms later', false],
  ['a third of a second after the page has come', true],
] as const;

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
  order: [
    async (page) => {
      await openPage(page, 'OrderDeliveryScreen');
      await button(page, '全选').first().click();
    },
    '确认发货',
  ],
};

/**
 * The second tap strikes what has come by then. It has the time that it is meant to have, however busy the machine is
 * and whatever this test's browser makes up between two presses.
 */
async function tapTwice(first: Element, isLate: boolean) {
  const { x, y, width, height } = first.getBoundingClientRect();
  const place = { clientX: x + width / 2, clientY: y + height / 2 };
  const thing = () => document.elementFromPoint(place.clientX, place.clientY);
  const clock = performance.now.bind(performance);
  const tap = (time: number) => {
    const click = new MouseEvent('click', { bubbles: true, cancelable: true, ...place });
    Object.defineProperty(click, 'timeStamp', { value: time });
    performance.now = () => time;
    thing()?.dispatchEvent(click);
    performance.now = clock;
  };
  const began = clock();
  tap(began);
  const isPaying = () =>
    /^确认(收|付)款/.test(thing()?.closest('[role=button]')?.textContent ?? '');
  while (!isPaying()) await new Promise(requestAnimationFrame);
  tap(isLate ? clock() + 333 : began + 400);
}

const CASES = Object.entries(ROADS).flatMap(([road, [open, press]]) =>
  PAUSES.map(([when, isLate]) => ({ road, open, press, when, isLate })),
);

for (const { road, open, press, when, isLate } of CASES) {
  test(`"${press}" tapped again ${when} pays no ${road}`, async ({ page }) => {
    await login(page);
    await open(page);
    await expect(button(page, press)).toBeInViewport();
    const before = counted();
    await button(page, press).evaluate(tapTwice, isLate);
    await expect(button(page, /^确认(收|付)款/)).toBeVisible();
    await page.waitForTimeout(1000);
    expect(changesSince(before)).toEqual({});
  });
}
