/*
 * Picks the title of a failure, from the most special to the most general: the detail
 * OTHER_PRINTER, the Wi-Fi reason of a failed hotspot connection, the failure's own reason, and
 * last a general text that also serves when there is no failure.
 */
import { type TextKey, t } from '../../core/texts/i18n';
import type { NetConfigFailure } from '../netConfig/netConfigTypes';
import { OTHER_PRINTER } from '../netConfig/printerLink';
import type { WifiErrorReason } from '../wifi/describeWifiError';

const TITLES: Partial<Record<NetConfigFailure['reason'], TextKey>> = {
  'probe-unreachable': 'cloudNetConfigProbeFailed',
  'hotspot-connect-failed': 'cloudNetConfigHotspotFailed',
  'printer-rejected': 'cloudNetConfigFailedPrinterRejected',
  'invalid-response': 'cloudNetConfigFailedInvalidResponse',
  'qr-error': 'cloudNetConfigFailedQr',
};

const HOTSPOT_TITLES: Partial<Record<WifiErrorReason, TextKey>> = {
  'hotspot-not-found': 'cloudNetConfigHotspotNotFoundTitle',
  'scan-unavailable': 'cloudNetConfigHotspotScanUnavailableTitle',
};

export function failureTitle(failure?: NetConfigFailure) {
  const { reason, detail, wifiError } = failure ?? {};
  if (detail === OTHER_PRINTER) return t('cloudNetConfigOtherPrinter');
  // With 'hotspot-connect-failed' and 'auth-failed', HOTSPOT_TITLES has no entry, so TITLES gives
  // 'cloudNetConfigHotspotFailed'; 'hotspot-not-found' gets its own title.
  const special =
    reason === 'hotspot-connect-failed' && HOTSPOT_TITLES[wifiError?.reason ?? 'unknown'];
  return t(special || (reason && TITLES[reason]) || 'cloudNetConfigFailed');
}
