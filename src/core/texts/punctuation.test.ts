import { afterEach, expect, test } from 'vitest';
import { couponsText } from './couponsText';
import { i18n, t, updateLanguage } from './i18n';
import { asked, bracketed, captioned, counted, listed, spaced } from './punctuation';
import { inUnits } from './unitText';

const before = i18n.locale;
afterEach(() => updateLanguage(before));

test.each([
  [
    'zh-Hans-CN',
    ['3件', '门店：一店', '现金（默认）', '红、蓝', '1款', '微信(均分):100', '删除？'],
  ],
  [
    'en',
    [
      '3 pcs',
      'Shop: Central',
      'Cash (default)',
      'red, blue',
      '1 style',
      'WeChat (equally): 100',
      'Delete?',
    ],
  ],
])('marks and blanks of %s', async (locale, written) => {
  await updateLanguage(locale);
  const isChinese = locale !== 'en';
  const say = (chinese: string, english: string) => (isChinese ? chinese : english);
  expect([
    spaced(3, say('件', 'pcs')),
    captioned(say('门店', 'Shop'), say('一店', 'Central')),
    say('现金', 'Cash') + bracketed(say('默认', 'default')),
    listed([say('红', 'red'), say('蓝', 'blue')]),
    t('goodsCount', { count: 1 }),
    captioned(say('微信', 'WeChat') + counted(say('均分', 'equally')), 100, ':'),
    asked(say('删除', 'Delete')),
  ]).toEqual(written);
});

test('a list in Japanese has its own mark, whichever Chinese has there', async () => {
  await updateLanguage('ja');
  expect(listed(['紺', 'XL'], '，')).toBe('紺、XL');
});

test.each([
  ['zh-Hans-CN', '1张 3张'],
  ['en', '1 coupon 3 coupons'],
  ['ru', '1 шт. 3 шт.'],
])('coupons are counted in %s', async (locale, written) => {
  await updateLanguage(locale);
  expect([1, 3].map(couponsText).join(' ')).toBe(written);
});

test.each([
  ['en', 'pc', ['1 pc', '24 pcs', '0 pcs']],
  ['en', 'pcs', ['1 pc', '24 pcs', '0 pcs']],
  ['en', 'pair', ['1 pair', '24 pair', '0 pair']],
  ['es', 'ud.', ['1 ud.', '24 uds.', '0 uds.']],
  ['zh-Hans-CN', '件', ['1件', '24件', '0件']],
])('in %s, so many of the unit "%s"', async (locale, unit, written) => {
  await updateLanguage(locale);
  expect([1, 24, 0].map((num) => inUnits(num, unit))).toEqual(written);
});
