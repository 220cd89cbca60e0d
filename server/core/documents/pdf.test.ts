/*
 * Writes small tables with `toPdf` and reads their texts back with `readPdf`. These come in the
 * order of drawing: title, two column heads, then the cells, so `texts[3]` is the first cell.
 */
import { expect, test } from 'vitest';
import { sayingIn } from '../texts/say';
import { toPdf } from './pdf';
import { readPdf } from './readPdf';

const columns = ['name', 'num'].map((field) => ({ field, title: field }));

test('a list brings the letters that it shows, and a sign for what no font has', () => {
  const rows = [
    { name: '𠂇野🎉 é', num: 3 },
    { name: 'A'.repeat(200), num: 69.5 },
  ];
  const pdf = toPdf({ title: '库存', columns, rows });
  const { texts } = readPdf(pdf);
  expect(texts.slice(0, 5)).toEqual(['库存', 'name', 'num', '𠂇野□ é', '3']);
  // The second name is wider than its column, so it is cut and ends in an ellipsis.
  expect(texts[5]).toMatch(/^A{20,}…$/);
  // Holds only while the fonts' used letters are embedded, not whole fonts.
  expect(pdf.length).toBeLessThan(20_000);
});

test('its days are written as its reader does', () => {
  const rows = [{ name: '2027-01-02 12:43', num: 1 }];
  const list = { title: '2026-12-04 – 2027-01-02', columns, rows };
  const { texts } = readPdf(sayingIn('ka', () => toPdf(list)));
  expect([texts[0], texts[3]]).toEqual(['04.12.2026 – 02.01.2027', '02.01.2027 12:43']);
});

// A third value is given only where the paper shows something other than the name.
test.each([
  ['Thai names', 'ร้านเสื้อผ้า'],
  ['Georgian names', 'მაღაზია'],
  ['Korean names', '옷가게'],
  ['names of two lines', 'Anna\nLi', 'Anna Li'],
  ['amounts in rubles', '₽319.00', 'RUB 319.00'],
])('%s stand on paper', (_reason, name, written = name) => {
  const { texts } = readPdf(toPdf({ title: '客户', columns, rows: [{ name, num: 1 }] }));
  expect(texts[3]).toBe(written);
});
