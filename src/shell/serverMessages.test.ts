// @vitest-environment jsdom

import { randomUUID } from 'node:crypto';
import { afterEach, beforeAll, beforeEach, describe, expect, test, vi } from 'vitest';
import { call } from '../../server/call';
import { closeListeners, listen, push } from '../../server/core/background/push';
import { finishTask } from '../../server/core/background/tasks';
import type { Form, Session } from '../../server/core/people/session';
import { endSession, storedId } from '../../server/core/people/sessions';
import { insert, update } from '../../server/core/records/record';
import { demoLogins } from '../../server/demo/seed';
import { logIn as logInElsewhere } from '../../server/testShop';
import type { Stores } from '../core/stores';
import { logIn, openTestSession, server, settle, startApp } from './testSession';

const [boss] = demoLogins;
const ON_ONE_DEVICE = { ...boss, account: '13800000007' };

/**
 * Factories given to vi.mock run before the module's own constants exist, so what they use must be
 * hoisted. It is an object because the mocked fetch reads isDown anew at each connection, which
 * lets a test cut and mend the line midway.
 */
const line = vi.hoisted(() => ({ isDown: false }));

/** The server's event stream without a port. */
vi.mock('expo/fetch', () => ({
  // Plays both ends of the connection: the device gets a readable body, while the server gets a
  // small response object whose writes land in that body. With the line down it throws, as a fetch
  // without network does.
  async fetch(address: string, { signal }: { signal: AbortSignal }) {
    if (line.isDown) throw new Error('offline');
    // Does nothing until the server registers its close listener, so an abort that comes earlier
    // has something harmless to call.
    let tellServer = () => {};
    const body = new ReadableStream({
      start(stream) {
        // The cid in the address is the key under which the server keeps this listener, and so
        // what its pushes are matched with.
        listen(String(new URL(address).searchParams.get('cid')), {
          writeHead() {},
          write: (text: string) => stream.enqueue(new TextEncoder().encode(text)),
          on: (_event: 'close', listener: () => void) => {
            tellServer = listener;
          },
          // The server ends the stream: its own close listener runs first, then the device reads a
          // regular end rather than an error.
          end() {
            tellServer();
            stream.close();
          },
        } as never);
        // The device gives up: the server is told as if the socket had closed, and a read that is
        // still waiting rejects with the reason of the abort.
        signal.addEventListener('abort', () => {
          tellServer();
          stream.error(signal.reason);
        });
      },
    });
    return { ok: true, body };
  },
}));

const banner = vi.hoisted(() => vi.fn<(notice: { message: string }) => void>());
vi.mock('../components/popup/FlashNotice', () => ({
  FlashNotice: { info: banner, hide: () => undefined },
}));

let stores: Stores;

vi.setConfig({ testTimeout: 120_000 });

beforeAll(openTestSession);

beforeEach(async () => {
  // A new factory means an empty local database. It has to be in place before startApp, or the
  // application could open the one the former test filled.
  vi.stubGlobal('indexedDB', new IDBFactory());
  server.reset();
  stores = await startApp();
  (await import('../message/MessageObsSvc')).MessageObsSvc.addNoUIObs();
});

afterEach(async () => {
  // The stream is stopped first, so that nothing new comes in while the rest settles. Real timers
  // come back before settle because some tests fake the clock and leave it so, on purpose or by
  // failing halfway.
  (await import('../message/MessageSvc')).MessageSvc.stop();
  vi.useRealTimers();
  await settle();
});

async function openShop(who = boss) {
  await logIn(who);
  await stores.startBusiness();
  await settle();
}

/**
 * Each call logs the account in once more on the server, apart from the session of this device.
 * What is asked through it is not counted in server.calls and is not subject to server.fate.
 */
const till = (account = boss.account) => logInElsewhere(account);

/** Gives a style another name at another till; the answer tells whether this device has it. */
function renameStyle({ ask, record } = till()) {
  const [style] = ask('vx-syncdata', { table: 'dres_style', pageSize: 1 }).rows;
  // The random part makes the name unique, so a name left by another rename can't make the check
  // succeed.
  const name = `新款${randomUUID()}`;
  update('dres_style', style.id, { name }, record as Session);
  ask('vx-rofa-hasTodo');
  // Reads the device's own copy, not the server's. A style that isn't there yet counts as not
  // renamed, since undefined never equals the name.
  return async () => {
    const { GoodsSvc } = await import('../db/GoodsSvc');
    return (await GoodsSvc.fetchSPUGoodsItemWithID(style.id))?.name === name;
  };
}

