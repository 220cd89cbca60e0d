import { defineRoutes } from '../../navigation/defineRoutes';

export default defineRoutes({
  WalletManagerScreen: { role: 'business_list', load: () => import('./WalletManagerScreen') },
  WithDrawHistoryScreen: { role: 'business_list', load: () => import('./WithDrawHistoryScreen') },
  WalletBillScreen: { role: 'business_detail', load: () => import('./WalletBillScreen') },
  WithDrawScreen: { role: 'plain_editor', load: () => import('./WithDrawScreen') },
  WithDrawApplySuccess: { role: 'business_detail', load: () => import('./WithDrawApplySuccess') },
  WithDrawDetailScreen: { role: 'business_detail', load: () => import('./WithDrawDetailScreen') },
  BankSignScreen: { load: () => import('./BankSignScreen') },
  OnlinePayFlowScreen: { role: 'business_list', load: () => import('./OnlinePayFlowScreen') },
});
