import type { BluetoothDevice, Connection } from './bluetooth/Connection';
import { printerRadio } from './bluetooth/printerRadio';

export type { BluetoothDevice } from './bluetooth/Connection';

/** What printing needs of a Bluetooth connection. */
type PrinterCalls = Pick<Connection, 'connect' | 'disconnect' | 'findDeviceWithId' | 'write'>;

/** The same, and questions that a radio answers at once, once it is there. */
export interface PrinterConnection extends PrinterCalls {
  deviceMac(device: BluetoothDevice): Promise<string>;
}

const MAC = /^([\da-f]{2}:){5}[\da-f]{2}$/i;

/** Stands for the radio, which nobody has to wait for before there is something to do. */
export const printerConnection: PrinterConnection = {
  connect: async (...given) => (await printerRadio()).connect(...given),
  disconnect: async (...given) => (await printerRadio()).disconnect(...given),
  /** The shop knows a printer by its address, the phone that it was paired with by its own name. */
  async findDeviceWithId(id) {
    const radio = await printerRadio();
    return MAC.test(id) ? radio.findDeviceWithMacAddress(id) : radio.findDeviceWithId(id);
  },
  deviceMac: async (device) => (await printerRadio()).deviceMac(device),
  write: async (...given) => (await printerRadio()).write(...given),
};
