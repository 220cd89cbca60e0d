import { saveParam } from '../server/core/params';
import { records, update } from '../server/core/record';
import { login } from './login';
import { expect, test } from './shop';
import { BOSS, bookedSales, changesOf, changesSince, counted } from './till/books';
import { Cashier } from './till/Cashier';

// Others are tried with TILL_DAYS=3,4,5 TILL_STEPS=200.
const DAYS = (process.env.TILL_DAYS ?? '3,10').split(',').map(Number);
const STEPS = Number(process.env.TILL_STEPS ?? 25);
const STEP_MS = 20_000;

test.use({ viewport: { width: 1280, height: 800 } });

for (const seed of DAYS) {
  test(`what stands on the screen when a sale is confirmed is in the books, once: day ${seed}`, async ({
    page,
    server,
  }) => {
    expect(server.port).toBeGreaterThan(0);
    test.setTimeout(60_000 + STEPS * STEP_MS);
    // The goods beside the bill are styles, or each of their colours and sizes.
    const hasTicks = seed % 2 === 0;
    saveParam('shop', BOSS.shopId, 'merge_color_and_size', hasTicks ? '0' : '1', BOSS);
    // Nothing comes back to a customer but his points.
    for (const { id } of records('cashBackRule', {}, BOSS)) {
      update('cashBackRule', id, { flag: 0 }, BOSS);
    }
    const former = bookedSales();
    const aside = records('pend', { flag: 1 }, BOSS).length;
    const before = counted();
    const cashier = new Cashier(page, seed, hasTicks);
    await login(page);
    try {
      await cashier.open();
      for (let step = 0; step < STEPS; step += 1) await cashier.doSomething();
    } catch (error) {
      console.log(cashier.diary.slice(-20).join('\n'));
      throw error;
    }
    const { confirmed, suspended, skus, parties } = cashier;
    const sold = [...bookedSales()].filter(([id]) => !former.has(id)).map(([, sale]) => sale);
    expect(sold.length).toBeGreaterThan(0);
    expect(sold).toEqual(confirmed);
    expect(changesSince(before)).toEqual(changesOf(confirmed, skus, parties));
    expect(records('pend', { flag: 1 }, BOSS)).toHaveLength(aside + suspended.length);
  });
}
