import { Toast } from '../components/popup/Toast';
import { Features } from '../core/rights/Features';
import { PermissionSvc } from '../core/rights/PermissionSvc';
import { stores } from '../core/stores';
import { t } from '../core/texts/i18n';

/** Whether the user may begin a sale for a customer of his choice; says so where he mayn't. */
export function maySell() {
  if (stores.commonStore.roleParams?.modify_select_customer === '1') {
    Toast.show(t('hasNoPermission'));
    return false;
  }
  return PermissionSvc.hasPermissionAndShowMessage(Features.sale.add);
}
