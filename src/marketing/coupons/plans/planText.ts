import { fieldTexts } from '../../../core/saving/SharedRecord';

/** What the pages call the parts of a plan. */
export const planText = fieldTexts(
  {},
  {
    execs: 'giveCoupons',
    num: 'giveCoupons',
    caption: 'giveCoupons',
    rules: 'activityRule',
    ratio: 'activityRule',
    roundMode: 'activityRule',
    triggerTime: 'activityRule',
    eventPeriodUnit: 'activityRule',
    shopIds: 'applicableStores',
  },
);
