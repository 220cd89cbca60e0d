/*
 * Checks when a list is refused a change because a record opened from it has unsaved edits. It
 * fakes a nested navigation state, registers an editor page in it and switches that page's changes
 * on.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { Toast } from '../components/popup/Toast';
import { navigationRef } from '../navigation/navigationRef';
import { refuseWhileEditedBeside, registerUnsavedPage } from './DuoContextDraft';

const toast = vi.spyOn(Toast, 'show').mockReturnValue();

afterEach(() => {
  navigationRef.current = null;
});

test('a list changes nothing by itself while one of its records is edited beside it', () => {
  // The order counts: units lies directly beneath editor, while search was opened after it.
  const routes = ['home', 'units', 'editor', 'search'].map((key) => ({ key }));
  const root = { routes: [{ state: { routes: [{ state: { routes } }] } }] };
  navigationRef.current = { getRootState: () => root } as never;
  let isChanged = false;
  const route = { key: 'editor', name: 'UnitEditScreen' };
  const end = registerUnsavedPage({ route, hasChanges: () => isChanged });

  expect(refuseWhileEditedBeside('units')).toBe(false);
  isChanged = true;
  expect(refuseWhileEditedBeside('units')).toBe(true);
  expect(toast).toHaveBeenCalledExactlyOnceWith('请先完成或取消当前单位编辑');
  // Opened later, or elsewhere: not where the record came from.
  expect(refuseWhileEditedBeside('search')).toBe(false);
  expect(refuseWhileEditedBeside('of another stack')).toBe(false);
  // Unregistering lifts the refusal, although isChanged is still true.
  end();
  expect(refuseWhileEditedBeside('units')).toBe(false);
});
