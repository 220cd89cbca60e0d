/*
 * Runs applySelectedInsets on three styles and compares the flattened result, so that sums laid
 * over the style and the style itself read as one object.
 */
import { StyleSheet } from 'react-native';
import { expect, test } from 'vitest';
import { applySelectedInsets } from './applySelectedInsets';

const insets = { top: 24, bottom: 20 };

test.each([
  [{ paddingVertical: 8 }, 'padding', { paddingVertical: 8, paddingTop: 32, paddingBottom: 28 }],
  [{ margin: 10 }, 'margin', { margin: 10, marginTop: 34, marginBottom: 30 }],
  [{ padding: '5%' }, 'padding', { padding: '5%' }],
] as const)('%j with insets as %s', (style, mode, expected) => {
  // The second 'top' doesn't add 24 twice, as each sum starts from the style; 'left' has no inset
  // and is skipped.
  const result = applySelectedInsets(style, insets, ['top', 'bottom', 'top', 'left'], mode);
  expect(StyleSheet.flatten(result)).toEqual(expected);
});
