import { Features } from '../core/rights/Features';
import { PermissionSvc } from '../core/rights/PermissionSvc';

/** Somebody new needs a position, which only those choose who see the positions. */
export const mayHire = () =>
  [Features.staff.edit, Features.position.query].every(PermissionSvc.hasPermission);
