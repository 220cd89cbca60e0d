import { useContext, useState } from 'react';
import { ScrollView, StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { TabsView } from '../../components/filter/TabsView';
import { MonthCalendar } from '../../components/picker/MonthCalendar';
import { MonthGrid } from '../../components/picker/MonthGrid';
import { SlideModal } from '../../components/picker/SlideModal';
import { PopupContext } from '../../components/popup/ModalContainer';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { type TextKey, t } from '../../core/texts/i18n';
import { type Period, periodOf } from '../periods';
import { ButtonBar } from './ButtonBar';
import { QuickDateRangeType } from './QuickDateRangeType';
import { markedDays, RangeCalendar } from './RangeCalendar';
import { YearGrid } from './YearGrid';

export interface QuickDate extends Period {
  type: QuickDateRangeType;
}

interface Props {
  value: QuickDate;
  onOk: (value: QuickDate) => void;
}

const { day, week, month, year, customize } = QuickDateRangeType;

const TABS: [QuickDateRangeType, TextKey][] = [
  [day, 'byDay'],
  [week, 'byWeek'],
  [month, 'byMonth'],
  [year, 'byYear'],
  [customize, 'custom'],
];

/** On a phone held sideways the calendar scrolls below this. */
const GAP_ABOVE = 24;

/** Asks for a day, week, month, year or any days. */
export const quickDatePicker = {
  show: (props: Props) =>
    SlideModal.show(<QuickDatePickerView {...props} />, { slideModalType: 'bottom' }),
};

function QuickDatePickerView({ value, onOk }: Props) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const { bottom } = useSafeAreaInsets();
  const { height } = useWindowDimensions();
  const popup = useContext(PopupContext);
  const [type, setType] = useState(value.type);
  const [range, setRange] = useState<Partial<Period>>(value);
  const { startDate } = value;
  const tabs = TABS.map(([key, title]) => ({ key, item: { title: t(title) } }));

  function choose(chosen: Period) {
    popup.close();
    onOk({ type, startDate: chosen.startDate, endDate: chosen.endDate });
  }
  const choosePeriod = (date: string) => choose(periodOf(date, type as number));

  return (
    <View style={[styles.sheet, { maxHeight: height - GAP_ABOVE, paddingBottom: bottom }]}>
      <Text style={styles.title}>{t('selectDate')}</Text>
      <TabsView
        items={tabs}
        activeItemIndex={type}
        onTabItemClick={(_index, tab) => setType(tab.key)}
      />
      <ScrollView style={styles.scroll} contentContainerStyle={styles.body}>
        {(type === day || type === week) && (
          <MonthCalendar
            current={startDate}
            // A chosen week then stands in one row.
            {...(type === week && { firstDay: 1 })}
            markingType="period"
            markedDates={markedDays(
              periodOf(startDate, type as number),
              colors.qk_primaryColor,
              colors.qk_depthBgInfoColor,
            )}
            onDayPress={({ dateString }) => choosePeriod(dateString)}
          />
        )}
        {type === month && (
          <MonthGrid
            chosen={startDate.slice(0, 7)}
            onChoose={(chosen) => choosePeriod(`${chosen}-01`)}
          />
        )}
        {type === year && (
          <YearGrid
            chosen={startDate.slice(0, 4)}
            onChoose={(chosen) => choosePeriod(`${chosen}-01-01`)}
          />
        )}
        {type === customize && <RangeCalendar range={range} onChange={setRange} />}
      </ScrollView>
      {type === customize && (
        <ButtonBar
          isDisabled={!range.startDate}
          onCancel={() => popup.close()}
          onConfirm={() => {
            // A first day alone is a range of one day.
            const { startDate: first = startDate, endDate = first } = range;
            choose({ startDate: first, endDate });
          }}
        />
      )}
    </View>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    sheet: {
      width: '100%',
      maxWidth: 560,
      alignSelf: 'center',
      borderTopLeftRadius: 16,
      borderTopRightRadius: 16,
      overflow: 'hidden',
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    title: { ...text.heading, height: 44, lineHeight: 44, textAlign: 'center' },
    scroll: { flexShrink: 1 },
    // As high as a month of six weeks with a line below it: the tabs keep their place.
    body: { minHeight: 390 },
  });
}
