import type { TextKey } from '../../core/texts/i18n';
import { wifiPhone } from '../../platform/wifiPhone';
import type { WifiErrorReason } from '../wifi/describeWifiError';

interface Cure {
  label: TextKey;
  act: () => Promise<void>;
}

const allow: Cure = {
  label: 'cloudNetConfigAllowInSettings',
  act: () => wifiPhone.openApplicationSettings(),
};

const CURES: Partial<Record<WifiErrorReason, Cure>> = {
  'location-permission': allow,
  'nearby-permission': allow,
  'location-services-off': {
    label: 'cloudNetConfigSwitchLocationOn',
    act: () => wifiPhone.openLocationSettings(),
  },
  'wifi-disabled': {
    label: 'cloudNetConfigSwitchWifiOn',
    act: () => wifiPhone.openWifiSettings(),
  },
};

/** The page of the phone's settings on which the user can put it right, if there is one. */
export const wifiCure = (reason: WifiErrorReason): Cure | undefined => CURES[reason];
