/*
 * Finds the wording for each reason why the phone's Wi-Fi failed.
 */
import { type TextKey, t } from '../../core/texts/i18n';
import type { WifiErrorReason } from '../wifi/describeWifiError';

/**
 * A full `Record` and not a `Partial` one: a reason added to `WifiErrorReason` doesn't compile
 * until it has a text here. `ssid` goes to `t` with each of them, and is empty unless the caller
 * gives it.
 */
const TEXTS: Record<WifiErrorReason, TextKey> = {
  'user-denied': 'cloudNetConfigWifiErrorUserDenied',
  'auth-failed': 'cloudNetConfigWifiErrorAuthFailed',
  'hotspot-not-found': 'cloudNetConfigHotspotNotFoundHint',
  'scan-unavailable': 'cloudNetConfigHotspotScanUnavailableHint',
  'not-found-or-timeout': 'cloudNetConfigWifiErrorNotFound',
  'location-permission': 'cloudNetConfigWifiErrorLocationPermission',
  'nearby-permission': 'cloudNetConfigHotspotNearbyPermission',
  'location-services-off': 'cloudNetConfigWifiErrorLocationOff',
  'wifi-disabled': 'cloudNetConfigWifiErrorWifiDisabled',
  unsupported: 'cloudNetConfigWifiErrorUnsupported',
  'scan-throttled': 'cloudNetConfigWifiErrorScanThrottled',
  unknown: 'cloudNetConfigWifiErrorUnknown',
};

/** Why the phone's Wi-Fi didn't do its part. `ssid` names the device's own network. */
export const wifiErrorText = (reason: WifiErrorReason, ssid = '') => t(TEXTS[reason], { ssid });
