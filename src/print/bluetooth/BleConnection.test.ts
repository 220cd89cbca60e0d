/*
 * Runs `BleConnection` against a simulated iPhone radio with virtual printers and scan guns. Each
 * test gets a new lab and a new connection, so no list, subscription or connection passes from one
 * to the next. `lab.troubles` makes single radio calls refuse, hang or take long, and the devices
 * themselves can be switched off or dropped. Time is that of a fake clock, so the seconds checked
 * here come from the limits in the code and not from the machine.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { setupLogger } from '../../core/usage/AppLogger';
import { PrintLog } from '../PrintLog';
import { BleConnection } from './BleConnection';
import { DeviceLab } from './DeviceLab';
import { outcome } from './outcome';
import type { VirtualDevice } from './VirtualDevice';
import { iPhoneIdOf } from './virtualBleRadio';

const ADDRESS = '00:11:22:33:AA:55';

setupLogger();

let lab: DeviceLab;
let connection: BleConnection;
let printer: VirtualDevice;
let device: { id: string; name: string };

beforeEach(() => {
  vi.useFakeTimers({ now: 0 });
  vi.spyOn(PrintLog, 'printResult').mockReturnValue();
  lab = new DeviceLab('iOS').install();
  connection = new BleConnection();
  printer = lab.addPrinter('Receipts', ADDRESS);
  device = { id: iPhoneIdOf(printer), name: printer.name };
  // Vitest runs the returned function after each test, which gives the real clock back.
  return () => vi.useRealTimers();
});

/**
 * The data is Base64, but `count` is the number of bytes before encoding, which is also what
 * `received` counts.
 */
const bytes = (count: number) => btoa('x'.repeat(count));

// With pieces of 120 bytes, 250 become 120, 120 and 10; hence three steps of progress.
test('the first print starts the radio, and sends exactly the bytes in pieces', async () => {
  const progress: number[] = [];
  const write = connection.write(device, bytes(250), 4, (part) => progress.push(part));
  expect(await outcome(write)).toMatchObject({ error: undefined });
  expect(printer.received).toHaveLength(250);
  expect(progress).toEqual([1 / 3, 2 / 3, 1]);
});

// The radio connects but the services are refused. At 1.5 seconds the connection is still trying,
// and the printer must be free between two tries; one left connected would look ready although
// nothing can be written to it.
test('a printer whose services can’t be read at first is connected anew, not taken for connected', async () => {
  lab.troubles.discoverAllServicesAndCharacteristicsForDevice = 'refuse';
  const connecting = connection.connectWithUUID(device.id);
  await vi.advanceTimersByTimeAsync(1500);
  expect(printer.isConnected).toBe(false);
  lab.troubles.discoverAllServicesAndCharacteristicsForDevice = undefined;
  expect(await outcome(connecting)).toMatchObject({ result: device });
  await outcome(connection.write(device, bytes(1)));
  expect(printer.received).toHaveLength(1);
});

// Both cases end at `STARTING_MS`: the state is looked at after 0, 1 and 2 seconds, and the third
// look gives up. The longer wait is for a state still unknown.
test.each<[string, () => void, string, number]>([
  ['is off', () => lab.switchAdapter(false), '蓝牙未开启，请开启蓝牙', 2],
  [
    'may not be used',
    () => {
      lab.mayUseNearbyDevices = false;
      lab.allows = false;
    },
    'Quillo蓝牙未打开，请打开蓝牙权限',
    2,
  ],
])('Bluetooth that %s is said to be so', async (_case, spoil, message, limit) => {
  spoil();
  const { error, seconds } = await outcome(connection.connect(device));
  expect(error?.message).toBe(message);
  expect(seconds).toBeCloseTo(limit, 0);
});

// Without a characteristic that confirms writes the job fails before the first piece.
test('a printer that takes no data is no printer', async () => {
  printer.isWritable = false;
  expect(await outcome(connection.write(device, bytes(1)))).toMatchObject({
    error: { message: '蓝牙设备异常' },
  });
});

// The search compares from the eighth character on, here `2:33:AA:55`, so the false beginning does
// no harm. The second search finds an empty list and has to go by the connected devices and the
// address remembered from before.
test('a printer is found by the end of its address, also while it is connected and keeps silent', async () => {
  const search = () => outcome(connection.findDeviceWithMacAddress(`FF:FF:F${ADDRESS.slice(7)}`));
  expect(await search()).toMatchObject({ result: device });
  await outcome(connection.connect(device));
  await outcome(connection.startDiscovery());
  expect(connection.availableDevices).toEqual([]);
  expect(await search()).toMatchObject({ result: device });
});

test('a printer that isn’t there is looked for until about the sixteenth second', async () => {
  printer.switchOff();
  const { error, seconds } = await outcome(connection.findDeviceWithId(device.id));
  expect(error?.message).toContain('未找到');
  // A precision of -1 allows a difference of just under 5 seconds.
  expect(seconds).toBeCloseTo(15, -1);
});

