import { autorun } from 'mobx';
import { afterEach, expect, test } from 'vitest';
import { marksOf, withMarks } from './figureMarks';
import { i18n, isChineseLocale, t, updateLanguage } from './i18n';
import { Translator } from './Translator';

afterEach(() => updateLanguage('zh-Hans-CN'));

test('views follow the language, and a text that it lacks is Chinese', async () => {
  const shown: string[] = [];
  const stop = autorun(() => shown.push(t('cancel')));
  await updateLanguage('en');
  expect(shown).toEqual(['取消', 'Cancel']);
  expect(isChineseLocale()).toBe(false);
  stop();

  const translator = new Translator('zh-Hans-CN', { both: '两', chinese: '共%{count}件%{none}' });
  translator.store({ en: { both: 'both' } });
  translator.locale = 'en';
  expect(translator.t('both')).toBe('both');
  expect(translator.t('chinese', { count: 0 })).toBe('共0件');
});

test.each([
  ['zh-Hant-TW', true],
  ['zh-Hant-CN', true],
  ['xx', false],
])('%s is accepted, also without texts of its own', async (code, isChinese) => {
  await updateLanguage(code);
  expect(i18n.locale).toBe(code);
  expect(isChineseLocale()).toBe(isChinese);
  expect(t('cancel')).not.toBe('cancel');
});

test.each([
  [
    'en',
    1,
    /: 1 is needed/,
    /1 of the chosen styles takes .* Remove it\?/,
    /everything found \(1 style\)/,
  ],
  ['en', 2, /: 2 are needed/, /2 of the chosen styles take .* Remove them\?/, /\(2 styles\)/],
  [
    'es',
    1,
    /se necesita 1/,
    /1 modelo elegido está .* ¿Quitarlo\?/,
    /todo lo encontrado \(1 modelo\)/,
  ],
])('what is said in "%s" of %d agrees with the number', async (code, count, ...expected) => {
  await updateLanguage(code);
  const keys = ['smsNotEnough', 'confirmRemoveConflictingGoods', 'batchAllFound'] as const;
  for (const [index, key] of keys.entries()) expect(t(key, { count })).toMatch(expected[index]);
});

test.each([
  ['en', 'coupon|coupons', ['0 coupons', '1 coupon', '1.5 coupons', '1,001 coupons']],
  ['es', 'cupón|cupones', ['0 cupones', '1 cupón', '1.5 cupones', '1.001 cupones']],
  ['ru', 'купон|купона|купонов', ['0 купонов', '1 купон', '1.5 купона', '1\u00a0001 купон']],
  ['ru', 'уровня|уровней', ['0 уровней', '1 уровня', '1.5 уровней', '1\u00a0001 уровня']],
])('in "%s" a word goes by its number: %s', (language, forms, expected) => {
  const translator = new Translator(language, { given: `%{num} %{num:${forms}}` });
  const thousand = withMarks(marksOf(language), '1,001');
  const given = [0, 1, 1.5, thousand].map((num) => translator.t('given', { num }));
  expect(given).toEqual(expected);
});
