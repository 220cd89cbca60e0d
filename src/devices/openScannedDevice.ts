import { withLoading } from '../components/popup/withLoading';
import { navigationRef } from '../navigation/navigationRef';
import { ConnectType } from '../print/PrintTemplate';
import { DeviceType } from './isCloudScannerDevice';
import { getCloudDeviceInfoStrict } from './printers/getCloudDeviceInfoStrict';

/** The code on a cloud printer or scanner leads to where the shop adds it. */
export async function openScannedDevice(code: string, serialNo: string) {
  const device = await withLoading(() => getCloudDeviceInfoStrict(code));
  if (Number(device?.deviceType) === DeviceType.PRINT) {
    const params = { connectTypeId: ConnectType.cloudBox, code };
    navigationRef.navigate('PrintTemplateEditScreen', params);
  } else navigationRef.navigate('SmartScannerConfigScreen', { code, serialNo });
}
