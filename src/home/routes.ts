import { defineRoutes } from '../navigation/routeRegistry';

export default defineRoutes({
  SidePage: { place: 'drawer' },
  IndexTabScreen: { load: () => import('./IndexTabScreen') },
});
