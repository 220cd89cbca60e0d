/*
 * Plays whole device setups against scripted answers, without a network, a phone or real time.
 * play() builds a session whose dependencies answer from a script and records the phases, hotspot
 * joins, log lines and tracked records that result. The first table compares the complete sequence
 * of phases for each way through the setup. The second holds one answer back, leaves the step that
 * waits for it, and then checks that the late answer has no effect. The remaining tests look at
 * the Wi-Fi fields and at the shared online question.
 */
import { autorun } from 'mobx';
import { beforeAll, expect, test } from 'vitest';
import type { CommonStore } from '../../core/CommonStore';
import { stores } from '../../core/stores';
import type { UserStore } from '../../net/UserStore';
import { CloudDeviceNetConfigSession } from './CloudDeviceNetConfigSession';
import type { NetConfigDeps } from './netConfigDeps';
import type {
  GatewayProbeResult,
  NetConfigModelEntry,
  NetConfigPhase,
  OnlineStatus,
  SetupSendResult,
} from './netConfigTypes';

beforeAll(() => {
  stores.commonStore = { unitId: 1, shopId: 1 } as CommonStore;
  stores.userStore = { user: undefined } as unknown as UserStore;
});

/**
 * An Error in a script is thrown by the call whose turn it is; anything else is returned,
 * undefined included.
 */
type Answer<Value> = Value | Error;

/** What the world answers, one call after the other; the last answer stays. */
interface Script {
  kind?: NetConfigModelEntry['kind'];
  password?: string;
  isSupported?: boolean;
  register?: Answer<{ deviceId: string } | undefined>[];
  online?: Answer<OnlineStatus | undefined>[];
  qr?: Answer<string | undefined>[];
  join?: (Error | undefined)[];
  reachable?: boolean[];
  send?: SetupSendResult[];
  currentWifi?: string;
}

const accepted: SetupSendResult = { kind: 'accepted', attempts: 1 };
const probe = (reachable: boolean): GatewayProbeResult => ({
  reachable,
  attempts: 1,
  durationMs: 5,
  lastError: reachable ? undefined : 'no route',
});

/**
 * setImmediate fires after the pending promise callbacks have run, so one turn carries a chain of
 * already settled promises to its end.
 */
const next = () => new Promise<void>((resolve) => setImmediate(resolve));

