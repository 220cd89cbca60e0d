// @vitest-environment jsdom
import { runInAction } from 'mobx';
import { beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { ask, openTestShop } from '../../bill/testShop';
import { ScanSvc } from '../../components/scan/ScanSvc';
import { EventBus } from '../../core/events/EventBus';
import { EventTypes } from '../../core/events/EventTypes';
import { stores } from '../../core/stores';
import { navigationRef } from '../../navigation/navigationRef';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { CloudDeviceNetConfigSession } from '../netConfig/CloudDeviceNetConfigSession';
import type { CloudDeviceNetConfigInput, NetConfigPhase } from '../netConfig/netConfigTypes';
import type { WifiScanAdaptor } from '../wifi/WifiScanAdaptor';
import { CloudDeviceSetup } from './CloudDeviceSetup';
import { openCloudDeviceNetConfig } from './openCloudDeviceNetConfig';

const printer = { source: 'printer', deviceId: 'QP20001', serialNo: 'QP20001', model: 'QP-80' };
const scanner = { source: 'scanner', deviceId: 'QS10004', serialNo: 'QS10004', model: 'QS-1' };

beforeAll(async () => {
  await openTestShop();
  runInAction(() => {
    stores.commonStore.thirdPartyServerUrl = { printerUrl: 'http://shop.test' };
  });
});
// Some spies sit on shared objects such as navigationRef and ScanSvc.prototype, and would
// otherwise reach into the next test.
beforeEach(() => vi.restoreAllMocks());

/** A page in front, whose session goes where the test sends it. */
function open(input: object, routes: string[] = []) {
  // Keeps the handlers by event name, so that a test can play blur and focus itself.
  const listeners: Record<string, () => void> = {};
  const navigation = {
    isFocused: () => true,
    addListener(name: string, listener: () => void) {
      listeners[name] = listener;
      return () => delete listeners[name];
    },
    // These routes stand for the navigation stack. completeScannerQr looks for the scanner list in
    // them to choose between navigate and replace.
    getState: () => ({ routes: routes.map((name) => ({ name })) }),
    navigate: vi.fn(),
    replace: vi.fn(),
  };
  const session = new CloudDeviceNetConfigSession(input as CloudDeviceNetConfigInput);
  // Nothing real starts on opening; the tests move the phase themselves through go.
  vi.spyOn(session, 'start').mockResolvedValue();
  const setup = new CloudDeviceSetup(session, navigation as unknown as ScreenProps['navigation']);
  const close = setup.open();
  // MobX runs the reaction on the phase when the action ends, so its effects are there as soon as
  // go returns and can be checked without waiting.
  const go = (phase: NetConfigPhase) =>
    runInAction(() => {
      session.phase = phase;
    });
  return { setup, session, navigation, listeners, close, go };
}

function successes() {
  // Each call has its own array, so what earlier tests emitted is not in it.
  const heard: unknown[] = [];
  EventBus.on(EventTypes.CLOUD_DEVICE_NET_CONFIG_SUCCESS, (success) => heard.push(success));
  return heard;
}

test('a browser says at once that it reaches no new printer; a scanner reads its screen', async () => {
  const navigate = vi.spyOn(navigationRef, 'navigate').mockReturnValue();
  // Hides the helper of the same name: here only the navigation is checked, and no setup is
  // created.
  const open = (input: object) => openCloudDeviceNetConfig(input as CloudDeviceNetConfigInput);
  await expect(open(printer)).rejects.toThrow('手机App');
  await open(scanner);
  // The single call also proves that the rejected printer did not navigate.
  expect(navigate.mock.calls).toEqual([['CloudDeviceNetConfigScreen', { input: scanner }]]);
});

test('a printer’s success is told once, however often it comes online', () => {
  const heard = successes();
  const { go, close } = open(printer);
  go('online');
  // The phase has to leave 'online' before the reaction can fire for it again. The second 'online'
  // does reach the setup, and hasReported stops it there.
  go('inputWifi');
  go('online');
  expect(heard).toMatchObject([{ deviceId: 'QP20001', model: 'QP-80', source: 'printer' }]);
  close();
});

test('a scanner belongs to the shop once the user says that it has read the code', async () => {
  const heard = successes();
  const { setup, session, navigation, go, close } = open(scanner);
  runInAction(() => {
    session.qrValue = 'code';
  });
  go('online');
  const version = session.wifiInputVersion;
  // First an old code with the right version, then the right code with an old version. Either
  // mismatch is enough for the press to be ignored.
  setup.completeScannerQr('former code', version);
  setup.completeScannerQr('code', version - 1);
  expect(heard).toEqual([]);
  setup.completeScannerQr('code', version);
  // A double press: the second call finds hasReported set, so there is one event and one replace.
  setup.completeScannerQr('code', version);
  expect(heard).toHaveLength(1);
  expect(navigation.replace.mock.calls).toEqual([
    ['SmartScannerConfigScreen', { scannerTab: 'cloud' }],
  ]);
  const codes = () =>
    ask('vx-printer-device-config-list', { deviceType: 2 }).rows.map(
      (row: typeof scanner & { code: string }) => row.code,
    );
  // completeScannerQr does not wait for the binding, so the shop's list is polled until the
  // scanner turns up.
  await expect.poll(codes, { timeout: 20_000 }).toContain('QS10004');
  close();
});

test('the list of scanners that is open below gets the new one', () => {
  const { setup, session, navigation, go, close } = open({ ...scanner, skipAutoBind: true }, [
    'SmartScannerConfigScreen',
  ]);
  runInAction(() => {
    session.qrValue = 'code';
  });
  go('online');
  setup.completeScannerQr('code', session.wifiInputVersion);
  const params = { scannerTab: 'cloud' };
  // With the list already in the stack the setup goes back to it, and merge keeps the parameters
  // it has while adding the tab.
  const list = { name: 'SmartScannerConfigScreen', params, merge: true };
  expect(navigation.navigate.mock.calls).toEqual([[list]]);
  close();
});

test('back on the page, the printer is asked once whether it is online', () => {
  const { session, listeners, close } = open(printer);
  const refresh = vi.spyOn(session, 'refreshOnlineStatus').mockResolvedValue();
  // A focus without an earlier blur refreshes nothing, because needsRefresh is set only on
  // leaving. After the blur the first focus uses it up, and the second finds it false.
  listeners.focus();
  expect(refresh).not.toHaveBeenCalled();
  listeners.blur();
  listeners.focus();
  listeners.focus();
  expect(refresh).toHaveBeenCalledTimes(1);
  close();
});

test('in another shop nothing goes on', () => {
  const heard = successes();
  const { setup, session, go, close } = open(printer);
  const dispose = vi.spyOn(session, 'dispose');
  const { user } = stores.userStore;
  // Another shopId changes the string that signedInContext builds, so the setup leaves its context
  // at the end of this action.
  runInAction(() => {
    stores.userStore.user = user && { ...user, shopId: 999 };
  });
  expect(setup.isContextChanged).toBe(true);
  expect(dispose).toHaveBeenCalled();
  // The phase still changes, but followPhase stops because the setup is no longer valid.
  go('online');
  expect(heard).toEqual([]);
  close();
  // The user store is shared, so later tests need the former user back.
  runInAction(() => {
    stores.userStore.user = user;
  });
});

test('a network’s code fills the fields, unless they were changed since the camera opened', async () => {
  const { setup, session, go, close } = open(printer);
  go('inputWifi');
  vi.spyOn(navigationRef, 'goBack').mockReturnValue();
  let adaptor: WifiScanAdaptor | undefined;
  // Only keeps the adaptor, so no camera opens and the test feeds the texts to parse itself.
  vi.spyOn(ScanSvc.prototype, 'scan').mockImplementation(async (task) => {
    adaptor = task as WifiScanAdaptor;
  });
  // The result callback accepts a code only while the current route carries its own adaptor. The
  // function reads the variable when called, so it also follows the second scan.
  vi.spyOn(navigationRef, 'getCurrentRouteParams').mockImplementation(() => ({ adaptor }));

  await setup.scanWifi();
  expect(() => adaptor?.parse('https://a.b')).toThrow('二维码');
  expect(adaptor?.parse('WIFI:T:WPA;S:Shop;P:12345678;;')).toBe(false);
  expect([session.wifiName, session.wifiPassword]).toEqual(['Shop', '12345678']);

  await setup.scanWifi();
  // An edit after the camera opened outdates the scan, so 'Shop' is dropped and the typed name
  // stays.
  session.changeWifiName('Other');
  adaptor?.parse('WIFI:T:WPA;S:Shop;P:12345678;;');
  expect(session.wifiName).toBe('Other');
  close();
});
