import { expect, test } from 'vitest';
import { stores } from '../stores';
import { exampleText } from './exampleText';
import { marksOf, withMarks, withSymbol } from './figureMarks';
import { figureText, percentText } from './figureText';
import { updateLanguage } from './i18n';
import { pluralForm } from './pluralForm';
import { writtenDay, writtenDayOfYear, writtenDays, writtenMonth } from './writtenDay';

test.each([
  ['en', '12,345', '1,688.40', '12.5%'],
  ['ja', '12,345', '1,688.40', '12.5%'],
  ['es', '12.345', '1.688,40', '12,5%'],
  ['ru', '12\u00a0345', '1\u00a0688,40', '12,5%'],
  ['ka', '12\u00a0345', '1\u00a0688,40', '12,5%'],
])('a figure in %s has the marks that its readers know', async (language, whole, broken, share) => {
  await updateLanguage(language);
  expect([12_345, 1688.4].map(figureText)).toEqual([whole, broken]);
  expect(percentText(12.5)).toBe(share);
});

test.each([
  ['es', 'MXN', '$', '$1,234,567.50'],
  ['es', 'ARS', '$', '$1.234.567,50'],
  ['es', 'EUR', '€', '1.234.567,50\u00a0€'],
  ['en', 'INR', '₹', '₹12,34,567.50'],
  ['en', 'ZAR', 'R', 'R\u00a01,234,567.50'],
  // What the application doesn't speak is said in English, also to a customer's phone.
  ['ar-EG,ar;q=0.9', 'EGP', '£', '£1,234,567.50'],
  ['ru', 'KZT', '₸', '1\u00a0234\u00a0567,50\u00a0₸'],
])('who reads %s sees %s as people there write it', (language, currency, symbol, amount) => {
  const marks = marksOf(language, currency);
  expect(withSymbol(marks, symbol, withMarks(marks, '1,234,567.50'))).toBe(amount);
});

test('an example within a text has the marks of the shop', async () => {
  const { commonStore } = stores;
  await updateLanguage('es');
  const told = ['MXN', 'EUR'].map((abbr) => {
    stores.commonStore = { moneyUnitData: { abbr } } as typeof commonStore;
    return exampleText('roundToFiveCentsNote');
  });
  stores.commonStore = commonStore;
  expect(told).toEqual(['99.98 → 100.00; 99.92 → 99.90', '99,98 → 100,00; 99,92 → 99,90']);
});

test.each([
  ['zh-Hans-CN', '2026-12-30', '2026-12', '2026-12-30 ~ 2027-01-23'],
  ['en', '30 Dec 2026', 'Dec 2026', '30 Dec 2026 – 23 Jan 2027'],
  ['es', '30 dic 2026', 'dic 2026', '30 dic 2026 – 23 ene 2027'],
  ['ka', '30.12.2026', '12.2026', '30.12.2026 – 23.01.2027'],
  ['th', '30 ธ.ค. 2026', 'ธ.ค. 2026', '30 ธ.ค. 2026 – 23 ม.ค. 2027'],
])('a day in %s is written as its readers do', async (language, day, month, days) => {
  await updateLanguage(language);
  expect(writtenDay('2026-12-30 12:43:00')).toBe(day);
  expect(['2026-12-30', '2026-12'].map(writtenMonth)).toEqual([month, month]);
  expect(writtenDays('2026-12-30', '2027-01-23')).toBe(days);
  expect(writtenDays('2026-12-30', '2026-12-30')).toBe(day);
});

test.each([
  ['zh-Hans-CN', '2027-01-02', '01-02'],
  ['en', '2 Jan 2027', '2 Jan'],
  ['ka', '02.01.2027', '02.01'],
])('in %s nobody takes 2 January for the first of February', async (language, day, short) => {
  await updateLanguage(language);
  expect(writtenDay('2027-01-02')).toBe(day);
  expect(['2027-01-02 12:43', '01-02'].map(writtenDayOfYear)).toEqual([short, short]);
  expect(writtenDayOfYear('09:00')).toBe('09:00');
});

test('a noun goes by a number whose thousands stand apart', () => {
  expect(pluralForm('купон|купона|купонов', '1\u00a0002', 'ru')).toBe('купона');
  expect(pluralForm('купон|купона|купонов', '1,5', 'ru')).toBe('купона');
});
