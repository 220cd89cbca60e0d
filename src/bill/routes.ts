import { defineRoutes } from '../navigation/defineRoutes';

export default defineRoutes({
  ScanAndCheckGoodsScreen: { load: () => import('./scanCheck/ScanAndCheckGoodsScreen') },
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
  BillDetailsEditScreen: { load: () => import('./goodsPicker/kit/BillDetailsEditScreen') },
  BillGoodsAddScreen: {
    role: 'bill_picker',
    load: () => import('./goodsPicker/kit/BillGoodsAddScreen'),
  },
  BillGroupGoodsAddScreen: { load: () => import('./goodsPicker/kit/BillGroupGoodsAddScreen') },
  BillPayingScreen: { role: 'settlement', load: () => import('./paying/BillPayingScreen') },
  BillPendingScreen: { role: 'business_list', load: () => import('./pending/BillPendingScreen') },
  BillSuccessScreen: {
    role: 'success',
    // A swipe back would lead to the payment of the saved bill.
    navigationOptions: { gestureEnabled: false },
    load: () => import('./success/BillSuccessScreen'),
  },
  BuyRecordScreen: { isModal: true, load: () => import('./goodsRecords/BuyRecordScreen') },
  CouponsSelectScreen: { load: () => import('./paying/coupons/CouponsSelectScreen') },
  DiffPriceGroupGoodsSelScreen: { load: () => import('./grid/DiffPriceGroupGoodsSelScreen') },
  FavorPreviewView: { isModal: true, load: () => import('./sale/screen/FavorPreviewView') },
  GoodsAddScreenV2: { role: 'bill_picker', load: () => import('./goodsPicker/GoodsAddScreenV2') },
  GoodsAddView: {
    role: 'bill_picker',
    load: async () => {
      const { GoodsAddScreen } = await import('./goodsPicker/GoodsAddScreen');
      return { default: GoodsAddScreen };
    },
  },
  GroupGoodsSelectionScreen: { load: () => import('./grid/GroupGoodsSelectionScreen') },
  MutilShopInventoryScreen: {
    isModal: true,
    load: async () => ({
      default: (await import('./goodsRecords/MultiShopInventoryScreen')).MultiShopInventoryScreen,
    }),
  },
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
    load: async () => ({ default: (await import('./sale/SalePage')).SalePage }),
  },
  MallBillRelecanceSaleRecordScreen: {
    role: 'business_detail',
    load: async () => ({
      default: (await import('./changes/MallBillRelevanceSaleRecordScreen'))
        .MallBillRelevanceSaleRecordScreen,
    }),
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
  SaleParticularsScreen: { load: () => import('./details/SaleParticularsScreen') },
  StaffUpdateScreen: { load: () => import('./details/StaffUpdateScreen') },
  SalesBillRefundInfoScreen: {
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
  VerifyBillRecordScreen: {
    role: 'business_detail',
    load: () => import('./changes/VerifyBillRecordScreen'),
  },
  VerifyBillListScreen: { load: () => import('./paying/writeOff/VerifyBillListScreen') },
  VerifyCouponsScreen: { load: () => import('./paying/vouchers/VerifyCouponsScreen') },
});
