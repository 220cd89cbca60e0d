import { defineRoutes } from '../navigation/defineRoutes';

export default defineRoutes({
  AskGoodsRuleEditScreen: {
    isModal: true,
    load: () => import('./askGoods/AskGoodsRuleEditScreen'),
  },
  AskGoodsSuccessScreen: {
    role: 'success',
    load: () => import('./askGoods/AskGoodsSuccessScreen'),
  },
  AskGoodsSuggestScreen: { load: () => import('./askGoods/AskGoodsSuggestScreen') },
  ChainAskGoodsScreen: {
    role: 'bill_editor',
    // A swipe back would drop the bill without a question.
    navigationOptions: { gestureEnabled: false },
    load: async () => ({
      default: (await import('./askGoods/ChainEnquiryGoods')).ChainEnquiryGoods,
    }),
  },
  ChainReplenishScreen: {
    role: 'business_list',
    load: () => import('./replenish/ChainReplenishScreen'),
  },
  WrInventoryQuickcheckScreen: {
    load: () => import('./quickCheck/WrInventoryQuickcheckScreen'),
  },

  ChainSetListScreen: {
    role: 'business_list',
    load: () => import('./membership/ChainSetListScreen'),
  },
  ChainSetDetailScreen: {
    role: 'business_detail',
    load: () => import('./membership/ChainSetDetailScreen'),
  },
  RequestAddChainShopScreen: { load: () => import('./membership/RequestAddChainShopScreen') },
  ChainShopListScreen: { load: () => import('./membership/ChainShopListScreen') },
  ConnectHeadquartersShopScreen: {
    role: 'plain_editor',
    load: () => import('./membership/ConnectHeadquartersShopScreen'),
  },
  ChainBindUpstreamScreen: { load: () => import('./upstreams/ChainBindUpstreamScreen') },

  WrAssociateUpstreamScreen: {
    role: 'business_list',
    load: () => import('./upstreams/WrAssociateUpstreamScreen'),
  },
  WrUpstreamDetailScreen: {
    role: 'business_detail',
    load: () => import('./upstreams/WrUpstreamDetailScreen'),
  },

  ChainCheckBalanceNoteScreen: {
    role: 'business_list',
    load: () => import('./settlement/ChainCheckBalanceNoteScreen'),
  },

  DistributionCenterScreen: {
    role: 'business_list',
    load: () => import('./distribution/DistributionCenterScreen'),
  },
  DistributionTeamOrgScreen: {
    role: 'business_detail',
    load: () => import('./distribution/DistributionTeamOrgScreen'),
  },
  PickupDetailScreen: {
    role: 'business_detail',
    load: () => import('./distribution/PickupDetailScreen'),
  },
  DistributionReconciliationScreen: {
    role: 'business_detail',
    load: () => import('./distribution/DistributionReconciliationScreen'),
  },
  ChainGoodsStockInScreen: {
    role: 'business_list',
    load: () => import('./stockIn/ChainGoodsStockInScreen'),
  },
  ChainDistBillDetailScreen: {
    role: 'business_detail',
    load: () => import('./stockIn/ChainDistBillDetailScreen'),
  },
  WrStockInDetailsScreen: {
    role: 'business_detail',
    load: () => import('./stockIn/WrStockInDetailsScreen'),
  },
  ChainPurchaseScreen: {
    role: 'plain_editor',
    load: () => import('./stockIn/ChainPurchaseScreen'),
  },
  ChainBillPayingScreen: {
    role: 'settlement',
    load: () => import('./stockIn/ChainBillPayingScreen'),
  },
  ChainGoodsStockInPriceEditorScreen: {
    isModal: true,
    load: () => import('./stockIn/DuoChainPriceConfiguration'),
  },
  ChainGoodsSyncDetailsScreen: {
    role: 'business_list',
    load: () => import('./stockIn/ChainGoodsSyncDetailsScreen'),
  },
  ChainSelectProviderScreen: { load: () => import('./suppliers/ChainSelectProviderScreen') },
  WrSelectProviderScreen: { load: () => import('./suppliers/WrSelectProviderScreen') },
});
