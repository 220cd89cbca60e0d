import { defineRoutes } from '../navigation/routeRegistry';

export default defineRoutes({
  ClassSelectonScreen: { load: () => import('./classes/ClassSelectonScreen') },
  CommonGoodsSelectionScreen: { load: () => import('./picker/CommonGoodsSelectionScreen') },
});
