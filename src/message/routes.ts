import { defineRoutes } from '../navigation/defineRoutes';

export default defineRoutes({
  MessageCenterScreen: {
    role: 'business_list',
    load: () => import('./center/MessageCenterScreen'),
  },
  WebScreen: {
    isModal: true,
    // The page takes the swipes until it has no step back left.
    navigationOptions: { gestureEnabled: false, gestureDirection: 'horizontal' },
    load: () => import('./web/WebScreen'),
  },
  VipShopWebScreen: {
    load: async () => ({
      default: (await import('./web/HeaderlessWebScreen')).HeaderlessWebScreen,
    }),
  },
});
