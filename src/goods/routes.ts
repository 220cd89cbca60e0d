import { defineRoutes } from '../navigation/defineRoutes';

const specScreens = () => import('./specs/specScreens');
const propertyScreens = () => import('./props/propertyScreens');
const priceScreens = () => import('./prices/rules/priceScreens');
const batchAdd = () => import('./batchAdd/batchAddScreens');
const editPrice = () => import('./batchAdd/EditPriceScreen');
const batchRecords = () => import('./batch/records/recordScreens');
const mallScreens = () => import('./mall/mallScreens');

export default defineRoutes({
  GoodsIndexScreen: { role: 'business_list', load: () => import('./list/GoodsIndexScreen') },
  GoodsSettingScreen: {
    role: 'business_list',
    load: () => import('./props/GoodsSettingScreen'),
  },
  UnitScreen: { role: 'business_detail', load: propertyScreens },
  BrandScreen: { role: 'business_detail', load: propertyScreens },
  MaterialScreen: { role: 'business_detail', load: propertyScreens },
  StyleScreen: { role: 'business_detail', load: propertyScreens },
  UnitEditScreen: { role: 'plain_editor', load: propertyScreens },
  EditBrandScreen: { role: 'plain_editor', load: propertyScreens },
  EditMaterialScreen: { role: 'plain_editor', load: propertyScreens },
  EditStyleScreen: { role: 'plain_editor', load: propertyScreens },
  CategoryScreen: { role: 'business_detail', load: () => import('./classes/CategoryScreen') },
  EditCategoryScreen: {
    role: 'plain_editor',
    load: () => import('./classes/EditCategoryScreen'),
  },
  CategoryParentsScreen: { load: () => import('./classes/CategoryParentsScreen') },
  EditClassPriceRatioScreen: { load: () => import('./classes/EditClassPriceRatioScreen') },
  ImportCategoryScreen: { load: () => import('./classes/ImportCategoryScreen') },
  ColorScreen: { role: 'business_detail', load: specScreens },
  SizeScreen: { role: 'business_detail', load: specScreens },
  EditColorGroupScreen: { role: 'plain_editor', load: specScreens },
  EditSizeGroupScreen: { role: 'plain_editor', load: specScreens },
  AiGoodsDescriptionScreen: {
    load: () => import('./aiDescription/AiGoodsDescriptionScreen'),
  },
  PriceTypeScreen: { role: 'business_list', load: priceScreens },
  PriceTypeEditScreen: { role: 'plain_editor', load: priceScreens },
  PriceTypeRulesScreen: { role: 'plain_editor', load: priceScreens },
  PriceRuleEditScreen: { load: priceScreens },
  VShopScreen: { role: 'business_list', load: mallScreens },
  MallPriceManagerScreen: { role: 'business_detail', load: mallScreens },
  MallPriceEditScreen: { role: 'plain_editor', load: mallScreens },
  NewMallPriceEditScreen: { role: 'plain_editor', load: mallScreens },
  MallOperatorScreen: { role: 'business_detail', load: mallScreens },
  MallStaffChooseScreen: { load: mallScreens },
  ServiceGoodsScreen: {
    role: 'business_list',
    load: () => import('./services/ServiceGoodsScreen'),
  },
  SerGoodsEditScreen: {
    role: 'plain_editor',
    load: () => import('./services/SerGoodsEditScreen'),
  },

  GoodsBatchOptionsScreen: {
    role: 'business_list',
    load: () => import('./batch/GoodsBatchOptionsScreen'),
  },
  BatchModifyPropertyScreen: {
    load: () => import('./batch/BatchModifyPropertyScreen'),
  },
  GoodsBatchDelRecordScreen: { role: 'business_list', load: batchRecords },
  GoodsBatchDelDetailsScreen: { role: 'business_detail', load: batchRecords },
  GoodsBatchEnableAndDisableRecordScreen: { role: 'business_list', load: batchRecords },
  GoodsBatchEnableAndDisableDetailScreen: { role: 'business_detail', load: batchRecords },
  BatchOperateRecordsScreen: { role: 'business_list', load: batchRecords },
  GoodBatchPriceAdjustRecordsScreen: { role: 'business_list', load: batchRecords },
  GoodBatchPriceAdjustDetailsScreen: { role: 'business_detail', load: batchRecords },
  GoodsBatchSyncToShopsRecordScreen: { role: 'business_list', load: batchRecords },
  GoodsBatchSyncToShopDetailScreen: { role: 'business_detail', load: batchRecords },

  BatchAddGoodsScreen: {
    role: 'plain_editor',
    load: () => import('./batchAdd/BatchAddGoodsScreen'),
  },
  EditPriceScreen: { isModal: true, load: editPrice },
  EditPriceCalculatorScreen: { isModal: true, load: editPrice },
  EditPropsScreen: { isModal: true, load: () => import('./batchAdd/EditPropsScreen') },
  SelImageDetails: { load: batchAdd },
  BatchAddGoodsConfigScreen: { load: batchAdd },
  BatchAddGoodsSuccess: { role: 'success', load: batchAdd },
  AddGoodsGuideModal: { isModal: true, load: () => import('./batchAdd/AddGoodsGuideModal') },

  GoodsInventoryManagerScreen: {
    load: () => import('./editor/stock/GoodsInventoryManagerScreen'),
  },
  GoodsStockModifyScreen: { load: () => import('./editor/stock/GoodsStockModifyScreen') },
  GoodsScanInvAllocationScreen: {
    load: () => import('./editor/stock/GoodsScanInvAllocationScreen'),
  },
  GoodsInventoryTabsScreen: { load: () => import('./editor/stock/GoodsInventoryTabsScreen') },
  GoodsInvWarnManagerScreen: { load: () => import('./editor/stock/GoodsInvWarnManagerScreen') },
  QrCodeScreen: { load: () => import('./editor/barcodes/QrCodeScreen') },
  MutillPriceEditScreen: {
    load: async () => ({
      default: (await import('./editor/pricesBySku/MultiPriceEditScreen')).MultiPriceEditScreen,
    }),
  },
  AddGoodsSuccess: {
    role: 'business_detail',
    load: () => import('./editor/success/AddGoodsSuccess'),
  },
  GoodsEditScreen: { role: 'plain_editor', load: () => import('./editor/GoodsEditScreen') },
  GoodsEditCloudImportScreen: {
    isModal: true,
    load: () => import('./editor/cloudImport/GoodsEditCloudImportScreen'),
  },
  GoodsDetailsScreen: {
    role: 'business_detail',
    load: () => import('./details/GoodsDetailsScreen'),
  },
  GoodsStatisticalScreen: { load: () => import('./statistics/GoodsStatisticalScreen') },
  GoodsStatisticalDetailsScreen: {
    role: 'business_detail',
    load: () => import('./statistics/GoodsStatisticalDetailsScreen'),
  },
  GoodsEditReuseConfigScreen: {
    load: () => import('./editor/GoodsEditReuseConfigScreen'),
  },
  GoodsPropertyChooseScreen: {
    load: () => import('./props/chooser/GoodsPropertyChooseScreen'),
  },
  ColorSizePickScreen: { load: () => import('./specs/ColorSizePickScreen') },
  ClassSelectonScreen: {
    load: async () => ({
      default: (await import('./classes/ClassSelectionScreen')).ClassSelectionScreen,
    }),
  },
  CommonGoodsSelectionScreen: { load: () => import('./picker/CommonGoodsSelectionScreen') },
  BatchPickGoodsScreen: { load: () => import('./picker/BatchPickGoodsScreen') },
});