const saveParam = (ownerKind: string, ownerId: number, code: string, val: string) =>
  till().ask('vx-config-saveSystemParam', { ownerKind, data: [{ code, ownerId, val }] });

test('a task that was begun elsewhere tells its end here, to whoever listens for its kind', async () => {
  await openShop();
  const { asyncTaskNotifier } = await import('../message/asyncTaskNotifier');
  const [ended, gone, other] = [vi.fn(), vi.fn(), vi.fn()];
  asyncTaskNotifier.on('batchEnableSpu', ended);
  // What on returns is called at once and takes the listener off again, so this one must stay
  // silent although its kind of task ends.
  asyncTaskNotifier.on('batchEnableSpu', gone)();
  asyncTaskNotifier.on('batchDeleteSpu', other);
  finishTask('batchEnableSpu', till().record as Session);
  await vi.waitFor(() => expect(ended).toHaveBeenCalledWith({ jobType: 'batchEnableSpu' }));
  asyncTaskNotifier.off('batchEnableSpu');
  // Checked after the first listener was called, so the zeros mean that the word passed these two
  // by and not that it is still on its way.
  expect([gone, other].map(({ mock }) => mock.calls.length)).toEqual([0, 0]);
});

test('what changes elsewhere is here at once', async () => {
  await openShop();
  const { commonStore, messageCenterStore, priceTypeStore } = stores;
  const { EventBus } = await import('../core/events/EventBus');
  const heard = vi.fn();
  EventBus.on('ePayment_status', heard);
  const readDeliveries = vi.fn();
  EventBus.on('SYNC_CHAIN_BILL', readDeliveries);

  // Taken before anything changes; the message inserted below must raise it by exactly one.
  const unreadBefore = messageCenterStore.unreadMessageCount;
  const hasNewName = renameStyle();
  saveParam('9', 11, 'price_scale', '1');
  saveParam('5', 9001, 'rofa_close_scan_pay', '1');
  const [{ id }] = till().ask('vx-config-list-dict', { typeId: 402 }).rows;
  till().ask('vx-config-save-dict', { id, codeName: '团购价' });
  insert('message', { userId: 101, readFlag: 0, tagOne: 'chainPurDist' }, till().record as Session);
  // Read once before the till changes the rule, so the value awaited below has to replace one that
  // the device had already asked for.
  await commonStore.loadScoreGenerateRules();
  const rule = { domainKind: 22, money: 3, score: 200 };
  till().ask('vx-score-rule-scoreRule-saveRuleFromMeta', rule);
  saveParam('7', 1, 'sale_bill_score_config', '{}');
  till().ask('vx-config-currency-save', { abbr: 'USD' });
  const tiers = { execType: 32, execOther: [{ num: 500, value: 50 }] };
  till().ask('vx-act-recharge-addAndStopOther', { execVal: tiers, fixedMoney: 1 });
  till().ask('vx-rofa-hasTodo');

  // The changes may arrive in any order. The whole block is tried again until each expectation
  // holds in the same pass, so one late change just costs another round.
  await vi.waitFor(async () => {
    expect(commonStore.scoreDeductionRule).toEqual({ money: 3, score: 200 });
    expect(await hasNewName()).toBe(true);
    expect(commonStore.systemParam.price_scale).toBe('1');
    expect(commonStore.systemParam.recharge_rule_fixed_money).toBe('1');
    expect(commonStore.onlinePay.isOpen).toBe(false);
    // Listeners get what was emitted as one array. The setting rofa_close_scan_pay is "1", thus
    // closed, and so the event carries false.
    expect(heard).toHaveBeenCalledWith([false]);
    expect(priceTypeStore.priceList.map(({ codeName }) => codeName)).toContain('团购价');
    expect(messageCenterStore.unreadMessageCount).toBe(unreadBefore + 1);
    expect(commonStore.curMoneySymbol).toBe('$');
    expect(readDeliveries).toHaveBeenCalled();
  });
});

