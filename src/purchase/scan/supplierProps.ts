import type { TextKey } from '../../core/texts/i18n';
import { type SettingKey, SettingKeys } from '../../settings/LocalRequireSettingSvc';
import type { SupplierProp } from './ScanPreview';

export interface TakenProp {
  key: SupplierProp;
  title: TextKey;
  /** Where the device remembers it for the next bill. */
  setting: SettingKey;
  /** How the statistics call it. */
  name: string;
}

/** What new goods can have from the supplier's, beside names, pictures and barcodes. */
export const SUPPLIER_PROPS: TakenProp[] = [
  {
    key: 'liningId',
    title: 'material',
    name: '材质',
    setting: SettingKeys.SCAN_STORAGE_SHOW_UPSTREAM_LINING,
  },
  {
    key: 'season',
    title: 'season',
    name: '季节',
    setting: SettingKeys.SCAN_STORAGE_SHOW_UPSTREAM_SEASON,
  },
  {
    key: 'inmaterial',
    title: 'outerFabric',
    name: '里料',
    setting: SettingKeys.SCAN_STORAGE_SHOW_UPSTREAM_INSIDECLOTH,
  },
];
