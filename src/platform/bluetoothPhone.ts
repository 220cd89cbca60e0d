import type classic from 'react-native-bluetooth-classic';

/** The calls that classic Bluetooth is used through. */
export type ClassicRadio = Pick<
  typeof classic,
  | 'isBluetoothAvailable'
  | 'isBluetoothEnabled'
  | 'requestBluetoothEnabled'
  | 'onBluetoothEnabled'
  | 'onBluetoothDisabled'
  | 'getBondedDevices'
  | 'startDiscovery'
  | 'cancelDiscovery'
  | 'onDeviceDiscovered'
  | 'pairDevice'
  | 'isDeviceConnected'
  | 'connectToDevice'
  | 'getConnectedDevice'
  | 'getConnectedDevices'
  | 'disconnectFromDevice'
  | 'onDeviceRead'
>;

/** The radio, and what the system and its user must allow before it works. */
export interface BluetoothPhone {
  /** Missing where applications can't have classic Bluetooth: in browsers and on iPhones. */
  radio?: ClassicRadio;
  /** Android 12 and later ask the user whether devices nearby may be used. */
  asksForNearbyDevices: boolean;
  mayLocate(): Promise<boolean>;
  requestLocation(): Promise<boolean>;
  mayUseNearbyDevices(): Promise<boolean>;
  requestNearbyDevices(): Promise<boolean>;
  isLocationServiceOn(): Promise<boolean>;
  openLocationSettings(): Promise<void>;
  openApplicationSettings(): Promise<void>;
}

const no = async () => false;
const nowhere = async () => undefined;

export const bluetoothPhone: BluetoothPhone = {
  asksForNearbyDevices: false,
  mayLocate: no,
  requestLocation: no,
  mayUseNearbyDevices: no,
  requestNearbyDevices: no,
  isLocationServiceOn: no,
  openLocationSettings: nowhere,
  openApplicationSettings: nowhere,
};
