import { expect, test } from 'vitest';
import { escaped, markupOf } from '../../../src/print/paper/markup';
import { currenciesIn, currencyIn } from './currencyIn';
import { LANGUAGES } from './say';

test.each([
  ['zh-cn', 'CNY', '元', '¥', 2, 10],
  ['zh', 'IDR', '印尼盾', 'Rp', 0, 20_000],
  ['zh-cn', 'KHR', '瑞尔', '៛', 0, 5000],
  ['zh-cn', 'VND', '越南盾', '₫', 0, 50_000],
  ['zh-tw', 'TWD', '新台幣', 'NT$', 0, 50],
  ['zh-tw', 'HKD', '港幣', 'HK$', 2, 10],
  ['ja', 'JPY', '円', '¥', 0, 200],
  ['th', 'THB', 'บาท', '฿', 2, 50],
  ['ru', 'KZT', '₸', '₸', 0, 500],
  ['ru-RU,ru;q=0.9', 'RUB', '₽', '₽', 2, 100],
  ['en', 'GBP', 'GBP', '£', 2, 10],
  ['es', 'MXN', 'MXN', '$', 2, 20],
  ['en', 'KRW', 'KRW', '₩', 0, 2000],
])(
  'who reads %s pays with %s as people do there',
  (language, abbr, unit, symbol, decimals, small) => {
    expect(currencyIn(language, abbr)).toMatchObject({ unit, symbol, decimals, small });
  },
);

test.each(LANGUAGES)(
  'each currency has its name in %s, and a sign that any paper can bear',
  (language) => {
    const currencies = currenciesIn(language);
    expect(currencies.length).toBeGreaterThan(150);
    const isForeign = language.startsWith('zh') || language === 'ja' ? /(?!)/ : /\p{Script=Han}/u;
    for (const { abbr, name, unit, symbol } of currencies) {
      expect(name + unit, abbr).not.toMatch(isForeign);
      const paper = markupOf({ language: 'EN', width: 32, pause: 0 }, [escaped(symbol)]);
      expect(paper, abbr).not.toContain('□');
      if (abbr !== 'CNY' && abbr !== 'JPY') expect(symbol, abbr).not.toBe('¥');
    }
  },
);
