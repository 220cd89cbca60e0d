import { type TextKey, t } from '../core/texts/i18n';

/** The list has no rows for those who are stopped: its sum says where they owe something. */
export const arrearsTitle = (
  { stoppedArrears }: { stoppedArrears?: number },
  usual: TextKey = 'owe',
) => t(stoppedArrears ? 'oweWithStopped' : usual);
