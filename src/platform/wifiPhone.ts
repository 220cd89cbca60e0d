import type wifi from 'react-native-wifi-reborn';
import type { PermissionAnswer } from './PermissionAnswer';

/** The calls that the phone's Wi-Fi is used through. */
export type WifiRadio = Pick<
  typeof wifi,
  | 'isEnabled'
  | 'connectionStatus'
  | 'reScanAndLoadWifiList'
  | 'loadWifiList'
  | 'getCurrentWifiSSID'
  | 'getFrequency'
  | 'connectToProtectedWifiSSID'
  | 'forceWifiUsageWithOptions'
  | 'disconnect'
  | 'disconnectFromSSID'
  | 'isRemoveWifiNetwork'
>;

export type WifiPermission = 'fineLocation' | 'coarseLocation' | 'nearbyWifiDevices';

/** The phone's Wi-Fi, and what the system and its user must allow before it works. */
export interface WifiPhone {
  /** Missing where applications can't have it: in browsers. */
  radio?: WifiRadio;
  /** Android's; missing on iPhones, which neither list networks nor say whether Wi-Fi is on. */
  apiLevel?: number;
  check(permission: WifiPermission): Promise<PermissionAnswer>;
  request(permission: WifiPermission): Promise<PermissionAnswer>;
  isLocationServiceOn(): Promise<boolean>;
  openWifiSettings(): Promise<void>;
  openLocationSettings(): Promise<void>;
  openApplicationSettings(): Promise<void>;
  /** Reaches what is on the network that the phone is on. */
  fetch: typeof fetch;
}

const unavailable = async () => 'unavailable' as const;
const nowhere = async () => undefined;

export const wifiPhone: WifiPhone = {
  check: unavailable,
  request: unavailable,
  isLocationServiceOn: async () => false,
  openWifiSettings: nowhere,
  openLocationSettings: nowhere,
  openApplicationSettings: nowhere,
  fetch: (...request) => fetch(...request),
};
