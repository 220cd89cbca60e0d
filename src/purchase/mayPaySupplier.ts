import { DateUtl } from '../core/numbers/DateUtl';
import { RoleParamKeys } from '../core/parameters/RoleParamKeys';
import { Features } from '../core/rights/Features';
import { PermissionSvc } from '../core/rights/PermissionSvc';
import { stores } from '../core/stores';

const DAY_MS = 24 * 60 * 60 * 1000;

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
  const isLate = date < DateUtl.dateStr(new Date(Date.now() - DAY_MS));
  const { roleParams } = stores.commonStore;
  return !isLate || roleParams[RoleParamKeys.PERMIT_MODIFYING_BILL_PRO_DATE] !== '0';
}
