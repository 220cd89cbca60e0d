import { PrintLog } from '../../print/PrintLog';
import { ConnectType, type PrintPrinterModel } from '../../print/PrintPrinterModel';
import type { CloudDeviceInfo } from '../cloud/CloudDeviceStore';
import { DeviceType } from '../isCloudScannerDevice';
import type { CloudDeviceNetConfigInput } from '../netConfig/netConfigTypes';
import { getCloudDeviceInfoStrict } from './getCloudDeviceInfoStrict';

interface SavedPrinter extends Pick<PrintPrinterModel, 'connectTypeId' | 'code'> {
  isNew: boolean;
  printerTypeId?: number | string;
}

/** Boxes of this type come with a network of their own. */
const ALWAYS_ONLINE_TYPE = 400;

/** Saves a printer; a new cloud printer that was never on a network comes back as what to set up. */
export async function savePrinterAndCheckNetwork(
  { isNew, connectTypeId, printerTypeId, code }: SavedPrinter,
  save: () => Promise<unknown>,
  lookup: (code: string) => Promise<CloudDeviceInfo | undefined> = getCloudDeviceInfoStrict,
): Promise<CloudDeviceNetConfigInput | undefined> {
  await save();
  if (!isNew || connectTypeId !== ConnectType.cloudBox || !code) return undefined;
  if (Number(printerTypeId) === ALWAYS_ONLINE_TYPE) return undefined;
  try {
    const { deviceType, deviceModel: model, deviceId } = (await lookup(code)) ?? {};
    if (Number(deviceType) !== DeviceType.PRINT || !model || deviceId) return undefined;
    return { source: 'printer', serialNo: code, deviceId: code, model };
  } catch (error) {
    // The printer is saved, whatever is known of its network.
    PrintLog.log('CloudDeviceNetConfig', `保存后查询配网状态失败: ${(error as Error).message}`);
    return undefined;
  }
}
