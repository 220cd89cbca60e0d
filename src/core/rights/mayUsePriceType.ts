import { Features } from './Features';
import { PermissionSvc } from './PermissionSvc';

const rights = Features.goods as Record<string, string | undefined>;

/** Whether the user may sell at this of the shop's prices. */
export function mayUsePriceType(code: number | string) {
  const right = rights[`stdprice${code}`];
  return right !== undefined && PermissionSvc.hasPermission(right);
}
