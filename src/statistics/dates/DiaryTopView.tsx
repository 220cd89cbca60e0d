import { StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { IconFont } from '../../components/icons/IconFont';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { DateUtl } from '../../core/numbers/DateUtl';
import { type Period, periodOf } from '../periods';
import { periodText } from '../periodText';
import { type CompareChooseMode, DateChooseMode } from '../statisticsConstants';
import { quickDatePicker } from './quickDatePicker';
import { type TopTitleProps, TopTitleView } from './TopTitleView';

export interface PeriodChange extends Period {
  mode: DateChooseMode;
}

interface Props extends TopTitleProps, Period {
  dateDidChanged: (change: PeriodChange) => void;
  compareModeChange?: (change: { mode: CompareChooseMode }) => void;
}

/** The head of a report: which days, compared with which, of which shops. */
export function DiaryTopView({ dateDidChanged, compareModeChange, ...props }: Props) {
  const { mode, startDate, endDate } = props;
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);

  const pick = (type: DateChooseMode) =>
    quickDatePicker.show({
      value: { type: type as number, startDate, endDate },
      onOk: ({ type: chosen, ...period }) => dateDidChanged({ ...period, mode: chosen as number }),
    });

  /** Another kind of period begins with the present one; which other days, has to be said. */
  function changeMode(chosen: DateChooseMode) {
    if (chosen === DateChooseMode.other) pick(chosen);
    else dateDidChanged({ ...periodOf(DateUtl.currentDate(), chosen), mode: chosen });
  }

  return (
    <View style={styles.head}>
      <TouchableOpacity role="button" style={styles.days} onPress={() => pick(mode)}>
        <IconFont name="ic_calendar" size={15} color={colors.qk_tertiaryInfoColor} />
        <Text style={styles.daysText}>{periodText({ mode, startDate, endDate })}</Text>
        <IconFont name="ic_arrow_10_down" size={9} color={colors.qk_tertiaryInfoColor} />
      </TouchableOpacity>
      <TopTitleView
        {...props}
        onCalenderMode={changeMode}
        onCompareMode={(chosen) => compareModeChange?.({ mode: chosen })}
      />
    </View>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    // Long days have a line of their own.
    head: {
      flexDirection: 'row',
      flexWrap: 'wrap',
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    days: { height: 44, flexDirection: 'row', alignItems: 'center', gap: 8, paddingLeft: 16 },
    daysText: { ...text.value, fontWeight: '500' },
  });
}
