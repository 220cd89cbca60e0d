import '../../../core/saving/watchChanges';
import { expect, test } from 'vitest';
import { QrStore } from './QrStore';

const spec = (codeValue: number) => ({ codeValue, name: '', codeName: '' });
const open = (...codes: string[]) =>
  new QrStore(
    [spec(1), spec(2)],
    [spec(7), spec(8)],
    codes.map((barcode, index) => ({
      colorId: index < 2 ? 1 : 2,
      sizeId: 7 + (index % 2),
      barcode,
    })),
  );

test('scanned codes fill what is free, one after another, beginning where one types', () => {
  const store = open('a');
  store.takeScanned('b');
  store.takeScanned('c');
  store.select('1_7');
  store.takeScanned('d');
  store.takeScanned('e');
  expect(() => store.takeScanned('too many')).toThrow();
  expect(store.list.map(({ barcode }) => barcode)).toEqual(['d', 'b', 'c', 'e']);
});

test('a code that was typed stays when the next one is scanned', () => {
  const store = open();
  store.select('1_8');
  store.change('1_8', 'typed');
  store.leave();
  store.takeScanned('a');
  store.takeScanned('b');
  expect(store.list.map(({ barcode }) => barcode)).toEqual(['typed', 'a', 'b']);
});

test('a code at two places is refused, an emptied one is left out', () => {
  const store = open('a', 'b', 'c');
  store.change('1_8', ' a ');
  expect([...store.repeated]).toEqual(['a']);
  expect(() => store.confirm()).toThrow();
  store.change('1_8', '');
  expect(store.confirm()).toEqual([
    { colorId: 1, sizeId: 7, barcode: 'a' },
    { colorId: 2, sizeId: 7, barcode: 'c' },
  ]);
});

test('the same codes again are no change', () => {
  const store = open('a', 'b');
  store.change('1_8', 'x');
  expect(store.hasChanges).toBe(true);
  store.change('1_8', 'b');
  expect(store.hasChanges).toBe(false);
});