/** A session in a scripted world. What is held answers only once it is let go. */
function play(script: Script = {}, held?: keyof NetConfigDeps | 'join') {
  const { kind = 'printer', password = 'secret', currentWifi } = script;
  // The session reads a phaseStartedAt of 0 as "not timed yet", so a clock that began at 0 would
  // blur the two.
  let clock = 1;
  const joins: string[] = [];
  const records: unknown[] = [];
  const lines: string[] = [];
  let letGo = () => {};
  const wait = new Promise<void>((resolve) => {
    letGo = resolve;
  });
  // Takes a copy, so the script's own array is left whole. With ['OFFLINE', 'ONLINE'] the first
  // call gets OFFLINE and later ones get ONLINE; with no answers each call resolves to undefined,
  // which for a join means success.
  const inTurn = <Value>(name: string, answers: Answer<Value>[] = []) => {
    const left = [...answers];
    return async () => {
      const answer = left.length > 1 ? left.shift() : left[0];
      // The answer is picked before the wait, so a held call still uses up its place in the list.
      // After letGo() the promise stays resolved, and later calls under this name pass straight
      // through.
      if (name === held) await wait;
      if (answer instanceof Error) throw answer;
      return answer as Value;
    };
  };
  const join = inTurn('join', script.join);
  const deps: Partial<NetConfigDeps> = {
    // Only 'M1' is supported. A scanner gets an empty hotspot name, the case in which
    // isDeviceHotspot() must match nothing.
    resolveModel: (model) =>
      model === 'M1'
        ? {
            supported: true,
            entry: {
              model,
              kind,
              hotspot: kind === 'printer' ? 'SETUP' : '',
              password,
              only24G: true,
            },
          }
        : { supported: false },
    registerDevice: inTurn('registerDevice', script.register ?? [{ deviceId: 'D1' }]),
    getOnlineStatus: inTurn('getOnlineStatus', script.online ?? ['OFFLINE', 'ONLINE']),
    getScannerQrCode: inTurn('getScannerQrCode', script.qr ?? ['code']),
    probeGateway: inTurn('probeGateway', (script.reachable ?? [true]).map(probe)),
    sendSetup: inTurn('sendSetup', script.send ?? [accepted]),
    now: () => clock,
    // Time moves only here. The turn before it lets a scripted online answer win the race against
    // the session's time limit; the loser still adds its milliseconds afterwards. Without the
    // turn, the verify loop would run without ever yielding to setImmediate.
    sleep: async (ms) => {
      await next();
      clock += ms;
    },
    log: (line) => lines.push(line),
    track: (record) => records.push(record),
    wifi: {
      isSupported: () => script.isSupported ?? true,
      ensurePermissions: async () => 'granted',
      checkEnvironment: async () => ({ permission: 'granted', ready: true }),
      getCurrentWifi: async () => (currentWifi ? { SSID: currentWifi } : undefined),
      // The printer's own network is in the list as well, so a test can expect it to be gone from
      // the session's list.
      loadWifiList: async () => [{ SSID: 'SETUP' }, { SSID: 'Shop', frequency: 2412 }],
      connectToHotspot: async () => {
        // Noted before the answer, so a join that fails or is still held also has to be followed
        // by a 'left'.
        joins.push('joined');
        await join();
      },
      releaseHotspot: async () => {
        joins.push('left');
      },
    },
  };
  const input = { source: kind, deviceId: 'D1', serialNo: 'S1', model: 'M1' };
  const session = new CloudDeviceNetConfigSession(input, deps);
  const phases: NetConfigPhase[] = [];
  // Runs at once, which puts resolvingModel at the head of the list, and then after each change. A
  // phase that is replaced within the same action isn't recorded: retryPrinterConfig() passes
  // inputWifi on its way to connectingHotspot, yet the expected lists go from failed straight to
  // connectingHotspot.
  autorun(() => {
    phases.push(session.phase);
  });
  return { session, phases, joins, records, lines, letGo };
}

type Session = CloudDeviceNetConfigSession;

const start = (session: Session) => session.start();
/**
 * The trailing space stays in the field; the session trims the name only when it checks or sends
 * it.
 */
const type = (session: Session) => {
  session.changeWifiName('Shop ');
  session.changeWifiPassword('12345678');
};
const submit = (session: Session) => session.submit();
const confirm = (session: Session) => session.confirmHotspotConnected();

const entry = 'resolvingModel registering checkingOnline';
/**
 * The way of a phone that joins the hotspot by itself. On the manual way there is no
 * connectingHotspot and no releasingHotspot, and verifying follows sending directly.
 */
const delivery = 'connectingHotspot probing sending releasingHotspot';
/**
 * A rejection ends in failed, with the printer's own words as the detail.
 */
const refused: SetupSendResult = {
  kind: 'rejected',
  attempts: 1,
  code: 3,
  result: 'wrong password',
};
/**
 * A timeout is no failure: the session goes on to verifying and sets sendUnconfirmed.
 */
const lost: SetupSendResult = { kind: 'timeout', attempts: 1 };
const scanner = { kind: 'scanner' } as const;

