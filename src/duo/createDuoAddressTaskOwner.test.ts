/*
 * Checks that a task hands its result on and closes its page once, and that a task given up or
 * left without its page only runs its cleanups. Each test begins a task on a fake page, registers
 * a cleanup through own and then calls finish.
 */
import { expect, test, vi } from 'vitest';
import { createDuoAddressTaskOwner } from './createDuoAddressTaskOwner';

function openPage() {
  // valid reads isThere at each call, so a test can take the page away in the middle of a task.
  const activity = { isThere: true, valid: () => activity.isThere };
  const close = vi.fn();
  return { activity, close, owner: createDuoAddressTaskOwner({ activity, close }) };
}

test('what is saved is handed on and closes its page once, although the receiver moves on', () => {
  const { activity, close, owner } = openPage();
  const stopLoading = vi.fn();
  const task = owner.begin();
  task?.own(stopLoading);
  // A second press while the first save is on its way.
  expect(owner.begin()).toBeNull();
  // The page becomes invalid while finish is running. close must still follow, as validity is
  // checked before the receiver is called.
  const receive = vi.fn(() => {
    activity.isThere = false;
  });
  expect(task?.finish(receive, '解放街 8 号')).toBe(true);
  expect(receive).toHaveBeenCalledExactlyOnceWith('解放街 8 号');
  expect(task?.finish(receive)).toBe(false);
  expect([close, stopLoading].map(({ mock }) => mock.calls.length)).toEqual([1, 1]);
});

test.each([
  [
    'its page has gone',
    ({ activity }: ReturnType<typeof openPage>) => {
      activity.isThere = false;
    },
  ],
  ['it was given up', ({ owner }: ReturnType<typeof openPage>) => owner.dispose()],
])('a save that ends when %s changes nothing', (_when, leave) => {
  const page = openPage();
  const stopLoading = vi.fn();
  const task = page.owner.begin();
  task?.own(stopLoading);
  leave(page);
  const receive = vi.fn();
  expect(task?.finish(receive)).toBe(false);
  expect(receive).not.toHaveBeenCalled();
  expect(page.close).not.toHaveBeenCalled();
  // After dispose the cleanup has already run; where the page has gone, it is finish that runs it,
  // through isCurrent.
  expect(stopLoading).toHaveBeenCalledOnce();
});
