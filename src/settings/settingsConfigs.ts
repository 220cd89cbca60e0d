import { AppConfig } from '../core/AppConfig';
import { CommonSvc } from '../core/CommonSvc';
import { hasMakerPages } from '../core/market/hasMakerPages';
import { Features } from '../core/rights/Features';
import { stores } from '../core/stores';
import type { TextKey } from '../core/texts/i18n';
import type { EventName } from '../core/usage/EventName';
import { localSections } from './device/localSections';
import { funcSettings } from './functions/funcSettings';

export type SettingsGroup = 'own' | 'selling' | 'goods' | 'business' | 'system';

export interface SettingsConfigItem {
  /** A text key. */
  title: TextKey;
  /** The page that holds it, where it isn't one itself. */
  screenTitle?: TextKey;
  /** The text of more words by which it is found, in lower case and parted by spaces. */
  keywords?: TextKey;
  /** Where the settings list it; what is only searched for has none. */
  group?: SettingsGroup;
  targetScreen: string;
  params?: object;
  hideFc?: () => boolean;
  /** The same, where only the server knows it for certain. */
  asyncHidFc?: () => Promise<boolean>;
  needBoss?: boolean;
  /** The function that the user must be granted. */
  permissionCode?: string;
  event?: { name: keyof typeof EventName; step: string };
}

const rows = (group: SettingsGroup, items: SettingsConfigItem[]) =>
  items.map((item) => ({ ...item, group }));

/** What holds for the shop or for the unit. */
const shared = (group: SettingsGroup, items: SettingsConfigItem[]) =>
  rows(group, items).map((item) => ({ permissionCode: Features.funcSetting.setting, ...item }));

/**
 * Everything that can be set, in the order in which it is listed. The settings and both searches
 * show a line as soon as its page has a route.
 */
