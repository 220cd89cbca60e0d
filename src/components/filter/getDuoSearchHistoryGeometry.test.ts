/*
 * Checks on which side of its field the search list is placed, how high it may grow, and when it
 * gets no place.
 */
import { expect, test } from 'vitest';
import { getDuoSearchHistoryGeometry } from './getDuoSearchHistoryGeometry';

const WINDOW = 800;
const bounds = { left: 0, top: 0, right: 400, bottom: WINDOW };
const field = (y: number) => ({ x: 10, y, width: 300, height: 40 });

// For the field at 700, 800 - 740 - 5 leaves 55 below, too little, so the list goes above with 700
// - 5 = 695. Its `bottom` counts from the window's lower edge: 800 - 700 + 5 = 105.
test.each([
  ['below the field', field(60), bounds, { top: 105, maxHeight: 695 }],
  ['below, though more room is above', field(600), bounds, { top: 645, maxHeight: 155 }],
  ['above, where nothing fits below', field(700), bounds, { bottom: 105, maxHeight: 695 }],
  ['nowhere, where both are too small', field(80), { ...bounds, bottom: 200 }, undefined],
  ['nowhere, when the field has gone', field(-10), bounds, undefined],
  [
    'within a narrow pane',
    field(60),
    { ...bounds, left: 50, right: 250 },
    { left: 50, width: 200 },
  ],
])('the searches stand %s', (_where, frame, room, place) => {
  const found = getDuoSearchHistoryGeometry(frame, room, WINDOW);
  if (place) expect(found).toMatchObject(place);
  else expect(found).toBeUndefined();
});
