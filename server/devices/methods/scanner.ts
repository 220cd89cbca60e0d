import { TenantParamKeys } from '../../../src/core/parameters/TenantParamKeys';
import {
  isCloudDeviceElsewhere,
  isCloudDeviceInScope,
  isCloudDeviceOccupied,
  isCloudDeviceUnclaimed,
  isCloudDeviceVisible,
  type Occupation,
} from '../../../src/devices/cloud/scannerRules';
import { DeviceType } from '../../../src/devices/isCloudScannerDevice';
import type { Fields } from '../../core/forms/form';
import type { HandlerOf, Handlers } from '../../core/forms/handlers';
import { param, tenantOf } from '../../core/params';
import { allow, everybody } from '../../core/people/rights';
import { type Handler, refuse, type Session, writing } from '../../core/people/session';
import { find, insert, records, update } from '../../core/records/record';
import { say } from '../../core/texts/say';
import { madeDevice } from '../madeDevices';
import { connectInfo, endFormerLinks, holderOf, SCANNER, scannerWithCode } from '../scanners';

/** For whom a scanner is free or busy, by the rules that the application goes by. */
const scopeOf = (session: Session) => ({
  shopId: String(session.shopId),
  userId: String(session.userId),
  isolationEnabled:
    param('tenant', tenantOf(session), TenantParamKeys.rofa_cloud_scan_gun_shop_isolation) === '1',
});

function refuseIfElsewhere(holder: Occupation, session: Session) {
  if (!isCloudDeviceVisible(holder, scopeOf(session))) refuse('设备已被其他门店绑定');
}

function bind({ code, name, params }: Fields<'code' | 'name' | 'params'>, session: Session) {
  if (madeDevice(code)?.deviceType !== DeviceType.SCAN) refuse('设备不存在');
  const known = scannerWithCode(code);
  if (known && known.unitId !== session.unitId) refuse('设备已被其他商户绑定');
  const holder = holderOf(known ?? {});
  refuseIfElsewhere(holder, session);
  // It can come with a shop, not with somebody who works with it.
  const { shopId, shopName } = holderOf({ params });
  const place = shopId ? JSON.stringify({ shopId, shopName }) : '';
  if (known) {
    return place && !holder.userId ? update(SCANNER, known.id, { params: place }, session) : known;
  }
  const fields = { code, name: name || say(`扫码枪 ${String(code).slice(-4)}`) };
  return insert(SCANNER, { ...fields, params: place, deviceType: DeviceType.SCAN }, session);
}

/** Binds a scanner, or says who works with it, or takes it out of the shop. */
const saveScanner: HandlerOf<'vx-printer-device-config-save'> = (form, session) => {
  if (!Number(form.id)) return { val: bind(form, session).id };
  const device = find(SCANNER, form.id, session) ?? refuse('设备不存在');
  const scope = scopeOf(session);
  const holder = holderOf(device);
  const next = holderOf(form).userId;
  const { params = '' } = form;
  const flag = Number(form.flag ?? 1) === 1 ? 1 : -1;
  refuseIfElsewhere(holder, session);
  if (flag === -1 && holder.userId) refuse('扫码枪正在使用，不能删除');
  if (next && next !== scope.userId) refuse('只能由本人占用');
  const isTaken = isCloudDeviceOccupied(holder) && !isCloudDeviceUnclaimed(holder, scope);
  const mayChange = next
    ? holder.userId === next
    : isCloudDeviceInScope(holder, scope) || session.isBoss;
  if (isTaken && !mayChange) refuse('设备正被他人占用');
  update(SCANNER, device.id, { flag, params }, session);
  endFormerLinks(device.code, flag === 1 && next ? session.id : undefined);
  return { val: device.id };
};

const mqttInfo: Handler = ({ code, deviceId }, session) => {
  const device = records(SCANNER, { flag: 1, code }, session)[0];
  const holder = holderOf(device ?? {});
  if (!device || holder.userId !== String(session.userId)) refuse('设备未被您占用');
  if (isCloudDeviceElsewhere(holder, { userId: String(session.userId), deviceId })) {
    refuse('扫码枪正在您的另一台设备上使用');
  }
  return { connectInfo: connectInfo(device.code, session) };
};

export default {
  'vx-printer-device-config-save': allow(everybody, writing(saveScanner)),
  // A scanner of the demonstration shop has no display.
  'vx-printer-device-command-send': () => ({}),
  'vx-printer-getDeviceMqttInfo': mqttInfo,
} satisfies Handlers;
