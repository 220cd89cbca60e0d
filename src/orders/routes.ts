import { defineRoutes } from '../navigation/defineRoutes';

export default defineRoutes({
  LogisShippingSelectScreen: {
    role: 'business_list',
    load: () => import('./shipping/LogisShippingSelectScreen'),
  },
  LogisShippingConfirmScreen: {
    role: 'plain_editor',
    load: () => import('./shipping/LogisShippingConfirmScreen'),
  },
  LogisDetailScreen: {
    role: 'business_detail',
    load: () => import('./shipping/LogisDetailScreen'),
  },
  LogisticsProviderChooseScreen: {
    role: 'business_list',
    load: () => import('./shipping/LogisticsProviderChooseScreen'),
  },
  LogisticsProviderEditScreen: {
    role: 'plain_editor',
    load: () => import('./shipping/LogisticsProviderEditScreen'),
  },
  LogisticsProviderImportScreen: {
    load: () => import('./shipping/LogisticsProviderImportScreen'),
  },
  OrderDetailsScreen: {
    role: 'business_detail',
    load: () => import('./OrderDetailsScreen'),
  },
  OrderDepositScreen: {
    role: 'plain_editor',
    load: () => import('./OrderDepositScreen'),
  },
  OrderDeliveryScreen: {
    role: 'plain_editor',
    load: () => import('./OrderDeliveryScreen'),
  },
  DeliveryGoodsScreen: {
    role: 'plain_editor',
    load: () => import('./delivery/DeliveryGoodsScreen'),
  },
  OrderDeliverySuccessScreen: {
    role: 'success',
    // A swipe back would lead to what has gone out already.
    navigationOptions: { gestureEnabled: false },
    load: () => import('./OrderDeliverySuccessScreen'),
  },
  SaleOrderSummaryScreen: {
    role: 'business_list',
    load: () => import('./SaleOrderSummaryScreen'),
  },
});
