import { Features } from '../core/rights/Features';
import { Generals } from '../core/rights/Generals';
import { PermissionSvc } from '../core/rights/PermissionSvc';
import { TargetType } from './TargetType';

/** Who may know what all customers, or all suppliers, have and owe together. */
export const seesPartyMoney = (type: TargetType) =>
  type === TargetType.supplier
    ? PermissionSvc.hasGeneralPermission(Generals.providerBalance)
    : PermissionSvc.hasGeneralPermission(Generals.customerBalance) &&
      PermissionSvc.hasPermission(Features.customer.balanceSum);
