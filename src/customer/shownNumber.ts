import { Features } from '../core/rights/Features';
import { PermissionSvc } from '../core/rights/PermissionSvc';

/** Tells two customers of one name apart, for whoever may see it. */
export const shownNumber = ({ name, mobile }: { name?: string; mobile?: string }) =>
  mobile !== name && PermissionSvc.hasPermission(Features.customer.checkPhone) ? mobile : '';
