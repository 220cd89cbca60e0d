/*
 * Runs the language choice on stubbed device lists and checks the translator's locale: the first
 * known language wins, a script in a Chinese tag outweighs the region, and an empty list gives
 * simplified Chinese.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { i18n } from '../../core/texts/i18n';
import { applyDeviceLanguage } from './applyDeviceLanguage';

afterEach(() => vi.unstubAllGlobals());

test.each([
  [['en-GB', 'zh-CN'], 'en'],
  [['de-DE', 'th'], 'th'],
  [['zh-TW'], 'zh-Hant-CN'],
  [['zh-Hans-SG'], 'zh-Hans-CN'],
  [['zh-Hans-HK'], 'zh-Hans-CN'],
  [['zh-HK'], 'zh-Hant-CN'],
  [['de-DE'], 'en'],
  [[], 'zh-Hans-CN'],
])('who reads %j reads the login in %s', async (languages, locale) => {
  vi.stubGlobal('navigator', { languages });
  await applyDeviceLanguage();
  expect(i18n.locale).toBe(locale);
});
