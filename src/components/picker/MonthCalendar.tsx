import { StyleSheet } from 'react-native';
import Calendar, { type CalendarProps } from 'react-native-calendars/src/calendar';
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
      monthFormat="yyyy-MM"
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
        monthTextColor: colors.qk_primaryInfoColor,
        textMonthFontWeight: '500',
        textSectionTitleColor: colors.qk_tertiaryInfoColor,
        dayTextColor: colors.qk_primaryInfoColor,
        textDisabledColor: colors.qk_quaternaryInfoColor,
        todayTextColor: colors.qk_primaryColor,
        selectedDayBackgroundColor: colors.qk_primaryColor,
        selectedDayTextColor: colors.qk_depthBgInfoColor,
        textDayFontSize: 15,
        textDayHeaderFontSize: 12,
        textMonthFontSize: 16,
        ...theme,
      }}
      {...props}
    />
  );
}

const styles = StyleSheet.create({ left: { transform: [{ rotate: '180deg' }] } });
