import type {
  BluetoothDeviceReadEvent,
  BluetoothEventSubscription,
  BluetoothNativeDevice,
} from 'react-native-bluetooth-classic';
import BluetoothDevice from 'react-native-bluetooth-classic/lib/BluetoothDevice';
import type BluetoothModule from 'react-native-bluetooth-classic/lib/BluetoothModule';
import {
  type BluetoothPhone,
  bluetoothPhone,
  type ClassicRadio,
} from '../../platform/bluetoothPhone';

/** What a call does before it works: "refuse", "hang", or come so many milliseconds late. */
type Trouble = 'refuse' | 'hang' | number;

/** A printer in the room. */
export class VirtualPrinter {
  bonded = true;
  isOn = true;
  /** Answers whether it keeps up. */
  canAnswer = true;
  /** The connection breaks after so many bytes. */
  breaksAfter = Number.POSITIVE_INFINITY;
  isConnected = false;
  listener?: (text: string) => void;
  private bytes: number[] = [];

  constructor(
    readonly address: string,
    readonly name: string,
  ) {}

  /** What lies on the paper, without the questions that were asked in between. */
  get received() {
    return Uint8Array.from(this.bytes);
  }

  get text() {
    return new TextDecoder('gb18030').decode(this.received);
  }

  tearOff() {
    this.bytes = [];
  }

  take(data: Uint8Array) {
    const [first, second, number] = data;
    if (data.length === 3 && first === 16 && second === 7) {
      if (this.canAnswer) this.listener?.(`S${String.fromCharCode(number)}`);
      return;
    }
    const room = this.breaksAfter - this.bytes.length;
    this.bytes.push(...data.slice(0, Math.max(room, 0)));
    if (room >= data.length) return;
    this.isConnected = false;
    throw failure('WRITE_FAILED');
  }
}

const failure = (code: string) => Object.assign(new Error(code), { code });

const never = new Promise<never>(() => {});

/** A phone with its radio and the printers around it, for tests: everything above it is real. */
export class DeviceLab {
  isAdapterOn = true;
  isLocationServiceOn = true;
  /** What the user has allowed, and what he answers when he is asked. */
  mayLocate = true;
  mayUseNearbyDevices = true;
  allows = true;
  /** Times that the system asked to switch Bluetooth on. */
  questions = 0;
  readonly printers: VirtualPrinter[] = [];
  readonly troubles: Partial<Record<keyof ClassicRadio | 'write', Trouble>> = {};
  private readonly stateListeners = { on: new Set<() => void>(), off: new Set<() => void>() };
  private isSearching = false;

  /** Gives the application this phone in place of the real one. */
  install() {
    Object.assign(bluetoothPhone, this.phone);
    return this;
  }

  addPrinter(name: string, address: string) {
    const printer = new VirtualPrinter(address, name);
    this.printers.push(printer);
    return printer;
  }

  switchAdapter(isOn: boolean) {
    this.isAdapterOn = isOn;
    if (!isOn) for (const printer of this.printers) printer.isConnected = false;
    for (const listener of this.stateListeners[isOn ? 'on' : 'off']) listener();
  }

  private async answer(call: keyof ClassicRadio | 'write') {
    const trouble = this.troubles[call];
    if (trouble === 'refuse') throw failure(call);
    if (trouble === 'hang') await never;
    if (trouble) await new Promise((resolve) => setTimeout(resolve, Number(trouble)));
  }

  private async answerOn(call: keyof ClassicRadio | 'write') {
    await this.answer(call);
    if (!this.isAdapterOn) throw failure('BLUETOOTH_NOT_ENABLED');
  }

  private printer(address: string) {
    const printer = this.printers.find((each) => each.address === address);
    if (!printer) throw failure('CONNECTION_FAILED');
    return printer;
  }

  private record({ address, name, bonded }: VirtualPrinter): BluetoothDevice {
    const device = {
      id: address,
      address,
      name,
      bonded,
      rssi: 0,
      type: 'CLASSIC',
      extra: new Map(),
    };
    // The library's own record, whose calls come back here.
    return new BluetoothDevice(
      device as BluetoothNativeDevice,
      this.radio as unknown as BluetoothModule,
    );
  }

  private on(kind: 'on' | 'off', listener: () => void): BluetoothEventSubscription {
    this.stateListeners[kind].add(listener);
    return { remove: () => this.stateListeners[kind].delete(listener) };
  }

