import { autorun } from 'mobx';
import { afterEach, expect, test } from 'vitest';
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