// Two searches share one scan. When the gun is found, one seeker remains and the scan must run on,
// or the printer that is switched on later would never be seen.
test('the search for a printer goes on when somebody else has found a gun', async () => {
  const gun = lab.addScanGun('BarCode', '00:11:22:33:AA:66');
  printer.isOn = false;
  gun.isOn = false;
  await outcome(connection.search());
  const printing = connection.findDeviceWithId(device.id);
  const scanning = connection.findDeviceWithId(iPhoneIdOf(gun));
  await vi.advanceTimersByTimeAsync(500);
  gun.isOn = true;
  await outcome(scanning);
  await vi.advanceTimersByTimeAsync(1000);
  printer.isOn = true;
  expect(await outcome(printing)).toMatchObject({ result: device });
});

// The first piece of 120 bytes passes and the second breaks at 130. The failed job closes the
// connection as well, yet the observer may hear of it once only. The second job must open a new
// connection and send its 300 bytes from the start.
test('a connection that breaks is told once, and the next job is whole', async () => {
  const dropped = vi.fn();
  connection.addDisconnectObs(dropped);
  printer.breaksAfter = 130;
  expect(await outcome(connection.write(device, bytes(300)))).toMatchObject({
    error: { message: '设备断开，请重新连接' },
  });
  expect(dropped).toHaveBeenCalledTimes(1);
  printer.breaksAfter = Number.POSITIVE_INFINITY;
  printer.tearOff();
  await outcome(connection.write(device, bytes(300)));
  expect(printer.received).toHaveLength(300);
});

// The callback drops the printer after a confirmed piece, so the next write meets a connection
// already gone. The user gets the same message as for a break during a write.
test('a printer that vanishes between two pieces is said to be gone', async () => {
  const { error } = await outcome(connection.write(device, bytes(300), 4, () => printer.drop()));
  expect(error?.message).toBe('设备断开，请重新连接');
});

// Discovery is given up after 20 seconds, when the time for retries is over too, so the whole
// stays below 30. The printer must be free afterwards, or the second connection would fail.
test('a printer that never tells its services doesn’t block its next connection', async () => {
  lab.troubles.discoverAllServicesAndCharacteristicsForDevice = 'hang';
  expect((await outcome(connection.connect(device))).seconds).toBeLessThan(30);
  expect(printer.isConnected).toBe(false);
  lab.troubles.discoverAllServicesAndCharacteristicsForDevice = undefined;
  expect(await outcome(connection.connect(device))).toMatchObject({ error: undefined });
});

test('a printer that takes nothing more ends its job after a minute', async () => {
  lab.troubles.writeCharacteristicWithResponseForDevice = 'hang';
  const { error, seconds } = await outcome(connection.write(device, bytes(1)));
  expect(error?.message).toBe('蓝牙数据发送失败，请重试！');
  // Anything between 55 and 65 seconds passes.
  expect(seconds).toBeCloseTo(60, -1);
});

// The slow connection keeps the first attempt running when the second caller comes, so both have
// to end up with the same one.
test('two who want the same printer at once both get it', async () => {
  lab.troubles.connectToDevice = 500;
  const both = Promise.all([connection.connect(device), connection.write(device, bytes(5))]);
  expect(await outcome(both)).toMatchObject({ error: undefined });
  expect(printer.received).toHaveLength(5);
});

// Switching the adapter off empties the list at once. Switching it on starts a search without
// anybody's call, which finds the printer and the gun again.
test('what a gun says is heard; the list follows the radio', async () => {
  const heard = vi.fn();
  connection.addNotifyWithIdObs(heard);
  const gun = lab.addScanGun('BarCode', '00:11:22:33:AA:66');
  await outcome(connection.connectWithUUID(iPhoneIdOf(gun), true));
  gun.say('6901\r\n');
  expect(heard.mock.calls).toEqual([[iPhoneIdOf(gun), '6901\r\n']]);
  lab.switchAdapter(false);
  expect(connection.availableDevices).toEqual([]);
  lab.switchAdapter(true);
  await vi.advanceTimersByTimeAsync(100);
  expect(connection.availableDevices).toHaveLength(2);
});

// Both callers want to listen, but the second finds the subscription in place. After the drop the
// old one must be gone, or the gun would stay unheard; the total of two shows that it is neither
// missing nor doubled.
test('a gun that two connect at once is heard once, also when it comes back', async () => {
  const heard = vi.fn();
  connection.addNotifyWithIdObs(heard);
  const gun = lab.addScanGun('BarCode', '00:11:22:33:AA:66');
  const connect = () => connection.connectWithUUID(iPhoneIdOf(gun), true);
  lab.troubles.connectToDevice = 500;
  await outcome(Promise.all([connect(), connect()]));
  gun.say('6901');
  expect(heard).toHaveBeenCalledTimes(1);
  gun.drop();
  await outcome(connect());
  gun.say('6902');
  expect(heard).toHaveBeenCalledTimes(2);
});
