import { beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { AppAlert } from '../../components/popup/AppAlert';
import { userAlert } from '../../components/popup/userAlert';
import { AppStorage } from '../../core/AppStorage';
import type { CommonStore } from '../../core/CommonStore';
import { stores } from '../../core/stores';
import { setupLogger } from '../../core/usage/AppLogger';
import { terminalScanner } from '../../platform/terminalScanner';
import { BleManagerConnection } from '../../print/bluetooth/BleManagerConnection';
import { DeviceLab } from '../../print/bluetooth/DeviceLab';
import { queryPeripherals } from '../../print/bluetooth/knownPeripherals';
import { outcome } from '../../print/bluetooth/outcome';
import { PrintLog } from '../../print/PrintLog';
import { SmartScannerSvc } from '../SmartScannerSvc';
import { ScanGunManager } from './ScanGunManager';

vi.mock('../../components/popup/userAlert', () => ({ userAlert: vi.fn(async () => undefined) }));

setupLogger();

// The connection knows one phone for as long as the application runs.
const lab = new DeviceLab().install();
let manager: ScanGunManager;
let codes: string[];
let last = 0;

const fakeClock = () => vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'Date'] });

beforeAll(async () => {
  stores.commonStore = { unitId: 12, shopId: 34, businessParams: {} } as CommonStore;
  // It is there before the clock is turned.
  await queryPeripherals();
  fakeClock();
  await outcome(BleManagerConnection.getInstance().search());
  vi.useRealTimers();
});

/** Turns the clock; what doesn't follow the clock gets its time, too. */
async function until(check: () => unknown) {
  while (!check()) await vi.advanceTimersByTimeAsync(100);
}

function start() {
  const started = new ScanGunManager();
  codes = [];
  started.onCode = (code) => codes.push(code);
  return started;
}

beforeEach(async () => {
  await AppStorage.save({ key: 'sannnerConfifMVK', data: 1 });
  await AppStorage.save({ key: 'storageScanGun', data: [] });
  manager = start();
  fakeClock();
  return () => {
    manager.listen(false);
    vi.useRealTimers();
  };
});

function newGun() {
  last += 1;
  return lab.addScanGun(`BarCode ${last}`, `00:11:22:33:44:${10 + last}`);
}

async function connectNew() {
  const gun = newGun();
  await outcome(manager.connect({ id: gun.address, name: gun.name }));
  return gun;
}

const connected = () => [...manager.connectedGun.keys()];

test('two guns that read at the same moment give two right codes; the log has the end of each', async () => {
  const log = vi.spyOn(PrintLog, 'log');
  const [one, two] = [await connectNew(), await connectNew()];
  one.say('690123');
  two.say('28190');
  await vi.advanceTimersByTimeAsync(100);
  one.say('4567\r');
  two.say('0042\n');
  await vi.advanceTimersByTimeAsync(150);
  expect(codes).toEqual([]);
  await vi.advanceTimersByTimeAsync(100);
  expect(codes).toEqual(['6901234567', '281900042']);
  expect(JSON.stringify(log.mock.calls)).toContain('10, 4567');
  expect(JSON.stringify(log.mock.calls)).not.toContain('01234567');
});

test.each([
  ['a Chinese style code, cut in the midst of a letter', '春A-01', '春A-01'],
  ['an address', 'https://a.b/?c=%20d', 'https://a.b/?c=%20d'],
  ['bytes that are no text', Uint8Array.of(0xb4, 0xba, 0x41), '´ºA'],
])('%s is read as it was printed', async (_what, printed, expected) => {
  const gun = await connectNew();
  const bytes = typeof printed === 'string' ? new TextEncoder().encode(printed) : printed;
  gun.say(String.fromCharCode(...bytes.slice(0, 1)));
  gun.say(String.fromCharCode(...bytes.slice(1)));
  await vi.advanceTimersByTimeAsync(250);
  expect(codes).toEqual([expected]);
});

test('only guns are offered, those in use first', async () => {
  lab.addPrinter('barcode printer', '00:11:22:33:44:99');
  const gun = await connectNew();
  const other = newGun();
  await outcome(manager.search());
  const [inUse, others] = manager.sections;
  expect(inUse.data.map(({ id }) => id)).toEqual([gun.address]);
  expect(others.data.map(({ name }) => name)).toContain(other.name);
  expect(others.data.map(({ name }) => name)).not.toContain('barcode printer');
});

test('a gun that was switched off comes back by itself, also after a new start', async () => {
  const gun = await connectNew();
  manager.listen(true);
  gun.switchOff();
  expect(connected()).toEqual([]);
  await vi.advanceTimersByTimeAsync(20_000);
  gun.isOn = true;
  await until(() => connected().includes(gun.address));

  manager.listen(false);
  gun.drop();
  manager = start();
  manager.listen(true);
  await until(() => connected().includes(gun.address));
  gun.say('6901');
  await vi.advanceTimersByTimeAsync(300);
  expect(codes).toEqual(['6901']);
});

test('a gun that can’t be connected doesn’t keep another one waiting, and gets its turn again', async () => {
  const [stubborn, gun] = [await connectNew(), await connectNew()];
  manager.listen(true);
  lab.troubles.retrieveServices = 'hang';
  stubborn.drop();
  await vi.advanceTimersByTimeAsync(1000);
  lab.troubles.retrieveServices = undefined;
  gun.drop();
  await vi.advanceTimersByTimeAsync(1000);
  expect(connected()).toEqual([gun.address]);
  await until(() => connected().includes(stubborn.address));
});

test('what a gun reads comes to the page that waits for codes, and to nobody after it', async () => {
  const gun = await connectNew();
  gun.drop();
  vi.spyOn(terminalScanner, 'subscribe').mockReturnValue(() => undefined);
  const alert = vi.spyOn(AppAlert, 'alert').mockReturnValue();
  const read = vi.fn();
  const key = SmartScannerSvc.addObserver(read);
  while (!read.mock.calls.length) {
    gun.say('69|01\r\n');
    await vi.advanceTimersByTimeAsync(300);
  }
  SmartScannerSvc.removeObserver(key);
  gun.say('6902');
  await vi.advanceTimersByTimeAsync(300);
  expect(read.mock.calls).toEqual([['6901']]);
  expect(alert).toHaveBeenCalledOnce();
});

test('a gun that was disconnected by hand stays away', async () => {
  const gun = await connectNew();
  manager.listen(true);
  await outcome(manager.disConnect({ id: gun.address, name: gun.name }));
  await vi.advanceTimersByTimeAsync(20_000);
  expect(gun.isConnected).toBe(false);
  expect(await AppStorage.load({ key: 'storageScanGun' })).toEqual([]);
});

test('who sells isn’t asked for anything because of a gun', async () => {
  const gun = await connectNew();
  gun.drop();
  lab.mayUseNearbyDevices = false;
  manager.listen(true);
  await vi.advanceTimersByTimeAsync(30_000);
  expect(userAlert).not.toHaveBeenCalled();
  expect(connected()).toEqual([]);
  lab.mayUseNearbyDevices = true;
  await until(() => connected().includes(gun.address));
});

test('the one gun of former times is taken over for good', async () => {
  const gun = newGun();
  await AppStorage.save({ key: 'sannnerConfifMVK', data: 0 });
  await AppStorage.save({ key: 'smartScannerCacheKey', data: { mac: gun.address } });
  manager = start();
  manager.listen(true);
  await until(() => connected().includes(gun.address));
  expect(await AppStorage.load({ key: 'storageScanGun' })).toEqual([gun.address]);
});