test('a changed setting whose reading fails is read again', async () => {
  await openShop();
  // Loses what this device asks under a key with "Param" in it. The till's own save has such a key
  // too but goes past this rule, so the setting does change on the server.
  server.fate = (apiKey) => (apiKey.includes('Param') ? 'lost' : 'arrives');
  server.calls = [];
  saveParam('9', 11, 'sales_roundoff_mode', '3');
  // A call in the emptied list shows that the device heard of the change and tried to read it.
  // Mending the line before that would let the first attempt succeed and leave nothing to read
  // again.
  await vi.waitFor(() => expect(server.calls).not.toEqual([]));
  await settle();
  server.fate = () => 'arrives';
  await (await import('../core/loading/loadAgain')).loadAgain();
  expect(stores.commonStore.systemParam.sales_roundoff_mode).toBe('3');
});

test('an account that is stopped at another till takes no money here either', async () => {
  await openShop();
  const names = () => stores.accountsStore.availableAccounts.map(({ name }) => name);
  // Looked up before the till stops it, because afterwards the list no longer holds it and the id
  // would be gone.
  const wallet = stores.accountsStore.availableAccounts.find(({ name }) => name === '微信');
  till().ask('vx-fin-acct-disable', { id: wallet?.id });
  await vi.waitFor(() => expect(names()).not.toContain('微信'));
});

test('who gets a right for his position has it at once', async () => {
  await openShop(demoLogins[2]);
  const { Features } = await import('../core/rights/Features');
  const { PermissionSvc } = await import('../core/rights/PermissionSvc');
  const right = Features.sale.invalidate;
  expect(PermissionSvc.hasPermission(right)).toBe(false);
  // This till belongs to the boss, the default account, while the device is logged in with the
  // third one. The role is changed by somebody else, and the device can learn of it from the
  // server alone.
  const { ask } = till();
  const role = ask('vx-om-role-getWithPrivs', { id: Number(stores.userStore.user?.roleIds) });
  // The list of rights is sent whole, so the present ones go along with the new one.
  ask('vx-om-role-saveWithPrivs', { id: role.id, funcs: [...role.funcs, { id: right }] });
  await vi.waitFor(() => expect(PermissionSvc.hasPermission(right)).toBe(true));
  // The new rights come without a change of user: still the one who logged in, not the boss who
  // edited the role.
  expect(stores.userStore.user?.userId).toBe(103);
});

test('what was missed while the connection was broken comes with the next one', async () => {
  await openShop();
  // The rename must come after this, so that at its time no stream is there to carry the news.
  closeListeners();
  const hasNewName = renameStyle();
  await settle();
  expect(await hasNewName()).toBe(false);
  // The device first has to connect again by itself, which may take longer than the one second
  // that waitFor grants by default.
  await vi.waitFor(async () => expect(await hasNewName()).toBe(true), { timeout: 5000 });
});

test('who was away for days has the prices and the rights of today', async () => {
  await openShop(demoLogins[2]);
  const { Features } = await import('../core/rights/Features');
  const { PermissionSvc } = await import('../core/rights/PermissionSvc');
  const right = Features.sale.add;
  expect(PermissionSvc.hasPermission(right)).toBe(true);
  // Set before the stream is closed, otherwise the first new attempt would get through and the
  // absence would end at once.
  line.isDown = true;
  // Just these two are faked: the attempts to reconnect can be hurried through three days, while
  // promises, streams and the date go on as usual.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  closeListeners();
  await vi.advanceTimersByTimeAsync(3 * 24 * 60 * 60_000);
  const { ask } = till();
  const role = ask('vx-om-role-getWithPrivs', { id: Number(stores.userStore.user?.roleIds) });
  const funcs = role.funcs.filter(({ id }: Form) => id !== right);
  ask('vx-om-role-saveWithPrivs', { id: role.id, funcs });
  const hasNewName = renameStyle();
  line.isDown = false;
  // One more minute must be enough for the next attempt. Were the pause to grow without limit over
  // days of failures, the device would still be waiting here and the expectations below would
  // fail.
  await vi.advanceTimersByTimeAsync(60_000);
  vi.useRealTimers();
  await vi.waitFor(async () => {
    expect(await hasNewName()).toBe(true);
    expect(PermissionSvc.hasPermission(right)).toBe(false);
  });
  // filter made a new list, so role.funcs still has the right that was taken away. Saving it puts
  // the role back for whatever uses the same data later.
  ask('vx-om-role-saveWithPrivs', { id: role.id, funcs: role.funcs });
});