// Each row holds a title, the script, the user's steps, the phases in order and, where it matters,
// fields of the session at the end. The 41 OFFLINE answers of the printer that stays away are one
// for the check at the beginning and 40 for the verify loop, which asks every 3000 ms of a 120000
// ms budget. The next answer, ONLINE, is then met by continueWaiting().
test.each<[string, Script, ((session: Session) => unknown)[], string, Partial<Session>?]>([
  ['a new printer', {}, [start, type, submit], `${entry} inputWifi ${delivery} verifying online`],
  [
    'a printer whose own network nobody knows the password of',
    { password: '' },
    [start, confirm, type, submit],
    `${entry} awaitingHotspot probing inputWifi sending verifying online`,
    { mode: 'manual' },
  ],
  [
    'a phone that can’t join networks by itself',
    { isSupported: false },
    [start, (session) => session.editWifi(), type, submit, confirm],
    `${entry} awaitingHotspot inputWifi awaitingHotspot probing sending verifying online`,
  ],
  [
    'a printer that is online already',
    { online: ['ONLINE'] },
    [start, (session) => session.confirmHotspotInitialized(), type, submit],
    `${entry} initializingHotspot inputWifi ${delivery} verifying online`,
    { isReconfiguring: true },
  ],
  [
    'nobody knows whether the printer is online',
    { online: [new Error('offline'), undefined, 'OFFLINE'] },
    [start, (session) => session.retryEntryOnlineCheck(), (s) => s.continueAfterUnknownStatus()],
    `${entry} onlineStatusUnknown checkingOnline onlineStatusUnknown inputWifi`,
  ],
  [
    'the service doesn’t take the device at first',
    { register: [undefined, new Error('busy'), { deviceId: 'D1' }] },
    [start, (session) => session.retryRegister(), (session) => session.retryRegister()],
    'resolvingModel registering registerFailed registering registerFailed registering checkingOnline inputWifi',
  ],
  [
    'the hotspot isn’t found, and the user joins it himself',
    { join: [Object.assign(new Error('gone'), { code: 'hotspotNotFound' })] },
    [start, type, submit, (session) => session.fallbackToManual(), confirm],
    `${entry} inputWifi connectingHotspot failed awaitingHotspot probing sending verifying online`,
  ],
  [
    'nobody answers on the hotspot, the second time somebody does',
    { reachable: [false, true] },
    [start, type, submit, (session) => session.retryPrinterConfig()],
    `${entry} inputWifi connectingHotspot probing failed ${delivery} verifying online`,
  ],
  [
    'the printer refuses the password: it is corrected, not typed anew',
    { send: [refused, accepted] },
    [
      start,
      type,
      submit,
      (session) => expect(session.failure).toMatchObject({ detail: 'wrong password' }),
      (session) => session.retryPrinterConfig(),
      (session) => expect(session.wifiPassword).toBe('12345678'),
      submit,
    ],
    `${entry} inputWifi ${delivery} failed inputWifi ${delivery} verifying online`,
  ],
  [
    'the printer’s answer is lost: whether it comes online tells',
    { send: [lost] },
    [start, type, submit],
    `${entry} inputWifi ${delivery} verifying online`,
    { sendUnconfirmed: true },
  ],
  [
    'the printer stays away, then comes after all',
    { online: [...Array<OnlineStatus>(41).fill('OFFLINE'), 'ONLINE'] },
    [start, type, submit, (session) => session.continueWaiting()],
    `${entry} inputWifi ${delivery} verifying verifyTimeout verifying online`,
  ],
  [
    'a hotspot isn’t there: the user looks again',
    { password: '', reachable: [false, true] },
    [start, confirm, confirm],
    `${entry} awaitingHotspot probing probeFailed probing inputWifi`,
  ],
  [
    'a scanner, online or not',
    { ...scanner, online: ['ONLINE'] },
    [start, type, submit],
    `${entry} inputWifi generatingQr verifying online`,
    { qrValue: 'code', isReconfiguring: false },
  ],
  [
    'a scanner without a code',
    { ...scanner, qr: [undefined, 'code'] },
    [start, type, submit, (session) => session.restart(), submit, type, submit],
    `${entry} inputWifi generatingQr failed inputWifi generatingQr verifying online`,
  ],
])('%s', async (_what, script, steps, expected, state = {}) => {
  const { session, phases, joins } = play(script);
  for (const step of steps) {
    // Some steps are expectations about the state in between. Others, such as fallbackToManual(),
    // return before their work is done, hence the extra turn after each.
    await step(session);
    await next();
  }
  expect(phases.join(' ')).toBe(expected);
  // A row without expected state compares with an empty object, which any session matches.
  expect(session).toMatchObject(state);
  // Each time that the phone has joined the device's network it has left it again.
  expect(joins.join()).toMatch(/^(joined,left,?)*$/);
});

