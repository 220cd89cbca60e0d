/*
 * Checks by the order of the names in `siblings` that a reopened sheet counts as the newest, and
 * that hiding an unknown name or hiding with none open does nothing.
 */
import { expect, test, vi } from 'vitest';
import { ModalManager } from './ModalManager';

// It follows a phone's keyboard, and there is none here.
vi.mock('react-native-keyboard-controller', () => ({ KeyboardStickyView: () => null }));

test('of several sheets the newest closes first, and one of a name is open', () => {
  const sheets = ModalManager.shared();
  for (const key of ['a', 'b', 'a']) sheets.show(null as never, { key, position: 'bottom' });
  expect([...sheets.siblings.keys()]).toEqual(['b', 'a']);
  sheets.hide('c');
  sheets.hide();
  expect([...sheets.siblings.keys()]).toEqual(['b']);
  sheets.hide();
  sheets.hide();
  expect(sheets.siblings.size).toBe(0);
});
