import { defineRoutes } from '../navigation/routeRegistry';

export default defineRoutes({
  SidePage: { place: 'drawer', load: () => import('./drawer/SidePage') },
  IndexTabScreen: { load: () => import('./IndexTabScreen') },
  QuickFuncListScreen: { load: () => import('./quick/QuickFuncListScreen') },
  QuickFuncOrderScreen: { load: () => import('./quick/QuickFuncOrderScreen') },

  IndexScreen: { place: 'tab', load: () => import('./IndexScreen') },
  DiaryScreen: { place: 'tab' },
  MarketingHomeScreen: { place: 'tab' },

  GlobalSearchScreen: { load: () => import('./search/GlobalSearchScreen') },
});
