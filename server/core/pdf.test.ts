import { inflateSync } from 'node:zlib';
import { expect, test } from 'vitest';
import { toPdf } from './pdf';

/** The texts of a page as a reader copies them. */
function textsOf(pdf: Buffer) {
  const streams = pdf
    .toString('latin1')
    .split('stream\n')
    .filter((part) => part.endsWith('end'))
    .map((part) => inflateSync(Buffer.from(part.slice(0, -4), 'latin1')));
  const [font, letters, page] = streams.map((part) => part.toString('latin1'));
  const entries = [...letters.matchAll(/^<(\w{4})> <(\w+)>$/gm)].map(([, code, text]) => [
    code,
    Buffer.from(text, 'hex').swap16().toString('utf16le'),
  ]);
  const table = Object.fromEntries(entries);
  const texts = [...page.matchAll(/<(\w*)> Tj/g)].map(([, codes]) =>
    (codes.match(/.{4}/g) ?? []).map((code) => table[code]).join(''),
  );
  return { texts, font, size: pdf.length };
}

test('a list brings the letters that it shows, and leaves out what no letter is', () => {
  const columns = ['name', 'num'].map((field) => ({ field, title: field }));
  const rows = [
    { name: '𠂇野🎉 é', num: 3 },
    { name: 'A'.repeat(200), num: 69.5 },
  ];
  const { texts, font, size } = textsOf(toPdf({ title: '库存', columns, rows }));
  expect(texts.slice(0, 5)).toEqual(['库存', 'name', 'num', '𠂇野 é', '3']);
  expect(texts[5]).toMatch(/^A{20,}…$/);
  expect(
    ['glyf', 'head', 'hhea', 'hmtx', 'loca', 'maxp'].map((name) => font.includes(name)),
  ).toEqual(Array(6).fill(true));
  expect(size).toBeLessThan(20_000);
});
