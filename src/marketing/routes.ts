import { defineRoutes } from '../navigation/defineRoutes';

export default defineRoutes({
  MarketingHomeScreen: { place: 'tab', load: () => import('./home/MarketingHomeScreen') },
});