test('a model that can’t be set up from here is told, and nothing is registered', async () => {
  const { session, records, lines } = play();
  // The model is changed before start() because that is where it is looked up; an empty one isn't
  // 'M1'.
  Object.assign(session.input, { model: '' });
  await session.start();
  expect(session.phase).toBe('unsupported');
  // The list is compared as a whole, so a record of a registration would make this fail.
  expect(records).toEqual([{ step: '进入' }, { step: '机型不支持回退小程序', success: false }]);
  expect(lines[0]).toBe('机型不支持站内配网: (空)');
});

const restart = (session: Session) => session.restart({ keepWifiPassword: true });
const dispose = (session: Session) => session.dispose();
const manually = (session: Session) => session.fallbackToManual();

// Each row names the held call, the script, the steps that lead to it, the way of leaving and the
// phase that must remain. Leaving by dispose() keeps the phase as it was, while restart() during
// registration gives registerFailed because there is no registerInfo yet. After changeWifiName()
// the session stays in generatingQr until the late code arrives, and only that sends it back to
// inputWifi.
test.each<
  [
    keyof NetConfigDeps | 'join',
    Script,
    ((s: Session) => unknown)[],
    (s: Session) => unknown,
    string,
  ]
>([
  ['registerDevice', {}, [start], restart, 'registerFailed'],
  ['registerDevice', {}, [start], dispose, 'registering'],
  ['join', {}, [start, type, submit], restart, 'inputWifi'],
  ['join', {}, [start, type, submit], dispose, 'connectingHotspot'],
  ['join', {}, [start, type, submit], manually, 'awaitingHotspot'],
  ['probeGateway', {}, [start, type, submit], restart, 'inputWifi'],
  ['probeGateway', {}, [start, type, submit], manually, 'awaitingHotspot'],
  [
    'probeGateway',
    { password: '' },
    [start, confirm],
    (s) => s.cancelHotspotProbe(),
    'awaitingHotspot',
  ],
  ['sendSetup', {}, [start, type, submit], restart, 'inputWifi'],
  ['sendSetup', {}, [start, type, submit], dispose, 'sending'],
  ['sendSetup', { password: '' }, [start, type, confirm], restart, 'awaitingHotspot'],
  ['getScannerQrCode', scanner, [start, type, submit], restart, 'inputWifi'],
  [
    'getScannerQrCode',
    scanner,
    [start, type, submit],
    (s) => s.changeWifiName('Other'),
    'inputWifi',
  ],
  [
    'getScannerQrCode',
    { ...scanner, currentWifi: 'Other' },
    [start, type, submit],
    (s) => s.refreshCurrentWifi(true),
    'inputWifi',
  ],
])('an answer of %s that comes too late changes nothing (%#)', async (...row) => {
  const [held, script, steps, leave, expected] = row;
  const { session, joins, letGo } = play(script, held);
  for (const step of steps) {
    step(session);
    // The last step waits for the held answer; those before it end by themselves.
    for (let turn = 0; turn < 5; turn += 1) await next();
  }
  await leave(session);
  // Let go only after leaving, which is what makes the answer late. The turns that follow give it
  // time to do harm if a check were missing.
  letGo();
  for (let turn = 0; turn < 5; turn += 1) await next();
  expect(session.phase).toBe(expected);
  expect(session.failure).toBeUndefined();
  expect(session.qrValue).toBeUndefined();
  // Either the hotspot was never tried or it was left exactly once, although both the cancellation
  // and the end of autoSend() ask for the release.
  expect(joins).toEqual(joins.length ? ['joined', 'left'] : []);
});

