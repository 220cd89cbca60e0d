import { defineRoutes } from '../navigation/defineRoutes';

export default defineRoutes({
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
    load: () => import('./requisition/ApplyGooodsEditor'),
  },
  ChainTransfersDetailsScreen: {
    role: 'business_detail',
    load: () => import('./shopBills/ChainTransfersDetailsScreen'),
  },
  ChainTransfersTabScreen: {
    role: 'business_list',
    load: () => import('./shopBills/ChainTransfersTabScreen'),
  },
  ScanAndCheckGoodsScreen: { load: () => import('./scanCheck/ScanAndCheckGoodsScreen') },
  TransfersBillEditor: {
    role: 'bill_editor',
    navigationOptions: { gestureEnabled: false },
    load: () => import('./shopBills/TransfersBillEditor'),
  },
  TransfersDetailsScreen: {
    role: 'business_detail',
    load: () => import('./shopBills/TransfersDetailsScreen'),
  },
  AddGoodsByImageScreen: {
    role: 'native_fullscreen',
    isModal: true,
    load: () => import('./photoSearch/AddGoodsByImageScreen'),
  },
  BillDetailEditor: { load: () => import('./grid/BillDetailEditor') },
  BillHistoryScreen: {
    role: 'business_list',
    load: () => import('./history/BillHistoryScreen'),
  },
  BillPayingScreen: { role: 'settlement', load: () => import('./paying/BillPayingScreen') },
  BillPendingScreen: { role: 'business_list', load: () => import('./pending/BillPendingScreen') },
  BillSuccessScreen: {
    role: 'success',
    // A swipe back would lead to the payment of the saved bill.
    navigationOptions: { gestureEnabled: false },
    load: () => import('./success/BillSuccessScreen'),
  },
  CouponsSelectScreen: { load: () => import('./paying/coupons/CouponsSelectScreen') },
  DiffPriceGroupGoodsSelScreen: { load: () => import('./grid/DiffPriceGroupGoodsSelScreen') },
  FavorPreviewView: { isModal: true, load: () => import('./sale/screen/FavorPreviewView') },
  GoodsAddScreenV2: { role: 'bill_picker', load: () => import('./goodsPicker/GoodsAddScreenV2') },
  GroupGoodsSelectionScreen: { load: () => import('./grid/GroupGoodsSelectionScreen') },
  // Both lie over the editor, which stays in sight.
  SaleBillPayScreen: {
    role: 'native_fullscreen',
    isModal: true,
    load: () => import('./paying/sheet/SaleBillPayScreen'),
  },
  SaleBillSuccessScreen: {
    role: 'native_fullscreen',
    isModal: true,
    navigationOptions: { gestureEnabled: false },
    load: () => import('./success/SaleBillSuccessScreen'),
  },
  SaleBillEditor: {
    role: 'bill_editor',
    // A swipe back would drop the bill without a question.
    navigationOptions: { gestureEnabled: false },
    load: () => import('./sale/screen/SaleBillEditor'),
  },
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
  MallBillRelecanceSaleRecordScreen: {
    role: 'business_detail',
    load: () => import('./changes/MallBillRelecanceSaleRecordScreen'),
  },
  OrderDetailsScreen: {
    role: 'business_detail',
    load: () => import('./orders/OrderDetailsScreen'),
  },
  OrderDeliveryScreen: {
    role: 'plain_editor',
    load: () => import('./orders/OrderDeliveryScreen'),
  },
  OrderDeliverySuccessScreen: {
    role: 'success',
    // A swipe back would lead to what has gone out already.
    navigationOptions: { gestureEnabled: false },
    load: () => import('./orders/OrderDeliverySuccessScreen'),
  },
  SaleOrderSummaryScreen: {
    role: 'business_list',
    load: () => import('./orders/SaleOrderSummaryScreen'),
  },
  PurchaseBillEditor: {
    role: 'bill_editor',
    navigationOptions: { gestureEnabled: false },
    load: () => import('./purchase/PurchaseBillEditor'),
  },
  OrderBillStorageScreen: {
    role: 'plain_editor',
    load: () => import('./purchase/storage/OrderBillStorageScreen'),
  },
  PutStorageCompeleteScreen: {
    role: 'success',
    // A swipe back would lead to what is stored already.
    navigationOptions: { gestureEnabled: false },
    load: () => import('./purchase/storage/PutStorageCompeleteScreen'),
  },
  PurchaseDetailsScreen: {
    role: 'business_detail',
    load: () => import('./purchase/details/PurchaseDetailsScreen'),
  },
  PurchaseOrderDeliveryScreen: {
    role: 'plain_editor',
    load: () => import('./purchase/storage/PurchaseOrderDeliveryScreen'),
  },
  PurchaseOrderDetailsScreen: {
    role: 'business_detail',
    load: () => import('./purchase/details/PurchaseOrderDetailsScreen'),
  },
  PurchaseOrderHistoryRecordScreen: {
    role: 'business_detail',
    load: () => import('./changes/PurchaseOrderHistoryRecordScreen'),
  },
  SaleBillDetailsV2Screen: {
    role: 'business_detail',
    load: () => import('./details/SaleBillDetailsV2Screen'),
  },
  SaleBillModifyRecordScreen: {
    role: 'business_detail',
    load: () => import('./changes/SaleBillModifyRecordScreen'),
  },
  SalesBillRefundInfoScreen: {
    role: 'plain_editor',
    load: () => import('./refund/SalesBillRefundInfoScreen'),
  },
  SalesBillRefundSomeScreen: {
    role: 'plain_editor',
    load: () => import('./refund/SalesBillRefundSomeScreen'),
  },
  SalesBilledCashDetailScreen: {
    load: () => import('./paying/cashback/SalesBilledCashDetailScreen'),
  },
  ScoreRedeemModalScreen: {
    isModal: true,
    load: () => import('./paying/points/ScoreRedeemModalScreen'),
  },
  ETicketScreen: { role: 'business_list', load: () => import('./ticket/ETicketScreen') },
  ETicketEditScreen: { role: 'plain_editor', load: () => import('./ticket/ETicketEditScreen') },
  ETicketEditSheet: { isModal: true, load: () => import('./ticket/ETicketEditSheet') },
  PhotosEditScreen: { role: 'plain_editor', load: () => import('./ticket/PhotosEditScreen') },
  PhotosDetailScreen: {
    role: 'business_detail',
    load: () => import('./ticket/PhotosDetailScreen'),
  },
  ElectronDetail: { role: 'business_detail', load: () => import('./ticket/ElectronDetail') },
  ReceiptSuppScreen: { role: 'business_list', load: () => import('./ticket/ReceiptSuppScreen') },
  ReceiptGuideScreen: { load: () => import('./ticket/ReceiptGuideScreen') },
  PurRankScreen: { role: 'business_list', load: () => import('./ticket/PurRankScreen') },
  CheckGoodsScreen: { role: 'business_list', load: () => import('./ticket/CheckGoodsScreen') },
  VerifyBillRecordScreen: {
    role: 'business_detail',
    load: () => import('./changes/VerifyBillRecordScreen'),
  },
  VerifyBillListScreen: { load: () => import('./paying/writeOff/VerifyBillListScreen') },
  VerifyCouponsScreen: { load: () => import('./paying/vouchers/VerifyCouponsScreen') },
});
