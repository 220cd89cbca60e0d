import { PrintLog } from '../PrintLog';
import type { BluetoothDevice } from './Connection';

/** Tells the maker, who may know the printer's faults. */
export function reportWriteFailure(
  platform: 'Android' | 'iOS',
  { name }: BluetoothDevice,
  { message }: Error,
) {
  PrintLog.error('写入数据失败:', { message });
  PrintLog.printResult({
    step: 'write',
    success: false,
    platform,
    printerType: name ?? '',
    sn: '',
    deviceNo: '',
    errorMessage: message,
  });
}
