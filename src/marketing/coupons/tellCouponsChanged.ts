import { EventBus } from '../../core/EventBus';
import { EventTypes } from '../../core/EventTypes';

/** Tells open pages of customers and coupons that somebody has other coupons now. */
export function tellCouponsChanged() {
  EventBus.emit('REFRESH_CUST_STAT');
  EventBus.emit(EventTypes.COUPONS_TIMECARDS_REFRESH);
}
