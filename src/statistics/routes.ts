import { defineRoutes } from '../navigation/defineRoutes';

export default defineRoutes({
  DiaryScreen: { place: 'tab', load: () => import('./diary/DiaryScreen') },
});
