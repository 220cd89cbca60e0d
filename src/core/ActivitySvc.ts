import { operation, type Rows } from '../net/operation';
import type { Activity, MatchedActivity } from './Activity';

interface Activities extends Rows<Activity> {
  /** Names all offers that hold now, where the server does. */
  offers?: string;
}

/** The activities that hold for a sale, by their kind. */
export const ActivitySvc = {
  fullReductions: operation<Activities>('vx-act-list'),
  timeLimitDiscounts: operation<Activities>('vx-act-timeLimitDiscountAct-list'),
  fullCountPrices: operation<Activities>('vx-act-fullCountPrice-list'),
  fullExempts: operation<Activities>('vx-act-fullExempt-list'),
  commonActivities: operation<Activities>('vx-act-commonAct-list'),
  /** How far a bill reaches each of them. */
  match: operation<Rows<MatchedActivity>>('vx-config-loadFullReductionResult'),
};
