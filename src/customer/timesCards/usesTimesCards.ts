import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { stores } from '../../core/stores';

/** Whether the shop has visit passes, and the user something to do with them. */
export const usesTimesCards = () =>
  stores.commonStore.hasTimesCards && PermissionSvc.hasPermission(Features.timesCard.timesCard);
