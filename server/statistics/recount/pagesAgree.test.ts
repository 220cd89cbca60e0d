/*
 * Fills a test shop with made-up work that hangs on a seed, and expects pagesAgree to find no
 * figure on which pages and bills differ. One test works through a single day, with settings that
 * also follow from the seed; the other goes on for three days and recounts the day before each as
 * well. A shop is opened for each test, and the clock is real again before it is closed.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { RoundMode } from '../../../src/bill/RoundMode';
import { saveParam } from '../../core/params';
import { dateText } from '../../core/records/record';
import { FIRST, OTHER_SHOP, openBusyShop, SECOND, workIn } from '../../demo/busyDay/busyShop';
import { goodsWork } from '../../demo/busyDay/goods';
import { paidInAdvance } from '../../demo/busyDay/paidInAdvance';
import { salesOf } from '../../demo/busyDay/sales';
import { workThrough } from '../../demo/busyDay/workThrough';
import { closeTestShop, openTestShop } from '../../testShop';
import { pagesAgree } from './pagesAgree';

beforeEach(() => openTestShop());
afterEach(() => {
  vi.useRealTimers();
  closeTestShop();
});

const DAY_MS = 24 * 60 * 60 * 1000;
const STEPS = 200;

/**
 * The standard day is worked out at each call, so it follows the faked clock.
 */
const inTheEvening = (day = dateText()) =>
  pagesAgree(day, [workIn(FIRST), workIn(SECOND), workIn(OTHER_SHOP, undefined, 2)]);

/** Other days are tried with DAYS=7,8 npx vitest run server/statistics/recount */
const seeds = (standard: string) => (process.env.DAYS ?? standard).split(',').map(Number);

test.each(seeds('3,8,11'))('in the evening of day %i the pages say what the bills say', (seed) => {
  // Seeds 3 and 11 give Floor, and 8 leaves the mode undefined, which is saved as empty text;
  // Round and Ceil need seeds such as 1 and 2.
  const roundMode = [undefined, RoundMode.Round, RoundMode.Ceil, RoundMode.Floor][seed % 4];
  const boss = { id: '', unitId: 1, shopId: FIRST, userId: 101, isBoss: true, origin: '' };
  for (const shopId of [FIRST, SECOND]) {
    saveParam('shop', shopId, 'sales_roundoff_mode', String(roundMode ?? ''), boss);
  }
  // Some shops mix gifts with what customers pay in.
  saveParam('unit', 1, 'recharge_allin_give_account', seed % 2 ? '1' : '0', boss);
  workThrough(seed, STEPS, roundMode as RoundMode);
  expect(inTheEvening()).toEqual([]);
});

test.each(seeds('3'))('so they do when bills of day %i are changed on the next ones', (seed) => {
  const start = Date.now();
  const shop = openBusyShop(seed, RoundMode.Round);
  const { deeds: sales, coupon } = salesOf(shop);
  const { deeds: advances } = paidInAdvance(shop, coupon);
  function takeIn() {
    const { ask, shopId } = shop.random.pick(shop.bosses);
    // Only the first bill of the list is received, and without one the step does nothing.
    const [sent] = ask('vx-inv-move-bill-list', { inOutType: 2, flagIn: 1, shopId }).rows;
    if (sent) ask('vx-inv-move-in-bill-receive', { id: sent.id });
  }
  const deeds: Record<string, () => void> = { ...sales, ...advances, ...goodsWork(shop), takeIn };
  // Names that are repeated here are picked more often than the others.
  const names = [...Object.keys(deeds), 'sell', 'sell', 'takeBack', 'cancel', 'takeIn'];
  for (const passed of [0, 1, 2]) {
    // Only Date is faked, so real timers go on running.
    vi.useFakeTimers({ toFake: ['Date'], now: start + passed * DAY_MS });
    for (let step = 0; step < STEPS / 2; step += 1) deeds[shop.random.pick(names)]();
    const yesterday = dateText(new Date(Date.now() - DAY_MS));
    // The number of days passed is compared with itself just to show in a failure when it
    // happened.
    expect([passed, inTheEvening(), inTheEvening(yesterday)]).toEqual([passed, [], []]);
  }
});
