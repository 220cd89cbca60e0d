import { expect, test } from 'vitest';
import { getBillHistoryContentKey } from './getBillHistoryContentKey';

test('a store keeps its key, another one gets the next', () => {
  const [sales, purchases] = [{}, () => {}];
  expect([sales, purchases, sales].map(getBillHistoryContentKey)).toEqual([
    'bill-history-content-1',
    'bill-history-content-2',
    'bill-history-content-1',
  ]);
  for (const nobody of [undefined, null, 7, 'store']) {
    expect(getBillHistoryContentKey(nobody)).toBe('bill-history-content-unbound');
  }
});