test('the phone’s network fills an empty name only, unless the user asks for it', async () => {
  const { session } = play({ currentWifi: 'Shop' });
  await session.start();
  await session.refreshCurrentWifi();
  expect(session.wifiName).toBe('Shop');
  session.changeWifiName('Typed');
  await session.refreshCurrentWifi();
  expect(session.wifiName).toBe('Typed');
  // Not awaited, so the typing falls between the question and its answer. changeWifiName() drops
  // the running read, and even one the user asked for can't overwrite the new text.
  const asked = session.refreshCurrentWifi(true);
  session.changeWifiName('Typed meanwhile');
  await asked;
  expect(session.wifiName).toBe('Typed meanwhile');
  await session.refreshCurrentWifi(true);
  expect(session.wifiName).toBe('Shop');
});

test('whoever joins the printer’s network by hand finds the shop’s in the field afterwards', async () => {
  const { session } = play({ password: '', currentWifi: 'Shop' });
  await session.start();
  // start() doesn't wait for the reading of the current network that the manual way sets off; this
  // turn lets it finish.
  await next();
  expect(session).toMatchObject({ phase: 'awaitingHotspot', wifiName: 'Shop' });
});

test('the device’s own network is offered nowhere', async () => {
  const { session } = play({ currentWifi: 'SETUP' });
  await session.start();
  await session.refreshCurrentWifi();
  // Read unasked, the device's own network leaves no trace. The explicit read below reports it as
  // an error instead.
  expect(session).toMatchObject({ wifiName: '', currentWifiError: undefined });
  await session.refreshCurrentWifi(true);
  expect(session).toMatchObject({ wifiName: '', currentWifiError: 'device-hotspot' });
  await session.loadWifiList();
  expect(session.wifiList).toEqual([{ SSID: 'Shop', frequency: 2412 }]);
  // Taken once for all four scans. The two refused ones leave the version alone, so the third
  // still counts; applying that one raises it.
  const { wifiInputVersion } = session;
  expect(session.applyScannedWifi({ ssid: 'SETUP', password: '1' }, wifiInputVersion)).toBe(false);
  expect(session.applyScannedWifi({ ssid: ' ', password: '1' }, wifiInputVersion)).toBe(false);
  expect(session.applyScannedWifi({ ssid: 'Shop', password: '1' }, wifiInputVersion)).toBe(true);
  // A second code was scanned for fields that have changed since.
  expect(session.applyScannedWifi({ ssid: 'Late', password: '1' }, wifiInputVersion)).toBe(false);
  expect(session).toMatchObject({ wifiName: 'Shop', wifiPassword: '1' });
});

test('whether a printer is online is asked once for all who want to know, and after it was set up', async () => {
  // The first OFFLINE answers the check in start(), the second the two calls made together. If
  // each of those asked for itself, they would already use up the ONLINE that is expected at the
  // end.
  const { session } = play({ online: ['OFFLINE', 'OFFLINE', 'ONLINE'] });
  await session.start();
  await Promise.all([session.refreshOnlineStatus(), session.refreshOnlineStatus()]);
  expect(session.refreshedOnlineStatus).toEqual({ status: 'OFFLINE' });
  session.setOnlineStatusActive(false);
  // Not awaited: asked while inactive, the question has to count as open until the session is
  // active again.
  session.refreshOnlineStatus();
  expect(session.onlineStatusChecking).toBe(true);
  session.setOnlineStatusActive(true);
  for (let turn = 0; turn < 5; turn += 1) await next();
  expect(session.onlineStatusChecking).toBe(false);
  expect(session.refreshedOnlineStatus).toEqual({ status: 'ONLINE' });
});
