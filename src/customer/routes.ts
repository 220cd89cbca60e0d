import { defineRoutes } from '../navigation/routeRegistry';

export default defineRoutes({
  CustomerSelection: { load: () => import('./picker/CustomerSelectionScreen') },

  CustomerDetailScreen: {},
  CustomerEditV2Screen: {},
});
