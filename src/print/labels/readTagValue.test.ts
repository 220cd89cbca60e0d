import { expect, test } from 'vitest';
import { readTagValue, tagValueText } from './readTagValue';

const whole = { mustPositive: true, mustInteger: true };

test.each([
  ['marginTop', '1.5', {}, { value: 12 }],
  ['leftSize', '-1', {}, { value: -8 }],
  ['printCount', '2.7', whole, { value: 2 }],
  ['printCount', '0.5', whole, { problem: 'pleaseInputWholeNumber' }],
  ['printCount', 'x', whole, { problem: 'pleaseInputWholeNumber' }],
  ['width', '0', { mustPositive: true }, { problem: 'please_enter_positive_number' }],
  ['width', 'x', { mustPositive: true }, { problem: 'please_enter_number' }],
])('%s typed as %j with %j', (key, text, rules, expected) => {
  expect(readTagValue(key, text, rules)).toEqual(expected);
});

test('layout is offered in millimetres, nothing for 0', () => {
  expect(tagValueText('marginTop', 12)).toBe('1.5');
  expect(tagValueText('marginTop', 0)).toBe('');
  expect(tagValueText('printCount', 3)).toBe('3');
});
