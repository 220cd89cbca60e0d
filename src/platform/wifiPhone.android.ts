/*
 * Offers Android's wifi radio, permissions and settings screens in the shape shared with other
 * platforms. Permissions come in under their shared names and are translated for the system; the
 * exact place is requested here, the others through the permissions helper.
 */
import { hasServicesEnabledAsync } from 'expo-location';
import { Linking, type Permission, PermissionsAndroid, Platform } from 'react-native';
import wifi from 'react-native-wifi-reborn';
import { permissions } from './permissions';
import type { WifiPermission, WifiPhone } from './wifiPhone';

const { ACCESS_COARSE_LOCATION, ACCESS_FINE_LOCATION, NEARBY_WIFI_DEVICES } =
  PermissionsAndroid.PERMISSIONS;

const NAMES: Record<WifiPermission, Permission> = {
  fineLocation: ACCESS_FINE_LOCATION,
  coarseLocation: ACCESS_COARSE_LOCATION,
  nearbyWifiDevices: NEARBY_WIFI_DEVICES,
};

export const wifiPhone: WifiPhone = {
  radio: wifi,
  apiLevel: Number(Platform.Version),
  check: (permission) => permissions.check(NAMES[permission]),
  async request(permission) {
    if (permission !== 'fineLocation') return permissions.request(NAMES[permission]);
    // Some versions ignore a request for the exact place alone.
    const both = [ACCESS_FINE_LOCATION, ACCESS_COARSE_LOCATION];
    const answers = await PermissionsAndroid.requestMultiple(both);
    // The user may grant the rough place alone; then this is still a refusal, since the exact one
    // was asked for.
    const answer = answers[ACCESS_FINE_LOCATION];
    // Only never_ask_again is renamed; granted and denied pass as they are.
    return answer === 'never_ask_again' ? 'blocked' : answer;
  },
  isLocationServiceOn: hasServicesEnabledAsync,
  openWifiSettings: () => Linking.sendIntent('android.settings.WIFI_SETTINGS'),
  openLocationSettings: () => Linking.sendIntent('android.settings.LOCATION_SOURCE_SETTINGS'),
  openApplicationSettings: () => Linking.openSettings(),
  fetch: (...request) => fetch(...request),
};
