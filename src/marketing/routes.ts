import { defineRoutes } from '../navigation/routeRegistry';

export default defineRoutes({
  MarketingHomeScreen: { place: 'tab', load: () => import('./home/MarketingHomeScreen') },
});
