import { defineRoutes } from '../navigation/defineRoutes';

export default defineRoutes({
  CheckBillEditor: {
    role: 'bill_editor',
    // A swipe back would drop the count without a question.
    navigationOptions: { gestureEnabled: false },
    load: () => import('./check/CheckBillEditor'),
  },
  CheckPlanBillScreen: {
    role: 'business_detail',
    load: () => import('./check/CheckPlanBillScreen'),
  },
  CheckPlanCategorySelectionScreen: {
    load: () => import('./check/CheckPlanCategorySelectionScreen'),
  },
  CheckPlanDetailScreen: {
    role: 'business_detail',
    load: () => import('./check/CheckPlanDetailScreen'),
  },
  CheckPlanEditor: { role: 'plain_editor', load: () => import('./check/CheckPlanEditor') },
  CheckSummaryScreen: {
    role: 'business_detail',
    load: () => import('./check/CheckSummaryScreen'),
  },
});
