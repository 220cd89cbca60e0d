import { afterAll, expect, test } from 'vitest';
import { CommonStore } from '../../core/CommonStore';
import { stores } from '../../core/stores';
import { i18n, updateLanguage } from '../../core/texts/i18n';
import { type ActivityRule, ActivityType } from './activityRule';
import { stepText, stepWords } from './stepText';

const rule: ActivityRule = { isLadder: true, steps: [], condition: 'money', perform: 'money' };
const { commonStore } = stores;

afterAll(() => {
  stores.commonStore = commonStore;
});

test.each([
  ['CNY', '元', '满200元减30元'],
  ['USD', '美元', '满200美元减30美元'],
])('an activity speaks of the money of the shop: %s', (abbr, unit, text) => {
  stores.commonStore = Object.assign(new CommonStore(), {
    moneyUnitData: { abbr, unit, name: '', symbol: '' },
  });
  const step = { num: '200', value: '30' };
  expect(stepText(ActivityType.fullReduction, rule, step)).toBe(text);
});

test.each([
  ['zh-Hans-CN', '第2件8.25折', ['第', '件', '折']],
  ['en', 'Piece no. 2: -17.5%', ['Piece no. ', ': ', '% off']],
  ['es', 'Prenda n.º 2: -17.5%', ['Prenda n.º ', ': ', '% de descuento']],
  ['ja', '2点目は17.5%引き', ['', '点目は価格の', '%']],
])('tenths of a price are told as %s speakers say them', async (locale, text, words) => {
  const before = i18n.locale;
  await updateLanguage(locale);
  expect(stepText(ActivityType.nthPiece, rule, { num: '2', value: '8.25' })).toBe(text);
  expect(stepWords(ActivityType.nthPiece, rule)).toEqual(words);
  await updateLanguage(before);
});
