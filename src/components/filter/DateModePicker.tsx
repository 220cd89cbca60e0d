/*
 * Lets the user pick dates by day, span or month, and reports each of them in one form, a start
 * and an end. The mode decides between calendar and month grid, and whether one tap is enough. In
 * span mode the first tap is only remembered and the second one reports. The picker keeps no
 * finished choice; that belongs to the parent.
 */
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { DateUtl } from '../../core/numbers/DateUtl';
import { t } from '../../core/texts/i18n';
import { MonthCalendar } from '../picker/MonthCalendar';
import { MonthGrid } from '../picker/MonthGrid';
import { type Theme, useTheme, withPropsStyles } from '../theme/ThemeKit';
import { texts } from '../theme/texts';
import type { DateSpan } from './FilterBarModel';
import { TabsView } from './TabsView';

interface Props {
  onDateRangeChanged: (span: DateSpan) => void;
  /** Given where days are chosen and needn't be. */
  onAllTime?: () => void;
}

/**
 * The numbers double as places in the row of tabs: the active index is mode - 1, so Day is tab 0
 * and Month is tab 2. A new mode must keep both orders alike. All comes last because its tab may
 * be absent.
 */
enum Mode {
  Day = 1,
  Span = 2,
  Month = 3,
  All = 4,
}

/** Picks a day, the first and last day of a span, or a month. */
export function DateModePicker({ onDateRangeChanged, onAllTime }: Props) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const [mode, setMode] = useState(Mode.Day);
  const [first, setFirst] = useState<string>();
  const tabs = [
    { key: Mode.Day, item: { title: t('byDate') } },
    { key: Mode.Span, item: { title: t('byArea') } },
    { key: Mode.Month, item: { title: t('byMonths') } },
    ...(onAllTime ? [{ key: Mode.All, item: { title: t('allTime') } }] : []),
  ];

  // Marked as start and end at once, so the single day looks like a complete, closed span while
  // the last day is still awaited.
  const firstDayMark = {
    startingDay: true,
    endingDay: true,
    color: colors.qk_primaryColor,
    textColor: colors.qk_depthBgInfoColor,
  };

  // Sorting lets the two days of a span be tapped in either order: 2024-03-09 and then 2024-03-05
  // gives a start of 2024-03-05. The dates are compared as text, which relies on the year coming
  // first and on padded months and days.
  function report(one: string, other: string) {
    const [start, end] = [one, other].sort();
    onDateRangeChanged({ start: { dateString: start }, end: { dateString: end } });
  }

  // Reached from the calendar only, so the mode is Day or Span. One day is reported as a span with
  // equal ends.
  function chooseDay(day: string) {
    if (mode === Mode.Day) report(day, day);
    else if (first) report(first, day);
    else setFirst(day);
  }

  return (
    <View style={styles.panel}>
      <TabsView
        items={tabs}
        activeItemIndex={mode - 1}
        onTabItemClick={(_index, tab) => {
          // All time is an action and not a mode: it reports at once and leaves mode and first as
          // they were, so no calendar has to be drawn for it.
          if (tab.key === Mode.All) return onAllTime?.();
          setMode(tab.key);
          // Without this, a first day left from an earlier visit to the span tab would join with
          // the next tap into a span nobody meant.
          setFirst(undefined);
        }}
      />
      <View style={styles.body}>
        {mode === Mode.Month ? (
          <MonthGrid
            onChoose={(month) =>
              report(DateUtl.getMonthFirstDay(month), DateUtl.getMonthFinalDay(month))
            }
          />
        ) : (
          <MonthCalendar
            markingType={mode === Mode.Span ? 'period' : 'dot'}
            markedDates={first ? { [first]: firstDayMark } : undefined}
            onDayPress={({ dateString }) => chooseDay(dateString)}
          />
        )}
        {mode === Mode.Span ? (
          <Text style={styles.tip}>{first ? t('chooseLastDay') : t('chooseFirstDay')}</Text>
        ) : null}
      </View>
    </View>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    panel: { justifyContent: 'space-between', backgroundColor: colors.qk_secondaryBackgroundColor },
    // As high as a month of six weeks with the line below it: the tabs keep their place.
    body: { minHeight: 390 },
    tip: { ...text.note, paddingBottom: 16, textAlign: 'center' },
  });
}
