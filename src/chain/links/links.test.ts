/*
 * Tests the linking of a shop to an upstream, from reading a code or link up to ending the link
 * again. The stores run against the test server's own code, while alerts, toasts and popups are
 * replaced by spies, so a test reads from their calls what the owner would have seen. Each test
 * starts with a newly opened shop and a new WrCommonStore. Those that need an unlinked shop end
 * the existing link with QL1003 first.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { connectIds } from '../../../server/chain/connecting';
import { supplyingUnits } from '../../../server/chain/membership';
import { insert } from '../../../server/core/records/record';
import { testControl } from '../../../server/core/testControl';
import { localAdapter } from '../../../server/testShop';
import { ask, openTestShop } from '../../bill/testShop';
import { AppAlert } from '../../components/popup/AppAlert';
import { PopupHost } from '../../components/popup/PopupHost';
import { Toast } from '../../components/popup/Toast';
import { stores } from '../../core/stores';
import { NetClient } from '../../net/NetClient';
import { WrAssociateUpstreamStore } from '../upstreams/WrAssociateUpstreamStore';
import { connectUpstream } from './connectUpstream';
import { InviteConnectStore } from './InviteConnectStore';
import { connectPairs, readOwnedWidgetConnect } from './readOwnedWidgetConnect';
import { WrCommonStore } from './WrCommonStore';

const BOSS = { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' };
let knitter: ReturnType<typeof connectIds>;

/**
 * The spies stand in for the whole file: clearAllMocks wipes their recorded calls before each test
 * but keeps what they return.
 */
const alert = vi.spyOn(AppAlert, 'alert').mockReturnValue(undefined as never);
const toast = vi.spyOn(Toast, 'show').mockReturnValue();
const show = vi.spyOn(PopupHost, 'show').mockReturnValue({ close: async () => undefined });

// The shop has to be open first, since the upstream is looked up in its records. Unit 5 is the
// wholesaler whose ids `knitter` holds.
beforeEach(async () => {
  await openTestShop();
  const [upstream] = supplyingUnits().filter(({ id }) => id === 5);
  knitter = connectIds({ unitId: 5, shopId: 51 }, upstream, BOSS);
  stores.wrCommonStore = new WrCommonStore();
  vi.clearAllMocks();
});

/** Some of his deliveries wait still, and the owner ends the link all the same. */
const goOn = (before = () => {}) =>
  alert.mockImplementationOnce((_title, _message, buttons) => {
    // Runs while the question is open, so a test can still change something before the last button
    // sends the request.
    before();
    return buttons?.at(-1)?.onPress?.() as never;
  });

const link = { type: 'parsing', target: 'index' };
const query = { eventType: 'wriConnect', upUnitId: '12' };
/**
 * Says the same as `query`, in the form of an address. Adding a 3 to its end turns upUnitId into
 * 123 against the 12 in `query`, which is the contradiction tested below.
 */
const params = 'x?eventType=wriConnect&upUnitId=12';
test.each([
  ['an address', { ...link, query }, { params: query }],
  ['one that says it twice', { ...link, query, params }, { params: query }],
  ['one that contradicts itself', { ...link, query, params: `${params}3` }, { invalid: true }],
  ['one that says more elsewhere', { ...link, query: {}, params }, { invalid: true }],
  ['one that can’t be read', { ...link, query, params: '?a=%E5' }, { invalid: true }],
  ['another event', { ...link, query: { eventType: 'share' } }, undefined],
  ['another page', { type: 'action', target: 'index', query }, undefined],
])('a connect link by %s', (_how, action, found) => {
  expect(readOwnedWidgetConnect(action)).toEqual(found);
});

// The event must match exactly, so wriConnect2 is refused. %E5 alone is no complete UTF-8
// character: decoding throws, and the whole code counts as unreadable.
test.each([
  ['https://shop.test/parsing/index?eventType=wriConnect&upUniCode=Q%20L', 'Q L'],
  ['https://shop.test/?eventType=wriConnect2&upUniCode=Q', undefined],
  ['https://shop.test/?eventType=wriConnect&upUniCode=%E5', undefined],
])('the code %s', (code, upUniCode) => {
  expect(connectPairs(code)?.upUniCode).toBe(upUniCode);
});

