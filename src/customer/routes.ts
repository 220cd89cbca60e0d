import { defineRoutes } from '../navigation/defineRoutes';

export default defineRoutes({
  RechargeV2Screen: {},
  CustomerSelection: { load: () => import('./picker/CustomerSelectionScreen') },

  CustomerDetailScreen: { role: 'business_detail' },
  CustomerEditV2Screen: { role: 'plain_editor' },
});
