import { autorun } from 'mobx';
import { expect, test } from 'vitest';
import { Ticked } from './Ticked';

interface Row {
  id: number;
  isTaken?: boolean;
}

const [first, second, third, taken]: Row[] = [
  { id: 1 },
  { id: 2 },
  { id: 3 },
  { id: 4, isTaken: true },
];
const create = () =>
  new Ticked<Row>(
    ({ id }) => id,
    ({ isTaken }) => !isTaken,
  );

test('what earlier searches found stays ticked, whatever is done to the rows on show', () => {
  const ticked = create();
  ticked.toggle(first);
  ticked.toggleAll([second, third]);
  expect(ticked.keys).toEqual(['1', '2', '3']);
  ticked.toggle(third);
  expect(ticked.hasAll([second, third])).toBe(false);
  ticked.toggleAll([second, third]);
  ticked.toggleAll([second, third]);
  expect(ticked.rows).toEqual([first]);
  expect(ticked.hasAll([])).toBe(false);
});

test('what can’t be ticked never is, and doesn’t keep the others from being all', () => {
  const ticked = create();
  ticked.toggle(taken);
  expect(ticked.hasAll([taken])).toBe(false);
  ticked.toggleAll([first, taken]);
  expect(ticked.keys).toEqual(['1']);
  expect(ticked.hasAll([first, taken])).toBe(true);
  ticked.setAllMatching(true);
  expect([first, taken].map((row) => ticked.has(row))).toEqual([true, false]);
});

test('all that match are more than the loaded ones, less those taken out again', () => {
  const ticked = create();
  ticked.toggle(first);
  ticked.setAllMatching(true);
  for (const row of [second, third, third]) ticked.toggle(row);
  expect([first, second, third].map((row) => ticked.has(row))).toEqual([true, false, true]);
  expect([ticked.takenOut, ticked.keys, ticked.size]).toEqual([['2'], [], 0]);
  expect(ticked.count([first, second], 50)).toBe(49);
  // Another search may not find him at all.
  expect(ticked.count([first], 20)).toBe(20);

  ticked.setAllMatching(false);
  expect(ticked.keys).toEqual(['1']);
  ticked.setAllMatching(true);
  expect(ticked.takenOut).toEqual([]);
  ticked.toggleAll([first, second]);
  expect([ticked.isAllMatching, ticked.count([first], 50)]).toEqual([false, 2]);

  ticked.toggleEverything([first]);
  expect(ticked.isEverything).toBe(true);
  ticked.toggle(first);
  ticked.toggleEverything([first]);
  expect(ticked.isEverything).toBe(true);
  ticked.toggleEverything([first]);
  expect([ticked.isAllMatching, ticked.count([first], 50)]).toEqual([false, 0]);
  // The answer didn't come, and the total is still that of an earlier search.
  ticked.toggleEverything([]);
  expect(ticked.count([], 50)).toBe(0);
});

test('a tick draws one row again', () => {
  const ticked = create();
  const drawn: number[] = [];
  const stop = [first, second].map((row) =>
    autorun(() => {
      ticked.has(row);
      drawn.push(row.id);
    }),
  );
  drawn.length = 0;
  ticked.toggle(second);
  expect(drawn).toEqual([2]);
  for (const end of stop) end();
});

test('a record that changed meanwhile is the new one, without being ticked by that', () => {
  const ticked = create();
  ticked.toggle(first);
  const newer = { ...first };
  ticked.renew(newer);
  ticked.renew(second);
  expect(ticked.rows).toEqual([newer]);
  expect(ticked.rows[0]).toBe(newer);
});
