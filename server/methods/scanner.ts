/*
 * Binds scanners to a shop and keeps track of who works with each. A form without an id goes to
 * bind, which looks the device up by its code; a form with an id changes the holder of a known
 * device. The same holderOf reads the holder from the stored record and from the form, and
 * connection details go only to the person it names.
 */
import { DeviceType } from '../../src/devices/isCloudScannerDevice';
import { madeDevice } from '../madeDevices';
import { find, insert, records, update } from '../record';
import { allow, everybody } from '../rights';
import { connectInfo, endFormerLinks, holderOf, SCANNER, scannerWithCode } from '../scanners';
import { type Form, type Handler, refuse, type Session, writing } from '../session';

function bind({ code, name, params }: Form, session: Session) {
  if (madeDevice(code)?.deviceType !== DeviceType.SCAN) refuse('设备不存在');
  const known = scannerWithCode(code);
  if (known && known.unitId !== session.unitId) refuse('设备已被其他商户绑定');
  // Binding a scanner twice in the same unit gives back the first record, so no duplicate arises.
  if (known) return known;
  const fields = { code, name: name || `扫码枪 ${String(code).slice(-4)}` };
  return insert(SCANNER, { ...fields, params: params ?? '', deviceType: DeviceType.SCAN }, session);
}

/** Binds a scanner, or says who works with it, or takes it out of the shop. */
const saveScanner: Handler = (form, session) => {
  if (!Number(form.id)) return { val: bind(form, session).id };
  const device = find(SCANNER, form.id, session) ?? refuse('设备不存在');
  const former = holderOf(device).userId;
  const next = holderOf(form).userId;
  const isOwn = former === String(session.userId);
  if (former && !isOwn && !session.isBoss) refuse('设备正被他人占用');
  // Even the boss can't pass a device on directly: it must be saved without a holder first, then
  // the next person takes it.
  if (next && former && former !== next) refuse('设备正被他人占用');
  if (next && next !== String(session.userId)) refuse('只能由本人占用');
  const { flag = 1, params = '' } = form;
  update(SCANNER, device.id, { flag, params }, session);
  endFormerLinks(device.code, flag === 1 ? next : undefined);
  return { val: device.id };
};

const mqttInfo: Handler = ({ code }, session) => {
  const device = records(SCANNER, { flag: 1, code }, session)[0];
  if (!device || holderOf(device).userId !== String(session.userId)) refuse('设备未被您占用');
  return { connectInfo: connectInfo(device.code, session) };
};

export default {
  'vx-printer-device-config-save': allow(everybody, writing(saveScanner)),
  // A scanner of the demonstration shop has no display.
  'vx-printer-device-command-send': () => ({}),
  'vx-printer-getDeviceMqttInfo': mqttInfo,
} satisfies Record<string, Handler>;