export const settingsConfigs: SettingsConfigItem[] = [
  ...rows('own', [
    { title: 'accountSafe', keywords: 'accountSafeWords', targetScreen: 'AccountSafeScreen' },
    { title: 'languageSetting', keywords: 'languageWords', targetScreen: 'languageSettingScreen' },
    { title: 'appearance', keywords: 'appearanceWords', targetScreen: 'AppearanceScreen' },
    {
      title: 'localPreferences',
      keywords: 'localPreferencesWords',
      targetScreen: 'LocalSettingScreen',
    },
    { title: 'printSetting', keywords: 'printSettingWords', targetScreen: 'PrintIndexScreen' },
    {
      title: 'smartScanner',
      keywords: 'smartScannerWords',
      targetScreen: 'SmartScannerConfigScreen',
    },
  ]),

  ...shared('selling', [
    { title: 'discountMode', keywords: 'discountModeWords', targetScreen: 'DiscountModeScreen' },
    { title: 'billRounding', keywords: 'billRoundingWords', targetScreen: 'BillRoundItScreen' },
    {
      title: 'couponUsageLimit',
      keywords: 'couponLimitWords',
      targetScreen: 'CouponUsageSettingsScreen',
    },
    {
      title: 'setForDeductionStoredGift',
      keywords: 'storedGiftWords',
      targetScreen: 'SetForDeductionOfStoredBalance',
    },
    { title: 'preOrderSetting', keywords: 'preOrderWords', targetScreen: 'PreOrderScreen' },
    {
      title: 'depositAccountSetting',
      keywords: 'depositAccountWords',
      targetScreen: 'DepositAccountSettingScreen',
    },
    {
      title: 'returnDeadlineReminder',
      keywords: 'returnDeadlineWords',
      targetScreen: 'ReturnDeadlineReminderScreen',
    },
    {
      title: 'securityCode',
      keywords: 'securityCodeWords',
      targetScreen: 'SecurityCodeScreen',
      needBoss: true,
    },
    {
      title: 'staticCodePayNotice',
      keywords: 'payNoticeWords',
      targetScreen: 'StaticCodePayConfigScreen',
      hideFc: () => !stores.commonStore.onlinePay.isOpen,
      asyncHidFc: async () => !(await CommonSvc.onlinePay()).data?.val,
    },
  ]),

  ...shared('goods', [
    {
      title: 'barcodeGeneration',
      keywords: 'barcodeWords',
      targetScreen: 'BarcodeGenerationSettingScreen',
    },
    { title: 'dressCodeMode', keywords: 'dressCodeModeWords', targetScreen: 'SelectMatModeScreen' },
    {
      title: 'dressCodeAutoStop',
      keywords: 'dressCodeAutoStopWords',
      targetScreen: 'MatAutoDisableScreen',
    },
    {
      title: 'priceCalculator',
      keywords: 'priceCalculatorWords',
      targetScreen: 'PriceCalcSettingScreen',
    },
    {
      title: 'transfersDefaultPriceType',
      keywords: 'transferPriceWords',
      targetScreen: 'TransferPriceEditScreen',
    },
    {
      title: 'salesWarningDays',
      keywords: 'salesWarningWords',
      targetScreen: 'SalesWarningDaysScreen',
    },
  ]),

  ...shared('business', [
    { title: 'funcSetting', keywords: 'funcSettingWords', targetScreen: 'FuncSettingScreen' },
    { title: 'sharedData', keywords: 'sharedDataWords', targetScreen: 'ShareParamsScreen' },
    { title: 'currencySetting', keywords: 'currencyWords', targetScreen: 'CurrencyScreen' },
    {
      title: 'salesPerformanceSet',
      keywords: 'performanceWords',
      targetScreen: 'PerformanceSetScreen',
    },
    {
      title: 'sellerDailyReport',
      keywords: 'sellerReportWords',
      targetScreen: 'SellerDailyReportSettingScreen',
    },
    {
      title: 'logisticsCompanies',
      keywords: 'funcLogisticsWords',
      targetScreen: 'LogisticsProviderChooseScreen',
    },
    { title: 'smsRecharge', keywords: 'smsWords', targetScreen: 'SmsRechargeScreen' },
  ]),

  ...rows('system', [
    {
      title: 'changeIndustry',
      keywords: 'changeIndustryWords',
      targetScreen: 'IndustrySeletionScreen',
      needBoss: true,
    },
    {
      title: 'clearData',
      keywords: 'clearDataWords',
      targetScreen: 'ClearDataSelectionScreen',
      needBoss: true,
    },
    {
      title: 'systemMaintain',
      keywords: 'systemMaintainWords',
      targetScreen: 'SystemMaintainScreen',
    },
    {
      title: 'systemVersionUpdate',
      keywords: 'systemUpdateWords',
      targetScreen: 'WebScreen',
      params: { url: `${AppConfig.commonWebDocUrl}helpCenter/autoService/upgrade` },
      event: { name: 'UA_SYS_ANDROID_UPDATE', step: '点击系统版本更新' },
      hideFc: () => !hasMakerPages(),
    },
    { title: 'aboutUs', keywords: 'aboutWords', targetScreen: 'AboutUsScreen' },
  ]),

  // Each switch is found by its own words, and its page opens where it stands.
  ...funcSettings.map(
    ({ title, keywords, module, code }): SettingsConfigItem => ({
      title,
      keywords,
      screenTitle: 'funcSetting',
      targetScreen: 'FuncSettingScreen',
      params: { module, code },
      permissionCode: Features.funcSetting.setting,
    }),
  ),
  ...localSections.flatMap((section) =>
    (section.rows.length ? section.rows : [section]).map(
      ({ title, isShown }): SettingsConfigItem => ({
        title,
        screenTitle: 'localPreferences',
        targetScreen: 'LocalSettingScreen',
        params: { title },
        hideFc: () => section.isShown?.() === false || isShown?.() === false,
      }),
    ),
  ),
];
