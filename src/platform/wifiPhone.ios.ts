import {
  getForegroundPermissionsAsync,
  hasServicesEnabledAsync,
  type LocationPermissionResponse,
  requestForegroundPermissionsAsync,
} from 'expo-location';
import { Linking } from 'react-native';
import wifi from 'react-native-wifi-reborn';
import type { PermissionAnswer } from './PermissionAnswer';
import type { WifiPhone } from './wifiPhone';

function answerOf({ granted, canAskAgain }: LocationPermissionResponse): PermissionAnswer {
  if (granted) return 'granted';
  return canAskAgain ? 'denied' : 'blocked';
}

// The system has one permission for the place, and none for devices nearby. Its settings open at the
// application's own page only.
const openSettings = () => Linking.openSettings();

export const wifiPhone: WifiPhone = {
  radio: wifi,
  check: async () => answerOf(await getForegroundPermissionsAsync()),
  request: async () => answerOf(await requestForegroundPermissionsAsync()),
  isLocationServiceOn: hasServicesEnabledAsync,
  openWifiSettings: openSettings,
  openLocationSettings: openSettings,
  openApplicationSettings: openSettings,
  fetch: (...request) => fetch(...request),
};
