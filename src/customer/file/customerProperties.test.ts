import { expect, test } from 'vitest';
import { updateLanguage } from '../../core/texts/i18n';
import { getBirthdayStr, shownProperties } from './customerProperties';

test.each([
  [
    'a lunar birthday',
    { birthLunarFlag: 1, birthMd: '1990-5-1', birthday: '1990-05-24' },
    '1990五月初一',
  ],
  ['a solar one', { birthLunarFlag: 0, birthMd: '1990-5-1', birthday: '1990-05-24' }, '1990-05-24'],
  ['no calendar was noted', { birthday: '1990-05-24 00:00:00' }, '1990-05-24'],
  ['a lunar one without its day', { birthLunarFlag: 1, birthday: '1990-05-24' }, '-'],
  ['none', { birthLunarFlag: 0, birthday: '' }, '-'],
])('%s', (_reason, birth, shown) => {
  expect(getBirthdayStr(birth)).toBe(shown);
});

test('who can’t read it isn’t told a lunar birthday as if it were a solar one', async () => {
  await updateLanguage('en');
  expect(getBirthdayStr({ birthLunarFlag: 1, birthMd: '1990-5-1' })).toBe('1990-5-1 (lunar)');
  await updateLanguage('zh-Hans-CN');
});

const options = JSON.stringify([
  { name: 'prop1', caption: '肤质', unit: '' },
  { name: 'prop2', caption: '年收入', unit: '万' },
]);

test.each([
  ['without a choice of the shop the sizes are shown', undefined, 6, undefined],
  [
    'a choice of own properties leaves the sizes alone',
    { selfView: { tds: 'prop2', options } },
    7,
    'prop2',
  ],
  [
    'unreadable ones leave the sizes',
    { selfView: { tds: 'prop1', options: '肤质' } },
    6,
    undefined,
  ],
  [
    'a choice can be about the sizes too',
    { support: true, selfView: { tds: 'bodyHips,prop1', options } },
    2,
    'prop1',
  ],
])('%s', (_reason, view, count, last) => {
  const shown = shownProperties(view);
  expect(shown).toHaveLength(count);
  if (last) expect(shown.at(-1)?.key).toBe(last);
});
