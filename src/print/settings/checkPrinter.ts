import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import type { BluetoothDevice } from '../bluetooth/Connection';
import { queryPeripheralWithUUID, updatePeripheral } from '../bluetooth/knownPeripherals';
import { PrintApi } from '../PrintApi';
import { PrintLog } from '../PrintLog';
import { PrintManager } from '../PrintManager';

/** Asks the maker what the chosen device is; only printers that he knows are taken. */
export async function checkPrinter(device: BluetoothDevice) {
  const log = (step: number, mac = '') =>
    PrintLog.log(`打印机配对（设备校验-老方式）->(${step}) ${device.name}->${mac}`);
  const manager = PrintManager.shared();
  await manager.selectDevice(device);
  let mac: string | undefined = await manager.connection.deviceMac(device);
  log(1, mac);
  // Some phones keep the address to themselves.
  if (!mac) mac = (await queryPeripheralWithUUID(device.id))?.mac;
  log(2, mac);
  const sn = stores.userStore.user?.uniCode;
  const { data } = await PrintApi.identifyPrinter({ printerMac: mac, sn });
  if (!data) throw new Error(t('pleaseSignReceivePrinter'));
  await updatePeripheral(mac, device.id, device.name ?? '');
  return { mac, ...data };
}
