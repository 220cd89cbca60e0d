import { defineRoutes } from '../navigation/defineRoutes';

export default defineRoutes({
  MarketingHomeScreen: { place: 'tab', load: () => import('./home/MarketingHomeScreen') },
  MultiIntegralScreen: {
    role: 'business_list',
    load: () => import('./multiPoints/MultiIntegralScreen'),
  },
  AddMultiIntagralScreen: {
    role: 'plain_editor',
    load: () => import('./multiPoints/AddMultiIntegralScreen'),
  },
  MultiIntegralDetailsScreen: {
    role: 'business_detail',
    load: () => import('./multiPoints/MultiIntegralDetailsScreen'),
  },
  AutoMultiPointsSettingsScreen: {
    role: 'business_detail',
    load: () => import('./multiPoints/AutoMultiPointsSettingsScreen'),
  },
  AutoIssueBirthPointsScreen: {
    role: 'business_list',
    load: () => import('./multiPoints/AutoIssueBirthPointsScreen'),
  },
  EditBirthdayPointsScreen: {
    role: 'plain_editor',
    load: () => import('./multiPoints/EditAutoIssueBirPointRuleScreen'),
  },
  EditLoyaltyDayPointsScreen: {
    role: 'plain_editor',
    load: () => import('./multiPoints/EditLoyaltyDayPointsScreen'),
  },
});
