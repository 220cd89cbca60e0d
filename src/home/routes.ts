import { defineRoutes } from '../navigation/routeRegistry';

export default defineRoutes({
  SidePage: { place: 'drawer', load: () => import('./drawer/SidePage') },
  IndexTabScreen: { load: () => import('./IndexTabScreen') },

  GlobalSearchScreen: { load: () => import('./search/GlobalSearchScreen') },
});
