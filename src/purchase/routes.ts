/*
 * Ties the names of the purchase screens to their roles, their navigation options and the code
 * that loads them. Reading the table pulls in no screen by itself: each dynamic import sits inside
 * a function and starts when that function is called. A load resolves to a module whose default
 * export is the screen, or to an object built here in that shape.
 */
import { defineRoutes } from '../navigation/defineRoutes';

/**
 * The sale price editor and the price calculation share this loader. It takes no argument, so both
 * routes get the same module, and the load can't tell which of them asked.
 */
const scanPrices = () => import('./scan/sheets/scanPriceScreens');

/**
 * Import paths stay written out as literals, because a bundler must find them without running the
 * code; a path put together from the route's key would break that.
 */
export default defineRoutes({
  PurchaseBillEditor: {
    role: 'bill_editor',
    navigationOptions: { gestureEnabled: false },
    load: () => import('./PurchaseBillEditor'),
  },
  OrderBillStorageScreen: {
    role: 'plain_editor',
    load: () => import('./storage/OrderBillStorageScreen'),
  },
  PutStorageCompeleteScreen: {
    role: 'success',
    // A swipe back would lead to what is stored already.
    navigationOptions: { gestureEnabled: false },
    // This module exports its screen by name, so the screen is put under default to give the same
    // shape as the other loads. The route's key is spelled differently from the export, so a
    // search for one misses the other.
    load: async () => ({
      default: (await import('./storage/PutStorageCompleteScreen')).PutStorageCompleteScreen,
    }),
  },
  PurchaseDetailsScreen: {
    role: 'business_detail',
    load: () => import('./details/PurchaseDetailsScreen'),
  },
  PurchaseOrderDeliveryScreen: {
    role: 'plain_editor',
    load: () => import('./storage/PurchaseOrderDeliveryScreen'),
  },
  PurchaseOrderDetailsScreen: {
    role: 'business_detail',
    load: () => import('./details/PurchaseOrderDetailsScreen'),
  },
  ScanStorageScreen: { role: 'plain_editor', load: () => import('./scan/ScanStorageScreen') },
  ScanStorageUIConfigScreen: {
    isModal: true,
    load: () => import('./scan/sheets/ScanStorageUIConfigScreen'),
  },
  ScanStorageSalePriceEditor: {
    isModal: true,
    load: scanPrices,
  },
  ScanStoragePriceCalcScreen: {
    isModal: true,
    load: scanPrices,
  },
  ScanStorageEditPropsScrenn: {
    isModal: true,
    // Another named export that has to be wrapped as default; handing on the bare import would
    // leave the screen under its own name.
    load: async () => ({
      default: (await import('./scan/sheets/ScanStorageEditPropsScreen'))
        .ScanStorageEditPropsScreen,
    }),
  },
  ScanStoragePayScreen: { isModal: true, load: () => import('./scan/sheets/ScanStoragePayScreen') },
  ScanStorageSpecAdjustScreen: { load: () => import('./scan/sheets/ScanStorageSpecAdjustScreen') },
  ScanStorageReplaceImageScreen: {
    load: () => import('./scan/sheets/ScanStorageReplaceImageScreen'),
  },
  ScanStorageBatchImageUploadScreen: {
    load: () => import('./scan/sheets/ScanStorageBatchImageUploadScreen'),
  },
  OcrStorageScreen: { role: 'plain_editor', load: () => import('./ocr/OcrStorageScreen') },
  RecognitionStorageScreen: {
    isModal: true,
    load: () => import('./aiTicket/RecognitionStorageScreen'),
  },
  AITicketScreen: { role: 'business_list', load: () => import('./aiTicket/AITicketScreen') },
  TaskListScreen: { role: 'business_list', load: () => import('./aiTicket/TaskListScreen') },
  ETicketScreen: { role: 'business_list', load: () => import('./ticket/ETicketScreen') },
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
});
