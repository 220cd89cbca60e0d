import type { ScreenProps } from '../../navigation/ScreenProps';
import { ActivityListPage } from './ActivityListPage';
import { activityKinds } from './activityKinds';

export const FullReductionRecordScreen = (props: ScreenProps) => (
  <ActivityListPage {...props} kind={activityKinds.fullReduction} />
);
