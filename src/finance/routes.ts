import { defineRoutes } from '../navigation/defineRoutes';

export default defineRoutes({
  MyAccountScreen: { role: 'business_list', load: () => import('./accounts/MyAccountScreen') },
  AccountDetailScreen: {
    role: 'business_detail',
    load: () => import('./accounts/AccountDetailScreen'),
  },
  AccountEditScreen: { role: 'plain_editor', load: () => import('./accounts/AccountEditScreen') },
  AccountsSortScreen: { load: () => import('./accounts/AccountsSortScreen') },
  AccountChooseScreen: { load: () => import('./accounts/AccountChooseScreen') },
  AccountRecordScreen: {
    role: 'business_detail',
    load: () => import('./accounts/AccountRecordScreen'),
  },
  OrderDetailScreen: {
    role: 'business_detail',
    load: () => import('./accounts/OrderDetailScreen'),
  },

  IncomeExpensesScreen: {
    role: 'business_list',
    load: () => import('./inExp/IncomeExpensesScreen'),
  },
  IncomeExpensesEditorScreen: {
    role: 'plain_editor',
    load: () => import('./inExp/IncomeExpensesEditorScreen'),
  },
  IncomeExpensesTypeScreen: { load: () => import('./inExp/IncomeExpensesTypeScreen') },
  IncomeExpensesChartScreen: {
    role: 'business_detail',
    load: () => import('./inExp/IncomeExpensesChartScreen'),
  },
  IncomeExpensesDetailsScreen: {
    role: 'business_detail',
    load: () => import('./inExp/IncomeExpensesDetailsScreen'),
  },
  InExpChooseAccountScreen: {
    load: async () => ({
      default: (await import('./accounts/AccountChooseScreen')).AccountChooseScreen,
    }),
  },
});
