import { useState } from 'react';
import { StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { DateUtl } from '../../core/DateUtl';
import { i18n, t } from '../../core/i18n';
import { Touchable } from '../form/Touchable';
import { IconFont } from '../icons/IconFont';
import { MonthCalendar } from '../picker/MonthCalendar';
import { type Theme, useTheme, withPropsStyles } from '../theme/ThemeKit';
import { texts } from '../theme/texts';
import type { DateSpan } from './FilterBarModel';
import { TabsView } from './TabsView';

interface Props {
  onDateRangeChanged: (span: DateSpan) => void;
}

enum Mode {
  Day = 1,
  Span = 2,
  Month = 3,
}

/** Picks a day, the first and last day of a span, or a month. */
export function DateModePicker({ onDateRangeChanged }: Props) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const [mode, setMode] = useState(Mode.Day);
  const [first, setFirst] = useState<string>();
  const tabs = [
    { key: Mode.Day, item: { title: t('byDate') } },
    { key: Mode.Span, item: { title: t('byArea') } },
    { key: Mode.Month, item: { title: t('byMonths') } },
  ];

  const firstDayMark = {
    startingDay: true,
    endingDay: true,
    color: colors.qk_primaryColor,
    textColor: colors.qk_depthBgInfoColor,
  };

  function report(one: string, other: string) {
    const [start, end] = [one, other].sort();
    onDateRangeChanged({ start: { dateString: start }, end: { dateString: end } });
  }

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
          setMode(tab.key);
          setFirst(undefined);
        }}
      />
      <View style={styles.body}>
        {mode === Mode.Month ? (
          <MonthView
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

function MonthView({ onChoose }: { onChoose: (month: string) => void }) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const [year, setYear] = useState(() => new Date().getFullYear());
  const months = Array.from({ length: 12 }, (_, index) => index + 1);
  return (
    <View style={styles.months}>
      <View style={styles.yearHeader}>
        <Touchable
          hitSlop={16}
          accessibilityRole="button"
          accessibilityLabel={t('previousYear')}
          onPress={() => setYear(year - 1)}
        >
          <IconFont
            name="ic_arrow_10"
            size={14}
            color={colors.qk_secondaryInfoColor}
            style={styles.back}
          />
        </Touchable>
        <Text style={styles.year}>{year}</Text>
        <Touchable
          hitSlop={16}
          accessibilityRole="button"
          accessibilityLabel={t('nextYear')}
          onPress={() => setYear(year + 1)}
        >
          <IconFont name="ic_arrow_10" size={14} color={colors.qk_secondaryInfoColor} />
        </Touchable>
      </View>
      <View style={styles.monthGrid}>
        {months.map((month) => (
          <TouchableOpacity
            key={month}
            style={styles.month}
            accessibilityRole="button"
            onPress={() => onChoose(`${year}-${String(month).padStart(2, '0')}`)}
          >
            <Text style={styles.monthText}>
              {new Date(year, month - 1).toLocaleDateString(i18n.locale, { month: 'short' })}
            </Text>
          </TouchableOpacity>
        ))}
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
    months: { height: 300, backgroundColor: colors.qk_secondaryBackgroundColor },
    yearHeader: {
      height: 50,
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'space-around',
      borderBottomWidth: StyleSheet.hairlineWidth,
      borderBottomColor: colors.qk_primaryBorderColor,
    },
    back: { transform: [{ rotate: '180deg' }] },
    year: text.name,
    monthGrid: { flex: 1, flexDirection: 'row', flexWrap: 'wrap', alignContent: 'space-evenly' },
    month: { width: '25%', height: 44, alignItems: 'center', justifyContent: 'center' },
    monthText: { ...text.value, textAlign: 'center' },
  });
}
