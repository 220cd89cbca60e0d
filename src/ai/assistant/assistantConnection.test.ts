/*
 * Checks the connection helpers and the step labels against real stores rather than mocks. Fresh
 * stores and a login before each test give connParams a known user, while the refreshed session id
 * and the business line live in modules and outlast a test. That is why the order of calls within
 * a test matters.
 */
import { beforeEach, expect, test } from 'vitest';
import { CommonStore } from '../../core/CommonStore';
import { stores } from '../../core/stores';
import { sdnSvc } from '../../net/sdnSvc';
import { UserStore } from '../../net/UserStore';
import {
  applyRefreshedSessionId,
  clearRefreshedSessionId,
  connParams,
  hasConnParams,
  isValidConversationId,
  newConversationId,
  toQuery,
} from './assistantConnection';
import { normalizeAgentStepLabel } from './normalizeAgentStepLabel';

const logIn = (sessionId: string) =>
  stores.userStore.saveUser({ sessionId, uniCode: 'QL1', mobile: '138' } as never);

// The login is awaited so that a test starts with session "own" already in place.
beforeEach(async () => {
  stores.commonStore = new CommonStore();
  stores.userStore = new UserStore();
  await logIn('own');
});

test('a session id that the gateway gave holds for that login only', async () => {
  applyRefreshedSessionId('');
  expect(connParams()).toMatchObject({ sessionId: 'own', sn: 'QL1', up: '138' });
  applyRefreshedSessionId('newer');
  expect(connParams().sessionId).toBe('newer');
  // The id "newer" was tied to login "own", so with login "next" it no longer matches and the
  // login's own id comes back.
  await logIn('next');
  expect(connParams().sessionId).toBe('next');
  applyRefreshedSessionId('newest');
  clearRefreshedSessionId();
  expect(connParams().sessionId).toBe('next');
});

test('without a line to the business server there is nobody to talk to', () => {
  // Must be asked before the line is set, as beforeEach doesn't reset sdnSvc.
  expect(hasConnParams()).toBe(false);
  sdnSvc.setLinesByCode([{ domain: 'http://shop.test/' }], 'base');
  expect(hasConnParams()).toBe(true);
});

test('only what is given stands in an address', () => {
  // Zero and false are kept, since only undefined, null and the empty string are dropped.
  expect(toQuery({ a: 0, b: '', c: null, d: 'x y', e: undefined, f: false })).toBe(
    'a=0&d=x%20y&f=false',
  );
});

test.each([
  ['a'.repeat(32), true],
  ['a'.repeat(33), false],
  ['', false],
  ['a.b', false],
  [newConversationId(), true],
])('the name “%s” of a conversation is valid: %s', (id, isValid) => {
  expect(isValidConversationId(id)).toBe(isValid);
});

// Text in the data wins over the step's name, whether it comes as an object, as JSON or bare; JSON
// without a text falls back to the step.
test.each([
  [{ step: 'querying', data: { text: ' 查询 ' } }, '查询'],
  [{ step: 'querying', data: '{"text":"查库存"}' }, '查库存'],
  [{ step: 'querying', data: '{"rows":3}' }, '查询业务数据'],
  [{ step: 'querying', data: '[1]' }, '查询业务数据'],
  [{ step: 'querying', data: ' 正在查 ' }, '正在查'],
  [{ step: ' understanding ' }, '理解问题'],
  [{ step: 'weighing' }, 'weighing'],
  [{ data: 5 }, ''],
])('the step %o reads “%s”', (event, label) => {
  expect(normalizeAgentStepLabel(event)).toBe(label);
});
