import { StatusTag } from '../../components/list/StatusTag';
import { type TextKey, t } from '../../core/texts/i18n';
import { ActGroupFlag } from './ActivityApi';

const STATES: Record<ActGroupFlag, [title: TextKey, status: string]> = {
  [ActGroupFlag.inProgress]: ['activityInProgress', 'success'],
  [ActGroupFlag.notStarted]: ['activityNotStarted', 'info'],
  [ActGroupFlag.ended]: ['alreadyEnd', 'default'],
};

/** Where an activity stands in time. */
export function ActivityStateTag({ groupFlag }: { groupFlag: ActGroupFlag }) {
  const [title, status] = STATES[groupFlag];
  return <StatusTag text={t(title)} status={status} />;
}
