import { t } from '../core/i18n';

/** A printer as the radio knows it. */
export interface BluetoothDevice {
  id: string;
  name?: string | null;
}

/** What printing needs of a Bluetooth connection; each of the device's radios gives it. */
export interface PrinterConnection {
  connect(device: BluetoothDevice, notify?: boolean, pair?: boolean): Promise<BluetoothDevice>;
  disconnect(device: BluetoothDevice): Promise<unknown>;
  findDeviceWithId(id: string): Promise<BluetoothDevice | undefined>;
  deviceMac(device: BluetoothDevice): Promise<string | undefined> | string | undefined;
  /** `data` and `chunks` are Base64; ready chunks have the printer asked whether it keeps up. */
  write(
    device: BluetoothDevice,
    data: string,
    speed?: number,
    onProgress?: (fraction: number) => void,
    chunks?: string[],
  ): Promise<unknown>;
}

/** The device's radio, loaded when somebody prints over it. */
async function radio(): Promise<PrinterConnection> {
  throw new Error(t('bluetoothPrintingNotHere'));
}

/** Stands for the radio, which nobody has to wait for before there is something to do. */
export const printerConnection: PrinterConnection = {
  connect: async (...given) => (await radio()).connect(...given),
  disconnect: async (...given) => (await radio()).disconnect(...given),
  findDeviceWithId: async (id) => (await radio()).findDeviceWithId(id),
  deviceMac: async (device) => (await radio()).deviceMac(device),
  write: async (...given) => (await radio()).write(...given),
};
