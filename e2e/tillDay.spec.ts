import { saveParam } from '../server/core/params';
import { records, update } from '../server/core/records/record';
import { login } from './login';
import { expect, test } from './shop';
import { Buyer } from './till/Buyer';
import {
  BOSS,
  bookedBills,
  changesOf,
  changesSince,
  counted,
  withoutOpenPoints,
} from './till/books';
import { Cashier } from './till/Cashier';
import { Counter } from './till/Counter';
import { giveCoupons } from './till/dayInShop';
import { Sender } from './till/Sender';

// Others are tried with TILL_DAYS=3,4,5 TILL_STEPS=200.
const { TILL_DAYS, TILL_STEPS = 20 } = process.env;
const STEPS = Number(TILL_STEPS);
const STEP_MS = 20_000;

const CLERKS = [
  { kind: 'sale', Clerk: Cashier, days: '3,10' },
  { kind: 'purchase', Clerk: Buyer, days: '5' },
  { kind: 'transfer', Clerk: Sender, days: '4' },
  { kind: 'checkBill', Clerk: Counter, days: '1' },
] as const;

const CASES = CLERKS.flatMap(({ days, ...clerk }) =>
  (TILL_DAYS ?? days).split(',').map((day) => ({ ...clerk, seed: Number(day) })),
);

test.use({ viewport: { width: 1280, height: 800 } });

for (const { seed, kind, Clerk } of CASES) {
  test(`what stands on the screen when a ${kind} is confirmed is in the books, once: day ${seed}`, async ({
    page,
    server,
  }) => {
    expect(server.port).toBeGreaterThan(0);
    test.setTimeout(60_000 + STEPS * STEP_MS);
    // The goods beside the bill are styles, or each of their colours and sizes.
    const hasTicks = seed % 2 === 0;
    for (const shopId of [11, 12]) {
      saveParam('shop', shopId, 'merge_color_and_size', hasTicks ? '0' : '1', BOSS);
    }
    // Nothing comes back to a customer but his points.
    for (const { id } of records('cashBackRule', {}, BOSS)) {
      update('cashBackRule', id, { flag: 0 }, BOSS);
    }
    const clerk = new Clerk(page, seed, hasTicks);
    const { confirmed, skus, parties } = clerk;
    if (kind === 'sale') giveCoupons(parties);
    const former = bookedBills(kind);
    const aside = records('pend', { flag: 1 }, BOSS).length;
    const before = counted();
    await login(page);
    await clerk.answerQuestions();
    try {
      await clerk.open();
      for (let step = 0; step < STEPS; step += 1) await clerk.doSomething();
      expect(confirmed.size).toBeGreaterThan(0);
      const booked = [...bookedBills(kind)].filter(([billNo]) => !former.has(billNo));
      expect(Object.fromEntries(booked)).toEqual(Object.fromEntries(confirmed));
      const bills = [...confirmed.values()];
      const known = (changes: Record<string, number>) => withoutOpenPoints(changes, bills, parties);
      expect(known(changesSince(before))).toEqual(known(changesOf(kind, bills, skus, parties)));
      const asideNow = records('pend', { flag: 1 }, BOSS).length;
      expect(asideNow).toBe(aside + clerk.suspended.length);
    } catch (error) {
      console.log(clerk.diary.join('\n'));
      throw error;
    }
  });
}