test('what came to be read while the application was closed is one banner with its number', async () => {
  const write = (title: string) =>
    insert('message', { title, userId: 101, readFlag: 0, tagOne: 2087 }, till().record as Session);
  // Starts the application again on the same local database, so what the device remembered of
  // earlier messages is kept. The banners are cleared just before the shop opens, and the texts
  // returned belong to this opening alone.
  const openAgain = async () => {
    (await import('../message/MessageSvc')).MessageSvc.stop();
    stores = await startApp();
    banner.mockClear();
    await openShop();
    return banner.mock.calls.map(([{ message }]) => message);
  };
  write('以前的');
  // The shop hasn't been opened on this database before, so a message that was already waiting is
  // not news. From the next opening on, a single new one shows its title and several show their
  // number.
  expect(await openAgain()).toEqual([]);
  write('第一条');
  expect(await openAgain()).toEqual(['第一条']);
  write('第二条');
  write('第三条');
  expect(await openAgain()).toEqual(['您有2条新消息']);
  // What the assistant suggests isn't in the centre.
  const suggestion = { title: '建议', bizType: '5000', tagOne: 'todo', userId: 101, readFlag: 0 };
  insert('message', suggestion, till().record as Session);
  till().ask('vx-rofa-hasTodo');
  // Read without an await after the insert, so the stream has had no chance to deliver yet and
  // this is the number before the suggestion.
  const { count: unreadCount } = stores.unreadSuggestions;
  await vi.waitFor(() => expect(banner.mock.lastCall?.[0].message).toBe('建议'));
  await vi.waitFor(() => expect(stores.unreadSuggestions.count).toBe(unreadCount + 1));
  // A suggestion shows a banner when it comes in live, as above, but isn't counted among the
  // messages that came while the application was closed.
  expect(await openAgain()).toEqual([]);
});

test('a refund learns that what it lacked was paid in, wherever the message names its bill', async () => {
  const { EventBus } = await import('../core/events/EventBus');
  const { pushMessageCenter } = await import('../message/pushMessageCenter');
  const heard = vi.fn();
  EventBus.on('refund_recharge', heard);
  const bizType = 'KZMessageRefundRecharge';
  // Here the body lies beside msgBean, in the next call inside it. Both have to give the same
  // event.
  pushMessageCenter.handleMessage({ msgBean: { bizType }, body: { billId: 1 } });
  pushMessageCenter.handleMessage({ msgBean: { bizType, body: { billId: 2 } } });
  // Read from outside in: the calls, the arguments of a call, then the array that is the one
  // argument. Bill 1 and bill 2 thus give one call each.
  expect(heard.mock.calls).toEqual([[[{ billId: 1 }]], [[{ billId: 2 }]]]);
});

test('a device of which the server didn’t hear at first is told what changes all the same', async () => {
  // Only the registration of the device is lost. The login itself must succeed without it, and
  // loadAgain has to make up for it.
  server.fate = (apiKey) => (apiKey === 'vx-mdm-user-registerMessageCid' ? 'lost' : 'arrives');
  await openShop();
  server.fate = () => 'arrives';
  await (await import('../core/loading/loadAgain')).loadAgain();
  const hasNewName = renameStyle();
  await vi.waitFor(async () => expect(await hasNewName()).toBe(true), { timeout: 5000 });
});

test('after a shop switch only the new shop is heard, after the logout nobody', async () => {
  await openShop();
  const { stopSessionServices, logOut } = await import('../login/logOut');
  stopSessionServices();
  server.calls = [];
  await stores.resetShop(2, 21);
  // The new shop's goods have come before.
  await stores.startBusiness();
  await settle();
  // Emptied after the new shop has settled, so that a call found below can come from the rename
  // alone. The till still works in the first shop, whose changes no longer concern this device.
  server.calls = [];
  renameStyle();
  await settle();
  expect(server.calls).toEqual([]);
  // Uses the device's session, which is now in the new shop, but calls the server directly. The
  // save itself therefore leaves no trace in server.calls, and the vx-syncdata awaited below is
  // the device's reaction to it.
  const owner = call({
    apiKey: 'vx-config-save-dict',
    sessionId: stores.userStore.sessionId,
    jsonParam: JSON.stringify({ typeId: 606, codeName: '新品牌', hashKey: 'brand' }),
  });
  expect(owner.code).toBe(0);
  await vi.waitFor(() => expect(server.calls).toContain('vx-syncdata'));
  await settle();

  await logOut();
  server.calls = [];
  renameStyle();
  await settle();
  expect(server.calls).toEqual([]);
});

