import { expect, test } from 'vitest';
import { getGlobalModalWidth, getModalWidthWithSideMargins } from './modalSize';

test.each([
  [700, 480],
  [601, 480],
  [600, 480],
  [500, 400],
])('a dialog in a window %i wide is %i wide', (windowWidth, expected) => {
  expect(getGlobalModalWidth(windowWidth)).toBe(expected);
});

test.each([
  [1000, 300, 400],
  [300, 200, 0],
])('in a pane %i wide with margins of %i it is %i wide', (width, margin, expected) => {
  expect(getModalWidthWithSideMargins(width, margin)).toBe(expected);
});
