import { defineRoutes } from '../navigation/routeRegistry';

export default defineRoutes({
  BillDetailEditor: { load: () => import('./grid/BillDetailEditor') },
  DiffPriceGroupGoodsSelScreen: { load: () => import('./grid/DiffPriceGroupGoodsSelScreen') },
  GoodsAddScreenV2: { load: () => import('./goodsPicker/GoodsAddScreenV2') },
  GroupGoodsSelectionScreen: { load: () => import('./grid/GroupGoodsSelectionScreen') },
});
