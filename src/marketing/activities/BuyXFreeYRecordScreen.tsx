import type { ScreenProps } from '../../navigation/ScreenProps';
import { ActivityListPage } from './ActivityListPage';
import { activityKinds } from './activityKinds';

export const BuyXFreeYRecordScreen = (props: ScreenProps) => (
  <ActivityListPage {...props} kind={activityKinds.buyXFreeY} />
);
