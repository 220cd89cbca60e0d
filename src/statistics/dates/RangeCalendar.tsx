import dayjs from 'dayjs';
import { StyleSheet, Text } from 'react-native';
import { MonthCalendar } from '../../components/picker/MonthCalendar';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import { writtenDays } from '../../core/texts/writtenDay';
import type { Period } from '../periods';
import { nextRange } from './nextRange';

interface Props {
  range: Partial<Period>;
  /** A first day alone waits for the last one. */
  onChange: (range: Partial<Period>) => void;
}

/** Marks the days of a range from its first to its last one. */
export function markedDays(
  { startDate, endDate = startDate }: Partial<Period>,
  color: string,
  textColor: string,
) {
  const marks: Record<string, object> = {};
  if (!startDate) return marks;
  for (let day = dayjs(startDate); !day.isAfter(endDate, 'day'); day = day.add(1, 'day')) {
    const date = day.format('YYYY-MM-DD');
    const ends = { startingDay: date === startDate, endingDay: date === endDate };
    marks[date] = { color, textColor, ...ends };
  }
  return marks;
}

/** Chooses a first and a last day; in which order, doesn't matter. */
export function RangeCalendar({ range, onChange }: Props) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const { startDate, endDate } = range;

  return (
    <>
      <MonthCalendar
        current={startDate}
        markingType="period"
        markedDates={markedDays(range, colors.qk_primaryColor, colors.qk_depthBgInfoColor)}
        onDayPress={({ dateString }) => onChange(nextRange(range, dateString))}
      />
      <Text style={styles.tip}>
        {startDate && endDate
          ? writtenDays(startDate, endDate)
          : t(startDate ? 'chooseLastDay' : 'chooseFirstDay')}
      </Text>
    </>
  );
}

function getStyles(theme: Theme) {
  return StyleSheet.create({
    tip: { ...texts(theme).note, paddingVertical: 10, textAlign: 'center' },
  });
}
