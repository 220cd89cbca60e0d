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

  PositionManageScreen: {
    role: 'business_list',
    load: () => import('./positions/PositionManageScreen'),
  },
  PositionAddScreen: { role: 'plain_editor', load: () => import('./positions/PositionAddScreen') },

  StaffEditScreen: { role: 'plain_editor' },
});
