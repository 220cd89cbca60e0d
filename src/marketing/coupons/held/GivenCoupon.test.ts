import { expect, test } from 'vitest';
import { byKind, type GivenCoupon, totalNum } from './GivenCoupon';

test('pieces of a kind stand in one row; coupons that somebody holds each in their own', () => {
  const promised = [{ id: 1, num: 1 }, { id: 2, num: 3 }, { id: 1 }] as GivenCoupon[];
  expect(byKind(promised).map(({ id, num }) => [id, num])).toEqual([
    [1, 2],
    [2, 3],
  ]);
  expect(totalNum(promised)).toBe(5);
  const held = [{ id: 11 }, { id: 12 }, { id: 13 }] as GivenCoupon[];
  expect([byKind(held).length, totalNum(held)]).toEqual([3, 3]);
});
