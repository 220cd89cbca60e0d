import { EventBus } from '../../core/events/EventBus';
import { EventTypes } from '../../core/events/EventTypes';

/** Tells open pages of customers and coupons that somebody has other coupons now. */
export function tellCouponsChanged() {
  EventBus.emit('REFRESH_CUST_STAT');
  EventBus.emit(EventTypes.COUPONS_TIMECARDS_REFRESH);
}
