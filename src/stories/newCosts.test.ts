// @vitest-environment jsdom
import { expect, test } from 'vitest';
import type { BillResult } from '../bill/editor/BillResult';
import { findNewCosts, takeOverCost } from '../bill/success/newCosts';
import { buy, correctBought, enter, reprice } from './goodsDeeds';
import { setPriceRule } from './openDay';
import { openTill, type Till } from './openTill';

const visit = openTill();

/** What the page after a purchase says of its goods' prices. */
const saidAfter = (saved: number | BillResult) =>
  findNewCosts(typeof saved === 'number' ? { val: saved } : saved, () => true);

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
    expect(pricesOf(till, 'coat')).toEqual([200, 400]);
    await takeOverCost(costs[0]);
    expect(pricesOf(till, 'coat')).toEqual([192.5, 400]);
  }));

test('The shop sells at twice the cost: the tap, which speaks of the cost alone, changes no selling price', () =>
  visit(async (till) => {
    setPriceRule(1, { srcPriceType: 0, discount: 2 });
    await till.logIn('owner');
    await reprice(till, 'coat', 399);
    const [cost] = await saidAfter(await buy(till, 'coat', { S: 1 }, { cost: 210 }));
    await takeOverCost(cost);
    expect(pricesOf(till, 'coat')).toEqual([210, 399]);
  }));

test('Somebody has changed the cost since: his stays', () =>
  visit(async (till) => {
    await till.logIn('owner');
    const [cost] = await saidAfter(await buy(till, 'coat', { S: 1 }, { cost: 210 }));
    await reprice(till, 'coat', 205, undefined, 'purPrice');
    await takeOverCost(cost);
    expect(pricesOf(till, 'coat')).toEqual([205, 400]);
  }));

test('A purchase is corrected after its coats have become dearer: what they cost then isn’t offered', () =>
  visit(async (till) => {
    await till.logIn('owner');
    const id = await buy(till, 'coat', { S: 2 });
    await reprice(till, 'coat', 230, undefined, 'purPrice');
    expect(await saidAfter(await correctBought(till, id, { num: 3 }))).toEqual([]);
  }));

test('A hat was entered and bought at 200 in place of 20: the page after the correction says so, too', () =>
  visit(async (till) => {
    await till.logIn('owner');
    await enter(till, 'hat', { price: 59, cost: 200 });
    const id = await buy(till, 'hat', { S: 5 });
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
      await reprice(till, 'coat', 180, undefined, 'purPrice');
      return buy(till, 'coat', { S: 1 }, { cost: 200, off: 20 });
    },
  ],
  [
    'each size has its own price',
    async (till) => {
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