describe('the account logs in elsewhere', () => {
  const takeOver = () => {
    // Moves the date alone a minute ahead, so the second login is plainly later than the session
    // here. Timers stay real, and afterEach sets the date right.
    vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 60_000 });
    const { account: mobile, password } = ON_ONE_DEVICE;
    const { data } = call({ apiKey: 'vx-mdm-rofa-loginByPassword', mobile, password, force: 1 });
    return data as Form;
  };
  const spyOnAlert = async () => {
    const { AppAlert } = await import('../components/popup/AppAlert');
    return vi.spyOn(AppAlert, 'alert').mockReturnValue();
  };

  test('this device is told, stands still, and ends at the login', async () => {
    await openShop(ON_ONE_DEVICE);
    const alert = await spyOnAlert();
    takeOver();
    await vi.waitFor(() => expect(alert).toHaveBeenCalledOnce());
    const [title, text, buttons] = alert.mock.lastCall ?? [];
    expect([title, text]).toEqual(['系统提示', '您的账号已在其他设备登录']);
    // The alert is open but not yet answered. Even so, a change elsewhere must no longer make the
    // device ask anything.
    server.calls = [];
    renameStyle();
    await settle();
    expect(server.calls).toEqual([]);
    buttons?.[0].onPress?.();
    expect(stores.userStore.user).toBeNull();
    // The stored session is gone as well as the one in memory, so a new start can't slip past the
    // login.
    await expect(stores.loadCache()).rejects.toThrow();
  });

  test('a device that heard nothing asks once after its refusals, and ends at the login', async () => {
    await logIn(boss);
    const alert = await spyOnAlert();
    // Ends the session on the server without any word to the device, which can find out just by
    // being refused.
    endSession((stores.userStore.user as Form).sessionId);
    server.calls = [];
    const { ParameterSvc } = await import('../core/parameters/ParameterSvc');
    const { showError } = await import('../components/popup/showError');
    const page = () => ParameterSvc.ofShop({ ownerId: '', codes: 'price_scale' }).catch(showError);
    // Two refusals at the same time and a third after them must share one check of the session and
    // one alert.
    await Promise.all([page(), page()]);
    await page();
    expect(server.calls.filter((apiKey) => apiKey === 'vx-mdm-session-valid')).toHaveLength(1);
    // Alerts without a title are left out of the count.
    const shown = alert.mock.calls.filter(([title]) => title);
    expect(shown.map(([, text]) => text)).toEqual(['会话已失效，请重新登录']);
    shown[0][2]?.[0].onPress?.();
    expect(stores.userStore.user).toBeNull();
  });

  // Each row has a body maker, which needs the user because the session id is known only after the
  // login, and whether the session goes on. It ends only for a login dated later, here 2999, that
  // isn't this very session. A date of 2020, the device's own session id or a body without data
  // leave the user logged in.
  test.each<[string, (own: Form) => object, boolean]>([
    [
      'without a word for the user',
      () => ({ data: { newLoginTime: '2999-01-01 00:00:00' } }),
      false,
    ],
    ['before this session began', () => ({ data: { newLoginTime: '2020-01-01 00:00:00' } }), true],
    [
      'and it is this very session',
      ({ sessionId }) => ({
        data: { newSessionId: sessionId, newLoginTime: '2999-01-01 00:00:00' },
      }),
      true,
    ],
    ['with nothing said about it', () => ({ text: '您的账号已在其他设备登录' }), true],
  ])('%s', async (_case, bodyFor, goesOn) => {
    await logIn(boss);
    const own = stores.userStore.user as Form;
    // The push is addressed by the stored form of the session id, whereas the body in the third
    // row names the id as the device knows it.
    const device = { sessionId: storedId(own.sessionId) };
    push({ type: 'KZMessageLoginInOtherDevice', body: bodyFor(own) }, device);
    await settle();
    expect(Boolean(stores.userStore.user)).toBe(goesOn);
  });
});
