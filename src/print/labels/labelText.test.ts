import { expect, test } from 'vitest';
import { labelText } from './labelText';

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
