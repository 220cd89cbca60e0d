import { DeviceType } from '../../src/devices/isCloudScannerDevice';
import { refuse, type Session } from '../core/people/session';
import { rows } from '../core/records/db';
import { insert, records, update } from '../core/records/record';
import { say } from '../core/texts/say';

interface Made {
  code: string;
  name: string;
  deviceType: number;
  deviceModel: string;
  /** Of a printer: 1 prints papers, 2 labels, 5 is a box for other printers. */
  deviceCategory?: number;
  printerType?: number;
  /** It was never on a network. */
  isNew?: boolean;
}

export interface MadeDevice extends Made {
  isOn: boolean;
  /** The network that it knows; empty for a new one. */
  ssid: string;
}

const { PRINT, SCAN } = DeviceType;

const scanner = (code: string) => ({
  code,
  name: '扫码枪',
  deviceType: SCAN,
  deviceModel: 'QS-1',
});

const labelPrinter = (code: string) => ({
  code,
  name: '云标签机',
  deviceType: PRINT,
  deviceModel: 'QL-60',
  deviceCategory: 2,
  printerType: 420,
});

/** The cloud devices that the maker has sold. Nobody has to have bound them yet. */
const MADE: Made[] = [
  ...['QS10001', 'QS10002', 'QS10003', 'QS20001', 'QS20002', 'QS20003'].map(scanner),
  { ...scanner('QS10004'), isNew: true },
  {
    code: 'YH20260001',
    name: '云打印盒',
    deviceType: PRINT,
    deviceModel: 'QB-1',
    deviceCategory: 5,
    printerType: 400,
  },
  labelPrinter('YL20260001'),
  {
    code: 'QP20001',
    name: '云小票机',
    deviceType: PRINT,
    deviceModel: 'QP-80',
    deviceCategory: 1,
    printerType: 410,
    isNew: true,
  },
  { ...labelPrinter('QL30001'), isNew: true },
];

/** What an application needs to put devices of a model onto a network. */
export const setupModels = [
  { model: 'QS-1', kind: 'scanner', only24G: true },
  { model: 'QP-80', kind: 'printer', hotspot: 'QP-80-SETUP', password: 'qp80setup', only24G: true },
  // The password of its network is on its own paper only.
  { model: 'QL-60', kind: 'printer', hotspot: 'QL-60-SETUP', password: '', only24G: false },
];

const STATE = 'cloudDeviceState';

/** A device keeps its network, whichever unit has it. */
const maker: Session = { id: '', unitId: 0, shopId: 0, userId: 0, isBoss: false, origin: '' };

const stateOf = (code: string) => records(STATE, { code }, maker)[0];

export function madeDevice(code: unknown): MadeDevice | undefined {
  const made = MADE.find((device) => device.code === String(code));
  if (!made) return undefined;
  const { isOn = true, ssid = made.isNew ? '' : '店内网络' } = stateOf(made.code) ?? {};
  return { ...made, name: say(made.name), isOn, ssid: say(ssid) };
}

export const madeDevices = () => MADE.flatMap(({ code }) => madeDevice(code) ?? []);

export const isOnline = (device?: MadeDevice) => Boolean(device?.isOn && device.ssid);

export const mqttStatus = (code: unknown) => (isOnline(madeDevice(code)) ? 'ONLINE' : 'OFFLINE');

export function changeDevice(
  code: string,
  fields: { isOn?: boolean; ssid?: string; setUpBy?: number },
) {
  const state = stateOf(code);
  if (state) update(STATE, state.id, fields, maker);
  else insert(STATE, { code, ...fields }, maker);
}

const LEAST_PASSWORD = 8;

/** A device tries a network; without a radio all that it can tell of a password is its length. */
export function joinNetwork(code: string, ssid: string, password: string) {
  const canJoin = Boolean(madeDevice(code) && ssid.trim()) && password.length >= LEAST_PASSWORD;
  if (canJoin) changeDevice(code, { ssid: ssid.trim(), isOn: true });
  return canJoin;
}

/** The unit that put a device on its network, or was the first to bind a scanner or save a printer. */
const ownerOf = (code: string): number | undefined =>
  stateOf(code)?.setUpBy ??
  rows<{ unitId: number }>(
    `SELECT unitId FROM rec WHERE kind IN ('cloudDevice', 'printTemplate', 'cloudPrinter')
     AND flag = 1 AND json_extract(data, '$.code') = ? ORDER BY id LIMIT 1`,
    code,
  )[0]?.unitId;

/** Anybody can type the code of a new printer: it is nobody's until somebody has it on a network. */
const isUnclaimed = ({ deviceType, ssid }: MadeDevice) => deviceType === PRINT && !ssid;

const isFreeFor = (device: MadeDevice, { unitId }: Session) =>
  isUnclaimed(device) || (ownerOf(device.code) ?? unitId) === unitId;

/** A device that the caller may set up: somebody else's is his own affair. */
export function deviceToSetUp(code: unknown, session: Session) {
  const device = madeDevice(code) ?? refuse('设备不存在');
  return isFreeFor(device, session) ? device : refuse('设备已被其他商户绑定');
}

/** Whoever sets a new printer up begins with this, and has it beside him. */
export function beginSetUp(code: unknown, session: Session) {
  const device = deviceToSetUp(code, session);
  if (isUnclaimed(device)) changeDevice(device.code, { setUpBy: session.unitId });
  return device;
}

/** Somebody else's printer prints for nobody here. */
export function checkPrinterCode(code: unknown, session: Session) {
  if (madeDevice(code)) deviceToSetUp(code, session);
}

/** The cloud printers that stand in the shop and have a network, whether or not they print already. */
export const waitingPrinters = (session: Session) =>
  madeDevices().filter(
    (device) => device.deviceType === PRINT && isOnline(device) && isFreeFor(device, session),
  );

// --- The code on a phone's screen that a scanner reads to get onto a network

const shownCodes = new Map<string, string>();

export function setupCode(code: string, ssid: string, password: string) {
  const text = JSON.stringify({ device: code, ssid, password });
  shownCodes.set(code, text);
  return text;
}

/** A scanner reads the code that was made for it last. */
export function readSetupCode(code: string) {
  const text = shownCodes.get(code);
  if (!text) return undefined;
  const { ssid, password } = JSON.parse(text);
  return joinNetwork(code, ssid, password);
}
