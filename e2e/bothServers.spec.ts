import type { Page, Request } from '@playwright/test';
import { drawn } from './drawn';
import { login } from './login';
import { type Navigation, navigationOf } from './navigationOf';
import { expect, test } from './shop';

/**
 * One shop, one person, two pages: our server answers the second one as another server would, which knows no
 * more than `server/contract` says. Both show the same. Opening all pages takes long, so only "npm run walk" does;
 * PAGES names some.
 */
const PARTS = 2;
const { PAGES, WALK } = process.env;
const REST_MS = 10_000;
const QUIET_MS = 150;

// Only our own server tells a device elsewhere what time it is in the shop.
const timezoneId = Intl.DateTimeFormat().resolvedOptions().timeZone;
test.use({ timezoneId });

/** What comes from elsewhere: another server tells no sum of it. */
const UNDER_WAY = '在途';

/** They lead out of the shop, begin it anew, or need a device. */
const LEFT_OUT = /^(?:Switch|Auth|Launch)|Camera|Scan/;

/** What only our own server tells, by the page that shows it. */
const OTHERWISE: Record<string, string> = {
  CollectionV2Screen: 'which orders a customer still has to pay',
  MerchantManageScreen: 'how far the application of another shop for online payment is',
  PositionManageScreen: 'what a position may do, in words',
  PZMTagPrintScreen: 'that a shop can make its own templates for labels of goods codes',
  TodoListScreen: 'which orders are still open',
};

async function go(page: Page, step: (pages: Navigation, to: string) => void, route = '') {
  await (await navigationOf(page)).evaluate(step, route);
}

/** All that can be opened from the page on top. */
const routeNames = async (page: Page) =>
  (await navigationOf(page)).evaluate((navigation) => {
    const names: string[] = [];
    let pages: typeof navigation | undefined = navigation;
    for (; pages; pages = pages.getParent()) names.push(...pages.getState().routeNames);
    return names;
  });

interface Shown {
  lines: string[];
  isLoading: boolean;
}

/** Lines of text, what can be pressed, and how many pictures there are. */
async function shownBy(page: Page): Promise<Shown> {
  const text = await page.locator('body').innerText();
  const { pressable, pictures, isLoading } = await page.evaluate(() => {
    const seen = (selector: string) =>
      [...document.querySelectorAll(selector)].filter((one) =>
        one.checkVisibility({ visibilityProperty: true }),
      );
    return {
      pressable: seen('[role=button],[role=link],[role=tab]').map(
        (one) => `[${(one.getAttribute('aria-label') || one.textContent || '').trim()}]`,
      ),
      pictures: seen('img').length,
      isLoading: seen('[role=progressbar]').length > 0,
    };
  });
  const lines = text
    .split('\n')
    .map((line) => line.trim())
    .filter((line, index, all) => line && ![line, all[index - 1]].includes(UNDER_WAY));
  return { lines: [...lines, ...pressable, `pictures: ${pictures}`], isLoading };
}

/** The middle of each of the first rows of the list on top, and of each tab. */
const placesOf = (page: Page, what: 'rows' | 'tabs') =>
  page.evaluate((asked) => {
    const inSight = (one: Element) => {
      const { left, top, width, height } = one.getBoundingClientRect();
      const [x, y] = [left + width / 2, top + height / 2];
      return one.contains(document.elementFromPoint(x, y)) ? [{ x, y }] : [];
    };
    if (asked === 'tabs') return [...document.querySelectorAll('[role=tab]')].flatMap(inSight);
    const lists = [...document.querySelectorAll('*')].filter(
      (one) => /auto|scroll/.test(getComputedStyle(one).overflowY) && inSight(one).length,
    );
    const rows = [...(lists.at(-1)?.firstElementChild?.children ?? [])];
    const buttons = rows.flatMap((row) => row.querySelector('[role=button]') ?? []);
    return buttons.flatMap(inSight).slice(0, 2);
  }, what);

