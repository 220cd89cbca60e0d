import { defineRoutes } from '../navigation/routeRegistry';

export default defineRoutes({
  RechargeV2Screen: {},
  CustomerSelection: { load: () => import('./picker/CustomerSelectionScreen') },

  CustomerDetailScreen: {},
  CustomerEditV2Screen: {},
});
