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
});
