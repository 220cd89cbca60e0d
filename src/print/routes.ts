/*
 * Maps the names of the printing screens to functions that load them, for some together with a
 * role. Each module is imported only when its load function runs. The loaders resolve to an object
 * with the screen as default, so modules that export their screen by name are wrapped in such an
 * object.
 */
import { defineRoutes } from '../navigation/defineRoutes';

/**
 * Two routes at the end of the table share this loader, so both names open the same screen. A
 * change here affects both.
 */
const skuTagPrint = async () => {
  const { SkuTagPrintScreen } = await import('./labels/SkuTagPrintScreen');
  return { default: SkuTagPrintScreen };
};

export default defineRoutes({
  PrintIndexScreen: {
    role: 'business_list',
    load: () => import('./settings/PrintIndexScreen'),
  },
  PrintTemplateEditScreen: {
    role: 'plain_editor',
    load: () => import('./settings/PrintTemplateEditScreen'),
  },
  PrintBasicSettingScreen: {
    role: 'business_detail',
    load: () => import('./settings/PrintBasicSettingScreen'),
  },
  OldPrinTemplateListScreen: {
    role: 'business_detail',
    load: async () => ({
      default: (await import('./settings/OldPrintTemplateListScreen')).OldPrintTemplateListScreen,
    }),
  },
  BillPrintSettingScreen: {
    role: 'plain_editor',
    load: () => import('./settings/BillPrintSettingScreen'),
  },
  PrinterPairScreen: { load: () => import('./settings/PrinterPairScreen') },
  TagPrintScreen: { role: 'business_detail', load: () => import('./labels/TagPrintScreen') },
  TagPrintSettingScreen: {
    role: 'plain_editor',
    load: () => import('./labels/TagPrintSettingScreen'),
  },
  TagPrintEditScreen: { load: () => import('./labels/TagPrintEditScreen') },
  PZMTagPrintScreen: {
    role: 'business_detail',
    load: async () => ({
      default: (await import('./labels/GoodsCodeTagPrintScreen')).GoodsCodeTagPrintScreen,
    }),
  },
  GoodsCodeTemplateEditScreen: {
    role: 'plain_editor',
    load: async () => ({
      default: (await import('./labels/GoodsCodeTemplateEditScreen')).GoodsCodeTemplateEditScreen,
    }),
  },
  PrintBarcodeScreen: { load: skuTagPrint },
  BillPrintBarCodeScreen: { load: skuTagPrint },
});
