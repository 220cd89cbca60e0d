// @vitest-environment jsdom
import { expect, test } from 'vitest';
import { dateText } from '../../server/core/records/record';
import type { BillResult } from '../bill/editor/BillResult';
import { findNewCosts, takeOverCost } from '../bill/success/newCosts';
import { buy, correctBought, enter, reprice } from './goodsDeeds';
import { setPriceRule } from './openDay';
import { openTill, type Till } from './openTill';

/**
 * Every test returns the promise that `visit` gives for its deeds, so vitest waits for it; if it
 * were not returned, a failing expectation could go unnoticed.
 */
const visit = openTill();

/** What the page after a purchase says of its goods' prices. */
const saidAfter = (saved: number | BillResult) =>
  findNewCosts(typeof saved === 'number' ? { val: saved } : saved, () => true);

/**
 * Asks the server anew on each call, so it shows what is stored and not what the till remembers.
 * The cost comes first, then the selling price: a coat starts as [200, 400].
 */
const pricesOf = (till: Till, goods: string) => {
  const { purPrice, stdprice1 } = till.ask('vx-dres-fetchGoodsDetails', {
    id: till.shop.goods[goods],
  }).spuCommonDto;
  return [purPrice, stdprice1];
};

test('Coats that cost 200 come at 192.5: the page after it says so, and one tap changes what they cost', () =>
  visit(async (till) => {
    await till.logIn('owner');
    const costs = await saidAfter(await buy(till, 'coat', { S: 2, L: 1 }, { cost: 192.5 }));
    expect(costs).toEqual([
      { goodsId: till.shop.goods.coat, name: 'coat', former: 200, cost: 192.5 },
    ]);
    // Finding a new cost only reports it. The stored cost is still 200 here and changes with
    // `takeOverCost` alone.
    expect(pricesOf(till, 'coat')).toEqual([200, 400]);
    await takeOverCost(costs[0]);
    expect(pricesOf(till, 'coat')).toEqual([192.5, 400]);
  }));

test('The shop sells at twice the cost: the tap, which speaks of the cost alone, changes no selling price', () =>
  visit(async (till) => {
    setPriceRule(1, { srcPriceType: 0, discount: 2 });
    await till.logIn('owner');
    // 399 is deliberately not twice the cost of 200. Had the tap applied the rule to the new cost,
    // the price would become 420, so the 399 at the end shows that it was left alone.
    await reprice(till, 'coat', 399);
    const [cost] = await saidAfter(await buy(till, 'coat', { S: 1 }, { cost: 210 }));
    await takeOverCost(cost);
    expect(pricesOf(till, 'coat')).toEqual([210, 399]);
  }));

test('Somebody has changed the cost since: his stays', () =>
  visit(async (till) => {
    await till.logIn('owner');
    const [cost] = await saidAfter(await buy(till, 'coat', { S: 1 }, { cost: 210 }));
    // This falls between finding and taking over. The finding still names 200 as the former cost
    // while the page now says 205, and so the tap must not write its 210.
    await reprice(till, 'coat', 205, undefined, 'purPrice');
    await takeOverCost(cost);
    expect(pricesOf(till, 'coat')).toEqual([205, 400]);
  }));

/** What all that was sold by now has cost. */
const costOfSales = (till: Till) =>
  till.ask('vx-rofa-diary-findProfitSum', {
    proDateGte: dateText(),
    proDateLte: dateText(),
    shopIds: '11',
  }).costMoney;

test('Hats are sold before anybody says what they cost: that follows what is typed, and no dearer delivery', () =>
  visit(async (till) => {
    await till.logIn('owner');
    await enter(till, 'hat', { price: 100, pieces: 5 });
    const sale = await till.sell('hat');
    await till.sell('hat', 'Anna');
    await reprice(till, 'hat', 500, undefined, 'purPrice');
    // Both hats were sold while no cost was known, and the first cost typed afterwards counts for
    // them: 2 × 500.
    expect(costOfSales(till)).toBe(1000);
    // The corrected sale gets a second hat, so three hats are sold in all, and typing 50 brings
    // them to 3 × 50 = 150.
    await till.correct(sale);
    await till.scan('hat');
    await till.pay();
    await reprice(till, 'hat', 50, undefined, 'purPrice');
    expect(costOfSales(till)).toBe(150);

    const [dearer] = await saidAfter(await buy(till, 'hat', { S: 1 }, { cost: 80 }));
    // A cost taken over from a delivery is treated differently from a typed one: the page says 80,
    // but the three hats already sold stay at 150 together.
    await takeOverCost(dearer);
    await reprice(till, 'hat', 120);
    expect(pricesOf(till, 'hat')).toEqual([80, 120]);
    expect(costOfSales(till)).toBe(150);
    await till.sell('hat');
    // The fourth hat was sold when the cost of 80 was known and keeps it. Only the three sold
    // before follow the typed 60, which gives 180 + 80.
    await reprice(till, 'hat', 60, undefined, 'purPrice');
    expect(costOfSales(till)).toBe(60 * 3 + 80);
  }));

