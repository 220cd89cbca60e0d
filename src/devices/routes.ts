import { defineRoutes } from '../navigation/defineRoutes';

export default defineRoutes({
  SmartScannerConfigScreen: {
    role: 'business_detail',
    load: () => import('./settings/SmartScannerConfigScreen'),
  },
});
