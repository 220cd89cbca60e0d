/*
 * Checks that leaving a page counts as forced when the account has changed or the login is in
 * front at some depth, and not when the login lies beneath.
 */
import { expect, test } from 'vitest';
import { isDuoForcedAuthExit } from './isDuoForcedAuthExit';

/**
 * index names the route in front: stack(1, login, page) has page in front.
 */
const stack = (index: number, ...routes: { name: string; state?: object }[]) => ({ index, routes });
const login = { name: 'AuthStack' };
const page = { name: 'ClearDataSelectionScreen' };

test.each([
  ['another account', stack(0, page), false, true],
  ['the login in front', stack(1, page, login), true, true],
  ['the login deep within', stack(0, { name: 'Main', state: stack(0, login) }), true, true],
  ['a login beneath', stack(1, login, page), true, false],
  ['no state yet', undefined, true, false],
])('%s', (_case, state, accountCurrent, isForced) => {
  expect(isDuoForcedAuthExit(state, accountCurrent)).toBe(isForced);
});
