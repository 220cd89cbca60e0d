import { defineRoutes } from '../navigation/defineRoutes';

export default defineRoutes({
  CheckBillEditor: {
    role: 'bill_editor',
    // A swipe back would drop the count without a question.
    navigationOptions: { gestureEnabled: false },
    load: () => import('./check/CheckBillEditor'),
  },
  CheckPlanBillScreen: {
    role: 'business_detail',
    load: () => import('./check/CheckPlanBillScreen'),
  },
  CheckPlanCategorySelectionScreen: {
    load: () => import('./check/CheckPlanCategorySelectionScreen'),
  },
  CheckPlanDetailScreen: {
    role: 'business_detail',
    load: () => import('./check/CheckPlanDetailScreen'),
  },
  CheckPlanEditor: { role: 'plain_editor', load: () => import('./check/CheckPlanEditor') },
  CheckSummaryScreen: {
    role: 'business_detail',
    load: () => import('./check/CheckSummaryScreen'),
  },
  ApplyBillSuccessScreen: {
    role: 'success',
    // A swipe back would lead to what is saved already.
    navigationOptions: { gestureEnabled: false },
    load: () => import('./requisition/ApplyBillSuccessScreen'),
  },
  ApplyGoodsDetailsScreen: {
    role: 'business_detail',
    load: () => import('./requisition/ApplyGoodsDetailsScreen'),
  },
  ApplyGoodsSummaryScreen: {
    role: 'plain_editor',
    load: () => import('./requisition/ApplyGoodsSummaryScreen'),
  },
  ApplyGoodsTransferScreen: {
    role: 'plain_editor',
    load: () => import('./requisition/ApplyGoodsTransferScreen'),
  },
  ApplyGooodsEditor: {
    role: 'bill_editor',
    navigationOptions: { gestureEnabled: false },
    load: async () => ({
      default: (await import('./requisition/ApplyGoodsEditor')).ApplyGoodsEditor,
    }),
  },
  ChainAskGoodsDetailsScreen: {
    role: 'business_detail',
    load: () => import('./upstreamRequisition/ChainAskGoodsDetailsScreen'),
  },
  ChainAskGoodsRecordScreen: {
    role: 'business_list',
    load: () => import('./upstreamRequisition/ChainAskGoodsRecordScreen'),
  },
  ChainTransfersDetailsScreen: {
    role: 'business_detail',
    load: () => import('./shopBills/ChainTransfersDetailsScreen'),
  },
  ChainTransfersTabScreen: {
    role: 'business_list',
    load: () => import('./shopBills/ChainTransfersTabScreen'),
  },
  TransfersBillEditor: {
    role: 'bill_editor',
    navigationOptions: { gestureEnabled: false },
    load: () => import('./shopBills/TransfersBillEditor'),
  },
  TransfersDetailsScreen: {
    role: 'business_detail',
    load: () => import('./shopBills/TransfersDetailsScreen'),
  },
});