  private readonly discoveryListeners = new Set<
    (event: { device: BluetoothNativeDevice }) => void
  >();

  private readonly radio = {
    isBluetoothAvailable: async () => true,
    isBluetoothEnabled: async () => {
      await this.answer('isBluetoothEnabled');
      return this.isAdapterOn;
    },
    requestBluetoothEnabled: async () => {
      this.questions += 1;
      await this.answer('requestBluetoothEnabled');
      if (!this.allows) throw new Error('User did not enable Bluetooth');
      this.switchAdapter(true);
      return true;
    },
    onBluetoothEnabled: (listener) => this.on('on', listener as () => void),
    onBluetoothDisabled: (listener) => this.on('off', listener as () => void),
    getBondedDevices: async () => {
      await this.answerOn('getBondedDevices');
      return this.printers.filter(({ bonded }) => bonded).map((printer) => this.record(printer));
    },
    startDiscovery: async () => {
      if (this.isSearching) throw failure('BLUETOOTH_IN_DISCOVERY');
      await this.answerOn('startDiscovery');
      this.isSearching = true;
      const found = this.printers.filter(({ isOn }) => isOn).map((printer) => this.record(printer));
      for (const device of found) for (const tell of this.discoveryListeners) tell({ device });
      this.isSearching = false;
      return found;
    },
    cancelDiscovery: async () => {
      await this.answerOn('cancelDiscovery');
      this.isSearching = false;
      return true;
    },
    onDeviceDiscovered: (listener) => {
      const tell = listener as (event: { device: BluetoothNativeDevice }) => void;
      this.discoveryListeners.add(tell);
      return { remove: () => this.discoveryListeners.delete(tell) };
    },
    pairDevice: async (address) => {
      await this.answerOn('pairDevice');
      const printer = this.printer(address);
      printer.bonded = printer.isOn && this.allows;
      return this.record(printer);
    },
    isDeviceConnected: async (address) => {
      await this.answerOn('isDeviceConnected');
      return this.printers.some((each) => each.address === address && each.isConnected);
    },
    connectToDevice: async (address) => {
      await this.answerOn('connectToDevice');
      const printer = this.printer(address);
      if (!printer.isOn) throw failure('CONNECTION_FAILED');
      printer.isConnected = true;
      printer.listener = undefined;
      return this.record(printer);
    },
    getConnectedDevice: async (address) => {
      await this.answerOn('getConnectedDevice');
      const printer = this.printer(address);
      if (!printer.isConnected) throw failure('NOT_CURRENTLY_CONNECTED');
      return this.record(printer);
    },
    getConnectedDevices: async () => {
      await this.answerOn('getConnectedDevices');
      return this.printers
        .filter(({ isConnected }) => isConnected)
        .map((printer) => this.record(printer));
    },
    disconnectFromDevice: async (address) => {
      await this.answerOn('disconnectFromDevice');
      this.printer(address).isConnected = false;
      return true;
    },
    onDeviceRead: (address, listener) => {
      const printer = this.printer(address);
      const hear = (data: string) => listener({ data } as BluetoothDeviceReadEvent);
      printer.listener = hear;
      return {
        remove: () => {
          if (printer.listener === hear) printer.listener = undefined;
        },
      };
    },
    // The library's records write through their module.
    writeToDevice: async (address: string, data: string) => {
      await this.answerOn('write');
      const printer = this.printer(address);
      if (!printer.isConnected || !printer.isOn) throw failure('WRITE_FAILED');
      printer.take(Uint8Array.from(atob(data), (letter) => letter.charCodeAt(0)));
      return true;
    },
  } satisfies ClassicRadio & Pick<BluetoothModule, 'writeToDevice'>;

  private readonly phone: BluetoothPhone = {
    radio: this.radio,
    asksForNearbyDevices: true,
    mayLocate: async () => this.mayLocate,
    requestLocation: async () => {
      this.mayLocate ||= this.allows;
      return this.mayLocate;
    },
    mayUseNearbyDevices: async () => this.mayUseNearbyDevices,
    requestNearbyDevices: async () => {
      this.mayUseNearbyDevices ||= this.allows;
      return this.mayUseNearbyDevices;
    },
    isLocationServiceOn: async () => this.isLocationServiceOn,
    openLocationSettings: async () => {
      this.isLocationServiceOn = true;
    },
    openApplicationSettings: async () => {
      this.mayLocate = true;
      this.mayUseNearbyDevices = true;
    },
  };
}
