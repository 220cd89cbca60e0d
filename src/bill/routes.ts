import { defineRoutes } from '../navigation/routeRegistry';

export default defineRoutes({
  GoodsAddScreenV2: { load: () => import('./goodsPicker/GoodsAddScreenV2') },
});
