import { DateUtl } from '../core/numbers/DateUtl';
import { RoleParamKeys } from '../core/parameters/RoleParamKeys';
import { Features } from '../core/rights/Features';
import { PermissionSvc } from '../core/rights/PermissionSvc';
import { stores } from '../core/stores';

interface Purchase {
  isOrder: boolean;
  date: string;
}

/**
 * Whoever buys goods pays for them. A deposit is for who may pay suppliers, and money of an earlier day for
 * who may date payments.
 */
export function mayPaySupplier({ isOrder, date }: Purchase) {
  if (isOrder && !PermissionSvc.hasPermission(Features.provider.payingMoney)) return false;
  const isLate = date < DateUtl.daysAgo(1);
  const { roleParams } = stores.commonStore;
  return !isLate || roleParams[RoleParamKeys.PERMIT_MODIFYING_BILL_PRO_DATE] !== '0';
}
