import { Generals } from '../../core/rights/Generals';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { HIDDEN } from '../../core/texts/hidden';
import { moneyText } from '../../core/texts/moneyText';

export const seesBalances = () => PermissionSvc.hasGeneralPermission(Generals.shopAccountBalance);

/** What lies on an account, for whoever may see it. */
export const balanceText = (money?: number) =>
  money !== undefined && seesBalances() ? moneyText(money) : HIDDEN;
