import { expect, test } from 'vitest';
import type { SaleFormLine } from '../../src/bill/saleForm';
import { ActivityType, ruleRecord } from '../../src/marketing/activities/activityRule';
import { seededRandom } from '../core/random';
import type { Rec } from '../core/record';
import { buyXFreeY, countPrice, nthPiece } from './pieceOffers';

type Step = [num: number, value: number];

const { chance, int, pick } = seededRandom(Number(process.env.OFFER_SEED) || 5);
const BILLS = Number(process.env.OFFER_BILLS) || 400;

/** Every way to take some of the pieces, as numbers whose bits stand for them. */
const waysToTake = (prices: number[]) =>
  Array.from({ length: 2 ** prices.length }, (_, way) => way);
const taken = (prices: number[], way: number) =>
  prices.filter((_price, index) => way & (1 << index));
const total = (prices: number[]) => prices.reduce((sum, price) => sum + price, 0);

/** Without what binary fractions leave. */
const exact = (money: number) => Math.round(money * 1000) / 1000 + 0;

/** The cheapest of all ways to put the pieces into heaps that have a price, found by trying each. */
function cheapestHeaps(prices: number[], steps: Step[]) {
  const best = [0];
  for (const way of waysToTake(prices).slice(1)) {
    const one = way & -way;
    best[way] = best[way - one] + total(taken(prices, one));
    for (let heap = way; heap; heap = (heap - 1) & way) {
      const step = steps.find(([num]) => num === taken(prices, heap).length);
      if (step) best[way] = Math.min(best[way], best[way - heap] + step[1]);
    }
  }
  return best[best.length - 1];
}

/** What is paid where `off` says what pieces that all take part save; any may stay out of it. */
const bestTaking = (prices: number[], off: (cheapestFirst: number[]) => number) =>
  total(prices) -
  Math.max(...waysToTake(prices).map((way) => off(taken(prices, way).sort((a, b) => a - b))));

const KINDS = {
  'so many for a price': {
    type: ActivityType.countPrice,
    off: countPrice,
    price: () => int(20, 300),
    paid: (prices: number[], steps: Step[]) => cheapestHeaps(prices, steps),
  },
  'buy some, get some': {
    type: ActivityType.buyXFreeY,
    off: buyXFreeY,
    price: () => int(1, 3),
    paid: (prices: number[], steps: Step[], isLadder: boolean) =>
      bestTaking(prices, (cheapest) => {
        const free = steps.map(([buy, get]) => {
          const sets = isLadder ? 0 : Math.floor(cheapest.length / (buy + get));
          const rest = cheapest.length - sets * (buy + get);
          return sets * get + Math.min(get, Math.max(0, rest - buy));
        });
        return total(cheapest.slice(0, Math.max(...free)));
      }),
  },
  'another piece for less': {
    type: ActivityType.nthPiece,
    off: nthPiece,
    price: () => int(0, 9),
    paid: (prices: number[], steps: Step[], isLadder: boolean) =>
      bestTaking(prices, (cheapest) => {
        const rates = isLadder
          ? steps.filter(([num]) => num <= cheapest.length).map(([, rate]) => rate)
          : Array(Math.floor(cheapest.length / steps[0][0])).fill(steps[0][1]);
        rates.sort((a, b) => a - b);
        return total(rates.map((rate, index) => (cheapest[index] * (10 - rate)) / 10));
      }),
  },
};

function randomSteps(price: () => number, isLadder: boolean): Step[] {
  const nums = isLadder ? [1, 2, 3, 4, 5].filter(() => chance(0.5)) : [];
  return (nums.length ? nums : [int(1, 4)]).map((num) => [num, price()]);
}

test.each(Object.entries(KINDS))(
  '%s: as cheap as the best way of all, and one more piece makes no other dearer',
  (_name, { type, off, price, paid }) => {
    for (let bill = 0; bill < BILLS; bill += 1) {
      const isLadder = chance(0.6);
      const steps = randomSteps(price, isLadder);
      const written = steps.map(([num, value]) => ({ num: String(num), value: String(value) }));
      const rule = { isLadder, steps: written, condition: 'num', perform: 'money' } as const;
      const act = { actType: type, ...ruleRecord(type, rule) } as Rec<'activity'>;
      const prices = Array.from({ length: int(1, 7) }, () =>
        pick([15, 59, 90, 99.9, 100, 100, 120]),
      );
      const due = (some: number[]) => {
        const lines = some.map((realPrice) => ({ num: 1, realPrice }) as SaleFormLine);
        return total(some) - off(act, lines);
      };
      const seen = { isLadder, steps, prices };
      expect({ ...seen, due: exact(due(prices)) }).toEqual({
        ...seen,
        due: exact(paid(prices, steps, isLadder)),
      });
      const more = pick([1, 15, 80, 150]);
      const dearer = exact(due([...prices, more]) - due(prices));
      expect({ ...seen, more, isFair: dearer <= more }).toEqual({ ...seen, more, isFair: true });
    }
  },
);