test.each<[string, (till: Till, sale: number) => Promise<unknown>]>([
  ['with its receipt', (till, sale) => till.refund(sale)],
  [
    'without one',
    async (till) => {
      await till.name('Anna');
      await till.takeBack('hat');
      await till.pay();
    },
  ],
  [
    'for a coat',
    async (till, sale) => {
      await till.exchange(sale);
      await till.scan('coat');
      await till.pay();
    },
  ],
])('A hat whose cost was typed wrongly comes back %s: nothing of that is left', (way, bringBack) =>
  visit(async (till) => {
    await till.logIn('owner');
    await enter(till, 'hat', { price: 100, pieces: 5 });
    const sale = await till.sell('hat', 'Anna');
    // The wrong cost is typed after the sale and before the return, so the hat goes out and comes
    // back around it. If only one side followed the later 50, a difference would remain.
    await reprice(till, 'hat', 500, undefined, 'purPrice');
    await bringBack(till, sale);
    await reprice(till, 'hat', 50, undefined, 'purPrice');
    // The hat's sale and return cancel out. Only the exchange leaves something sold, the coat with
    // its cost of 200.
    expect(costOfSales(till)).toBe(way === 'for a coat' ? 200 : 0);
  }),
);

test('A purchase is corrected after its coats have become dearer: what they cost then isn’t offered', () =>
  visit(async (till) => {
    await till.logIn('owner');
    const id = await buy(till, 'coat', { S: 2 });
    // The purchase was made at 200 and the page now says 230. Correcting only the number of pieces
    // must not bring the older cost back as a new one.
    await reprice(till, 'coat', 230, undefined, 'purPrice');
    expect(await saidAfter(await correctBought(till, id, { num: 3 }))).toEqual([]);
  }));

test('A hat was entered and bought at 200 in place of 20: the page after the correction says so, too', () =>
  visit(async (till) => {
    await till.logIn('owner');
    await enter(till, 'hat', { price: 59, cost: 200 });
    const id = await buy(till, 'hat', { S: 5 });
    // Here the correction changes the cost itself, unlike the one that only changes the number,
    // and so 20 is offered against the 200 of the page.
    const [cost] = await saidAfter(await correctBought(till, id, { cost: 20 }));
    expect(cost).toMatchObject({ name: 'hat', former: 200, cost: 20 });
    await takeOverCost(cost);
    expect(pricesOf(till, 'hat')).toEqual([20, 59]);
  }));

test.each<[string, (till: Till) => Promise<number>]>([
  ['they cost what their page says', (till) => buy(till, 'coat', { S: 1 })],
  ['the supplier lets something off', (till) => buy(till, 'coat', { S: 1 }, { off: 20 })],
  [
    'he always lets a tenth off',
    async (till) => {
      // The page already holds the cost after the reduction: 200 less 20 for one piece is 180, so
      // the purchase brings nothing new.
      await reprice(till, 'coat', 180, undefined, 'purPrice');
      return buy(till, 'coat', { S: 1 }, { cost: 200, off: 20 });
    },
  ],
  [
    'each size has its own price',
    async (till) => {
      // Only size L gets another price, yet a purchase of size S at 190 is not offered either.
      await reprice(till, 'coat', 450, 'L');
      return buy(till, 'coat', { S: 1 }, { cost: 190 });
    },
  ],
  ['they go back', (till) => buy(till, 'coat', { S: -1 }, { cost: 190 })],
  ['they are a gift', (till) => buy(till, 'coat', { S: 1 }, { cost: 0 })],
  [
    'their page had no cost yet',
    async (till) => {
      await enter(till, 'jacket', { price: 300 });
      return buy(till, 'jacket', { S: 1 }, { cost: 150 });
    },
  ],
  [
    'who saves it sees no costs',
    async (till) => {
      // The owner buys, and the receiver logs in before the id is returned, so `findNewCosts` runs
      // for somebody who may not see costs.
      const id = await buy(till, 'coat', { S: 1 }, { cost: 190 });
      await till.logIn('receiver');
      return id;
    },
  ],
])('Nothing is said where %s', (_reason, bring) =>
  visit(async (till) => {
    await till.logIn('owner');
    expect(await saidAfter(await bring(till))).toEqual([]);
  }),
);
