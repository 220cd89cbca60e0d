import { billKind } from '../billKinds';
import { trackSaleFeatureWithContext } from '../editor/SaleBillTracking';
import type { SuccessPage } from './SuccessPage';

/** Notes what is done with a sale after it was saved; orders aren't followed. */
export function trackSavedSale(
  { route }: SuccessPage,
  phase: 'open' | 'apply',
  feature: string,
  source: string,
) {
  const { type, isOrder, saleTrackingContext } = route.params;
  if (!billKind(type).isSold || isOrder) return;
  trackSaleFeatureWithContext(saleTrackingContext, phase, feature, source);
}
