/*
 * Runs the client's request, message and link code against a test shop whose records are put in
 * with the server's own insert. What the client answers is read back from those records, so both
 * sides are tested together. The link cases go as far as the navigation call, which is spied on.
 * The stored time of the last message fetch would outlive a test, so it is removed before each
 * one.
 */
import { afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { insert, records, update } from '../../../server/core/records/record';
import { openTestShop } from '../../bill/testShop';
import { AppStorage } from '../../core/AppStorage';
import { stores } from '../../core/stores';
import { navigationRef } from '../../navigation/navigationRef';
import { routeRegistry } from '../../navigation/routeRegistry';
import { findMessage } from './messages/findMessage';
import { openMessageLink } from './messages/openMessageLink';
import { fetchReportRequest, ReportRequestStore } from './reports/ReportRequestStore';

const BOSS = { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' };

beforeAll(() => openTestShop());
beforeEach(() => AppStorage.remove({ key: 'lastFetchTimeKey' }));
afterEach(() => vi.useRealTimers());

test('the owner allows the ticked shops and refuses the others, once', async () => {
  const chain = { chainName: '总部', chainUniCode: 'C1' };
  const { id } = insert('reportRequest', { ...chain, shopIds: [11, 12, 13] }, BOSS);
  const request = await fetchReportRequest();
  // Shop 13 comes back without a name, yet its row is kept, so that it gets an answer too.
  expect(request?.rows.map(({ shopName }) => shopName)).toEqual([
    '人民路店',
    '万象城店',
    undefined,
  ]);
  const store = new ReportRequestStore(request as never);
  expect(store.ticked.size).toBe(3);
  // All three shops start ticked, so this toggle unticks shop 12 and leaves 11 and 13 to be
  // allowed.
  store.ticked.toggle(store.request.rows[1]);
  await store.fetchReports();
  expect(store.reports).not.toHaveLength(0);
  await store.resolveRequest();
  expect(records('reportRequest', { id }, BOSS)[0]).toMatchObject({ flag: 0, allowed: [11, 13] });
  expect(await fetchReportRequest()).toBe(undefined);
  // The answer to the first try was lost.
  await store.rejectRequest();
  // The second answer still reaches the request, though its flag is 0 by now, and replaces the
  // allowed shops 11 and 13 with none.
  expect(records('reportRequest', { id }, BOSS)[0].allowed).toEqual([]);
});

test('a message comes as often as it says, and the server is asked once an hour', async () => {
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() });
  // One hour is 3,600,000 ms; the extra millisecond steps just past the limit.
  const later = (hours: number) => vi.setSystemTime(Date.now() + hours * 3_600_001);
  expect(await findMessage()).toBe(null);
  const message = { msgType: 2, msg: { mainTitle: '新课上线' }, alertRules: { alertType: 3 } };
  insert('popupMessage', { ...message, msgType: 9 }, BOSS);
  const { id } = insert('popupMessage', message, BOSS);
  // Undefined means that the hour is not over and nothing was asked; null, as above, means that
  // there was no message to show.
  expect(await findMessage()).toBe(undefined);
  later(1);
  expect(await findMessage()).toMatchObject({ id, msg: { mainTitle: '新课上线' } });
  // The clock was ahead, and is put right.
  later(-48);
  expect(await findMessage()).toMatchObject({ id });
  later(1);
  update('popupMessage', id, { effectiveDateEnd: '2020-01-01 00:00:00' }, BOSS);
  expect(await findMessage()).toBe(null);
});

test.each([
  ['an own page', { linkType: 2, linkUrl: 'http://localhost:4000/web/news' }, ['WebScreen', false]],
  ['a page elsewhere', { linkType: 2, linkUrl: 'https://shop.test/a#b' }, ['WebScreen', true]],
  ['a screen', { linkType: 1, screenName: 'News', screenParams: '{"id":1}' }, ['News', { id: 1 }]],
  ['a screen that isn’t there', { linkType: 1, screenName: 'Others' }, undefined],
  [
    'parameters that nobody can read',
    { linkType: 1, screenName: 'News', screenParams: '{' },
    undefined,
  ],
  ['nothing', { linkType: 2 }, undefined],
])('a message leads to %s', async (_where, link, expected) => {
  routeRegistry.News = { screen: () => null };
  const navigate = vi.spyOn(navigationRef, 'navigate').mockReset();
  await openMessageLink(link);
  // When nothing was navigated to there is no first call, and the empty array leaves the name
  // undefined.
  const [name, params] = navigate.mock.calls[0] ?? [];
  if (!expected) return expect(name).toBe(undefined);
  expect([name, name === 'WebScreen' ? params?.isForeign : params]).toEqual(expected);
  if (name !== 'WebScreen') return;
  // The session id goes along to an own page but not to a foreign one, while the staff id is in
  // both addresses.
  expect(params?.url.includes(`sessionId=${stores.userStore.sessionId}`)).toBe(!expected[1]);
  expect(params?.url).toContain(`staffId=${stores.commonStore.userId}`);
});
