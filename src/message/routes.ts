import { defineRoutes } from '../navigation/defineRoutes';

export default defineRoutes({
  MessageCenterScreen: {
    role: 'business_list',
    load: () => import('./center/MessageCenterScreen'),
  },
  WebScreen: {
    isModal: true,
    // A swipe would close the page where the user means one of its own steps back.
    navigationOptions: { gestureEnabled: false },
    load: () => import('./web/WebScreen'),
  },
  VipShopWebScreen: {
    load: async () => ({
      default: (await import('./web/HeaderlessWebScreen')).HeaderlessWebScreen,
    }),
  },
});
