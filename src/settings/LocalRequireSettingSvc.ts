import { observable, runInAction } from 'mobx';
import { AppStorage } from '../core/AppStorage';

const STORAGE_KEY = 'localRequireSettings';

/** Switches of this device that other screens set beside their work. */
export const SettingKeys = {
  LOCAL_PRINT_M_SETTING: 'localPrintModeSetting',
  WR_STORAGE_USE_PROVIDER_BARCODE: 'wrStorageUseProviderBarcode',
  SCAN_STORAGE_USE_PROVIDER_BARCODE: 'scanStorageUseProviderBarcode',
  SCAN_STORAGE_SHOW_UPSTREAM_LINING: 'scanStorageShowUpstreamLining',
  SCAN_STORAGE_SHOW_UPSTREAM_INSIDECLOTH: 'scanStorageShowUpstreamInsidecloth',
  SCAN_STORAGE_SHOW_UPSTREAM_SEASON: 'scanStorageShowUpstreamSeason',
  PUBLIC_SHOP_CONFIRM: 'publicShopConfirm',
} as const;

export type SettingKey = (typeof SettingKeys)[keyof typeof SettingKeys];

export class LocalRequireSettingSvc {
  private static readonly instance = new LocalRequireSettingSvc();

  static shared() {
    return LocalRequireSettingSvc.instance;
  }

  readonly settings = observable.map<SettingKey, unknown>();

  /** Reads what was set before; a switch that was changed meanwhile keeps its new value. */
  async load() {
    const kept = await AppStorage.load<object>({ key: STORAGE_KEY }).catch(() => ({}));
    runInAction(() => this.settings.replace({ ...kept, ...Object.fromEntries(this.settings) }));
  }

  async update(key: SettingKey, value: unknown) {
    runInAction(() => this.settings.set(key, value));
    await AppStorage.save({ key: STORAGE_KEY, data: Object.fromEntries(this.settings) });
  }
}
