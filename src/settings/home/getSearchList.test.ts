import { beforeAll, expect, test } from 'vitest';
import { demoLogins } from '../../../server/demo/seed';
import { openTestShop, openTestShopAs } from '../../bill/testShop';
import { applyLanguage } from '../../login/launch/applyLanguage';
import { offeredSettings } from '../openSetting';
import { getSearchList } from './getSearchList';

beforeAll(async () => {
  await openTestShop();
});

test.each([
  ['a word among others is enough', '怎么换打印机', ['printSetting']],
  ['who names more of a page comes first', '打印小票用什么版本', ['printSetting', 'aboutUs']],
  ['a word that was only begun finds its page', '打', ['printSetting']],
  ['a preference of the device is found by its own words', '提示音', ['openScanVoiceRemind']],
  ['blanks find nothing', '  ', []],
])('%s', (_what, typed, found) => {
  const titles = getSearchList(typed)?.map(({ data }) => data.title);
  expect(titles?.slice(0, found.length || 1)).toEqual(found);
});

test.each([
  ['security', ['accountSafe', 'securityCode']],
  ['barc', ['barcodeGeneration', 'smartScanner']],
  ['staff', ['salesPerformanceSet', 'sellerDailyReport', 'funcSharedSale']],
])('in English “%s” finds the pages that are about it', async (typed, found) => {
  await applyLanguage('en');
  const titles = getSearchList(typed)?.map(({ data }) => data.title);
  await applyLanguage('zh-cn');
  expect(titles).toEqual(expect.arrayContaining(found));
});

test('nothing typed is no search', () => {
  expect(getSearchList('')).toBeNull();
});

test.each(['打印', '怎么打印小票'])('of what was typed, a word stands out: %s', (typed) => {
  const [{ title }] = getSearchList(typed) ?? [];
  expect(title).toEqual([
    { value: '打印', highLight: true },
    { value: '设置', highLight: false },
  ]);
});

test('a clerk sees only what is his own', async () => {
  expect(offeredSettings().map(({ title }) => title)).toContain('printSetting');
  await openTestShopAs(demoLogins[2].account);
  const groups = new Set(offeredSettings().map(({ group, screenTitle }) => group ?? screenTitle));
  expect([...groups]).toEqual(['own', 'system', 'localPreferences']);
});
