import type { ComponentProps } from 'react';
import { DateUtl } from '../../core/numbers/DateUtl';
import { DateChooseMode } from '../statisticsConstants';
import { DiaryTopView, type PeriodChange } from './DiaryTopView';

type TopProps = Omit<ComponentProps<typeof DiaryTopView>, keyof PeriodChange>;

interface Props extends TopProps {
  dateParam?: PeriodChange;
  /** One day, where there is no period. */
  date?: string;
}

/** The days, shops and order of a report. */
export function DateChooseView({ dateParam, date = DateUtl.currentDate(), ...props }: Props) {
  const day = { startDate: date, endDate: date, mode: DateChooseMode.day };
  const { startDate, endDate, mode } = dateParam ?? day;
  return <DiaryTopView {...props} startDate={startDate} endDate={endDate} mode={mode} />;
}
