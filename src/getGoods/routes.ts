import { defineRoutes } from '../navigation/defineRoutes';

const bought = () => import('./list/GetGoodsScreen');
const shop = () => import('./shop/GetGoodsShopDetailScreen');
const suppliers = () => import('./suppliers/SupplierListScreen');
const accounts = () => import('./suppliers/SupplierAccountScreen');
const pictures = () => import('./pictures/OneKeyDownloadListScreen');
const stylePictures = () => import('./pictures/OneKeyDownloadDetailScreen');

/** Some pages have a second name, under which older ways lead to them. */
const named =
  <Name extends string, Page>(name: Name, load: () => Promise<{ [key in Name]: Page }>) =>
  async () => ({ default: (await load())[name] });

export default defineRoutes({
  FreeHomeScreen: { place: 'tab', load: () => import('./free/FreeHomeScreen') },
  GetGoodsScreen: { role: 'business_list', load: bought },
  GetGoodsScreenV3: { role: 'business_list', load: named('GetGoodsScreen', bought) },
  GetGoodsShopDetailScreen: { role: 'business_list', load: shop },
  GetGoodsShopDetailScreenV3: {
    role: 'business_list',
    load: named('GetGoodsShopDetailScreen', shop),
  },
  SupplierListScreen: { role: 'business_list', load: suppliers },
  SupplierListScreenV3: {
    role: 'business_list',
    load: named('WholesalerListScreen', () => import('./suppliers/WholesalerListScreen')),
  },
  SupplierAccountScreen: { role: 'business_list', load: accounts },
  SupplierAccountScreenV3: {
    role: 'business_list',
    load: named('SupplierAccountScreen', accounts),
  },
  GetGoodsCheckGoodsScreen: {
    role: 'business_list',
    load: () => import('./owed/GetGoodsCheckGoodsScreen'),
  },
  GetGoodsYearScreen: { role: 'business_list', load: () => import('./year/GetGoodsYearScreen') },
  GetGoodsTicketScreen: {
    role: 'business_detail',
    load: () => import('./bill/GetGoodsTicketScreen'),
  },
  OneKeyDownloadListScreen: { role: 'business_list', load: pictures },
  OneKeyDownloadListScreenV3: {
    role: 'business_list',
    load: named('OneKeyDownloadListScreen', pictures),
  },
  OneKeyDownloadDetailScreen: { role: 'business_detail', load: stylePictures },
  OneKeyDownloadDetailSingleShopScreen: {
    role: 'business_detail',
    load: named('OneKeyDownloadDetailScreen', stylePictures),
  },
  OneKeyDownloadDetailTicketDetailScreen: {
    role: 'business_detail',
    load: () => import('./pictures/OneKeyDownloadDetailTicketDetailScreen'),
  },
});
