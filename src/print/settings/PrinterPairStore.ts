import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import type { BluetoothDevice } from '../bluetooth/Connection';

/** The Bluetooth devices around, among which the printer is. */
export class PrinterPairStore {
  devices: BluetoothDevice[] = [];
  isSearching = false;

  constructor() {
    makeAutoObservable(this, { devices: observableRef });
  }

  async search() {
    if (this.isSearching) return;
    this.isSearching = true;
    // Loaded like this wherever it is needed, it stays out of what all pages share.
    const { SppConnection } = await import('../bluetooth/SppConnection');
    const connection = SppConnection.getInstance();
    const stopListening = connection.addDeviceListChangeOb((devices) =>
      runInAction(() => {
        // Nobody could tell one without a name from the next.
        this.devices = devices.filter(({ name }) => name);
      }),
    );
    try {
      await connection.startDiscovery();
    } finally {
      stopListening();
      runInAction(() => {
        this.isSearching = false;
      });
    }
  }
}
