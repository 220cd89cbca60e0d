import { defineRoutes } from '../navigation/routeRegistry';

export default defineRoutes({
  StaffSelectionScreen: { load: () => import('./picker/StaffSelectionScreen') },
  StaffsMultipleScreen: { load: () => import('./picker/StaffsMultipleScreen') },

  ShopSelectionScreen: { load: () => import('./shops/ShopSelectionScreen') },
  MultiShopChooseScreen: {
    load: async () => ({
      default: (await import('./shops/ShopSelectionScreen')).ShopSelectionScreen,
    }),
  },

  StaffEditScreen: { role: 'plain_editor' },
});
