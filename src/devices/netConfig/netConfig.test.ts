// @vitest-environment jsdom
import { runInAction, when } from 'mobx';
import { beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { insert } from '../../../server/core/records/record';
import { joinNetwork, readSetupCode } from '../../../server/devices/madeDevices';
import { openTestShop } from '../../bill/testShop';
import { loadPrinterPrefixMap } from '../../core/parameters/systemLoaders';
import { stores } from '../../core/stores';
import { NetClient } from '../../net/NetClient';
import { timers } from '../../platform/timers';
import { failureTitle } from '../setup/failureTitle';
import { WifiLab } from '../wifi/WifiLab';
import { CloudDeviceNetConfigSession } from './CloudDeviceNetConfigSession';

const ANDROID_14 = 34;
const PRINTER = 'QP20001';
const SCANNER = 'QS10004';

let lab: WifiLab;

// The lab is made anew before each test, but the test shop and its stores are opened once and
// shared, so a test that changes a store has to put the former value back itself.
beforeAll(async () => {
  await openTestShop();
  runInAction(() => {
    stores.commonStore.thirdPartyServerUrl = { printerUrl: 'http://shop.test' };
  });
  await loadPrinterPrefixMap();
});

beforeEach(() => {
  // What a lab printer is told goes on to the server's made devices, so the online status that a
  // session asks for there follows from the password the printer really got.
  const tellServer = (code: string, { ssid, password }: { ssid: string; password: string }) =>
    joinNetwork(code, ssid, password);
  lab = new WifiLab(tellServer).install(ANDROID_14).addNetwork('Shop', '12345678', 2437);
  lab.addPrinter(PRINTER, 'QP-80-SETUP', 'qp80setup');
});

/**
 * The serial number equals the device id, and `findPrinter` compares it with what the printer on
 * the hotspot says of itself. A test therefore has to add its lab printer under the same id.
 */
function setUp(source: 'printer' | 'scanner', deviceId: string, model: string) {
  const input = { source, deviceId, serialNo: deviceId, model };
  // A printer is online with the first question; a scanner is asked again at once.
  const sleep = () => new Promise<void>((resolve) => source === 'scanner' && setImmediate(resolve));
  // For a printer the promise stays pending, so a session that awaited it would hang instead of
  // passing late. This replaces the session's own `sleep` alone: the pauses in `printerLink` call
  // `timers.sleep` directly, which is why some tests spy on that as well.
  return new CloudDeviceNetConfigSession(input, { sleep });
}

test('a new printer comes online with the right password only, and the phone is back each time', async () => {
  const session = setUp('printer', PRINTER, 'QP-80');
  await session.start();
  expect(session).toMatchObject({ phase: 'inputWifi', mode: 'auto', entryOnlineStatus: 'OFFLINE' });
  await session.refreshCurrentWifi();
  expect(session.wifiName).toBe('Shop');
  session.changeWifiPassword('87654321');
  await session.submit();
  // The detail is the printer's own `result`, which `sendOutcome` passes on for a rejection; it
  // says that the Wi-Fi password is wrong.
  expect(session.failure).toMatchObject({ stage: 'send', detail: 'Wi-Fi 密码不正确' });
  expect(lab.current).toBe('Shop');
  await session.retryPrinterConfig();
  session.changeWifiPassword('12345678');
  await session.submit();
  expect(session.phase).toBe('online');
  expect(lab.current).toBe('Shop');
});

const ANDROID_9 = 28;

// Each row names the Android API level, the phase to wait for and the session method that is
// called in it. `as const` keeps the literals, without which `session[leave]` wouldn't type-check.
test.each([
  [ANDROID_14, 'connectingHotspot', 'dispose'],
  [ANDROID_9, 'probing', 'restart'],
  [undefined, 'sending', 'dispose'],
  [ANDROID_14, 'releasingHotspot', 'fallbackToManual'],
] as const)('on Android %s, who leaves while %s (%s) is back at home', async (...row) => {
  const [api, phase, leave] = row;
  vi.spyOn(timers, 'sleep').mockResolvedValue();
  // Installs the lab again with the row's level, in place of the one from `beforeEach`.
  lab.install(api);
  const session = setUp('printer', PRINTER, 'QP-80');
  await session.start();
  session.confirmHotspotInitialized();
  session.changeWifiName('Shop');
  session.changeWifiPassword('not this one');
  // Armed before `submit`, as the phases pass while that runs and a later `when` could miss them.
  const left = when(() => session.phase === phase).then(() => session[leave]());
  await session.submit();
  // If the phase never came, this would stay pending and the test would time out, so a passing row
  // also proves that the phase was reached.
  await left;
  await expect.poll(() => lab.current, { timeout: 20_000 }).toBe('Shop');
  vi.restoreAllMocks();
});

const LABELS = 'QL30001';

test('a printer whose network is joined by hand gets the password, and nobody else', async () => {
  vi.spyOn(timers, 'sleep').mockResolvedValue();
  const printer = lab.addPrinter(LABELS, 'QL-60-SETUP', 'on its paper');
  // The silence leads to `sendUnconfirmed` below: `sendSetup` gets no answer to `/setup`, and
  // `sendOutcome` gives no failure for that, so the online check decides.
  printer.isSilent = true;
  // The shop's router listens where printers do.
  lab.routerQuestions = [];
  const session = setUp('printer', LABELS, 'QL-60');
  await session.start();
  lab.joinByHand('QL-60-SETUP');
  await session.confirmHotspotConnected();
  expect(session.phase).toBe('inputWifi');
  session.changeWifiName('Shop');
  session.changeWifiPassword('12345678');

  // The phone has gone back by itself, as the printer's network doesn't lead anywhere.
  lab.joinByHand('Shop');
  // On the shop's network `findPrinter` rejects in all three attempts, so `isSent` stays false and
  // the answer is `unreachable` instead of an unconfirmed sending.
  await session.submit();
  expect(session.failure).toMatchObject({ reason: 'probe-unreachable' });
  lab.joinByHand('QL-60-SETUP');
  // No second `submit` is needed here: the retry goes on with the name and password entered
  // before.
  await session.retryPrinterConfig();
  expect(session).toMatchObject({ phase: 'online', sendUnconfirmed: true });
  // The router may well be asked for `/status`, since that is how a printer is told from it, but
  // `/setup` carries the password.
  expect(lab.routerQuestions).not.toContain('/setup');
  expect(lab.isKeptToWifi).toBe(false);
  vi.restoreAllMocks();
});

test('a printer beside the one that is meant isn’t taken for it, nor told the password', async () => {
  vi.spyOn(timers, 'sleep').mockResolvedValue();
  // Takes away the right printer from `beforeEach`, so the hotspot of that name belongs to a
  // printer with another serial number.
  lab.printers.length = 0;
  lab.addPrinter('QP29999', 'QP-80-SETUP', 'qp80setup');
  const session = setUp('printer', PRINTER, 'QP-80');
  await session.start();
  session.confirmHotspotInitialized();
  session.changeWifiName('Shop');
  session.changeWifiPassword('12345678');
  await session.submit();
  // `findPrinter` throws `OTHER_PRINTER` when the serial numbers differ, and the title has to say
  // so in words: "another printer". The same is expected below, once the network is joined by
  // hand.
  expect(failureTitle(session.failure)).toContain('另一台打印机');
  expect(session.phase).toBe('failed');
  session.fallbackToManual();
  lab.joinByHand('QP-80-SETUP');
  await session.confirmHotspotConnected();
  expect(session.phase).toBe('probeFailed');
  expect(failureTitle(session.failure)).toContain('另一台打印机');
  expect(lab.printers[0].ssid).toBe('');
  vi.restoreAllMocks();
});

test('the service hears by which pair it knows the model', async () => {
  const { commonStore } = stores;
  const former = commonStore.cloudDeviceNetConfigModelsRaw;
  const pair = { secretId: 'QS', secretKey: 's3cret' };
  runInAction(() => {
    // `resolveModel` parses this text with each call, so the pair counts from the next session on.
    commonStore.cloudDeviceNetConfigModelsRaw = JSON.stringify([
      { model: 'QS-1', kind: 'scanner', ...pair },
    ]);
  });
  // Without an implementation of its own the spy merely records, and the requests still reach the
  // test shop.
  const ask = vi.spyOn(NetClient, 'postFullUrl');
  const session = setUp('scanner', SCANNER, 'QS-1');
  await session.start();
  session.changeWifiName('Shop');
  session.changeWifiPassword('12345678');
  // Not awaited, as nobody reads the code in this test and the session would go on asking whether
  // the scanner is online; `dispose` ends it.
  session.submit();
  await expect.poll(() => session.qrValue, { timeout: 30_000 }).toBeTruthy();
  session.dispose();
  const asked = ask.mock.calls.map(([, { apiKey, jsonParam = '{}' }]) => [
    apiKey,
    JSON.parse(String(jsonParam)),
  ]);
  for (const method of ['registerDevice', 'getOnlineStatus', 'getScannerQrCode']) {
    expect(asked).toContainEqual([`vx-printer-${method}`, expect.objectContaining(pair)]);
  }
  runInAction(() => {
    commonStore.cloudDeviceNetConfigModelsRaw = former;
  });
  vi.restoreAllMocks();
});

test('a scanner is online once it has read the code', async () => {
  const session = setUp('scanner', SCANNER, 'QS-1');
  await session.start();
  session.changeWifiName('Shop');
  session.changeWifiPassword('12345678');
  // Awaiting `submit` right here would block the test: it ends once the scanner is online, and
  // that takes `readSetupCode` further down.
  const done = session.submit();
  await expect.poll(() => session.qrValue, { timeout: 30_000 }).toBeTruthy();
  expect(readSetupCode(SCANNER)).toBe(true);
  await done;
  expect(session.phase).toBe('online');
});

test.each([
  ['nobody made', 'QP00000', '设备不存在'],
  ['another merchant works with', 'QS10003', '其他商户'],
])('a device that %s can’t be set up', async (_what, code, message) => {
  const other = { id: '', unitId: 2, shopId: 21, userId: 201, isBoss: true, origin: '' };
  // Matters for the second row alone; the code of the first one stays unknown to the server. Both
  // are refused while registering, so `start` is enough and no Wi-Fi is entered.
  insert('cloudDevice', { code: 'QS10003' }, other);
  const session = setUp('scanner', code, 'QS-1');
  await session.start();
  expect(session).toMatchObject({
    phase: 'registerFailed',
    failure: { detail: expect.stringContaining(message) },
  });
});
