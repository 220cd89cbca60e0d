/*
 * Checks the rules for filter choices as plain functions, without drawing a page: ticking shops,
 * the text for them, ticking options in sections, and setting date bounds. Most cases are rows of
 * a table with the expected outcome beside the input. The shop texts are expected in Chinese, so
 * they hang on the language in which `t` answers.
 */
import { expect, test } from 'vitest';
import { withBound } from './dateBounds';
import type { StepSection } from './FilterBarModel';
import { toggleStepOption } from './toggleStepOption';
import { shopDisplayText, toggleShop } from './useShopSelect';

const shops = [
  { value: '12', label: '湖滨店' },
  { value: '15', label: '滨江店' },
];

test('all shops and single ones exclude each other', () => {
  const steps = ['12', '15', '-1', '12', '12'];
  const choices: string[][] = [];
  // Each step works on the outcome of the one before, beginning with all shops. The last '12'
  // unticks the only shop and leaves an empty list, not '-1'.
  steps.reduce(
    (choice, shop) => {
      const next = toggleShop(choice, shop);
      choices.push(next);
      return next;
    },
    ['-1'],
  );
  expect(choices).toEqual([['12'], ['12', '15'], ['-1'], ['12'], []]);
});

// The texts are worked out while the table is built, before its tests run, so an exception there
// would not show as one failed row.
test.each([
  ['nothing', shopDisplayText([], shops, true), '全部门店'],
  ['all', shopDisplayText(['-1'], shops, true), '全部门店'],
  ['one', shopDisplayText(['15'], shops, true), '滨江店'],
  ['two', shopDisplayText(['12', '15'], shops, true), '2个门店'],
  ['an unknown one', shopDisplayText('99', shops, false), ''],
  ['a text where a list belongs', shopDisplayText('12', shops, true), ''],
])('the text of %s', (_what, text, expected) => {
  expect(text).toBe(expected);
});

const short = { key: 111, title: 'short' };
const shirt = { key: 11, title: 'shirt', subData: [short] };
const tops = { key: 10, title: 'tops' };
const all = { key: -1, title: 'all' };
/**
 * Both ways of nesting occur: `tops` finds `shirt` through the section it heads, while `shirt`
 * heads none and brings `short` in its own `subData`.
 */
const sections: StepSection[] = [
  { parent: all, data: [] },
  { parent: tops, data: [shirt] },
];

// The order counts in `toEqual`: what was ticked before, then the option, then what lies below it.
test.each([
  ['a section takes all below it', [], tops, [tops, shirt, short]],
  ['and lets it go again', [tops, shirt, short], tops, []],
  ['an option takes its own', [], shirt, [shirt, short]],
  ['"all" stands alone', [shirt, short], all, [all]],
  ['until another is ticked', [all], short, [short]],
])('%s', (_why, ticked, option, expected) => {
  expect(toggleStepOption(sections, ticked, option)).toEqual(expected);
});

/**
 * Months count from 0, so 11 is December.
 */
const noon = new Date(2026, 11, 24, 12, 30);
const span = { start: '2026-12-20', end: '2026-12-22' };

// In the third row the new start, the 24th, lies after the end, the 22nd, so the end moves to the
// 24th too. `as const` keeps 'start' and 'end' as the literal types that `withBound` asks for.
test.each([
  ['an open end', {}, 'end', 'day', { end: '2026-12-24' }],
  ['a later end', span, 'end', 'day', { start: '2026-12-20', end: '2026-12-24' }],
  ['a start after the end', span, 'start', 'day', { start: '2026-12-24', end: '2026-12-24' }],
  ['a whole minute', {}, 'end', 'minute', { end: '2026-12-24 12:30:59' }],
] as const)('a date filter takes %s', (_what, bounds, end, precision, expected) => {
  expect(withBound(bounds, end, noon, precision)).toEqual(expected);
});
