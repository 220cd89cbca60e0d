import type { Locator, Page } from '@playwright/test';
import { piecesOf } from '../server/bill/billLines';
import { total } from '../server/core/records/ledger';
import { get, records } from '../server/core/records/record';
import { login } from './login';
import { navigationOf } from './navigationOf';
import { openPurchase } from './openPurchase';
import { scanFirst } from './scan';
import { expect, test } from './shop';
import { BOSS, changesSince, counted } from './till/books';

test.use({ isHurried: true });

const LATENCY_MS = 400;
/** Until somebody has seen what is there and keeps his finger still, and until he tries again. */
const EYES = { noticedMs: 350, patienceMs: 2000 };

interface Hand {
  taps: number;
  pauseMs: number;
  /** How far from the first tap the later ones are. */
  slip?: number;
  /** He has forgotten something, and comes again. */
  goesBack?: boolean;
}

/** How people tap who see nothing happen. */
const HANDS: Record<string, Hand> = {
  'a double tap': { taps: 2, pauseMs: 120 },
  drumming: { taps: 9, pauseMs: 330 },
  'impatient taps': { taps: 5, pauseMs: 600 },
  'taps while the page loads': { taps: 3, pauseMs: 900 },
  'a trembling finger': { taps: 4, pauseMs: 60 },
  'one tap': { taps: 1, pauseMs: 0 },
  'a slow double tap': { taps: 2, pauseMs: 450 },
  'three taps': { taps: 3, pauseMs: 200 },
  'taps beside one another': { taps: 3, pauseMs: 300, slip: 12 },
  'back, and on again': { taps: 2, pauseMs: 120, goesBack: true },
};

const button = (page: Page, name: string | RegExp) =>
  page.getByRole('button', { name, exact: true }).filter({ visible: true });
const field = (page: Page, name: string) =>
  page.getByRole('textbox', { name, exact: true }).filter({ visible: true });

/**
 * Taps on whatever lies there, until the next button is noticed. The page's own clock runs for it: a busy
 * machine would tap long after the page has come.
 */
async function tapInPage(first: Element, given: Hand & typeof EYES & { next: string }) {
  const { taps, pauseMs, slip = 0, next, noticedMs, patienceMs } = given;
  const { x, y, width, height } = first.getBoundingClientRect();
  const place = { clientX: x + width / 2, clientY: y + height / 2 };
  const wait = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms));
  const isShown = () =>
    [...document.querySelectorAll('[role=button]')].some((one) => {
      const { left, top, width, height } = one.getBoundingClientRect();
      const isOnTop = one.contains(document.elementFromPoint(left + width / 2, top + height / 2));
      return isOnTop && new RegExp(next).test(one.ariaLabel ?? one.textContent);
    });
  let seenAt = Number.POSITIVE_INFINITY;
  const watching = setInterval(() => {
    if (!isShown()) seenAt = Number.POSITIVE_INFINITY;
    else seenAt = Math.min(seenAt, performance.now());
  }, 20);
  const isNoticed = () => performance.now() - seenAt > noticedMs;
  for (let tap = 0; !isNoticed(); tap = (tap + 1) % taps) {
    const finger = { ...place, clientX: place.clientX + (tap && slip) };
    const thing = document.elementFromPoint(finger.clientX, finger.clientY);
    for (const type of ['mousedown', 'mouseup', 'click']) {
      thing?.dispatchEvent(new MouseEvent(type, { bubbles: true, cancelable: true, ...finger }));
    }
    const restsUntil = performance.now() + (tap < taps - 1 ? pauseMs : patienceMs);
    while (performance.now() < restsUntil && !isNoticed()) await wait(20);
  }
  clearInterval(watching);
}

const tapUntil = (target: Locator, next: string, hand: Hand) =>
  target.evaluate(tapInPage, { ...hand, ...EYES, next });

const goTo = async (page: Page, name: string, params: object) =>
  (await navigationOf(page)).evaluate((pages, to) => pages.navigate(...to), [
    name,
    params,
  ] as const);

const wechat = () => records('account', { name: '微信', shopId: BOSS.shopId }, BOSS)[0].id;
const debtor = () =>
  records('sc_user_cust', { flag: 1 }, BOSS).find(({ id }) => total('balance', id) < 0);
/** One that is open and has no deposit, and whose goods are all there still. */
const order = () =>
  records('order', { doneFlag: 0, flag: 1, shopId: BOSS.shopId }, BOSS).filter(
    ({ id, compId }) =>
      !total('balance', compId) &&
      piecesOf(id).every(({ tenantSpuId }) => get('dres_style', tenantSpuId, BOSS).flag === 1),
  )[0];
const SUPPLIER = { dwxxId: 2050, targetType: 'supplier', dwxxSubType: 'detail' };

const scanShirt = (page: Page) =>
  scanFirst(page, String(records('dres_style_detail', {}, BOSS)[0].barcode));
