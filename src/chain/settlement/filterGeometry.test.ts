import { expect, test } from 'vitest';
import {
  getDuoChainCheckBalanceFilterGeometry as geometry,
  updateDuoChainFilterRowWidth,
} from './filterGeometry';

test.each([
  ['a wide pane', geometry(420, true), 'row', 180, 228, 82],
  ['one a little narrower', geometry(419, true), 'column', 419, 419, 201.5],
  ['larger texts', geometry(624, true, 2, 1.5), 'row', 270, 342, 127],
  ['larger texts in a narrower pane', geometry(623, true, 2, 1.5), 'column', 623, 623, 303.5],
  ['a phone', geometry(390, false), 'row', 390, 228, 187],
  ['nothing measured yet', geometry(0, true), 'column', '100%', '100%', 150],
  ['no number of items', geometry(390, false, Number.NaN, -1), 'row', 390, 228, 187],
])('%s', (_where, styles, direction, primary, date, item) => {
  expect(styles.rowStyle.flexDirection).toBe(direction);
  expect([styles.primaryStyle.width, styles.dateStyle.width]).toEqual([primary, date]);
  expect(styles.primaryItemStyle.maxWidth).toBe(item);
});

test.each([0, -3, Number.NaN])('a row that measures %s keeps its width', (measured) => {
  expect(updateDuoChainFilterRowWidth(390, measured)).toBe(390);
  expect(updateDuoChainFilterRowWidth(390, 412)).toBe(412);
});
