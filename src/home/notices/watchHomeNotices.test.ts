/*
 * Runs the whole watch over the home page against a test shop and records which kinds of window it
 * opens, and in what order. Navigation, the popup host and the app state are replaced: a variable
 * says which screen is in front, and a kept listener lets a test come home at will. Each test
 * starts with one fresh request and one fresh message, and its watch is ended afterwards. Since
 * the checks run on their own, the tests wait for the expected list instead of awaiting a call.
 */
import { AppState } from 'react-native';
import { afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { saveParam } from '../../../server/core/params';
import { insert, records, update } from '../../../server/core/records/record';
import { openTestShop } from '../../bill/testShop';
import { findInvitation } from '../../chain/links/findInvitation';
import { WrCommonStore } from '../../chain/links/WrCommonStore';
import { PopupHost } from '../../components/popup/PopupHost';
import { AppStorage } from '../../core/AppStorage';
import { EventBus } from '../../core/events/EventBus';
import { EventTypes } from '../../core/events/EventTypes';
import { stores } from '../../core/stores';
import { PasswordSvc } from '../../login/PasswordSvc';
import { navigationRef } from '../../navigation/navigationRef';
import {
  fetchReportRequest,
  type ReportRequest,
  ReportRequestStore,
} from './reports/ReportRequestStore';
import { watchHomeNotices } from './watchHomeNotices';

vi.mock('../guides/PasswordSetView', () => ({ PasswordSetView: () => null }));

const BOSS = { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' };

/**
 * The name of the screen in front, read both by the home object and by the navigation mock; tests
 * change it to leave home or come back.
 */
let front = 'IndexScreen';
let comeHome = () => {};
let stop = () => {};
const home = {
  isFocused: () => front !== 'SaleBillEditor',
  // Keeps the listener, so that calling comeHome() acts as the focus event.
  addListener(_type: string, listener: () => void) {
    comeHome = listener;
    return () => undefined;
  },
  navigate: vi.fn(),
} as never;

const shown: string[] = [];
// No window counts as open, so one notice does not hold up the next.
vi.spyOn(PopupHost, 'count').mockImplementation(() => ({ open: 0, shown: shown.length }));
// Tells the kind of a window by the name of a prop: request makes it a report, message a message,
// store an invitation. Whatever has none of them, such as the password window, is recorded as
// other.
vi.spyOn(PopupHost, 'show').mockImplementation(({ props }) => {
  const kinds = { request: 'report', message: 'message', store: 'invite' };
  const [, kind] = Object.entries(kinds).find(([name]) => name in (props as object)) ?? [];
  shown.push(kind ?? 'other');
  return { close: async () => undefined };
});
vi.spyOn(AppState, 'addEventListener').mockReturnValue({ remove: () => undefined } as never);
vi.spyOn(navigationRef, 'getCurrentRouteName').mockImplementation(() => front);

beforeAll(async () => {
  await openTestShop();
  saveParam('user', BOSS.userId, 'rofa_need_beginner_task', '0', BOSS);
});
beforeEach(async () => {
  shown.length = 0;
  front = 'IndexScreen';
  await AppStorage.remove({ key: 'lastFetchTimeKey' });
  // Switches off what earlier tests have left, so that the two records inserted below are the ones
  // that count.
  for (const kind of ['reportRequest', 'popupMessage', 'invitation'] as const) {
    for (const { id } of records(kind, {}, BOSS)) update(kind, id, { flag: 0 }, BOSS);
  }
  insert('reportRequest', { chainName: '总部', chainUniCode: 'C1', shopIds: [11] }, BOSS);
  const message = { msgType: 2, msg: { mainTitle: '新课' }, alertRules: { alertType: 3 } };
  insert('popupMessage', message, BOSS);
});
afterEach(() => stop());

test('the request comes before the message, each once', async () => {
  stop = watchHomeNotices(home);
  await vi.waitFor(() => expect(shown).toEqual(['report', 'message']));
  comeHome();
  // That nothing more comes cannot be waited for as an event, so the second round gets 50 ms to do
  // wrong.
  await new Promise((resolve) => setTimeout(resolve, 50));
  expect(shown).toHaveLength(2);
});

test('a free account is told at the home that it has', async () => {
  // The free home counts as home as well, so the same two notices are due.
  front = 'FreeHomeScreen';
  stop = watchHomeNotices(home);
  await vi.waitFor(() => expect(shown).toEqual(['report', 'message']));
});

test('a chain that asks again after the answer is heard again', async () => {
  stop = watchHomeNotices(home);
  await vi.waitFor(() => expect(shown).toEqual(['report', 'message']));
  const request = (await fetchReportRequest()) as ReportRequest;
  await new ReportRequestStore(request).resolveRequest();
  // Reading this key shows that the round has got past the report check, which found no request
  // and so forgot the chain. Without that wait the new request could arrive while C1 is still
  // remembered, and be held back.
  const load = vi.spyOn(AppStorage, 'load');
  comeHome();
  // The messages come after the requests.
  await vi.waitFor(() => expect(load).toHaveBeenCalledWith({ key: 'lastFetchTimeKey' }));
  load.mockRestore();
  insert('reportRequest', { chainName: '总部', chainUniCode: 'C1', shopIds: [11] }, BOSS);
  // Each try comes home again. Repeated rounds add no second report, as the chain is remembered
  // once its request is shown.
  await vi.waitFor(() => {
    comeHome();
    expect(shown).toEqual(['report', 'message', 'report']);
  });
});

test('what arrives while a bill is open waits until home is in front again', async () => {
  // The real method is taken before the spy covers it, so the mock can change the screen and still
  // give the true answer.
  const { isBoss } = stores.userStore;
  const boss = vi.spyOn(stores.userStore, 'isBoss').mockImplementation(() => {
    // The user goes on while the server is asked.
    front = 'SaleBillEditor';
    return isBoss.call(stores.userStore);
  });
  stop = watchHomeNotices(home);
  await vi.waitFor(() => expect(boss).toHaveBeenCalled());
  await new Promise((resolve) => setTimeout(resolve, 50));
  expect(shown).toEqual([]);
  // Left in place, the mock would send the user back to the bill in the next round too.
  boss.mockRestore();
  front = 'IndexScreen';
  comeHome();
  await vi.waitFor(() => expect(shown[0]).toBe('report'));
});

test('a wholesaler’s invitation waits for home, and is put off until the next start', async () => {
  stores.wrCommonStore = new WrCommonStore();
  const { id } = insert('invitation', { upUnitId: 5 }, BOSS);
  stop = watchHomeNotices(home);
  const invited = () => shown.filter((kind) => kind === 'invite');
  await vi.waitFor(() => expect(invited()).toHaveLength(1));
  expect(stores.wrCommonStore).toMatchObject({ wrTodoId: id, wrType: 'link' });
  stores.wrCommonStore.putOffInvitation(id);
  expect(await findInvitation()).toBeUndefined();
  // Another one is heard all the same.
  insert('invitation', { upUnitId: 4 }, BOSS);
  // The event starts a new round by itself, without a return home.
  EventBus.emit(EventTypes.INVITATION_ANSWERED);
  await vi.waitFor(() => expect(invited()).toHaveLength(2));
  expect(stores.wrCommonStore.wrName).toBe('木子连锁总部');
  stores.wrCommonStore = undefined;
});

test('who comes home while the server is still asked hears what has come up since', async () => {
  stores.wrCommonStore = new WrCommonStore();
  // The real load is kept, since the mock must still read the store after its detour.
  const { load: read } = AppStorage;
  let isAsked = false;
  const load = vi.spyOn(AppStorage, 'load').mockImplementation((params) => {
    // The messages come after the invitations.
    if (params.key === 'lastFetchTimeKey' && !isAsked) {
      // Set before coming home, so that the second round does not insert yet another invitation.
      isAsked = true;
      insert('invitation', { upUnitId: 4 }, BOSS);
      comeHome();
    }
    return read(params);
  });
  stop = watchHomeNotices(home);
  // The first round was past the invitations when this one came up, so it takes a second round to
  // find it.
  await vi.waitFor(() => expect(shown).toContain('invite'));
  load.mockRestore();
  stores.wrCommonStore = undefined;
});

test('a clerk is asked for nobody’s reports', async () => {
  // The message still comes, because the role is checked for the request alone and not for the
  // whole round.
  const boss = vi.spyOn(stores.userStore, 'isBoss').mockReturnValue(false);
  stop = watchHomeNotices(home);
  await vi.waitFor(() => expect(shown).toEqual(['message']));
  boss.mockRestore();
});

test('whoever has no password is asked for one the next time when the first question failed', async () => {
  // The first question fails and the later ones answer that no password is set. The failure must
  // neither stop the other notices nor count as an answer.
  const asked = vi
    .spyOn(PasswordSvc, 'isSet')
    .mockRejectedValueOnce(new Error('没有网络'))
    .mockResolvedValue(false);
  stop = watchHomeNotices(home);
  await vi.waitFor(() => expect(shown).toEqual(['report', 'message']));
  comeHome();
  await vi.waitFor(() => expect(shown).toContain('other'));
  expect(asked).toHaveBeenCalledTimes(2);
  asked.mockReset();
});

test('whoever has no password is asked for one at home, not on the page that he has gone to', async () => {
  const asked = vi.spyOn(PasswordSvc, 'isSet').mockImplementation(async () => {
    front = 'SaleBillEditor';
    return false;
  });
  stop = watchHomeNotices(home);
  await vi.waitFor(() => expect(asked).toHaveBeenCalled());
  // Gives modules that are loaded on demand time to arrive, so the empty list is not merely too
  // early.
  await vi.dynamicImportSettled();
  expect(shown).toEqual([]);
  front = 'IndexScreen';
  comeHome();
  await vi.waitFor(() => expect(shown).toEqual(['other', 'report', 'message']));
  // One call is enough: the answer found while the bill was open is kept until home is in front,
  // not asked for again.
  expect(asked).toHaveBeenCalledOnce();
});
