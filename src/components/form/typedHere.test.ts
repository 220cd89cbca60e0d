import { afterAll, expect, test } from 'vitest';
import { stores } from '../../core/stores';
import { COMMAS } from '../../core/texts/figureMarks';
import { shortFigure } from '../../core/texts/figureText';
import { updateLanguage } from '../../core/texts/i18n';
import { amountInField } from '../../core/texts/moneyText';
import { typedHere } from './typedHere';

const LANGUAGES = ['zh-Hans-CN', 'zh-Hant-TW', 'en', 'th', 'ja', 'es', 'ru', 'ka'];

/** What "1,250" and "1.250" say. */
const MEANT: Record<string, [comma: number, point: number]> = {
  point: [1250, 1.25],
  comma: [1.25, 1250],
  either: [1250, 1250], // readers and country differ, or there are no cents
};

/** By currency: for who reads Chinese, English, Thai or Japanese; Spanish; Russian or Georgian. */
const MONEY: [currency: string, decimals: number, others: string, es: string, ru: string][] = [
  ['CNY', 2, 'point', 'either', 'either'],
  ['USD', 2, 'point', 'either', 'either'],
  ['MXN', 2, 'point', 'point', 'either'],
  ['INR', 2, 'point', 'either', 'either'],
  ['ZAR', 2, 'point', 'either', 'either'],
  ['EUR', 2, 'either', 'comma', 'comma'],
  ['RUB', 2, 'either', 'comma', 'comma'],
  ['GEL', 2, 'either', 'comma', 'comma'],
  ['ARS', 0, 'either', 'either', 'either'],
  ['JPY', 0, 'either', 'either', 'either'],
];

const { commonStore } = stores;
afterAll(async () => {
  stores.commonStore = commonStore;
  await updateLanguage('zh-Hans-CN');
});

test.each(LANGUAGES)('an amount is what its writer means, also who reads %s', async (language) => {
  await updateLanguage(language);
  for (const [abbr, priceScale, others, es, ru] of MONEY) {
    stores.commonStore = { moneyUnitData: { abbr }, priceScale } as typeof commonStore;
    const said = { es, ru, ka: ru }[language] ?? others;
    const texts = ['1,250', '1.250', '1250', '1 250', '1,250.50', '1.250,50', '85,5', '85.5'];
    const meant = [...MEANT[said], 1250, 1250, 1250.5, 1250.5, 85.5, 85.5];
    const amounts = texts.map((text) => Number(typedHere(text)));
    expect({ abbr, amounts }).toEqual({ abbr, amounts: meant });
  }
});

test.each(LANGUAGES)(
  'a field that shows a number in %s is read as that number',
  async (language) => {
    await updateLanguage(language);
    const amounts = [
      0.05, 1.5, 8.5, 12.55, 999, 1000, 1250, 1250.5, 125_000, 99_999_999.99, -1250.5,
    ];
    const weights = [0.125, 1.125, 1.25, 12.255, 1250, -1.125];
    for (const [abbr, priceScale] of MONEY) {
      stores.commonStore = { moneyUnitData: { abbr }, priceScale } as typeof commonStore;
      const read = (text: string, isQuantity = false) =>
        Number(typedHere(text, { isQuantity, canBeNegative: true }));
      const money = amounts.map((amount) => read(shortFigure(amountInField(amount))));
      const weighed = weights.map((weight) => read(shortFigure(weight), true));
      expect({ abbr, money, weighed }).toEqual({ abbr, money: amounts, weighed: weights });
    }
  },
);

test.each([
  ['en', 'INR'],
  ['en', 'PKR'],
  ['zh-Hans-CN', 'INR'],
])('who reads %s writes a hundred thousand in pairs for %s', async (language, abbr) => {
  await updateLanguage(language);
  stores.commonStore = { moneyUnitData: { abbr }, priceScale: 2 } as typeof commonStore;
  const keys = ['1,25', '1,25,', '1,25,00', '1,25,000.5'].map((text) => typedHere(text));
  expect(keys).toEqual(['1.25', '125', '12500', '125000.5']);
});

test.each([
  ['es', 'EUR', '1.000', '1,000'],
  ['zh-Hans-CN', 'EUR', '1,000', '1.000'],
  ['zh-Hans-CN', 'KZT', '1,000', '1.000'],
  ['zh-Hans-CN', 'CNY', '1,000', '1.000'],
])(
  'who reads %s types a thousand pieces as pages have them: %s',
  async (language, abbr, ...texts) => {
    await updateLanguage(language);
    stores.commonStore = { moneyUnitData: { abbr }, priceScale: 2 } as typeof commonStore;
    expect(texts.map((text) => Number(typedHere(text, { isQuantity: true })))).toEqual([1000, 1]);
  },
);

/** Trade there is in English, or has the marks of it. */
const AS_IN_ENGLISH = ['BND', 'MUR', 'NAD', 'SCR', 'ZAR'];

test('each country that has a comma before cents is known', () => {
  const withComma = Intl.supportedValuesOf('currency').filter((currency) => {
    const country = currency.slice(0, 2);
    const { language } = new Intl.Locale(`und-${country}`).maximize();
    const isCountry = new Intl.DisplayNames('en', { type: 'region', fallback: 'none' }).of(country);
    const figure = new Intl.NumberFormat(`${language}-${country}`).format(1.5);
    return isCountry && figure.includes(',') && !AS_IN_ENGLISH.includes(currency);
  });
  expect(withComma.filter((currency) => !COMMAS.includes(currency))).toEqual([]);
});
