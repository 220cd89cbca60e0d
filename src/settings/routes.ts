import { defineRoutes } from '../navigation/defineRoutes';

export default defineRoutes({
  SettingScreen: { role: 'business_list', load: () => import('./home/SettingScreen') },
});
