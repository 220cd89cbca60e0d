import { Observers } from './Observers';

/** A device as the library of its connection knows it. */
export interface BluetoothDevice {
  /** The Bluetooth address on Android, the system's own identifier on iOS. */
  id: string;
  name?: string | null;
}

export interface CancelToken {
  /** Installed by the operation that waits. */
  cancel?: () => void;
}

export interface ConnectionOptions {
  /** When the operation began: waits and repetitions are measured from here. */
  startInterval: number;
  /** The adapter has been started for this operation. */
  hasCallStart: boolean;
  cancelToken?: CancelToken;
}

/** The way to Bluetooth printers and scan guns. */
export abstract class Connection<Device extends BluetoothDevice = BluetoothDevice> {
  static defaultOptions(): ConnectionOptions {
    return { startInterval: Date.now(), hasCallStart: false };
  }

  abstract readonly connType: string;
  /** What can be chosen. */
  avaliableDevices: Device[] = [];

  private readonly stateObservers = new Observers<[state: { enabled: boolean }]>();
  private readonly deviceListObservers = new Observers<[devices: Device[]]>();
  private readonly notifyObservers = new Observers<[id: string, text: string]>();

  /** Brings the adapter up, as far as the user allows it. */
  abstract start(): Promise<void>;
  abstract startDiscovery(options?: ConnectionOptions): Promise<unknown>;
  abstract stopDiscovery(token?: CancelToken): Promise<void>;
  abstract findDeviceWithId(id: string): Promise<Device>;
  /** With `notify`, what the device sends reaches the observers. */
  abstract connect(
    device: BluetoothDevice,
    notify?: boolean,
    pair?: boolean,
    options?: ConnectionOptions,
  ): Promise<BluetoothDevice>;
  abstract connectWithUUID(
    id: string,
    notify?: boolean,
    pair?: boolean,
    options?: ConnectionOptions,
  ): Promise<Device>;
  abstract disconnect(device?: BluetoothDevice): Promise<unknown>;
  /**
   * Sends bytes, given as Base64, in pieces of 2048 times `speed`. `chunks` are the pieces ready
   * made: then the printer is asked between them whether it keeps up. `onProgress` hears what part
   * of the whole has gone out, up to 1.
   */
  abstract write(
    device: BluetoothDevice,
    data: string,
    speed?: number,
    onProgress?: (fraction: number) => void,
    chunks?: string[],
  ): Promise<void>;
  abstract connectedDevices(): Promise<Device[]>;
  /** The address; empty where the system doesn't tell it. */
  abstract deviceMac(device: BluetoothDevice): string;

  addStateChangeObs(observer: (state: { enabled: boolean }) => void) {
    return this.stateObservers.add(observer);
  }

  addDeviceListChangeOb(observer: (devices: Device[]) => void) {
    return this.deviceListObservers.add(observer);
  }

  addNotifyObs({ id }: BluetoothDevice, observer: (text: string) => void) {
    return this.notifyObservers.add((sender, text) => {
      if (sender === id) observer(text);
    });
  }

  addNotifyWithIdObs(observer: (id: string, text: string) => void) {
    return this.notifyObservers.add(observer);
  }

  protected dispatchStateChange(enabled: boolean) {
    this.stateObservers.tell({ enabled });
  }

  protected dispatchDeviceChangeNotify() {
    this.deviceListObservers.tell(this.avaliableDevices);
  }

  protected dispatchNotifyMessageWithId(id: string, text: string) {
    this.notifyObservers.tell(id, text);
  }
}
