import { t } from '../../core/texts/i18n';
import type { WifiCredentials } from '../wifi/parseWifiQrCode';
import { ValueRow } from './pieces';

/** The network that the printer opens, for whoever joins it by hand. */
export const HotspotCredentials = ({ hotspot }: { hotspot: WifiCredentials }) => (
  <>
    <ValueRow label="cloudNetConfigHotspotNameLabel" value={hotspot.ssid} />
    <ValueRow
      label="cloudNetConfigHotspotPasswordLabel"
      value={hotspot.password || t('cloudNetConfigHotspotPasswordUnknown')}
    />
  </>
);
