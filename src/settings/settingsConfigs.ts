import type { TextKey } from '../core/i18n';

export interface SettingsConfigItem {
  /** A text key. */
  title: TextKey;
  targetScreen: string;
  params?: object;
  hideFc?: () => boolean;
  needBoss?: boolean;
  /** The function that the user must be granted. */
  permissionCode?: string;
}

/** Everything that can be set, in the order in which it is listed. */
export const settingsConfigs: SettingsConfigItem[] = [
  { title: 'accountSafe', targetScreen: 'AccountSafeScreen' },
  { title: 'localPreferences', targetScreen: 'LocalSettingScreen' },
  { title: 'printSetting', targetScreen: 'PrintIndexScreen' },
  { title: 'discountMode', targetScreen: 'DiscountModeScreen' },
  { title: 'preOrderSetting', targetScreen: 'PreOrderScreen' },
  { title: 'depositAccountSetting', targetScreen: 'DepositAccountSettingScreen' },
  { title: 'returnDeadlineReminder', targetScreen: 'ReturnDeadlineReminderScreen' },
  { title: 'salesWarningDays', targetScreen: 'SalesWarningDaysScreen' },
  { title: 'transfersDefaultPriceType', targetScreen: 'TransferPriceEditScreen' },
  { title: 'priceCalculator', targetScreen: 'PriceCalcSettingScreen' },
  { title: 'dressCodeMode', targetScreen: 'SelectMatModeScreen' },
  { title: 'dressCodeAutoStop', targetScreen: 'MatAutoDisableScreen' },
  {
    title: 'barcodeGeneration',
    targetScreen: 'BarcodeGenerationSettingScreen',
    params: { source: 'setting' },
  },
  { title: 'salesPerformanceSet', targetScreen: 'PerformanceSetScreen' },
  { title: 'sellerDailyReport', targetScreen: 'SellerDailyReportSettingScreen' },
  { title: 'clearBusinessData', targetScreen: 'ClearDataSelectionScreen', needBoss: true },
  { title: 'systemMaintain', targetScreen: 'SystemMaintainScreen' },
  { title: 'aboutUs', targetScreen: 'AboutUsScreen' },
];
