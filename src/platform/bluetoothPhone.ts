import type bleModule from 'react-native-ble-manager';
import type { BleManager } from 'react-native-ble-plx';
import type classic from 'react-native-bluetooth-classic';
import type { PermissionAnswer } from './PermissionAnswer';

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

/** The calls that Bluetooth Low Energy is used through on iPhones. */
export type BleRadio = Pick<
  BleManager,
  | 'onStateChange'
  | 'startDeviceScan'
  | 'stopDeviceScan'
  | 'isDeviceConnected'
  | 'connectToDevice'
  | 'cancelDeviceConnection'
  | 'onDeviceDisconnected'
  | 'discoverAllServicesAndCharacteristicsForDevice'
  | 'servicesForDevice'
  | 'characteristicsForDevice'
  | 'monitorCharacteristicForDevice'
  | 'writeCharacteristicWithResponseForDevice'
>;

/** The calls that it is used through on Android, where the whole application shares one module. */
export type BleModule = Pick<
  typeof bleModule,
  | 'start'
  | 'checkState'
  | 'enableBluetooth'
  | 'scan'
  | 'stopScan'
  | 'getDiscoveredPeripherals'
  | 'getConnectedPeripherals'
  | 'connect'
  | 'disconnect'
  | 'retrieveServices'
  | 'requestMTU'
  | 'startNotification'
  | 'write'
  | 'onDidUpdateState'
  | 'onDiscoverPeripheral'
  | 'onStopScan'
  | 'onDidUpdateValueForCharacteristic'
  | 'onDisconnectPeripheral'
>;

/** The radio, and what the system and its user must allow before it works. */
export interface BluetoothPhone {
  /** Missing where applications can't have classic Bluetooth: in browsers and on iPhones. */
  radio?: ClassicRadio;
  /** On iPhones only. The system asks the user for leave as soon as there is one. */
  createBleRadio?: () => BleRadio;
  /** On Android only. */
  bleModule?: BleModule;
  /** Android 12 and later ask the user whether devices nearby may be used. */
  asksForNearbyDevices: boolean;
  mayLocate(): Promise<boolean>;
  requestLocation(): Promise<boolean>;
  mayUseNearbyDevices(): Promise<boolean>;
  requestNearbyDevices(): Promise<PermissionAnswer>;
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
  requestNearbyDevices: async () => 'unavailable',
  isLocationServiceOn: no,
  openLocationSettings: nowhere,
  openApplicationSettings: nowhere,
};
