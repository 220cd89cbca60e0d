/*
 * Shows a range of days beside a calendar icon and opens the date picker when pressed. The range
 * belongs to the caller: the bar only reads it, and the picker hands a confirmed choice straight
 * to `onChange`. The new days therefore appear once the caller passes them back as `range`.
 */
import { StyleSheet, Text } from 'react-native';
import { Touchable } from '../../components/form/Touchable';
import { IconFont } from '../../components/icons/IconFont';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { DateUtl } from '../../core/numbers/DateUtl';
import { t } from '../../core/texts/i18n';
import { DateRangePicker } from '../../statistics/dates/DateRangePicker';

interface Range {
  start?: string;
  end?: string;
}

interface Props {
  range: Range;
  onChange: (range: Range) => void;
}

/** The days that a list is about, beside its search field. */
export function TimeFrameBar({ range: { start, end }, onChange }: Props) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  // Both ends are needed. With only one of them the picker opens without a preset value and the
  // bar shows the icon alone, not half a range.
  const value = start && end ? { start, end } : undefined;
  // The order start, end is kept, so the joined text reads from the earlier end to the later one.
  const days = [start, end].map((day) => DateUtl.monthDayStr(day));
  return (
    <Touchable
      style={styles.bar}
      hitSlop={8}
      accessibilityRole="button"
      accessibilityLabel={t('selectDateRange')}
      onPress={() => DateRangePicker.show({ value, onOk: onChange })}
    >
      {value ? <Text style={styles.text}>{days.join('~')}</Text> : null}
      <IconFont name="ic_calendar" size={16} color={colors.qk_secondaryInfoColor} />
    </Touchable>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  return StyleSheet.create({
    bar: {
      alignSelf: 'stretch',
      flexDirection: 'row',
      alignItems: 'center',
      gap: 6,
      paddingRight: 16,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    text: { ...texts(theme).note, color: colors.qk_secondaryInfoColor },
  });
}
