import dayjs, { type Dayjs } from 'dayjs';
import { useState } from 'react';
import { type StyleProp, View, type ViewStyle } from 'react-native';
import { useTheme } from '../../components/theme/ThemeKit';
import type { Period } from '../periods';
import { ButtonBar } from './ButtonBar';
import { RangeCalendar } from './RangeCalendar';

export interface CalendarPanelProps {
  /** Is given the first and the last chosen day, before `onConfirm`. */
  onConfirmMoment?: (start: Dayjs, end: Dayjs) => void;
  onConfirm: () => void;
  onCancel: () => void;
}

interface Props extends CalendarPanelProps {
  range?: Partial<Period>;
  style?: StyleProp<ViewStyle>;
}

/** Chooses any days. */
export function PeriodDate({ range: given = {}, style, onConfirmMoment, ...props }: Props) {
  const { colors } = useTheme();
  const [range, setRange] = useState(given);
  const { startDate, endDate = startDate } = range;

  function confirm() {
    onConfirmMoment?.(dayjs(startDate), dayjs(endDate));
    props.onConfirm();
  }

  return (
    <View style={[{ backgroundColor: colors.qk_secondaryBackgroundColor }, style]}>
      <RangeCalendar range={range} onChange={setRange} />
      <ButtonBar isDisabled={!startDate} onCancel={props.onCancel} onConfirm={confirm} />
    </View>
  );
}
