/*
 * Supplies Android's side of `BluetoothPhone`: the two Bluetooth libraries, and the permissions
 * and settings pages that go with them. The methods that begin with `may` only look up what is
 * granted now, while those that begin with `request` may bring up a dialog first. No answer is
 * kept between calls.
 */
import { hasServicesEnabledAsync } from 'expo-location';
import { Linking, type Permission, PermissionsAndroid, Platform } from 'react-native';
import bleModule from 'react-native-ble-manager';
import classic from 'react-native-bluetooth-classic';
import type { BluetoothPhone } from './bluetoothPhone';

/**
 * This is an API level, as `Platform.Version` gives it, not the 12 of the name.
 */
const ANDROID_12 = 31;

const { ACCESS_COARSE_LOCATION, ACCESS_FINE_LOCATION, BLUETOOTH_CONNECT, BLUETOOTH_SCAN } =
  PermissionsAndroid.PERMISSIONS;
const NEARBY_DEVICES = [BLUETOOTH_CONNECT, BLUETOOTH_SCAN];

async function mayUse(permissions: Permission[]) {
  const answers = await Promise.all(permissions.map((name) => PermissionsAndroid.check(name)));
  return answers.every(Boolean);
}

export const bluetoothPhone: BluetoothPhone = {
  radio: classic,
  bleModule,
  asksForNearbyDevices: Number(Platform.Version) >= ANDROID_12,
  mayLocate: () => mayUse([ACCESS_FINE_LOCATION]),
  async requestLocation() {
    // Some versions ignore a request for the exact place alone.
    await PermissionsAndroid.requestMultiple([ACCESS_FINE_LOCATION, ACCESS_COARSE_LOCATION]);
    // Whoever allows only the approximate place gets `false` here.
    return mayUse([ACCESS_FINE_LOCATION]);
  },
  mayUseNearbyDevices: () => mayUse(NEARBY_DEVICES),
  async requestNearbyDevices() {
    const answers = Object.values(await PermissionsAndroid.requestMultiple(NEARBY_DEVICES));
    // One permission refused for good is enough, since asking again would bring up no dialog for
    // it.
    if (answers.includes('never_ask_again')) return 'blocked';
    return (await mayUse(NEARBY_DEVICES)) ? 'granted' : 'denied';
  },
  isLocationServiceOn: hasServicesEnabledAsync,
  openLocationSettings: () => Linking.sendIntent('android.settings.LOCATION_SOURCE_SETTINGS'),
  openApplicationSettings: () => Linking.openSettings(),
};
