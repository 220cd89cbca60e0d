import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import type { BluetoothDevice, Connection } from '../bluetooth/Connection';
import { printerRadio } from '../bluetooth/printerRadio';

/** The Bluetooth devices around, among which the printer is. */
export class PrinterPairStore {
  devices: BluetoothDevice[] = [];
  isSearching = false;
  private connection?: Connection = undefined;

  constructor() {
    makeAutoObservable<PrinterPairStore, 'connection'>(this, {
      devices: observableRef,
      connection: false,
    });
  }

  /** An iPhone's own names for devices tell nobody anything. */
  addressOf(device: BluetoothDevice) {
    return this.connection?.deviceMac(device).toUpperCase();
  }

  async search() {
    if (this.isSearching) return;
    this.isSearching = true;
    const connection = await printerRadio();
    this.connection = connection;
    let connected: BluetoothDevice[] = [];
    const stopListening = connection.addDeviceListChangeOb((found) =>
      runInAction(() => {
        const others = found.filter(({ id }) => !connected.some((device) => device.id === id));
        // Nobody could tell one without a name from the next.
        this.devices = [...connected, ...others].filter(({ name }) => name);
      }),
    );
    try {
      // Some phones don't find what they are connected with.
      connected = await connection.connectedDevices();
      await connection.search();
    } finally {
      stopListening();
      runInAction(() => {
        this.isSearching = false;
      });
    }
  }
}
