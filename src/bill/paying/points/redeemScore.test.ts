import { expect, test } from 'vitest';
import { getMoneyOrScoreValue } from './getMoneyOrScoreValue';
import { onScoreRedeemValueCheck } from './onScoreRedeemValueCheck';

test.each([
  ['money costs whole steps of points', { newMoney: 5 }, 1, 100, '500'],
  ['points pay whole steps of money', { newScore: 250 }, 1, 100, '2'],
  ['less than a step pays nothing', { newScore: '99' }, 1, 100, '0'],
  ['without money the points count', { newMoney: 0, newScore: 300 }, 1, 100, '3'],
  ['money between two steps is cut', { newMoney: '5' }, 2, 50, '100'],
  ['a step may be worth more than one', { newScore: 120 }, 2, 50, '4'],
  ['nothing is worth nothing', {}, 1, 100, '0'],
])('%s', (_reason, given, perMoney, perScore, value) => {
  expect(getMoneyOrScoreValue(given, perMoney, perScore)).toBe(value);
});

test.each([
  ['300', 300, false, true, '300', undefined],
  ['0200', 300, false, true, '200', undefined],
  ['250', 300, false, false, '250', '请输入100积分的倍数'],
  ['250', 250, true, true, '250', undefined],
  ['350', 300, false, true, '300', '请输入不大于300的数值'],
  ['350', 300, true, false, '300', '请输入不大于300的数值'],
  ['', 300, false, true, '0', undefined],
  ['', 300, true, false, '', '请输入整数'],
  ['1.5', 300, false, false, '1.5', '请输入整数'],
])('"%s" of at most %i points, at the end: %s', (input, max, strict, status, value, errMsg) => {
  const checked = onScoreRedeemValueCheck(input, max, 100, 'score', strict);
  expect(checked).toEqual({ status, value, ...(errMsg && { errMsg }) });
});
