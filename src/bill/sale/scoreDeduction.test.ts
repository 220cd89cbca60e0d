/*
 * Checks how a customer's points pay for a sale, with rules built from stored texts by
 * `scoreDeductionItemOf`. The tables cover what `bestDeduction` pays, what `lackOfPoints` asks for
 * where it pays nothing, and which settings give no rule.
 */
import { expect, test } from 'vitest';
import { RuleLimitType } from '../RuleLimitType';
import { bestDeduction, lackOfPoints, scoreDeductionItemOf } from './scoreDeduction';

/**
 * The grades aren't in order of money: the highest stands in the middle, so code that took the
 * last one as stored would pay 5 at most.
 */
const grades = [
  { money: 10, score: 800 },
  { money: 20, score: 1000 },
  { money: 5, score: 500 },
];

function itemOf(mode: string | number, allScore: number, limits: object = {}) {
  return scoreDeductionItemOf({
    modeText: JSON.stringify({ mode, scoreGrades: grades }),
    configText: JSON.stringify(limits),
    baseRule: { money: 1, score: 100 },
    allScore,
  });
}

/**
 * `limit` only has to differ from `UNLIMITED` here, because `lowerMoneyLimit` reads the amount in
 * the same way for the other kinds.
 */
const sales = (lowerLimit: number) => ({
  salesMoneyLimit: { limit: RuleLimitType.RATE, lowerLimit },
});
/**
 * The amount is given as rate and as upper limit at once; the kind of limit decides which of them
 * is read.
 */
const upTo = (limit: keyof typeof RuleLimitType, amount: number) => ({
  scoreDeductionLimit: { limit: RuleLimitType[limit], rate: amount, upperLimit: amount },
});

// With 100 points to 1 of money, 250 points make 2 whole steps and cost 200. A share of 30 % of
// 99.9 is 29.97, cut down to 29 steps for 2900 points.
test.each([
  ['whole steps of the points', '0', 250, 10, {}, 2, 200],
  ['a mode that was saved as a number', 0, 250, 10, {}, 2, 200],
  ['whole steps of the money', '0', 5000, 10.5, {}, 10, 1000],
  ['too few points', '0', 99, 10, {}, 0, 0],
  ['a share of the sale', '0', 5000, 99.9, upTo('RATE', 30), 29, 2900],
  ['an upper limit', '0', 5000, 99, upTo('UpperLimit', 15), 15, 1500],
  ['a sale below the lowest', '0', 5000, 99, sales(100), 0, 0],
  ['the highest grade that fits the sale', '1', 5000, 15, {}, 10, 800],
  ['the highest grade that the points allow', '1', 600, 50, {}, 5, 500],
  ['no grade fits', '1', 5000, 4, {}, 0, 0],
])('%s', (_reason, mode, allScore, maxMoney, limits, money, score) => {
  const item = itemOf(mode, allScore, limits);
  expect(item && bestDeduction(item, maxMoney, 2)).toEqual({ money, score });
});

// With a share of 20 %, a sale of 3 lets points pay 0.6, less than one step of 1; 1 / 0.2 gives
// the 5 that are asked for. An empty object means that neither more points nor a larger sale would
// help.
test.each([
  ['nothing while they pay', '0', 100, 10, {}, undefined],
  ['more points', '0', 99, 10, {}, { score: 100 }],
  ['a sale that reaches the lowest', '0', 5000, 99, sales(100), { money: 100 }],
  ['a sale of which the share is a step', '0', 5000, 3, upTo('RATE', 20), { money: 5 }],
  ['another rule where its limit is below a step', '0', 5000, 99, upTo('UpperLimit', 0.4), {}],
  ['points for the cheapest grade that fits the sale', '1', 10, 15, {}, { score: 500 }],
  ['money for the smallest grade', '1', 5000, 4, {}, { money: 5 }],
])('points that pay nothing lack %s', (_reason, mode, allScore, maxMoney, limits, lack) => {
  const item = itemOf(mode, allScore, limits);
  expect(item && lackOfPoints(item, maxMoney, 2)).toEqual(lack);
});

// 40 points are worth 0.4, which is cut down to 0. The least whole money takes 1 / 0.01 = 100
// steps of one point.
test('where a point is worth a cent, it takes a hundred to pay anything', () => {
  const rule = { modeText: '{"mode":"0"}', baseRule: { money: 0.01, score: 1 } };
  const item = scoreDeductionItemOf({ ...rule, allScore: 40 });
  expect(item && lackOfPoints(item, 50, 2)).toEqual({ score: 100 });
});

// In the last case the mode is usable, but without grades the base rule needs both money and
// points other than 0.
test.each([
  ['no parameter', undefined, { money: 1, score: 100 }],
  ['not JSON', 'mode 0', { money: 1, score: 100 }],
  ['a mode that nobody has chosen', '{"mode":null}', { money: 1, score: 100 }],
  ['an empty mode', '{"mode":""}', { money: 1, score: 100 }],
  ['points that are worth nothing', '{"mode":"0"}', { money: 0, score: 100 }],
])('points pay nothing with %s', (_reason, modeText, baseRule) => {
  expect(scoreDeductionItemOf({ modeText, baseRule, allScore: 500 })).toBeUndefined();
});
