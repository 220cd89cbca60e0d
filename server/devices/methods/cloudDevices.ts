import { DeviceType } from '../../../src/devices/isCloudScannerDevice';
import { ConnectType } from '../../../src/print/PrintTemplate';
import { SceneType } from '../../../src/print/SceneType';
import type { Fields } from '../../core/forms/form';
import type { HandlerOf, Handlers } from '../../core/forms/handlers';
import { allow, everybody } from '../../core/people/rights';
import { type Handler, refuse, type Session, writing } from '../../core/people/session';
import { records } from '../../core/records/record';
import {
  beginSetUp,
  deviceToSetUp,
  madeDevice,
  mqttStatus,
  setupCode,
  waitingPrinters,
} from '../madeDevices';
import { SCANNER, scannerWithCode } from '../scanners';

/** The cloud printers that the unit prints with. */
function printersOf(session: Session) {
  const templates = records('printTemplate', { flag: 1 }, session);
  const byCode = new Map(templates.map(({ id, code }) => [code, id]));
  return [...byCode].flatMap(([code, id]) => {
    const device = madeDevice(code);
    return device?.deviceType === DeviceType.PRINT ? { ...device, id, flag: 1, params: '' } : [];
  });
}

/** The unit's scanners, or its printers, with whether they are on. */
const listDevices: HandlerOf<'vx-printer-device-config-list'> = ({ deviceType }, session) => {
  const isPrinters = Number(deviceType) === DeviceType.PRINT;
  const found = isPrinters ? printersOf(session) : records(SCANNER, { flag: 1 }, session);
  return {
    rows: found.map((device) => ({ ...device, mqttStatus: mqttStatus(device.code) })),
    total: found.length,
  };
};

const statusOf: Handler<Fields<'code'>> = (form) => {
  const device = madeDevice(form.code);
  if (!device) return {};
  const { code, deviceType, deviceModel, ssid } = device;
  return {
    deviceType,
    deviceModel,
    ...(ssid && { deviceId: code }),
    ...((scannerWithCode(code) || !ssid) && { code }),
  };
};

const LABEL_PRINTER = 2;

/** What the application offers to set up where nothing prints yet. */
const boundPrinters: HandlerOf<'vx-printV2-printers'> = (_form, session) => ({
  rows: waitingPrinters(session).map(({ code, deviceType, deviceCategory, printerType }) => ({
    code,
    mac: code,
    printerType,
    deviceType,
    deviceCategory,
    configScenes: String(deviceCategory === LABEL_PRINTER ? SceneType.barcode : SceneType.bill),
    connectTypeId: ConnectType.cloudBox,
  })),
});

const scannerCode: Handler = ({ deviceId, wifiName, wifiPassword }, session) => {
  const { code, deviceType } = deviceToSetUp(deviceId, session);
  if (deviceType !== DeviceType.SCAN) refuse('该设备不支持扫码配网');
  if (!wifiName || !wifiPassword) refuse('请输入 Wi-Fi 名称和密码');
  return { val: setupCode(code, String(wifiName), String(wifiPassword)) };
};

export default {
  'vx-printer-device-config-list': listDevices,
  'vx-printer-getDeviceStatus': statusOf,
  'vx-printV2-printers': boundPrinters,
  'vx-printer-registerDevice': allow(
    everybody,
    writing(({ deviceId }, session) => ({ deviceId: beginSetUp(deviceId, session).code })),
  ),
  'vx-printer-getScannerQrCode': scannerCode,
  'vx-printer-getOnlineStatus': ({ deviceId }, session) => ({
    val: mqttStatus(deviceToSetUp(deviceId, session).code),
  }),
} satisfies Handlers;
