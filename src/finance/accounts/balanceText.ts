import { Generals } from '../../core/Generals';
import { moneyText } from '../../core/moneyText';
import { PermissionSvc } from '../../core/PermissionSvc';

/** What lies on an account, for whoever may see it. */
export const balanceText = (money?: number) =>
  money !== undefined && PermissionSvc.hasGeneralPermission(Generals.shopAccountBalance)
    ? moneyText(money)
    : '***';
