/*
 * Fills in `BluetoothPhone` for iPhones: Low Energy is the only radio, and the questions about
 * permissions are answered with yes at once, without a look at the system.
 */
import { Linking } from 'react-native';
import { BleManager, LogLevel } from 'react-native-ble-plx';
import type { BluetoothPhone } from './bluetoothPhone';

const yes = async () => true;

/** iPhones ask for nothing but the use of Bluetooth, and that by themselves. */
export const bluetoothPhone: BluetoothPhone = {
  // Each call makes a new manager, so callers should keep theirs.
  createBleRadio() {
    const radio = new BleManager();
    radio.setLogLevel(LogLevel.None);
    return radio;
  },
  asksForNearbyDevices: false,
  mayLocate: yes,
  requestLocation: yes,
  mayUseNearbyDevices: yes,
  requestNearbyDevices: async () => 'granted',
  isLocationServiceOn: yes,
  openLocationSettings: () => Linking.openSettings(),
  openApplicationSettings: () => Linking.openSettings(),
};
