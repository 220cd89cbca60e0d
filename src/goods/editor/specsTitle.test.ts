import { afterEach, expect, test } from 'vitest';
import { CommonStore } from '../../core/CommonStore';
import { stores } from '../../core/stores';
import { updateLanguage } from '../../core/texts/i18n';
import { specsTitle } from './specsTitle';

afterEach(() => updateLanguage('zh-Hans-CN'));

test.each([
  ['zh-Hans-CN', '颜色尺码'],
  ['en', 'Colour/Size'],
])('colour and size are told apart in %s', async (language, title) => {
  await updateLanguage(language);
  stores.commonStore = new CommonStore();
  expect(specsTitle()).toBe(title);
});
