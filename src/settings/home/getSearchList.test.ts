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
  [
    'who names more of a page comes first',
    '打印小票用什么版本',
    ['printSetting', 'systemVersionUpdate'],
  ],
  ['a part of a word is no word', '打', []],
  ['blanks find nothing', '  ', []],
])('%s', (_what, typed, found) => {
  const titles = getSearchList(typed)?.map(({ data }) => data.title);
  expect(titles?.slice(0, found.length || 1)).toEqual(found);
});

test.each([
  ['security', ['accountSafe', 'securityCode']],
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

test('typed letters stand out wherever they are', () => {
  const [{ title }] = getSearchList('置打印') ?? [];
  expect(title.map(({ highLight }) => highLight)).toEqual([true, true, false, true]);
});

test('a clerk sees only what is his own', async () => {
  expect(offeredSettings().map(({ title }) => title)).toContain('printSetting');
  await openTestShopAs(demoLogins[2].account);
  const groups = new Set(offeredSettings().map(({ group }) => group));
  expect([...groups]).toEqual(['own', 'system']);
});
