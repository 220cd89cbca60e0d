/*
 * Runs the caller's save first and then narrows down whether network set-up should follow. Cheap
 * checks on the printer itself come before the lookup, so the service is asked only about new
 * cloud printers that need Wi-Fi.
 */
import { EventBus } from '../../core/events/EventBus';
import { EventTypes } from '../../core/events/EventTypes';
import { PrintLog } from '../../print/PrintLog';
import type { PrintTemplate } from '../../print/PrintTemplate';
import type { CloudDeviceInfo } from '../cloud/CloudDeviceStore';
import { DeviceType } from '../isCloudScannerDevice';
import type { CloudDeviceNetConfigInput } from '../netConfig/netConfigTypes';
import { needsWifi } from './connectPrinter';
import { getCloudDeviceInfoStrict } from './getCloudDeviceInfoStrict';

interface SavedPrinter extends Pick<PrintTemplate, 'connectTypeId' | 'code'> {
  isNew: boolean;
  printerTypeId?: number | string;
}

/** Saves a printer; a new cloud printer that was never on a network comes back as what to set up. */
export async function savePrinterAndCheckNetwork(
  printer: SavedPrinter,
  save: () => Promise<unknown>,
  lookup: (code: string) => Promise<CloudDeviceInfo | undefined> = getCloudDeviceInfoStrict,
): Promise<CloudDeviceNetConfigInput | undefined> {
  // Stands outside the `try`: a failed save rejects to the caller, and no event is sent.
  await save();
  const { isNew, code = '' } = printer;
  if (!isNew) return undefined;
  // Sent before the Wi-Fi check, so new Bluetooth printers are announced too.
  EventBus.emit(EventTypes.PRINTER_SIGN_SUCCESS);
  if (!needsWifi(printer)) return undefined;
  try {
    // An unknown code becomes an empty object, whose type turns into NaN and fails the comparison
    // below.
    const { deviceType, deviceModel: model, deviceId } = (await lookup(code)) ?? {};
    if (Number(deviceType) !== DeviceType.PRINT || !model || deviceId) return undefined;
    return { source: 'printer', serialNo: code, deviceId: code, model };
  } catch (error) {
    // The printer is saved, whatever is known of its network.
    PrintLog.log('CloudDeviceNetConfig', `保存后查询配网状态失败: ${(error as Error).message}`);
    // The same result as for a printer that needs no set-up, so callers go on as usual.
    return undefined;
  }
}
