import { t } from '../../core/texts/i18n';
import { navigationRef } from '../../navigation/navigationRef';
import { wifiPhone } from '../../platform/wifiPhone';
import type { CloudDeviceNetConfigInput } from '../netConfig/netConfigTypes';

/** Opens the page that puts a cloud printer or scanner onto the shop's Wi-Fi. */
export async function openCloudDeviceNetConfig(input: CloudDeviceNetConfigInput) {
  // No browser gets onto the network that a printer opens.
  if (input.source === 'printer' && !wifiPhone.radio) throw new Error(t('cloudNetConfigPhoneOnly'));
  navigationRef.navigate('CloudDeviceNetConfigScreen', { input });
}
