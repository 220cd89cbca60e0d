import WheelPicker from '@quidone/react-native-wheel-picker';
import dayjs, { type Dayjs } from 'dayjs';
import { type StyleProp, StyleSheet, type TextStyle, View } from 'react-native';
import type { DateValue } from '../../core/DateUtl';
import { type Theme, useTheme, withPropsStyles } from '../theme/ThemeKit';

export interface DateTimePickerViewProps {
  value: DateValue;
  /** Gets the whole date and time after each turn of a wheel. */
  onChange: (dateTime: Date) => void;
  mode: 'date' | 'time';
  use12Hours?: boolean;
  minuteStep?: number;
  /** A wheel for the seconds shows when the format has them. */
  format?: string;
  itemStyle?: StyleProp<TextStyle>;
  minDate?: DateValue;
  maxDate?: DateValue;
}

interface Wheel {
  unit: 'year' | 'month' | 'date' | 'hour' | 'minute' | 'second';
  values: number[];
}

const ITEM_HEIGHT = 40;

function range(from: number, to: number, step = 1): number[] {
  return Array.from({ length: Math.floor((to - from) / step) + 1 }, (_, n) => from + n * step);
}

function dateWheels(value: Dayjs, minDate?: DateValue, maxDate?: DateValue): Wheel[] {
  const firstYear = minDate ? dayjs(minDate).year() : 1920;
  const lastYear = maxDate ? dayjs(maxDate).year() : dayjs().year() + 20;
  return [
    { unit: 'year', values: range(firstYear, lastYear) },
    { unit: 'month', values: range(0, 11) },
    { unit: 'date', values: range(1, value.daysInMonth()) },
  ];
}

function timeWheels(minuteStep: number, format: string): Wheel[] {
  const wheels: Wheel[] = [
    { unit: 'hour', values: range(0, 23) },
    { unit: 'minute', values: range(0, 59, minuteStep) },
  ];
  return format.includes('ss') ? [...wheels, { unit: 'second', values: range(0, 59) }] : wheels;
}

/** 31 January with the month turned to February is its last day, not a day in March. */
function turned(value: Dayjs, unit: Wheel['unit'], to: number): Dayjs {
  if (unit === 'date' || unit === 'hour' || unit === 'minute' || unit === 'second') {
    return value.set(unit, to);
  }
  const firstOfMonth = value.date(1).set(unit, to);
  return firstOfMonth.date(Math.min(value.date(), firstOfMonth.daysInMonth()));
}

/** Wheels for a date or a time, within a page or a sheet. */
export function DateTimePickerView(props: DateTimePickerViewProps) {
  const { mode, minuteStep = 1, format = 'HH:mm', minDate, maxDate, onChange } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  const value = dayjs(props.value);
  const wheels =
    mode === 'date' ? dateWheels(value, minDate, maxDate) : timeWheels(minuteStep, format);

  function handleTurn(unit: Wheel['unit'], to: number) {
    let next = turned(value, unit, to);
    if (mode === 'date' && minDate && next.isBefore(minDate)) next = dayjs(minDate);
    if (mode === 'date' && maxDate && next.isAfter(maxDate)) next = dayjs(maxDate);
    onChange(next.toDate());
  }

  return (
    <View style={styles.wheels}>
      {wheels.map(({ unit, values }) => (
        <WheelPicker
          key={unit}
          testID={`wheel-${unit}`}
          style={styles.wheel}
          width="auto"
          itemHeight={ITEM_HEIGHT}
          visibleItemCount={5}
          data={values.map((entry) => ({
            value: entry,
            label: String(unit === 'month' ? entry + 1 : entry).padStart(2, '0'),
          }))}
          value={value.get(unit)}
          onValueChanged={({ item }) => handleTurn(unit, item.value)}
          itemTextStyle={[styles.item, props.itemStyle]}
          overlayItemStyle={styles.selected}
          enableScrollByTapOnItem
        />
      ))}
    </View>
  );
}

function getStyles({ isDark, colors }: Theme) {
  return StyleSheet.create({
    wheels: { flexDirection: 'row', paddingHorizontal: 24, gap: 8 },
    wheel: { flex: 1 },
    item: { fontSize: 18, color: colors.qk_primaryInfoColor, fontVariant: ['tabular-nums'] },
    selected: {
      borderRadius: 8,
      backgroundColor: isDark ? '#ffffff' : '#000000',
      opacity: isDark ? 0.08 : 0.05,
    },
  });
}