const chooseWechat = (page: Page) =>
  page.getByText('微信', { exact: true }).filter({ visible: true }).click();
const typeTen = (page: Page) => field(page, '微信').fill('10');

interface Road {
  /** Leads to where each deed begins. */
  open?: (page: Page) => Promise<unknown>;
  home: string;
  begin?: (page: Page) => Promise<unknown>;
  checkout: string;
  choose: (page: Page) => Promise<unknown>;
  goOn: string;
  /** What a yuan does to the account, and the deed to all that is counted beside it. */
  money: 1 | -1;
  does: () => Record<string, number>;
  most?: number;
}

const ROADS: Record<string, Road> = {
  sale: {
    open: (page) => button(page, '新增 销售').click(),
    home: '去收款',
    begin: scanShirt,
    checkout: '去收款',
    choose: chooseWechat,
    goOn: '再开一单',
    money: 1,
    does: () => ({ stock: -1 }),
  },
  purchase: {
    open: openPurchase,
    home: '去付款',
    begin: scanShirt,
    checkout: '去付款',
    choose: chooseWechat,
    goOn: '再开一单',
    money: -1,
    does: () => ({ stock: 1 }),
  },
  supplier: {
    open: (page) => goTo(page, 'CustomerDetailScreen', SUPPLIER),
    home: '付款',
    checkout: '付款',
    choose: typeTen,
    goOn: '完成',
    money: -1,
    does: () => ({ balance: 10 }),
  },
  debt: {
    open: (page) => goTo(page, 'CustomerDetailsV2Screen', { custId: debtor()?.id }),
    home: '收款',
    checkout: '收款',
    choose: typeTen,
    goOn: '完成',
    money: 1,
    does: () => ({ balance: 10 }),
  },
  order: {
    home: '新增 销售',
    begin: async (page) => {
      await goTo(page, 'OrderDeliveryScreen', { key: order().id, orderId: order().id });
      // What the shop has of it is counted already.
      const all = button(page, /^(全选|清空)$/).first();
      if ((await all.textContent()) === '清空') await all.click();
      await all.click();
    },
    checkout: '确认发货',
    choose: chooseWechat,
    goOn: '完成',
    money: 1,
    does: () => ({ stock: -piecesOf(order().id).reduce((sum, { num }) => sum + num, 0) }),
    most: 2,
  },
};

/** Which accounts have changed, and how many pieces and debts. */
function booked(before: Map<string, number>) {
  const found: Record<string, number> = {};
  for (const [name, num] of Object.entries(changesSince(before))) {
    const [what, id] = name.split(' ');
    const key = what === 'account' ? `${what} ${id}` : what;
    if (['account', 'stock', 'balance'].includes(what)) found[key] = (found[key] ?? 0) + num;
  }
  return found;
}

const PAY = '^确认(收|付)款';

for (const [name, road] of Object.entries(ROADS)) {
  const { home, checkout, goOn } = road;
  test(`${name}: whoever taps in a hurry pays once, and as he chose`, async ({ page }) => {
    await login(page);
    const network = await page.context().newCDPSession(page);
    const line = { offline: false, downloadThroughput: -1, uploadThroughput: -1 };
    await network.send('Network.emulateNetworkConditions', { ...line, latency: LATENCY_MS });
    await road.open?.(page);
    const pay = button(page, new RegExp(PAY));
    for (const [way, hand] of Object.entries(HANDS).slice(0, road.most)) {
      const before = counted();
      const deed = road.does();
      await road.begin?.(page);
      await tapUntil(button(page, checkout), PAY, hand);
      if (hand.goesBack) {
        await tapUntil(button(page, '返回'), `^${checkout}$`, hand);
        await tapUntil(button(page, checkout), PAY, hand);
      }
      await road.choose(page);
      const sum = Number((await pay.textContent())?.replace(/[^\d.]/g, ''));
      expect(booked(before), way).toEqual({});
      await tapUntil(pay, `^${goOn}$`, hand);
      await tapUntil(button(page, goOn), `^${home}$`, hand);
      expect(booked(before), way).toEqual({ ...deed, [`account ${wechat()}`]: road.money * sum });
    }
  });
}

test.describe('on a tablet', () => {
  test.use({ viewport: { width: 1280, height: 800 }, isMobile: false });

  test('steps count as fast as they are tapped', async ({ page }) => {
    await login(page);
    await button(page, '新增 销售').click();
    await scanShirt(page);
    await page.getByText('白色 · S').first().click();
    await button(page, '数量 增加').evaluate(async (more) => {
      for (let step = 0; step < 9; step += 1) {
        (more as HTMLElement).click();
        await new Promise((resolve) => setTimeout(resolve, 90));
      }
    });
    await expect(field(page, '数量')).toHaveValue('10');
  });
});
