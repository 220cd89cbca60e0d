import { defineRoutes } from '../navigation/routeRegistry';

export default defineRoutes({
  IndexTabScreen: { load: () => import('./IndexTabScreen') },
});
