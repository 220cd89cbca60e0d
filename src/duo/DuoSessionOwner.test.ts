/*
 * Checks how long an owner captured from a login keeps its standing. Being current depends on the
 * unit and the session, while being valid also requires that the login has not been ended through
 * an owner. The last test ties a request to the login by the session id it carries.
 */
import { expect, test } from 'vitest';
import {
  captureDuoRequestSessionOwner,
  captureDuoSessionOwner,
  invalidateDuoSessionOwner,
  isDuoSessionOwnerCurrent,
  isDuoSessionOwnerValid,
} from './DuoSessionOwner';

const loggedIn = () => ({
  userStore: { user: { sessionId: 's1' } as { sessionId: string } | null, sessionId: 's1' },
  commonStore: { unitId: 1, shopId: 11 },
});

type Root = ReturnType<typeof loggedIn>;

// Each pair gives current first, then valid. Changing the shop leaves both true, and only an end
// by the server separates them: the stores still hold the same login, yet it is over.
test.each<[string, (root: Root) => void, [isCurrent: boolean, isValid: boolean]]>([
  ['nothing happened', () => undefined, [true, true]],
  ['another shop', (root) => (root.commonStore.shopId = 12), [true, true]],
  ['another unit', (root) => (root.commonStore.unitId = 2), [false, false]],
  ['a new session', (root) => (root.userStore.sessionId = 's2'), [false, false]],
  [
    'logged out',
    (root) => Object.assign(root.userStore, { user: null, sessionId: '' }),
    [false, false],
  ],
  [
    'ended by the server',
    (root) => invalidateDuoSessionOwner(captureDuoSessionOwner(root), root),
    [true, false],
  ],
])('an owner after: %s', (_what, happens, [isCurrent, isValid]) => {
  const root = loggedIn();
  const owner = captureDuoSessionOwner(root);
  happens(root);
  expect(isDuoSessionOwnerCurrent(owner, root)).toBe(isCurrent);
  expect(isDuoSessionOwnerValid(owner, root)).toBe(isValid);
});

test('only the first who ends a login may act on it, and later captures know that it ended', () => {
  const root = loggedIn();
  // Both are captured before the login ends, like two requests that fail for the same session; the
  // second must learn that it came too late.
  const [first, second] = [captureDuoSessionOwner(root), captureDuoSessionOwner(root)];
  expect(invalidateDuoSessionOwner(first, root)).toBe(true);
  expect(invalidateDuoSessionOwner(second, root)).toBe(false);
  const later = captureDuoSessionOwner(root);
  // The later owner carries the up-to-date epoch, so its refusal below can't come from an outdated
  // one.
  expect(later?.epoch).toBe(later?.record.epoch);
  expect(isDuoSessionOwnerValid(later, root)).toBe(false);
});

test('a request belongs to the session whose id it carries', () => {
  const root = loggedIn();
  expect(captureDuoRequestSessionOwner(root, { sessionId: 's1' })).not.toBeNull();
  expect(captureDuoRequestSessionOwner(root, { sessionId: 'other' })).toBeNull();
  // After the logout the id s1 matches nothing any more, whereas a request without an id still
  // gets an owner.
  Object.assign(root.userStore, { user: null, sessionId: '' });
  expect(captureDuoRequestSessionOwner(root, { sessionId: 's1' })).toBeNull();
  expect(captureDuoRequestSessionOwner(root, {})).not.toBeNull();
});
