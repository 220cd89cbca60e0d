import { rmSync } from 'node:fs';
import { join } from 'node:path';
import { test as base, expect } from '@playwright/test';
import { playServices } from '../server/core/outside';
import { saveParam } from '../server/core/params';
import { annotate, insert, records, update } from '../server/core/records/record';
import { saveSmsConfig } from '../server/customer/crowdMessages';
import { copyDemoShop } from '../server/demo/demoShop';
import { endOffers } from '../server/demo/seedActivities';
import { startServer } from '../server/main';

const BOSS = { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' };

type Server = Awaited<ReturnType<typeof startServer>>;

/**
 * Somebody needs more than a second from one press to the next, and a press that comes earlier is
 * taken for an accident. Here the page's clock goes on by that much with each press; the second one
 * of a double click is the accident.
 */
export function takeTimeBetweenPresses() {
  const now = performance.now.bind(performance);
  let pausesMs = 0;
  performance.now = () => now() + pausesMs;
  const timeOf = Object.getOwnPropertyDescriptor(Event.prototype, 'timeStamp')?.get;
  Object.defineProperty(Event.prototype, 'timeStamp', {
    get() {
      return timeOf?.call(this) + pausesMs;
    },
  });
  // Animations measure their time by both.
  const draw = requestAnimationFrame.bind(window);
  window.requestAnimationFrame = (callback) => draw((time) => callback(time + pausesMs));
  const pause = () => {
    pausesMs += 1001;
  };
  addEventListener('mousedown', ({ detail }) => detail < 2 && pause(), true);
  addEventListener('touchstart', pause, true);
  addEventListener(
    'keydown',
    ({ key, isTrusted }) => isTrusted && key === 'Enter' && pause(),
    true,
  );
}

/**
 * Before a click the test's browser scrolls whatever holds the element, also where nobody else can: what
 * lies there is out of reach.
 */
function tellHiddenScrolls() {
  const tell = ({ target }: Event) => {
    // Sideways it also follows a menu that slides in.
    if (!(target instanceof HTMLElement) || !target.scrollTop) return;
    const isHidden = getComputedStyle(target).overflowY === 'hidden';
    if (isHidden) console.error(`Out of reach: ${target.textContent.slice(0, 200)}`);
  };
  addEventListener('scroll', tell, true);
}

const ELSEWHERE = { ...BOSS, unitId: 2, shopId: 21 };

/** Nobody is asked something at home in the middle of another test. */
export function endQuestions() {
  for (const session of [BOSS, ELSEWHERE]) {
    for (const kind of ['reportRequest', 'invitation'] as const) {
      for (const { id } of records(kind, {}, session)) update(kind, id, { flag: 0 }, session);
    }
  }
}

/** Nor shown first steps there. */
function endFirstSteps() {
  endQuestions();
  for (const [session, ...users] of [
    [BOSS, 101, 112],
    [ELSEWHERE, 201, 202],
  ] as const) {
    for (const userId of users) insert('beginnerTask', { userId, hideCard: true }, session);
  }
}

/** Every test gets a demonstration shop of its own, and the page opens the application served by it. */
export const test = base.extend<
  { server: Server; isNewShop: boolean; isOpen: boolean },
  { isHurried: boolean }
>({
  /** Presses follow one another as fast as the test makes them. */
  isHurried: [false, { option: true, scope: 'worker' }],
  browser: [
    async ({ browser, isHurried }, use) => {
      const newContext = browser.newContext.bind(browser);
      browser.newContext = async (options) => {
        const context = await newContext(options);
        if (!isHurried) await context.addInitScript(takeTimeBetweenPresses);
        return context;
      };
      await use(browser);
    },
    { scope: 'worker' },
  ],
  /** For a test about first steps. */
  isNewShop: [false, { option: true }],
  /** The page reaches the shop as another device of its network does. */
  isOpen: [false, { option: true }],
  server: async ({ isNewShop, isOpen }, use, { project }) => {
    // This folder is emptied when a run begins.
    const dbFile = copyDemoShop(join(project.outputDir, 'shops'));
    const server = await startServer({
      port: 0,
      dbFile,
      staticDir: process.env.QUILLO_DIST ?? 'dist-test',
      testControl: true,
      isOpen,
      // What stands in codes for phones: this computer too, under an address that isn't taken for its own.
      networkAddress: isOpen ? '127.0.0.2' : undefined,
    });
    // With greetings that go out by themselves, nobody is reminded of birthdays in the middle of a test.
    saveSmsConfig({ greetsBirthdays: true }, BOSS);
    // Otherwise the first device that logs in would say where the shops stand.
    for (const session of [BOSS, ELSEWHERE]) {
      for (const { id } of records('shop', {}, session)) {
        annotate('shop', id, { timeZone: process.env.TZ }, session);
      }
    }
    if (!isNewShop) endFirstSteps();
    endOffers(BOSS);
    // Nor does a customer's ticket stand between two sales.
    saveParam('shop', BOSS.shopId, 'electronic_receipts_enabled', '0', BOSS);
    await use(server);
    await server.close();
    // One test's messages don't arrive in the next one.
    playServices();
    rmSync(dbFile);
  },
  context: async ({ context, browser }, use) => {
    await context.addInitScript(tellHiddenScrolls);
    const hidden: string[] = [];
    context.on('console', (message) => {
      if (message.text().startsWith('Out of reach')) hidden.push(message.text());
    });
    await use(context);
    // Another device of a test would go on asking its shop while the next one runs.
    for (const other of browser.contexts()) if (other !== context) await other.close();
    expect(hidden).toEqual([]);
  },
  baseURL: async ({ server }, use) => {
    const { port, securePort } = server;
    await use(securePort ? `https://shop.test:${securePort}` : `http://localhost:${port}`);
  },
});

export { expect };
