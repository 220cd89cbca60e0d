/*
 * Makes up customers for each kind of habits, seed by seed, and checks the two sides that
 * comparePair gives for them. Where there is no pair or both sides agree, undoAll then has to
 * cancel the bills without leaving anything. Where they differ, the story is shortened and lived
 * again, so that the failure shows a brief one. All cases share one shop, opened before the first
 * and closed after the last.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { demoSecurityCode } from '../../demo/seedUnit';
import { closeTestShop } from '../../testShop';
import { comparePair, liveAgain } from './comparePair';
import { shorten } from './shorten';
import { tell } from './story';
import { openStoryShop, type StoryShop } from './storyShop';
import { type Kind, tellStory } from './tellStory';
import { undoAll } from './undoAll';

/**
 * With the defaults each kind is compared 3 times, from seed 1 on, in stories of 9 steps.
 */
const PAIRS = Number(process.env.PAIRS ?? 3);
const FROM = Number(process.env.FROM ?? 1);
const STEPS = Number(process.env.STEPS ?? 9);

let shop: StoryShop;

beforeAll(() => {
  shop = openStoryShop(demoSecurityCode);
});
afterAll(closeTestShop);

const money: Kind['habits'] = ['spends stored money', 'spends coupons', 'spends points'];
const goods: Kind['habits'] = ['exchanges goods', 'brings goods back without their bill'];
const debts: Kind['habits'] = [
  'names the debts that he pays',
  'comes to two shops',
  'is let off a part',
  'carries his debts over',
];
const all: Kind['habits'] = [
  ...money,
  ...goods,
  ...debts,
  'has a pass',
  'has paid ranks',
  'pays by phone',
  'pays late by phone',
  'has payments corrected',
];

const kinds: [string, Kind][] = [
  ['buys on credit, pays later and brings goods back', { habits: [] }],
  ...all.map((habit): [string, Kind] => [habit, { habits: [habit] }]),
  [
    'has one purse for his money and his gifts',
    { habits: money, ways: { keepsGiftsApart: false } },
  ],
  ['has money that pays no debts', { habits: money, ways: { keepsDebtsApart: true } }],
  ['buys where prices have no decimals', { habits: [...goods, ...debts], ways: { decimals: 0 } }],
  ['has goods corrected', { habits: ['has goods corrected'] }],
  ['was taken for somebody else', { habits: ['was taken for somebody else'] }],
  [
    'spends what his sales bring and was taken for somebody else',
    { habits: [...money, 'was taken for somebody else'] },
  ],
  ['does all of it', { habits: all }],
  [
    'does all of it and has every mistake corrected',
    { habits: [...all, 'has goods corrected', 'was taken for somebody else'] },
  ],
];

// Others are tried with FROM=1000 PAIRS=100 STEPS=12 npx vitest run server/standing
test.each(kinds)('who %s has what he would have if nothing had been cancelled', (_, kind) => {
  let compared = 0;
  // Seeds that give no pair don't count: if seed 1 gives none, seeds 2, 3 and 4 are needed for 3
  // comparisons.
  for (let seed = FROM; compared < PAIRS; seed += 1) {
    const customer = tellStory(kind, seed, STEPS, shop);
    const pair = comparePair(customer);
    if (pair) compared += 1;
    if (!pair || pair.isSame) {
      // toEqual passes over undefined properties, so this holds only if undoAll returns nothing;
      // otherwise its answer is printed beside the seed.
      expect({ seed, stuck: undoAll(customer) }).toEqual({ seed });
      continue;
    }
    const story = shorten(customer.story, shop);
    const { found, right } = comparePair(liveAgain(story, shop)) ?? {};
    // Seed and story stand on both sides just to be printed; only what was found and what is right
    // can differ.
    expect({ seed, story: tell(story), ...found }).toEqual({ seed, story: tell(story), ...right });
  }
});
