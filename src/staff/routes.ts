import { defineRoutes } from '../navigation/defineRoutes';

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

  StaffManageScreen: { role: 'business_list', load: () => import('./StaffManageScreen') },
  StaffDetailScreen: { role: 'business_detail', load: () => import('./detail/StaffDetailScreen') },
  StaffEditScreen: { role: 'plain_editor', load: () => import('./edit/StaffEditScreen') },
  StaffFromAddressScreen: { load: () => import('./contacts/StaffFromAddressScreen') },

  AuthorizationManageScreen: {
    role: 'business_list',
    load: () => import('./login/AuthorizationManageScreen'),
  },
  StaffAuthorizationScreen: { load: () => import('./login/StaffAuthorizationScreen') },
  StaffAccountScreen: { load: () => import('./login/StaffAccountScreen') },
  ChainAuthShopSelectLisScreen: { load: () => import('./login/ChainAuthShopSelectLisScreen') },

  ShopChangeScreen: { role: 'business_list', load: () => import('./shops/ShopChangeScreen') },
  ShopChooseScreen: { load: () => import('./shops/ShopChooseScreen') },
  ShopDetailScreen: {
    role: 'plain_editor',
    load: () => import('./shops/profile/ShopDetailScreen'),
  },
  ShopAddressListScreen: { load: () => import('./shops/profile/ShopAddressListScreen') },
  EditShopQRCdoeScreen: {
    load: async () => ({
      default: (await import('./shops/profile/EditShopQRCodeScreen')).EditShopQRCodeScreen,
    }),
  },
  ShopQRCodeScreen: { load: () => import('./shops/profile/ShopQRCodeScreen') },

  AttendanceMainScreen: {
    role: 'business_list',
    load: () => import('./attendance/AttendanceMainScreen'),
  },
  StaffAttendanceListScreen: { load: () => import('./attendance/StaffAttendanceListScreen') },
  StaffAttendanceStatisticsScreen: {
    role: 'business_detail',
    load: () => import('./attendance/StaffAttendanceStatisticsScreen'),
  },
});
