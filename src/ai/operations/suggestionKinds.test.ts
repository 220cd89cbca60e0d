/*
 * Pins the number of kinds, two examples of the way from kind to head, and both forms of one icon,
 * so a kind that is added or dropped fails here until the count is changed.
 */
import { expect, test } from 'vitest';
import { GradientColors, SolidColors } from '../../components/theme/ThemeKit';
import { headOf, suggestionKinds } from './suggestionKinds';
import { suggestionIcon } from './suggestionLook';

test('each of the assistant’s suggestions stands under one head, which gives it its look', () => {
  expect(suggestionKinds).toHaveLength(13);
  expect(headOf('businessReport')).toBe('BUSINESS_REPORT');
  expect(headOf('moveSpu')).toBe('SPU');
  const { red } = SolidColors;
  // `churnCust` stands under CUST, whose colour is `red`; the pale form appends 1A to it, an alpha
  // of 26/255 or about a tenth.
  expect(suggestionIcon('churnCust', false)).toMatchObject({
    name: expect.any(String),
    color: red,
    backgroundColor: `${red}1A`,
    viewSize: 48,
    size: 24,
    radius: 8,
  });
  expect(suggestionIcon('churnCust', true)).toMatchObject({
    color: '#FFF',
    backgroundColor: GradientColors.red,
    viewSize: 32,
    size: 20,
    radius: 16,
  });
});
