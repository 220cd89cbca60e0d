import { StyleSheet, Text, View } from 'react-native';
import { Touchable } from '../../components/form/Touchable';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { DateUtl } from '../../core/numbers/DateUtl';
import { type TextKey, t } from '../../core/texts/i18n';
import { periodOf } from '../periods';
import type { DateChooseMode } from '../statisticsConstants';
import { QuickDateRangeType } from './QuickDateRangeType';
import { type QuickDate, quickDatePicker } from './quickDatePicker';

interface Props {
  value: QuickDate;
  onChange: (value: QuickDate) => void;
}

const { day, week, month, year } = QuickDateRangeType;

const PRESENT: [QuickDateRangeType, TextKey][] = [
  [day, 'thisDay'],
  [week, 'thisWeek'],
  [month, 'thisMonth'],
  [year, 'thisYear'],
];

/** The present day, week, month and year at one tap, and beside them the chosen days. */
export function QuickDateBar({ value, onChange }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { startDate, endDate } = value;
  const pick = () => quickDatePicker.show({ value, onOk: onChange });
  const date = (text: string) => (
    <Touchable role="button" hitSlop={8} onPress={pick}>
      <Text style={styles.date}>{text}</Text>
    </Touchable>
  );
  return (
    <View style={styles.bar}>
      {PRESENT.map(([type, title]) => {
        const present = periodOf(DateUtl.currentDate(), type as number as DateChooseMode);
        const isChosen = present.startDate === startDate && present.endDate === endDate;
        return (
          <Touchable
            key={type}
            role="button"
            aria-selected={isChosen}
            aria-pressed={isChosen}
            hitSlop={8}
            onPress={() => onChange({ ...present, type })}
          >
            <Text style={[styles.quick, isChosen && styles.chosen]}>{t(title)}</Text>
          </Touchable>
        );
      })}
      <View style={styles.dates}>
        {date(DateUtl.dateText(startDate))}
        <Text style={styles.date}>~</Text>
        {date(DateUtl.dateText(endDate))}
      </View>
    </View>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    bar: {
      height: 44,
      flexDirection: 'row',
      alignItems: 'center',
      gap: 12,
      paddingHorizontal: 12,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    quick: text.note,
    chosen: { color: colors.qk_primaryColor, fontWeight: '500' },
    dates: { flex: 1, flexDirection: 'row', justifyContent: 'flex-end', gap: 4 },
    date: { ...text.note, color: colors.qk_primaryInfoColor },
  });
}
