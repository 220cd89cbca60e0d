import { withLoading } from '../../components/popup/withLoading';
import { ConnectType, type PrintTemplate } from '../../print/PrintTemplate';
import { openCloudDeviceNetConfig } from '../setup/openCloudDeviceNetConfig';
import { getCloudDeviceInfoStrict } from './getCloudDeviceInfoStrict';

type Printer = Pick<PrintTemplate, 'connectTypeId' | 'code'> & {
  printerTypeId?: number | string;
};

/** Boxes of this type come with a network of their own. */
const ALWAYS_ONLINE_TYPE = 400;

export const needsWifi = ({ connectTypeId, printerTypeId, code }: Printer) =>
  connectTypeId === ConnectType.cloudBox &&
  Number(printerTypeId) !== ALWAYS_ONLINE_TYPE &&
  Boolean(code);

/** Puts a cloud printer of the shop onto its Wi-Fi, which may be a new one. */
export async function connectPrinter({ code = '' }: Printer) {
  const device = await withLoading(() => getCloudDeviceInfoStrict(code));
  const model = device?.deviceModel ?? '';
  await openCloudDeviceNetConfig({ source: 'printer', serialNo: code, deviceId: code, model });
}
