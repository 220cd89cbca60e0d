import { StyleSheet, Text } from 'react-native';
import Calendar, { type CalendarProps } from 'react-native-calendars/src/calendar';
import { writtenMonth } from '../../core/texts/writtenDay';
import { IconFont } from '../icons/IconFont';
import { useTheme } from '../theme/ThemeKit';
import { firstWeekday, followLanguage } from './calendarLocale';

/** A month of days in the colours of the theme. */
export function MonthCalendar({ theme, ...props }: CalendarProps) {
  const { colors, isDark } = useTheme();
  followLanguage();
  return (
    <Calendar
      // The calendar keeps the colours that it was first drawn with.
      key={String(isDark)}
      renderHeader={(month) => (
        <Text style={[styles.month, { color: colors.qk_primaryInfoColor }]}>
          {writtenMonth(month?.toString('yyyy-MM') ?? '')}
        </Text>
      )}
      firstDay={firstWeekday()}
      renderArrow={(direction) => (
        <IconFont
          name="ic_arrow_10"
          size={14}
          color={colors.qk_secondaryInfoColor}
          style={direction === 'left' && styles.left}
        />
      )}
      theme={{
        calendarBackground: colors.qk_secondaryBackgroundColor,
        textSectionTitleColor: colors.qk_tertiaryInfoColor,
        dayTextColor: colors.qk_primaryInfoColor,
        textDisabledColor: colors.qk_quaternaryInfoColor,
        todayTextColor: colors.qk_primaryColor,
        selectedDayBackgroundColor: colors.qk_primaryColor,
        selectedDayTextColor: colors.qk_depthBgInfoColor,
        textDayFontSize: 15,
        textDayHeaderFontSize: 12,
        ...theme,
      }}
      {...props}
    />
  );
}

const styles = StyleSheet.create({
  month: { fontSize: 16, fontWeight: '500', margin: 10 },
  left: { transform: [{ rotate: '180deg' }] },
});
