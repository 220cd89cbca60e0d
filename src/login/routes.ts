import { defineRoutes } from '../navigation/routeRegistry';

export default defineRoutes({
  LaunchScreen: { place: 'start' },
  IndustryScreen: { place: 'start' },

  AuthLoadingScreen: { place: 'login' },
});
