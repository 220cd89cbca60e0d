import { t } from '../../core/texts/i18n';

/** What is wrong with an hour that was typed for the start (0) or the end (1) of a range. */
export function hourFault(typed: string, end: 0 | 1, range: readonly number[]) {
  const hour = typed.trim() ? Number(typed) : Number.NaN;
  if (!Number.isInteger(hour) || hour < 0 || hour > 23) {
    return t('pleaseInputMinToMax', { numberMinLimit: 0, numberMaxLimit: 23 });
  }
  if (!end && hour > range[1]) return t('startTimeBeforeEndTime');
  if (end && hour < range[0]) return t('endTimeLaterStartTime');
}
