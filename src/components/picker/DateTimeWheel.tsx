import dayjs, { type Dayjs } from 'dayjs';
import { type StyleProp, StyleSheet, type TextStyle, View } from 'react-native';
import type { DateValue } from '../../core/numbers/DateUtl';
import { shopNow } from '../../core/numbers/DateUtl';
import { Wheel } from './Wheel';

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

interface Column {
  unit: 'year' | 'month' | 'date' | 'hour' | 'minute' | 'second';
  values: number[];
}

function range(from: number, to: number, step = 1): number[] {
  return Array.from({ length: Math.floor((to - from) / step) + 1 }, (_, n) => from + n * step);
}

function dateWheels(value: Dayjs, minDate?: DateValue, maxDate?: DateValue): Column[] {
  const firstYear = minDate ? dayjs(minDate).year() : 1920;
  const lastYear = maxDate ? dayjs(maxDate).year() : shopNow().getFullYear() + 20;
  return [
    { unit: 'year', values: range(firstYear, lastYear) },
    { unit: 'month', values: range(0, 11) },
    { unit: 'date', values: range(1, value.daysInMonth()) },
  ];
}

function timeWheels(minuteStep: number, format: string): Column[] {
  const wheels: Column[] = [
    { unit: 'hour', values: range(0, 23) },
    { unit: 'minute', values: range(0, 59, minuteStep) },
  ];
  return format.includes('ss') ? [...wheels, { unit: 'second', values: range(0, 59) }] : wheels;
}

/** 31 January with the month turned to February is its last day, not a day in March. */
function turned(value: Dayjs, unit: Column['unit'], to: number): Dayjs {
  if (unit === 'date' || unit === 'hour' || unit === 'minute' || unit === 'second') {
    return value.set(unit, to);
  }
  const firstOfMonth = value.date(1).set(unit, to);
  return firstOfMonth.date(Math.min(value.date(), firstOfMonth.daysInMonth()));
}

/** The nearest date that may be chosen. */
export function withinLimits(value: Dayjs, minDate?: DateValue, maxDate?: DateValue): Dayjs {
  if (minDate && value.isBefore(minDate, 'day')) return dayjs(minDate);
  if (maxDate && value.isAfter(maxDate, 'day')) return dayjs(maxDate);
  return value;
}

/** Wheels for a date or a time, within a page or a sheet. */
export function DateTimePickerView(props: DateTimePickerViewProps) {
  const { mode, minuteStep = 1, format = 'HH:mm', minDate, maxDate, onChange } = props;
  const value = dayjs(props.value);
  const wheels =
    mode === 'date' ? dateWheels(value, minDate, maxDate) : timeWheels(minuteStep, format);

  function handleTurn(unit: Column['unit'], to: number) {
    const next = turned(value, unit, to);
    onChange((mode === 'date' ? withinLimits(next, minDate, maxDate) : next).toDate());
  }

  return (
    <View style={styles.wheels}>
      {wheels.map(({ unit, values }) => (
        <Wheel
          key={unit}
          testID={`wheel-${unit}`}
          options={values.map((entry) => ({
            value: entry,
            label: String(unit === 'month' ? entry + 1 : entry).padStart(2, '0'),
          }))}
          value={value.get(unit)}
          onChange={(to) => handleTurn(unit, to)}
          itemStyle={props.itemStyle}
        />
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  wheels: { flexDirection: 'row', paddingHorizontal: 24, gap: 8 },
});
