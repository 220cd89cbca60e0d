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
  availableDevices: Device[] = [];

  private readonly stateObservers = new Observers<[state: { enabled: boolean }]>();
  private readonly deviceListObservers = new Observers<[devices: BluetoothDevice[]]>();
  private readonly disconnectObservers = new Observers<[id: string, error?: Error | null]>();
  private readonly notifyObservers = new Observers<[id: string, text: string]>();

  /** Brings the adapter up, as far as the user allows it. */
  abstract start(): Promise<void>;
  abstract startDiscovery(options?: ConnectionOptions): Promise<unknown>;
  /** Lists what is around, for as long as a person waits for it. */
  async search(options?: ConnectionOptions) {
    await this.startDiscovery(options);
  }

  abstract stopDiscovery(token?: CancelToken): Promise<void>;
  abstract findDeviceWithId(id: string): Promise<Device>;
  abstract connectWithUUID(
    id: string,
    notify?: boolean,
    pair?: boolean,
    options?: ConnectionOptions,
  ): Promise<Device>;
  /** With `notify`, what the device sends reaches the observers. */
  connect(
    { id }: BluetoothDevice,
    notify = false,
    pair = true,
    options = Connection.defaultOptions(),
  ): Promise<BluetoothDevice> {
    return this.connectWithUUID(id, notify, pair, options);
  }

  /** Where devices are known by their address, it is their identifier. */
  findDeviceWithMacAddress(mac: string): Promise<Device> {
    return this.findDeviceWithId(mac);
  }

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

  addDeviceListChangeOb(observer: (devices: BluetoothDevice[]) => void) {
    return this.deviceListObservers.add(observer);
  }

  /** A connection without such news is asked for its connected devices now and then. */
  addDisconnectObs(observer: (id: string, error?: Error | null) => void) {
    return this.disconnectObservers.add(observer);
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
    this.deviceListObservers.tell(this.availableDevices);
  }

  protected dispatchDisconnect(id: string, error?: Error | null) {
    this.disconnectObservers.tell(id, error);
  }

  protected dispatchNotifyMessageWithId(id: string, text: string) {
    this.notifyObservers.tell(id, text);
  }
}
