/*
 * Compares the home figures of the boss with those of a clerk: the clerk gets no money, but the
 * same stock count.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { closeTestShop, logIn, openTestShop } from '../testShop';

const CLERK = '13800000003';

beforeAll(() => openTestShop({ sales: 60 }));
afterAll(closeTestShop);

test('money that the home screen covers up is not in its answer', () => {
  const year = { startDate: '2000-01-01', endDate: '2099-12-31' };
  const figures = (account?: string) => {
    const { salesDiary, clssDiarys, invDiary } = logIn(account).ask('vx-rofa-index-diary', year);
    const { purMoney, stockMoney, stockNum } = invDiary;
    // Only whether there is a figure matters, so the test needs no exact amounts.
    const isTold = [salesDiary.totalMoney, clssDiarys.length, purMoney, stockMoney].map(Boolean);
    return { isTold, stockNum };
  };
  const boss = figures();
  expect(boss.isTold).toEqual([true, true, true, true]);
  // Spreading `boss` demands an equal `stockNum`.
  expect(figures(CLERK)).toEqual({ ...boss, isTold: [false, false, false, false] });
});
