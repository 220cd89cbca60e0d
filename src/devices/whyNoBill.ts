import { isBillNo } from '../bill/history/isBillNo';
import { Features } from '../core/rights/Features';
import { PermissionSvc } from '../core/rights/PermissionSvc';
import { stores } from '../core/stores';
import { t } from '../core/texts/i18n';

/** What to say of a receipt that isn't this shop's, to whoever can't see those of others. */
export function whyNoBill(code: string) {
  const seesAll =
    !stores.shopManageStore?.hasMultipleShop ||
    PermissionSvc.hasPermission(Features.other.checkMultiShopBill);
  return seesAll || !isBillNo(code.trim()) ? undefined : t('billElsewhere');
}
