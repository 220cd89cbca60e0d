import { expect, test } from 'vitest';
import { toPdf } from './pdf';
import { readPdf } from './readPdf';

test('a list brings the letters that it shows, and leaves out what no letter is', () => {
  const columns = ['name', 'num'].map((field) => ({ field, title: field }));
  const rows = [
    { name: '𠂇野🎉 é', num: 3 },
    { name: 'A'.repeat(200), num: 69.5 },
  ];
  const pdf = toPdf({ title: '库存', columns, rows });
  const { texts, font } = readPdf(pdf);
  expect(texts.slice(0, 5)).toEqual(['库存', 'name', 'num', '𠂇野 é', '3']);
  expect(texts[5]).toMatch(/^A{20,}…$/);
  expect(
    ['glyf', 'head', 'hhea', 'hmtx', 'loca', 'maxp'].map((name) => font.includes(name)),
  ).toEqual(Array(6).fill(true));
  expect(pdf.length).toBeLessThan(20_000);
});
