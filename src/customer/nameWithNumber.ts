import { Features } from '../core/rights/Features';
import { PermissionSvc } from '../core/rights/PermissionSvc';

/** A customer who was chosen, so that two of one name don't look alike. */
export function nameWithNumber({ name = '', mobile }: { name?: string; mobile?: string }) {
  const isSeen = mobile !== name && PermissionSvc.hasPermission(Features.customer.checkPhone);
  return [name, isSeen && mobile].filter(Boolean).join(' ');
}
