import { navigationRef } from '../../navigation/navigationRef';
import type { CloudDeviceNetConfigInput } from '../netConfig/netConfigTypes';

/** Opens the page that puts a cloud printer or scanner onto the shop's Wi-Fi. */
export async function openCloudDeviceNetConfig(input: CloudDeviceNetConfigInput) {
  navigationRef.navigate('CloudDeviceNetConfigScreen', { input });
}
