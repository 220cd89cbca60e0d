import { expect, test, vi } from 'vitest';
import {
  createMaxDecimalPlacesRule,
  fixNumber,
  isNumberRule,
  isPositiveIntegerRule,
  isPositiveNumberRule,
} from '../../../components/form/numberRules';
import { checkRules } from '../../../components/popup/checkRules';
import { PromptInputDialog } from '../../../components/popup/PromptInputDialog';
import { NumberInputDialog } from './NumberInputDialog';

test.each([
  ['0000', '0'],
  ['0012', '12'],
  ['00.50', '0.50'],
  ['.', '0.'],
  ['-05', '-05'],
  ['', ''],
])('%s is tidied to %s', (typed, tidy) => {
  expect(fixNumber(typed)).toBe(tidy);
});

test.each([
  ['a number', isNumberRule, ['-1', '1.', '.5', '-.5', '007'], ['-', '.', '1e5', '1,5']],
  ['0 or above', isPositiveNumberRule, ['0', '0.5', '12.30'], ['01', '.5', '1.', '-1']],
  ['a whole number above 0', isPositiveIntegerRule, ['1', '10'], ['0', '007', '1.0']],
  ['two places', createMaxDecimalPlacesRule(2), ['3', '3.14'], ['3.145']],
])('the rule for %s', async (_name, rule, good, bad) => {
  const isGood = async (text: string) => !(await checkRules(text, [rule]));
  expect(await Promise.all(good.map(isGood))).toEqual(good.map(() => true));
  expect(await Promise.all(bad.map(isGood))).toEqual(bad.map(() => false));
});

test.each([
  ['0', {}, '0'],
  ['2.50', {}, '2.50'],
  ['2147483647', {}, '2147483647'],
  ['2147483648', {}, /2147483647/],
  ['-5', {}, '请输入不小于0的数字'],
  ['-3000000000', {}, /-2147483646/],
  ['-5', { allowNegative: true }, '-5'],
  ['100', { maxNumber: 99 }, /99/],
  ['', {}, '请输入数字'],
  ['', { emptyToZero: true }, 0],
])('the number dialog answers "%s" %j with %s', (typed, options, outcome) => {
  const onConfirm = vi.fn();
  const prompt = vi.spyOn(PromptInputDialog, 'show').mockImplementation(() => undefined);
  NumberInputDialog.show({ title: '数量', ...options, onConfirm });
  const dialog = prompt.mock.lastCall?.[0];
  const fault = dialog?.findFault?.(typed);
  if (!fault) dialog?.onConfirm(typed);
  const isRefused = outcome instanceof RegExp || /^请/.test(String(outcome));
  if (isRefused) expect(fault).toMatch(outcome as string);
  else expect(onConfirm).toHaveBeenCalledWith(outcome);
  expect(onConfirm).toHaveBeenCalledTimes(isRefused ? 0 : 1);
});
