import type { BluetoothDevice, Connection } from './bluetooth/Connection';

export type { BluetoothDevice } from './bluetooth/Connection';

/** What printing needs of a Bluetooth connection. */
type PrinterCalls = Pick<Connection, 'connect' | 'disconnect' | 'findDeviceWithId' | 'write'>;

/** The same, and questions that a radio answers at once, once it is there. */
export interface PrinterConnection extends PrinterCalls {
  deviceMac(device: BluetoothDevice): Promise<string>;
}

/** The device's radio, loaded when somebody prints over it. */
async function radio() {
  const { SppConnection } = await import('./bluetooth/SppConnection');
  return SppConnection.getInstance();
}

/** Stands for the radio, which nobody has to wait for before there is something to do. */
export const printerConnection: PrinterConnection = {
  connect: async (...given) => (await radio()).connect(...given),
  disconnect: async (...given) => (await radio()).disconnect(...given),
  findDeviceWithId: async (id) => (await radio()).findDeviceWithId(id),
  deviceMac: async (device) => (await radio()).deviceMac(device),
  write: async (...given) => (await radio()).write(...given),
};
