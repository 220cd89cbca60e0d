import { MonthDate } from './MonthDate';
import { type CalendarPanelProps, PeriodDate } from './PeriodDate';

interface Props extends CalendarPanelProps {
  showByMonth?: boolean;
}

/** Chooses days, or a whole month. */
export const CalendarView = ({ showByMonth, ...props }: Props) =>
  showByMonth ? <MonthDate {...props} /> : <PeriodDate {...props} />;
