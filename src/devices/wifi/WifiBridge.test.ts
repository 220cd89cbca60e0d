/*
 * Tries `WifiBridge` against `WifiLab`, a simulated phone that the tests steer through its fields:
 * what is granted, what is switched on, and which calls hang or take long. Each test gets a fresh
 * lab and bridge and runs on fake timers, so a time limit passes only when the test moves the
 * clock. The cases cover checking the environment, listing networks, permissions, and joining a
 * hotspot and coming back.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { WifiBridge } from './WifiBridge';
import { WifiLab } from './WifiLab';

const ANDROID_9 = 28;
const ANDROID_14 = 34;

let lab: WifiLab;
let bridge: WifiBridge;

beforeEach(() => {
  // Comes first, so that a timer started by the lab or the bridge is already a fake one.
  vi.useFakeTimers();
  lab = new WifiLab().install(ANDROID_14).addNetwork('Shop', '12345678', 2437);
  lab.addPrinter('S1', 'SETUP', 'secret');
  bridge = new WifiBridge();
});
afterEach(() => {
  vi.useRealTimers();
});

/**
 * Joining takes both on Android 14: with `fineLocation` alone the check answers
 * `nearby-permission`.
 */
const allowAll = () => {
  for (const one of ['fineLocation', 'nearbyWifiDevices'] as const) lab.granted.add(one);
};

test.each<[string, () => void, object]>([
  ['all is there', allowAll, { permission: 'granted', ready: true }],
  [
    'no permission',
    () => {},
    { permission: 'denied', ready: false, reason: 'location-permission' },
  ],
  [
    'joining needs one more',
    () => lab.granted.add('fineLocation'),
    { permission: 'denied', ready: false, reason: 'nearby-permission' },
  ],
  [
    'Wi-Fi is off',
    () => {
      allowAll();
      lab.isOn = false;
    },
    { permission: 'granted', ready: false, reason: 'wifi-disabled' },
  ],
  [
    'the location service is off',
    () => {
      allowAll();
      lab.isLocationServiceOn = false;
    },
    { permission: 'granted', ready: false, reason: 'location-services-off' },
  ],
  [
    'the phone doesn’t answer',
    () => {
      allowAll();
      lab.troubles.isEnabled = 'hang';
    },
    { permission: 'granted', ready: false, reason: 'unknown' },
  ],
  [
    'an iPhone',
    () => {
      // Installed anew without an API level, the lab is no longer an Android phone.
      lab.install();
    },
    { permission: 'blocked', ready: false, reason: 'unsupported' },
  ],
])('the environment where %s', async (_what, prepare, expected) => {
  prepare();
  const environment = bridge.checkEnvironment('connect');
  // The clock moves before the answer is awaited: where the phone hangs, only a time limit can
  // bring one, and it must come within 3000 ms.
  await vi.advanceTimersByTimeAsync(3000);
  expect(await environment).toEqual(expected);
  // A check only looks; it must not ask the user for anything.
  expect(lab.questions).toBe(0);
});

test('a check that nobody waits for any more rejects as cancelled', async () => {
  lab.troubles.isEnabled = 'hang';
  allowAll();
  const controller = new AbortController();
  const check = bridge.checkEnvironment('read', controller.signal);
  // The phone hangs and the clock stands still, so the abort alone must end the check. A signal
  // that is aborted beforehand rejects as well.
  controller.abort();
  await expect(check).rejects.toThrow('cancelled');
  await expect(bridge.checkEnvironment('read', controller.signal)).rejects.toThrow('cancelled');
});

test('where the system gives no fresh list any more, the last one serves, unless it is empty', async () => {
  const names = async () => (await bridge.loadWifiList()).map(({ SSID }) => SSID);
  // With no scan left and no earlier list the call fails. The one scan allowed next finds both
  // networks, and the call after it gets the same two from the last list.
  lab.scansLeft = 0;
  await expect(names()).rejects.toMatchObject({ code: 'couldNotScan' });
  lab.scansLeft = 1;
  expect(await names()).toEqual(['Shop', 'SETUP']);
  expect(await names()).toEqual(['Shop', 'SETUP']);
  // Once the Wi-Fi is off, the remembered list doesn't serve any more.
  lab.isOn = false;
  await expect(names()).rejects.toMatchObject({ code: 'couldNotEnableWifi' });
});

test('a scan that never ends is given up', async () => {
  lab.troubles.reScanAndLoadWifiList = 'hang';
  // The expectation is attached before the clock moves; otherwise the promise would reject with
  // nobody handling it.
  const list = expect(bridge.loadWifiList()).rejects.toMatchObject({ code: 'wifiScanTimeout' });
  await vi.advanceTimersByTimeAsync(10_000);
  await list;
});

test('who tells only roughly where he is isn’t asked again', async () => {
  lab.granted.add('coarseLocation');
  const refused = { code: 'locationPermissionMissing' };
  await expect(bridge.ensureHotspotPermissions({ cancelled: false })).rejects.toMatchObject(
    refused,
  );
  expect(lab.questions).toBe(0);
});

test('reading needs no permission for devices nearby', async () => {
  lab.granted.add('fineLocation');
  // The lab would refuse any question now, so `granted` shows that the location permission was
  // enough by itself.
  lab.allows = false;
  expect(await bridge.ensurePermissions()).toBe('granted');
  lab.granted.clear();
  expect(await bridge.ensurePermissions()).toBe('denied');
});

const hotspot = { ssid: 'SETUP', password: 'secret' };

test.each([
  ['a new phone', ANDROID_14],
  ['an older one, which would lose the shop’s network', ANDROID_9],
  ['an iPhone', undefined],
])(
  '%s joins the hotspot, and is back afterwards, however often that is asked',
  async (_phone, api) => {
    lab.install(api);
    const { signal } = new AbortController();
    await bridge.connectToHotspot({ ...hotspot, signal });
    expect(lab.current).toBe('SETUP');
    await bridge.releaseHotspot('SETUP', signal);
    // The second release must find nothing left to do and still succeed, with the phone staying in
    // the shop's network.
    await bridge.releaseHotspot('SETUP', signal);
    expect(lab.current).toBe('Shop');
  },
);

test('a phone that is called back while it is joining comes back too', async () => {
  // Joining takes 5000 ms and is aborted after 1000, so the phone is still at it when the promise
  // rejects. The clock then runs to 6000, past the end of the join, and the release must bring the
  // phone back even so.
  lab.troubles.connectToProtectedWifiSSID = 5000;
  const controller = new AbortController();
  const { signal } = controller;
  const joining = bridge.connectToHotspot({ ...hotspot, signal });
  await vi.advanceTimersByTimeAsync(1000);
  controller.abort();
  await expect(joining).rejects.toThrow('cancelled');
  // The signal is already aborted here, and that must not keep the release from working.
  const released = bridge.releaseHotspot('SETUP', signal);
  await vi.advanceTimersByTimeAsync(5000);
  await released;
  expect(lab.current).toBe('Shop');
});

test('a hotspot that isn’t there is looked for twice', async () => {
  lab.printers[0].isHotspotOpen = false;
  const { signal } = new AbortController();
  const joining = expect(bridge.connectToHotspot({ ...hotspot, signal })).rejects.toMatchObject({
    code: 'hotspotNotFound',
  });
  // Leaves time for the pause between the two looks.
  await vi.advanceTimersByTimeAsync(3000);
  await joining;
  // The lab counts its scans down, so what is left shows how many were used.
  expect(lab.scansLeft).toBe(2);
});
