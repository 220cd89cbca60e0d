import { useEffect } from 'react';
import { EventBus } from '../../core/events/EventBus';
import { EventTypes } from '../../core/events/EventTypes';

/** Lets a page follow the coupons that other pages give to customers and take back. */
export function useCouponChanges(store: { reload(): Promise<unknown> }) {
  useEffect(() => {
    // The list says itself when it can't be read.
    const renew = () => store.reload().catch(() => undefined);
    return EventBus.on(EventTypes.COUPONS_TIMECARDS_REFRESH, renew);
  }, [store]);
}
