import { defineRoutes } from '../navigation/defineRoutes';

const party = async () => ({
  default: (await import('./page/CustomerDetailScreen')).CustomerDetailScreen,
});

export default defineRoutes({
  RechargeV2Screen: {},
  CustomerSelection: { load: () => import('./picker/CustomerSelectionScreen') },

  CustomerIndexV2Screen: {
    role: 'business_list',
    load: () => import('./index/CustomerIndexV2Screen'),
  },
  CustomerIndexScreen: { role: 'business_list', load: () => import('./older/CustomerIndexScreen') },
  CustomerDetailScreen: { role: 'business_detail', load: party },
  CustomerDetailsScreen: { role: 'business_detail', load: party },
  CustomerDetailsV2Screen: { role: 'business_detail', load: party },
  CustomerEditV2Screen: { role: 'plain_editor', load: party },
  ProviderPriceRateEditScreen: { load: () => import('./page/ProviderPriceRateEditScreen') },
});
