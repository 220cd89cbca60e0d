/*
 * Runs the real connection class against a simulated phone. A fresh lab, a fresh connection and
 * one scan gun are set up before each test, on a fake clock that starts at zero. Tests change the
 * lab's settings or troubles, make a call, and then check its result, its error or the seconds it
 * took. The lab is installed before the connection is used, because the connection finds its
 * Bluetooth module through the object that the lab fills.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { userAlert } from '../../components/popup/userAlert';
import { setupLogger } from '../../core/usage/AppLogger';
import { BleManagerConnection } from './BleManagerConnection';
import { DeviceLab } from './DeviceLab';
import { outcome } from './outcome';
import type { VirtualDevice } from './VirtualDevice';

vi.mock('../../components/popup/userAlert', () => ({ userAlert: vi.fn(async () => undefined) }));

const ADDRESS = '00:11:22:33:44:55';

setupLogger();

let lab: DeviceLab;
let connection: BleManagerConnection;
let gun: VirtualDevice;

beforeEach(() => {
  vi.useFakeTimers({ now: 0 });
  // The mocked alert is shared by the tests, so without this a count of one would include calls
  // from earlier tests.
  vi.mocked(userAlert).mockClear();
  lab = new DeviceLab().install();
  connection = new BleManagerConnection();
  gun = lab.addScanGun('BarCode', ADDRESS);
  return () => vi.useRealTimers();
});

const connect = () => outcome(connection.connectWithUUID(ADDRESS, true));

test('a gun is connected and heard, and found among the others', async () => {
  const heard = vi.fn();
  connection.addNotifyWithIdObs(heard);
  expect(await connect()).toMatchObject({ result: { id: ADDRESS, name: 'BarCode' } });
  gun.say('6901');
  expect(heard.mock.calls).toEqual([[ADDRESS, '6901']]);
  lab.addScanGun('Scan-07', '00:11:22:33:44:66');
  // Only the end counts: the first seven characters are dropped, and "2:33:44:66" is found in the
  // address of Scan-07 but not in that of BarCode, which ends in 55.
  const found = connection.findDeviceWithMacAddress('FF:FF:F2:33:44:66');
  expect(await outcome(found)).toMatchObject({ result: { name: 'Scan-07' } });
});

test('a library that fails to start is started again by the next call', async () => {
  // The failed start is only logged, so this call polls until its ten seconds are over and then
  // rejects. The next call brings fresh options and so starts the library again.
  lab.troubles.start = 'refuse';
  expect((await connect()).error).toMatchObject({ bleEnable: false });
  lab.troubles.start = undefined;
  expect(await connect()).toMatchObject({ error: undefined });
});

test('nothing counts as sent to a device that takes no data', async () => {
  await connect();
  await connection.write({ id: ADDRESS }, btoa('abc'));
  expect(gun.text).toBe('abc');
  gun.isWritable = false;
  await expect(connection.write({ id: ADDRESS }, btoa('abc'))).rejects.toThrow('蓝牙设备异常');
});

test('who refuses the location is asked once, and then hears what is missing', async () => {
  // The refusal leaves the adapter's state unknown, so the full ten seconds are waited; one
  // operation starts the adapter once, hence one alert.
  lab.mayLocate = false;
  lab.allows = false;
  const { error, seconds } = await outcome(connection.startDiscovery());
  expect(error).toMatchObject({ locationPermissionEnable: false, locationServiceEnable: true });
  expect(seconds).toBeCloseTo(10, 0);
  expect(userAlert).toHaveBeenCalledTimes(1);
});

test('without the location service that is said at once; a radio that is off is asked for', async () => {
  lab.isLocationServiceOn = false;
  const { error, seconds } = await outcome(connection.startDiscovery());
  expect(error).toMatchObject({ locationServiceEnable: false });
  expect(seconds).toBeLessThan(1);
  lab.isLocationServiceOn = true;
  lab.switchAdapter(false);
  expect(await outcome(connection.startDiscovery())).toMatchObject({ error: undefined });
  expect(lab.questions).toBe(1);
});

test('an attempt that takes too long ends, and isn’t repeated', async () => {
  // About 1 s passes until the adapter is ready and 5 s until the attempt is given up. At 6 s the
  // 2 s for repeating are long over.
  lab.troubles.connect = 'hang';
  const { error, seconds } = await connect();
  expect(error?.message).toContain('蓝牙连接失败');
  expect(seconds).toBeLessThan(8);
});

test('a gun that never tells its services is let go', async () => {
  // Here the connection succeeds and the 15 s limit for notifications ends the wait, at about 16
  // s. The failure path must then disconnect the gun.
  lab.troubles.retrieveServices = 'hang';
  const { error, seconds } = await connect();
  expect(error?.message).toContain('蓝牙连接失败');
  expect(seconds).toBeLessThan(20);
  expect(gun.isConnected).toBe(false);
});

test('a gun that the phone also uses as a keyboard is connected and heard', async () => {
  const heard = vi.fn();
  connection.addNotifyWithIdObs(heard);
  gun.isKeyboard = true;
  expect(await connect()).toMatchObject({ error: undefined });
  gun.say('6901');
  expect(heard.mock.calls).toEqual([[ADDRESS, '6901']]);
});
