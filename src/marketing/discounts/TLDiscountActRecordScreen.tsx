import type { ScreenProps } from '../../navigation/ScreenProps';
import { ActivityListPage } from '../activities/ActivityListPage';
import { activityKinds } from '../activities/activityKinds';

export const TLDiscountActRecordScreen = (props: ScreenProps) => (
  <ActivityListPage {...props} kind={activityKinds.timeLimitDiscount} />
);
