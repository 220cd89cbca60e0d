import { Generals } from '../../core/Generals';
import { moneyText } from '../../core/moneyText';
import { PermissionSvc } from '../../core/PermissionSvc';

export const seesBalances = () => PermissionSvc.hasGeneralPermission(Generals.shopAccountBalance);

/** What lies on an account, for whoever may see it. */
export const balanceText = (money?: number) =>
  money !== undefined && seesBalances() ? moneyText(money) : '***';