test('the owner hears with whom a code connects, and the link’s functions are there at once', async () => {
  ask('vx-rofa-chain-link-unbind', { chainUniCode: 'QL1003', ...consent() });
  await stores.wrCommonStore?.fetchIsWrConnected();
  expect(stores.wrCommonStore?.isWrConnected).toBe(false);

  await connectUpstream(knitter);
  // The spy received the React element itself, so the store is taken from its props without
  // rendering anything.
  const { store } = show.mock.calls[0][0].props as { store: InviteConnectStore };
  expect(store).toMatchObject({ name: '暖绒针织批发', type: 'link' });
  // connectUpstream has only asked with `preCheck`, which neither connects nor refreshes.
  expect(stores.wrCommonStore?.isWrConnected).toBe(false);
  expect(await store.connectRequest(knitter)).toBe(true);
  // No waiting is needed: after a success connectRequest resolves only when the upstreams have
  // been refreshed.
  expect(stores.wrCommonStore?.isWrConnected).toBe(true);

  const upstreams = new WrAssociateUpstreamStore();
  await upstreams.reload();
  expect(upstreams.dataSource.map(({ chainOrgName }) => chainOrgName)).toEqual([store.name]);
  goOn();
  expect(await upstreams.unbindHandler(knitter.chainUniCode)).toBe(true);
  await vi.waitFor(() => expect(stores.wrCommonStore?.isWrConnected).toBe(false));
});

test('an answer that comes late doesn’t take a new link away', async () => {
  const store = new WrCommonStore();
  let answer = (_reply: unknown) => {};
  const slow = new Promise((resolve) => {
    answer = resolve;
  });
  // Holds back the first request only; the second one goes through to the server and finds the
  // link.
  vi.spyOn(NetClient, 'post').mockReturnValueOnce(slow as never);
  const late = store.fetchIsWrConnected();
  await store.fetchIsWrConnected();
  // The older request now says false, after the newer one has said true. NewestRequest must drop
  // it, or the link would seem gone.
  answer({ data: { val: false } });
  await late;
  expect(store.isWrConnected).toBe(true);
});

test('after a lost answer the link’s functions come and go all the same', async () => {
  const isLinked = () => stores.wrCommonStore?.isWrConnected;
  testControl.start(true);
  NetClient.setRequestConfig({ adapter: localAdapter });
  ask('vx-rofa-chain-link-unbind', { chainUniCode: 'QL1003', ...consent() });
  await stores.wrCommonStore?.fetchIsWrConnected();
  // The server carries out the request once, but its answer gets lost, so the store reports false
  // although the link exists.
  testControl.set('vx-rofa-chain-invite-connect', { drop: 'after', times: 1 });
  expect(await new InviteConnectStore().connectRequest(knitter)).toBe(false);
  // After a failure the refresh runs on without being awaited, so the test has to wait for its
  // result.
  await vi.waitFor(() => expect(isLinked()).toBe(true));
  goOn(() => testControl.set('vx-rofa-chain-link-unbind', { drop: 'after', times: 1 }));
  const { chainUniCode } = knitter;
  expect(await new WrAssociateUpstreamStore().unbindHandler(chainUniCode)).toBeUndefined();
  await vi.waitFor(() => expect(isLinked()).toBe(false));
});

/** What the server wants to hear before it ends a link with bills on their way. */
function consent() {
  // Tries to end the link without consent. If the server refuses, its message is the very text it
  // wants back as consent. If it doesn't refuse, the link has ended here already and there is
  // nothing to add.
  try {
    ask('vx-rofa-chain-link-unbind', { chainUniCode: 'QL1003' });
    return {};
  } catch (error) {
    return { consent: (error as Error).message };
  }
}

test('a code that connects with nobody opens no question, and a clerk is told why he can’t', async () => {
  // The failed check reaches the owner as an alert from the store, and connectUpstream then opens
  // no popup.
  await connectUpstream({ ...knitter, upUniCode: 'QL1' });
  expect(alert).toHaveBeenCalledOnce();
  vi.spyOn(stores.userStore, 'isBoss').mockReturnValue(false);
  // The refusal comes before any request, so it is told by a toast and not by an alert.
  await connectUpstream(knitter);
  expect(toast.mock.lastCall?.[0]).toContain('老板');
  expect(show).not.toHaveBeenCalled();
});

test('an invitation that was answered elsewhere meanwhile is told, and nothing is connected', async () => {
  const { id } = insert('invitation', { upUnitId: 5 }, BOSS);
  ask('vx-rofa-chain-invite-answer', { id, isAccepted: 0 });
  const store = new InviteConnectStore({ id, name: '暖绒针织批发', code: 'QL1005' });
  expect(await store.resolveRequest()).toBe(false);
  expect(alert).toHaveBeenCalledOnce();
  // Refusing what has been refused already counts as done, whereas accepting it above failed.
  expect(await store.rejectRequest()).toBe(true);
});
