import { beforeEach, expect, test, vi } from 'vitest';
import { setupLogger } from '../../core/usage/AppLogger';
import { PrintLog } from '../PrintLog';
import { split } from '../split';
import { Connection } from './Connection';
import { DeviceLab } from './DeviceLab';
import { outcome } from './outcome';
import type { PeripheralsError } from './PeripheralsError';
import { SppConnection } from './SppConnection';

const ADDRESS = '00:11:22:33:44:55';
const KILOBYTE = 1024;

setupLogger();

let lab: DeviceLab;
let connection: SppConnection;

beforeEach(() => {
  vi.useFakeTimers({ now: 0 });
  vi.spyOn(PrintLog, 'printResult').mockReturnValue();
  lab = new DeviceLab().install();
  connection = new SppConnection();
  return () => vi.useRealTimers();
});

const device = { id: ADDRESS, name: 'Receipts' };
const bytes = (count: number) => btoa('x'.repeat(count));

test('a printer gets exactly the bytes, in pieces with a pause after each', async () => {
  const printer = lab.addPrinter('Receipts', ADDRESS);
  await outcome(connection.connect(device));
  const progress: number[] = [];
  const write = connection.write(device, bytes(9 * KILOBYTE), 2, (part) => progress.push(part));
  expect((await outcome(write)).seconds).toBeCloseTo(1.5, 0);
  expect(printer.received).toHaveLength(9 * KILOBYTE);
  expect(progress).toEqual([1 / 3, 2 / 3, 1]);
});

test.each([
  ['answers', true, 2],
  ['is silent', false, 12],
])(
  'a printer that %s is asked after the first of four pieces and the fourth',
  async (_case, canAnswer, seconds) => {
    const printer = lab.addPrinter('Receipts', ADDRESS);
    printer.canAnswer = canAnswer;
    await outcome(connection.connect(device));
    const pieces = split(bytes(4 * KILOBYTE), KILOBYTE);
    const write = connection.write(device, '', 4, undefined, pieces);
    expect((await outcome(write)).seconds).toBeCloseTo(seconds, 0);
    expect(printer.received).toHaveLength(4 * KILOBYTE);
  },
);

test('a connection that breaks is reported, and the next job gets a new one', async () => {
  const printer = lab.addPrinter('Receipts', ADDRESS);
  printer.breaksAfter = 10;
  expect(await outcome(connection.write(device, bytes(20)))).toMatchObject({
    error: { message: '蓝牙数据发送失败，请重试！' },
  });
  printer.breaksAfter = Number.POSITIVE_INFINITY;
  printer.tearOff();
  await outcome(connection.write(device, bytes(20)));
  expect(printer.received).toHaveLength(20);
});

test('a printer that takes nothing more ends its job after a minute, so that the next one can come', async () => {
  const printer = lab.addPrinter('Receipts', ADDRESS);
  lab.troubles.write = 'hang';
  const { error, seconds } = await outcome(connection.write(device, bytes(20)));
  expect(error?.message).toBe('蓝牙数据发送失败，请重试！');
  expect(seconds).toBeLessThan(65);
  lab.troubles.write = undefined;
  await outcome(connection.write(device, bytes(20)));
  expect(printer.received).toHaveLength(20);
});

test.each<[string, (lab: DeviceLab) => void, Partial<PeripheralsError>]>([
  ['Bluetooth', (phone) => phone.switchAdapter(false), { bleEnable: false }],
  [
    'the location service',
    (phone) => {
      phone.isLocationServiceOn = false;
    },
    { locationServiceEnable: false, bleEnable: true },
  ],
  [
    'a permission',
    (phone) => {
      phone.mayUseNearbyDevices = false;
      phone.allows = false;
    },
    { permissionEnable: false, bleEnable: true, locationServiceEnable: true },
  ],
])('without %s the error says what is missing, at once', async (_case, spoil, flags) => {
  lab.addPrinter('Receipts', ADDRESS);
  spoil(lab);
  const { error, seconds } = await outcome(connection.connect(device));
  expect(error).toMatchObject(flags);
  expect(seconds).toBeLessThan(2);
});

test('Bluetooth that went off meanwhile is noticed, and works again once it is on', async () => {
  const printer = lab.addPrinter('Receipts', ADDRESS);
  await outcome(connection.connect(device));
  lab.isAdapterOn = false;
  printer.isConnected = false;
  expect(await outcome(connection.write(device, bytes(1)))).toMatchObject({
    error: { bleEnable: false },
  });
  lab.switchAdapter(true);
  await outcome(connection.write(device, bytes(1)));
  expect(printer.received).toHaveLength(1);
});

test('who cancels the wait hears so, and nobody is asked to switch Bluetooth on later', async () => {
  lab.switchAdapter(false);
  lab.troubles.requestBluetoothEnabled = 'hang';
  await outcome(connection.connect(device));
  const cancelToken = { cancel: () => {} };
  const options = { ...Connection.defaultOptions(), hasCallStart: true, cancelToken };
  const connecting = connection.connect(device, false, true, options);
  await vi.advanceTimersByTimeAsync(1500);
  cancelToken.cancel();
  expect(await outcome(connecting)).toMatchObject({ error: { message: 'USER_CANCEL_ERROR' } });
  await vi.advanceTimersByTimeAsync(30_000);
  expect(lab.questions).toBe(0);
});

test('after the question to switch Bluetooth on, the printer is connected', async () => {
  const printer = lab.addPrinter('Receipts', ADDRESS);
  lab.switchAdapter(false);
  await outcome(connection.connect(device));
  const options = { ...Connection.defaultOptions(), hasCallStart: true };
  expect(await outcome(connection.connect(device, false, true, options))).toMatchObject({
    error: undefined,
  });
  expect(lab.questions).toBe(1);
  expect(printer.isConnected).toBe(true);
});

test('a printer out of reach is tried for twenty seconds from the start', async () => {
  lab.addPrinter('Receipts', ADDRESS).isOn = false;
  const { error, seconds } = await outcome(connection.connect(device));
  expect(error?.message).toContain('蓝牙连接失败');
  expect(seconds).toBeGreaterThan(19);
  expect(seconds).toBeLessThan(23);
});

test.each([
  ['paired', true, 'AA:BB:22:33:44:55'],
  ['not paired yet', false, ADDRESS],
])('a printer that is %s is found by its address', async (_case, bonded, id) => {
  lab.addPrinter('Labels', '00:11:22:33:44:66');
  lab.addPrinter('Receipts', ADDRESS).bonded = bonded;
  const found = connection.findDeviceWithId(id);
  expect(await outcome(found)).toMatchObject({ result: { name: 'Receipts' } });
  const connected = await outcome(connection.connect(await found));
  expect(connected).toMatchObject({ error: undefined });
  expect(lab.devices[1].bonded).toBe(true);
});

test('an unknown printer is looked for until about the sixteenth second', async () => {
  const { error, seconds } = await outcome(connection.findDeviceWithId(ADDRESS));
  expect(error?.message).toContain('未找到');
  expect(seconds).toBeCloseTo(16, 0);
});

test('a pairing that the user refuses isn’t tried again and again', async () => {
  lab.addPrinter('Receipts', ADDRESS).bonded = false;
  await outcome(connection.startDiscovery());
  lab.allows = false;
  const [found] = connection.availableDevices;
  expect(await outcome(connection.connect(found))).toMatchObject({
    error: { message: '蓝牙配对失败' },
    seconds: expect.toSatisfy((seconds: number) => seconds < 1),
  });
});
