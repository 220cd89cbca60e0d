import { stores } from '../../core/stores';
import type { TextKey } from '../../core/texts/i18n';
import { ActivityType } from './activityRule';

/** Whether goods of an activity cost a member less as well, beside coupons. */
export function whatAddsUp(type: ActivityType): TextKey {
  const isAtListPrice = type !== ActivityType.countPrice && !stores.commonStore.fullReductionModel;
  const hasOwnPrice = type === ActivityType.timeLimitDiscount;
  return isAtListPrice || hasOwnPrice ? 'activitiesAddUpAlone' : 'activitiesAddUp';
}
