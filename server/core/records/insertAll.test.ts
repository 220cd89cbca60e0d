/*
 * Checks that `insertAll` writes a list of rows completely and in order, from none at all to
 * lengths just below, at and above 100.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { closeTestShop, openTestShop } from '../../testShop';
import { insertAll, rows, transaction } from './db';

beforeAll(() => openTestShop());
afterAll(closeTestShop);

test.each([0, 1, 99, 100, 101, 250])('%i rows are inserted once each, in their order', (count) => {
  // Each length books under its own bill, 9000099 for 99 rows, so no case counts another's rows.
  const bill = 9_000_000 + count;
  const nums = Array.from({ length: count }, (_row, place) => place + 1);
  const columns = ['bill', 'what', 'a', 'b', 'c', 'd', 'num', 'proDate'];
  const day = '2026-12-24';
  transaction(() =>
    insertAll(
      'flow',
      columns,
      nums.map((num) => [bill, 'score', bill, 0, 0, 0, num, day]),
    ),
  );
  const found = rows<{ num: number }>('SELECT num FROM flow WHERE bill = ? ORDER BY id', bill);
  expect(found.map(({ num }) => num)).toEqual(nums);
});
