import {
  type BleModule,
  type BleRadio,
  type BluetoothPhone,
  bluetoothPhone,
  type ClassicRadio,
} from '../../platform/bluetoothPhone';
import { failure } from './labFailure';
import { VirtualDevice } from './VirtualDevice';
import { virtualBleModule } from './virtualBleModule';
import { virtualBleRadio } from './virtualBleRadio';
import { virtualClassicRadio } from './virtualClassicRadio';

type Call = keyof ClassicRadio | keyof BleRadio | keyof BleModule;

/** What a call does before it works: "refuse", "hang", or come so many milliseconds late. */
type Trouble = 'refuse' | 'hang' | number;

const never = new Promise<never>(() => {});

/** A phone with its radio, and what is around it, for tests: everything above it is real. */
export class DeviceLab {
  isAdapterOn = true;
  isLocationServiceOn = true;
  /** What the user has allowed, and what he answers when he is asked. */
  mayLocate = true;
  mayUseNearbyDevices = true;
  allows = true;
  /** Times that the system asked to switch Bluetooth on. */
  questions = 0;
  readonly devices: VirtualDevice[] = [];
  readonly troubles: Partial<Record<Call, Trouble>> = {};
  private readonly stateListeners = { on: new Set<() => void>(), off: new Set<() => void>() };

  constructor(private readonly system: 'Android' | 'iOS' = 'Android') {}

  /** Gives the application this phone in place of the real one. */
  install() {
    const isAndroid = this.system === 'Android';
    Object.assign(bluetoothPhone, this.phone, {
      asksForNearbyDevices: isAndroid,
      radio: isAndroid ? virtualClassicRadio(this) : undefined,
      bleModule: isAndroid ? virtualBleModule(this) : undefined,
      createBleRadio: isAndroid ? undefined : () => virtualBleRadio(this),
    } satisfies Partial<BluetoothPhone>);
    return this;
  }

  addPrinter(name: string, address: string) {
    const device = new VirtualDevice(address, name);
    this.devices.push(device);
    return device;
  }

  /** It differs from a printer by what it says. */
  addScanGun(name: string, address: string) {
    return this.addPrinter(name, address);
  }

  switchAdapter(isOn: boolean) {
    this.isAdapterOn = isOn;
    if (!isOn) for (const device of this.devices) device.drop();
    for (const listener of this.stateListeners[isOn ? 'on' : 'off']) listener();
  }

  async answer(call: Call) {
    const trouble = this.troubles[call];
    if (trouble === 'refuse') throw failure(call);
    if (trouble === 'hang') await never;
    if (trouble) await new Promise((resolve) => setTimeout(resolve, Number(trouble)));
  }

  on(kind: 'on' | 'off', listener: () => void) {
    this.stateListeners[kind].add(listener);
    return { remove: () => this.stateListeners[kind].delete(listener) };
  }

  private readonly phone: Partial<BluetoothPhone> = {
    mayLocate: async () => this.mayLocate,
    requestLocation: async () => {
      this.mayLocate ||= this.allows;
      return this.mayLocate;
    },
    mayUseNearbyDevices: async () => this.mayUseNearbyDevices,
    requestNearbyDevices: async () => {
      this.mayUseNearbyDevices ||= this.allows;
      return this.mayUseNearbyDevices ? 'granted' : 'denied';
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