/** Follows what a page asks the server from now on. */
function watch(page: Page) {
  const traffic = { underWay: new Set<Request>(), refused: 0 };
  page.on('request', (request) => {
    if (request.url().endsWith('/api.do')) traffic.underWay.add(request);
  });
  const end = async (request: Request) => {
    if (!traffic.underWay.has(request)) return;
    const reply = await (await request.response())?.json().catch(() => undefined);
    if (reply?.code < 0) traffic.refused += 1;
    traffic.underWay.delete(request);
  };
  page.on('requestfinished', end);
  page.on('requestfailed', end);
  return traffic;
}

const without = (lines: string[], others: string[]) => lines.filter((one) => !others.includes(one));

/** What only one of both shows, once neither changes any more. */
async function differences(pages: Page[], isIdle: () => boolean) {
  let before = '';
  let found: string[] = [];
  const isSame = async () => {
    const wasIdle = isIdle();
    const shown = await Promise.all(pages.map(shownBy));
    const [full, byContract] = shown.map(({ lines }) => lines);
    found = [
      ...without(full, byContract).map((line) => `only in full: ${line}`),
      ...without(byContract, full).map((line) => `only by contract: ${line}`),
    ];
    const now = JSON.stringify(shown);
    const isAtRest = wasIdle && now === before && !shown.some(({ isLoading }) => isLoading);
    before = now;
    return isAtRest && !found.length;
  };
  await expect
    .poll(isSame, { intervals: [150], timeout: REST_MS })
    .toBe(true)
    .catch(() => undefined);
  return found;
}

for (let part = 0; part < PARTS; part += 1) {
  test(`another server shows the same, ${part + 1} of ${PARTS}`, async ({
    page,
    browser,
    baseURL,
    contextOptions,
  }) => {
    test.skip(!WALK && !PAGES, 'npm run walk');
    test.setTimeout(3_600_000);
    const other = await browser.newContext({
      ...contextOptions,
      baseURL,
      viewport: page.viewportSize(),
      isMobile: true,
      hasTouch: true,
      locale: 'zh-CN',
      timezoneId,
      extraHTTPHeaders: { 'by-contract': '1' },
    });
    const pages = [page, await other.newPage()];
    const both = <Reply>(act: (one: Page) => Promise<Reply>) => Promise.all(pages.map(act));
    await both((one) => login(one));

    const [full, byContract] = pages.map(watch);
    const isIdle = () => !full.underWay.size && !byContract.underWay.size;

    const faults: string[] = [];
    async function compare(name: string) {
      const found = await differences(pages, isIdle);
      const { refused } = full;
      full.refused = 0;
      for (const one of pages) {
        for (let left = 3; left && (await one.locator('[data-testid^=alert__]').count()); left -= 1)
          await one.keyboard.press('Escape');
      }
      // It can't be opened without telling it what to show.
      if (refused) return;
      if (found.length) faults.push(`${name}\n  ${found.join('\n  ')}`);
    }
    /** A press may have changed something: what asks whether to leave it is left all the same. */
    const leave = (step: (pages: Navigation) => void) =>
      both(async (one) => {
        await go(one, step);
        await drawn(one, QUIET_MS);
        const yes = one.getByRole('dialog').getByRole('button', { name: '离开', exact: true });
        if (!(await yes.count())) return;
        await yes.last().click();
        await drawn(one, QUIET_MS);
      });
    async function press(name: string, what: 'rows' | 'tabs') {
      const [places, others] = await both((one) => placesOf(one, what));
      for (let index = 0; index < Math.min(places.length, others.length); index += 1) {
        await page.mouse.click(places[index].x, places[index].y);
        await pages[1].mouse.click(others[index].x, others[index].y);
        await compare(`${name}, ${what} ${index + 1}`);
        if (what === 'tabs') continue;
        await leave((opened) => opened.goBack());
        // The next press would still land on the page that leaves.
        await differences(pages, isIdle);
      }
    }

    const names = (PAGES?.split(',') ?? (await routeNames(page))).filter(
      (name) => !LEFT_OUT.test(name) && !(name in OTHERWISE),
    );
    for (const name of names.filter((_name, index) => index % PARTS === part)) {
      await both((one) => go(one, (opened, to) => opened.navigate(to), name));
      await compare(name);
      await press(name, 'tabs');
      await press(name, 'rows');
      await leave((opened) => opened.dispatch({ type: 'POP_TO_TOP' }));
    }
    await other.close();
    expect(faults.join('\n')).toBe('');
  });
}
