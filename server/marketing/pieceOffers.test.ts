import { expect, test } from 'vitest';
import type { SaleFormLine } from '../../src/bill/saleForm';
import { ActivityType, ruleRecord } from '../../src/marketing/activities/activityRule';
import { seededRandom } from '../core/random';
import type { Rec } from '../core/records/record';
import { buyXFreeY, countPrice, nthPiece } from './pieceOffers';
import { type Step, tried } from './triedOffers';

const { chance, int, pick } = seededRandom(Number(process.env.OFFER_SEED) || 5);
const BILLS = Number(process.env.OFFER_BILLS) || 400;

/** Without what binary fractions leave. */
const exact = (money: number) => Math.round(money * 1000) / 1000 + 0;

const KINDS = {
  'so many for a price': {
    type: ActivityType.countPrice,
    off: countPrice,
    value: () => int(20, 300),
    paid: tried.countPrice,
  },
  'buy some, get some': {
    type: ActivityType.buyXFreeY,
    off: buyXFreeY,
    value: () => int(1, 3),
    paid: tried.buyXFreeY,
  },
  'another piece for less': {
    type: ActivityType.nthPiece,
    off: nthPiece,
    value: () => int(0, 9),
    paid: tried.nthPiece,
  },
};

function randomSteps(value: () => number, isLadder: boolean): Step[] {
  const nums = isLadder ? [1, 2, 3, 4, 5].filter(() => chance(0.5)) : [];
  return (nums.length ? nums : [int(1, 4)]).map((num) => [num, value()]);
}

test.each(Object.entries(KINDS))(
  '%s: as cheap as the best way of all, and one more piece makes no other dearer',
  (_name, { type, off, value, paid }) => {
    for (let bill = 0; bill < BILLS; bill += 1) {
      const isLadder = chance(0.6);
      const steps = randomSteps(value, isLadder);
      const written = steps.map(([num, own]) => ({ num: String(num), value: String(own) }));
      const rule = { isLadder, steps: written, condition: 'num', perform: 'money' } as const;
      const act = { actType: type, ...ruleRecord(type, rule) } as Rec<'activity'>;
      const prices = Array.from({ length: int(1, 7) }, () =>
        pick([15, 59, 90, 99.9, 100, 100, 120]),
      );
      const due = (some: number[]) => {
        const lines = some.map((realPrice) => ({ num: 1, realPrice }) as SaleFormLine);
        return some.reduce((sum, price) => sum + price, 0) - off(act, lines);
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
