import { expect, test } from 'vitest';
import { CouponsSelectStore } from './CouponsSelectStore';

const known = { coupId: 1, title: '', money: 1 };
const moneyOff = (mineId: number, usableFlag = 1) => ({
  ...known,
  mineId,
  cardType: 1,
  usableFlag,
});
const discount = (mineId: number) => ({ ...known, mineId, cardType: 0, usableFlag: 1 });

interface Case {
  reason: string;
  coupons: ReturnType<typeof moneyOff>[];
  used?: number[];
  limit?: number;
  taps?: number[];
  open: number[];
  closed: number[];
  chosen: number[];
}

const cases: Case[] = [
  {
    reason: 'everything usable is open, the newest first',
    coupons: [moneyOff(1), discount(3), moneyOff(2, 0)],
    open: [3, 1],
    closed: [2],
    chosen: [],
  },
  {
    reason: 'a discount is used alone',
    coupons: [moneyOff(1), discount(2), discount(3)],
    taps: [2, 1],
    open: [2],
    closed: [3, 1],
    chosen: [2],
  },
  {
    reason: 'coupons of fixed amounts go together',
    coupons: [moneyOff(1), moneyOff(2), discount(3)],
    taps: [1, 2],
    open: [2, 1],
    closed: [3],
    chosen: [1, 2],
  },
  {
    reason: 'a discount that is taken off again opens the others',
    coupons: [moneyOff(1), discount(2)],
    taps: [2, 2],
    open: [2, 1],
    closed: [],
    chosen: [],
  },
  {
    reason: 'the shop limits their number',
    coupons: [moneyOff(1), moneyOff(2), moneyOff(3)],
    limit: 2,
    taps: [1, 2, 3],
    open: [3, 2, 1],
    closed: [],
    chosen: [1, 2],
  },
  {
    reason: 'those in use stand first, and one that no longer fits is dropped',
    coupons: [moneyOff(1), moneyOff(2), moneyOff(3), moneyOff(4, 0)],
    used: [1, 4],
    open: [1, 3, 2],
    closed: [4],
    chosen: [1],
  },
];

test.each(cases)('$reason', ({ coupons, used = [], limit, taps = [], open, closed, chosen }) => {
  const usableCoups = coupons.slice();
  const usedCoup = coupons.filter(({ mineId }) => used.includes(mineId));
  const store = new CouponsSelectStore({ usableCoups, usedCoup }, limit);
  for (const tap of taps) {
    for (const coupon of coupons.filter(({ mineId }) => mineId === tap)) store.toggle(coupon);
  }
  const ids = store.sections.map(({ data }) => data.map(({ mineId }) => mineId));
  expect(ids).toEqual([open, closed]);
  expect(store.chosen.map(({ mineId }) => mineId)).toEqual(chosen);
  expect(usableCoups).toEqual(coupons);
});
