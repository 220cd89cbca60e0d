import { HIDDEN } from '../texts/hidden';
import { Features } from './Features';
import { PermissionSvc } from './PermissionSvc';

/** A customer's name as saved bills and figures have it, for whoever may see customers. */
export const seenCustomer = (name = '') =>
  !name || PermissionSvc.hasPermission(Features.customer.query) ? name : HIDDEN;
