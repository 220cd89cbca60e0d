import type { ScreenProps } from '../../navigation/ScreenProps';
import { ActivityListPage } from './ActivityListPage';
import { activityKinds } from './activityKinds';

export const CommonActRecordScreen = (props: ScreenProps) => (
  <ActivityListPage {...props} kind={activityKinds.nthPiece} />
);
