import { defineRoutes } from '../navigation/defineRoutes';

export default defineRoutes({
  SettingScreen: { role: 'business_list', load: () => import('./home/SettingScreen') },

  AccountSafeScreen: { role: 'business_detail', load: () => import('./account/AccountSafeScreen') },
  SecurityCodeScreen: {
    role: 'business_detail',
    load: () => import('./account/SecurityCodeScreen'),
  },
  WrSettingScreen: {
    role: 'business_detail',
    load: () => import('./business/WrSettingScreen'),
  },
  LogoutScreen: { load: () => import('./account/LogoutScreen') },
  languageSettingScreen: {
    role: 'business_detail',
    load: () => import('./device/languageSettingScreen'),
  },
  LocalSettingScreen: {
    role: 'business_detail',
    load: () => import('./device/LocalSettingScreen'),
  },
  DiscountModeScreen: {
    role: 'business_detail',
    load: () => import('./selling/DiscountModeScreen'),
  },
  StaticCodePayConfigScreen: {
    role: 'business_detail',
    load: () => import('./payNotice/StaticCodePayConfigScreen'),
  },
  PerformanceSetScreen: {
    role: 'business_detail',
    load: () => import('./performance/PerformanceSetScreen'),
  },
  MonthlyGoalSetScreen: { load: () => import('./performance/MonthlyGoalSetScreen') },
  SellerDailyReportSettingScreen: {
    role: 'business_detail',
    load: () => import('./sellerReport/SellerDailyReportSettingScreen'),
  },
  SellerDailyReportDetailScreen: {
    isModal: true,
    load: () => import('./sellerReport/SellerDailyReportDetailScreen'),
  },
  SmsRechargeScreen: { role: 'business_detail', load: () => import('./sms/SmsRechargeScreen') },
  ClearDataSelectionScreen: {
    role: 'business_detail',
    load: () => import('./clearing/ClearDataSelectionScreen'),
  },
  AboutUsScreen: { role: 'business_detail', load: () => import('./about/AboutUsScreen') },
  LicencesScreen: { role: 'business_detail', load: () => import('./about/LicencesScreen') },

  AppearanceScreen: { role: 'business_detail', load: () => import('./own/AppearanceScreen') },
  BillRoundItScreen: { role: 'business_detail', load: () => import('./selling/BillRoundItScreen') },
  CouponUsageSettingsScreen: {
    role: 'business_detail',
    load: () => import('./selling/CouponUsageSettingsScreen'),
  },
  SetForDeductionOfStoredBalance: {
    role: 'business_detail',
    load: () => import('./selling/SetForDeductionOfStoredBalance'),
  },
  PreOrderScreen: { role: 'business_detail', load: () => import('./selling/PreOrderScreen') },
  DepositAccountSettingScreen: {
    role: 'business_detail',
    load: () => import('./selling/DepositAccountSettingScreen'),
  },
  ReturnDeadlineReminderScreen: {
    role: 'business_detail',
    load: () => import('./selling/ReturnDeadlineReminderScreen'),
  },
  BarcodeGenerationSettingScreen: {
    role: 'business_detail',
    load: () => import('./goods/BarcodeGenerationSettingScreen'),
  },
  SelectMatModeScreen: {
    role: 'business_detail',
    load: () => import('./goods/SelectMatModeScreen'),
  },
  SelectMatExplainScreen: { load: () => import('./goods/SelectMatExplainScreen') },
  MatAutoDisableScreen: {
    role: 'business_detail',
    load: () => import('./goods/MatAutoDisableScreen'),
  },
  PriceCalcSettingScreen: {
    role: 'business_detail',
    load: () => import('./goods/PriceCalcSettingScreen'),
  },
  TransferPriceEditScreen: {
    role: 'business_detail',
    load: () => import('./goods/TransferPriceEditScreen'),
  },
  SalesWarningDaysScreen: {
    role: 'business_detail',
    load: () => import('./goods/SalesWarningDaysScreen'),
  },
  FuncSettingScreen: {
    role: 'business_detail',
    load: () => import('./functions/FuncSettingScreen'),
  },
  ShareParamsScreen: {
    role: 'business_detail',
    load: () => import('./business/ShareParamsScreen'),
  },
  CurrencyScreen: { role: 'business_detail', load: () => import('./business/CurrencyScreen') },
  SystemMaintainScreen: {
    role: 'business_detail',
    load: () => import('./system/SystemMaintainScreen'),
  },
});
