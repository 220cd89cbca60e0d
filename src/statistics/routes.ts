/*
 * Maps screen names to lazy loaders, so a screen's module is imported when its load function runs
 * and not when this table is read. The entries go through defineRoutes and become the default
 * export. Beside its loader, an entry carries a role, or a place in the case of the diary, which
 * sits in a tab.
 */
import { defineRoutes } from '../navigation/defineRoutes';

export default defineRoutes({
  DiaryScreen: { place: 'tab', load: () => import('./diary/DiaryScreen') },
  CustomerAnalyseScreen: {
    role: 'business_list',
    load: () => import('./customers/CustomerAnalyseScreen'),
  },
  ProfitStatScreen: { role: 'business_list', load: () => import('./profit/ProfitStatScreen') },
  GoodAnalyseScreen: { role: 'business_list', load: () => import('./goods/GoodAnalyseScreen') },
  GoodAnalysePercentScreen: {
    role: 'business_list',
    load: () => import('./goods/GoodAnalysePercentScreen'),
  },
  GoodAnalyseStatisticsScreen: {
    role: 'business_list',
    load: () => import('./goods/GoodAnalyseStatisticsScreen'),
  },
  GoodSaleAnalyseScreen: {
    role: 'business_list',
    load: () => import('./goods/GoodSaleAnalyseScreen'),
  },
  GoodStatisticsLandScapeScreen: {
    role: 'native_fullscreen',
    load: () => import('./goods/GoodStatisticsLandScapeScreen'),
  },
  GoodUnsalableAnalyseScreen: {
    role: 'business_list',
    load: () => import('./goods/GoodUnsalableAnalyseScreen'),
  },
  SmartTagScreen: { role: 'business_list', load: () => import('./tags/SmartTagScreen') },
  SmartTagSettingScreen: {
    role: 'plain_editor',
    load: () => import('./tags/SmartTagSettingScreen'),
  },
  SmartTagPurchaseScreen: {
    role: 'plain_editor',
    load: () => import('./tags/SmartTagPurchaseScreen'),
  },
  SmartTagCustomerScreen: {
    role: 'business_detail',
    load: () => import('./tags/SmartTagCustomerScreen'),
  },
  GoodsAnalysisScreen: {
    role: 'business_list',
    load: () => import('./stock/GoodsAnalysisScreen'),
  },
  GoodsMutilShopAnalysisScreen: {
    role: 'business_detail',
    // The loader has to resolve to an object with the component under default. This module offers
    // its screen as a named export, so the awaited import is repacked into that shape; passing the
    // bare import would leave the route without its component.
    load: async () => ({
      default: (await import('./stock/GoodsMultiShopAnalysisScreen')).GoodsMultiShopAnalysisScreen,
    }),
  },
  GoodsInvRecordScreen: {
    role: 'business_list',
    // The key need not match the module behind it: this name opens StockFlowScreen. Look up the
    // loader before renaming or moving either one.
    load: () => import('./stock/StockFlowScreen'),
  },
  ClerkPerformanceScreen: {
    role: 'business_list',
    load: () => import('./staff/ClerkPerformanceScreen'),
  },
  MarketSumScreen: { role: 'business_list', load: () => import('./dayEnd/MarketSumScreen') },
  BusinessDayEndScreen: {
    role: 'business_list',
    load: () => import('./dayEnd/BusinessDayEndScreen'),
  },
  BusinessDayEndDetailScreen: {
    role: 'business_detail',
    load: () => import('./dayEnd/BusinessDayEndDetailScreen'),
  },
});
