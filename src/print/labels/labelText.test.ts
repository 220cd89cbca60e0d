import { expect, test } from 'vitest';
import { stores } from '../../core/stores';
import { TAG_FIELDS } from '../TagTemplate';
import { labelCounts, labelPictures } from './labelPictures';
import { labelText } from './labelText';
import { fieldsWithoutRoom, sampleLabel } from './sampleLabel';

test('margins below 0 keep every line on the label, and none over another', () => {
  const label = { texts: ['A1001', '很长的连衣裙名字', 'M', '衬衫'], barcode: '123456', count: 1 };
  const margins = { marginTop: -80, leftSize: -80, lineMarginBottom: -80 };
  const text = labelText(label, { width: 40, high: 30, ...margins });
  const places = [...text.matchAll(/^TEXT 24 0 (\S+) (\S+)/gm)].map(([, x, y]) => [x, y]);
  expect(places.slice(0, 4)).toEqual([
    ['0', '0'],
    ['72', '0'],
    ['276', '0'],
    ['0', '24'],
  ]);
});

test('of two kinds of labels it is known how many come out', () => {
  const size = { width: 40, high: 30 };
  const orders = [2, 5].map((count) => labelText({ texts: ['A1001'], count }, size));
  expect(labelCounts(orders.join(''))).toEqual([2, 5]);
});

const fieldsOf = (names: string[]) =>
  Object.fromEntries(
    TAG_FIELDS.map(({ name }) => [
      name,
      { print: names.includes(name) ? 1 : 0, prefix: `${name}:` } as const,
    ]),
  );
stores.commonStore = { priceScale: 2, curMoneySymbol: '¥' } as typeof stores.commonStore;

const standard = TAG_FIELDS.filter(({ isStandard }) => isStandard).map(({ name }) => name);

test.each([
  ['the smallest label has the price', standard, { width: 40, high: 20 }, []],
  [
    'all that a clothing tag must have fits',
    TAG_FIELDS.map(({ name }) => name),
    { width: 40, high: 30 },
    [],
  ],
  [
    'what is left out is named',
    TAG_FIELDS.map(({ name }) => name),
    { width: 30, high: 15 },
    'origin',
  ],
])('%s', (_reason, names, size, missing) => {
  const fields = fieldsOf(names);
  const left = fieldsWithoutRoom({ ...size, fields }).map(({ name }) => name);
  const commands = labelText(sampleLabel(fields), size);
  if (typeof missing === 'string') expect(left).toContain(missing);
  else {
    expect(left).toEqual(missing);
    expect(commands).toContain('￥1,299.00');
    expect(labelPictures(commands)[0]).toContain('1,299');
  }
});

test('a code whose bars would be too fine becomes a square one beside the texts', () => {
  const label = { texts: ['A1001'], barcode: 'LONG-LETTER-CODE-2026', count: 1 };
  expect(labelText(label, { width: 40, high: 20 })).toMatch(/BARCODE QR \d+ 12 M 2 U [34]/);
});

test('a long name gives way to colour, size and price, and English breaks between words', () => {
  const name =
    'Sleeveless camisole with a lace border and thin straps, washed cotton, for evenings by the sea';
  const texts = [`款号:A1001`, `名称:${name}`, '颜色:藏青', '尺码:M', '价格:￥129'];
  const values = texts.map((text) => text.replace(/^.+?:/, ''));
  const label = { texts, values, nameAt: 1, barcode: '12345678', codePrefix: 'No. ', count: 1 };
  const shownOn = (size: { width: number; high: number }) =>
    [...labelText(label, size).matchAll(/^TEXT \S+ 0 \S+ \S+ (.*)\r/gm)].map(([, text]) => text);
  const small = shownOn({ width: 30, high: 20 });
  expect(small).toEqual(expect.arrayContaining(['A1001', '藏青', 'M', '￥129', 'No. 12345678']));
  expect(small.join(' ')).toMatch(/Sleeveless.*…/);
  const whole = shownOn({ width: 80, high: 50 });
  expect(whole.join(' ')).toContain(name);
  const russian = { texts: ['Принтер работает'], count: 1 };
  expect(labelText(russian, { width: 40, high: 30 })).toMatch(/ работает\r/);
  for (const line of [...small, ...whole]) expect(line).toBe(line.trim());
});
