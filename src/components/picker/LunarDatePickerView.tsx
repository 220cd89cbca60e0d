import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { shopNow } from '../../core/numbers/DateUtl';
import { type LunarDate, lunarCalendar } from './lunarCalendar';
import { Wheel } from './Wheel';

interface Props {
  /** The solar date to start from. */
  value?: Date;
  onChange?: (date: LunarDate) => void;
  /** The last day on offer. */
  maxDate?: Date;
}

const FIRST_YEAR = 1901;

const range = (from: number, to: number) =>
  Array.from({ length: to - from + 1 }, (_, index) => from + index);

/** Wheels for a date of the lunar calendar. */
export function LunarDatePickerView(props: Props) {
  const { value = shopNow(), maxDate = shopNow(), onChange } = props;
  const [date, setDate] = useState(() => lunarCalendar.fromSolar(value));
  const [year, month, day] = date;
  const lastDate = lunarCalendar.fromSolar(maxDate);

  function turn(toYear: number, toMonth: number, toDay: number) {
    // Another year may lack the leap month, and another month its last day.
    const hasMonth = lunarCalendar.monthsOf(toYear).includes(toMonth);
    const newMonth = hasMonth ? toMonth : Math.abs(toMonth);
    const newDay = Math.min(toDay, lunarCalendar.daysOf(toYear, newMonth));
    const turned: LunarDate = [toYear, newMonth, newDay];
    const next = lunarCalendar.toSolar(turned) > maxDate ? lastDate : turned;
    setDate(next);
    onChange?.(next);
  }

  return (
    <View style={styles.wheels}>
      <Wheel
        testID="wheel-lunar-year"
        options={range(FIRST_YEAR, lastDate[0]).map((entry) => ({
          value: entry,
          label: String(entry),
        }))}
        value={year}
        onChange={(next) => turn(next, month, day)}
      />
      <Wheel
        testID="wheel-lunar-month"
        options={lunarCalendar.monthsOf(year).map((entry) => ({
          value: entry,
          label: lunarCalendar.monthName(entry),
        }))}
        value={month}
        onChange={(next) => turn(year, next, day)}
      />
      <Wheel
        testID="wheel-lunar-day"
        options={range(1, lunarCalendar.daysOf(year, month)).map((entry) => ({
          value: entry,
          label: lunarCalendar.dayName(entry),
        }))}
        value={day}
        onChange={(next) => turn(year, month, next)}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  wheels: { flexDirection: 'row', paddingHorizontal: 24, gap: 8 },
});
