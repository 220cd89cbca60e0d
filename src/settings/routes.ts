import { defineRoutes } from '../navigation/defineRoutes';

export default defineRoutes({
  SettingScreen: { role: 'business_list', load: () => import('./home/SettingScreen') },

  AccountSafeScreen: { load: () => import('./account/AccountSafeScreen') },
  SecurityCodeScreen: { load: () => import('./account/SecurityCodeScreen') },
  LogoutScreen: { load: () => import('./account/LogoutScreen') },
  languageSettingScreen: { load: () => import('./device/languageSettingScreen') },
  LocalSettingScreen: { load: () => import('./device/LocalSettingScreen') },
  DiscountModeScreen: { load: () => import('./selling/DiscountModeScreen') },
  StaticCodePayConfigScreen: { load: () => import('./payNotice/StaticCodePayConfigScreen') },
  PerformanceSetScreen: { load: () => import('./performance/PerformanceSetScreen') },
  MonthlyGoalSetScreen: { load: () => import('./performance/MonthlyGoalSetScreen') },
  SellerDailyReportSettingScreen: {
    load: () => import('./sellerReport/SellerDailyReportSettingScreen'),
  },
  SellerDailyReportDetailScreen: {},
  SmsRechargeScreen: { load: () => import('./sms/SmsRechargeScreen') },
  ClearDataSelectionScreen: { load: () => import('./clearing/ClearDataSelectionScreen') },
  AboutUsScreen: { load: () => import('./about/AboutUsScreen') },

  AppearanceScreen: { load: () => import('./own/AppearanceScreen') },
  BillRoundItScreen: { load: () => import('./selling/BillRoundItScreen') },
  CouponUsageSettingsScreen: { load: () => import('./selling/CouponUsageSettingsScreen') },
  SetForDeductionOfStoredBalance: {
    load: () => import('./selling/SetForDeductionOfStoredBalance'),
  },
  PreOrderScreen: { load: () => import('./selling/PreOrderScreen') },
  DepositAccountSettingScreen: { load: () => import('./selling/DepositAccountSettingScreen') },
  ReturnDeadlineReminderScreen: { load: () => import('./selling/ReturnDeadlineReminderScreen') },
  BarcodeGenerationSettingScreen: {
    load: () => import('./goods/BarcodeGenerationSettingScreen'),
  },
  SelectMatModeScreen: { load: () => import('./goods/SelectMatModeScreen') },
  SelectMatExplainScreen: { load: () => import('./goods/SelectMatExplainScreen') },
  MatAutoDisableScreen: { load: () => import('./goods/MatAutoDisableScreen') },
  PriceCalcSettingScreen: { load: () => import('./goods/PriceCalcSettingScreen') },
  TransferPriceEditScreen: { load: () => import('./goods/TransferPriceEditScreen') },
  SalesWarningDaysScreen: { load: () => import('./goods/SalesWarningDaysScreen') },
  FuncSettingScreen: { load: () => import('./functions/FuncSettingScreen') },
  ShareParamsScreen: { load: () => import('./business/ShareParamsScreen') },
  CurrencyScreen: { load: () => import('./business/CurrencyScreen') },
  SystemMaintainScreen: { load: () => import('./system/SystemMaintainScreen') },
});
