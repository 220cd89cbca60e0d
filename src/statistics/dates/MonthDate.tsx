import dayjs from 'dayjs';
import { useState } from 'react';
import { View } from 'react-native';
import { MonthGrid } from '../../components/picker/MonthGrid';
import { shopNow } from '../../core/numbers/DateUtl';
import { ButtonBar } from './ButtonBar';
import type { CalendarPanelProps } from './PeriodDate';

/** Chooses a month. */
export function MonthDate({ onConfirmMoment, onConfirm, onCancel }: CalendarPanelProps) {
  const [month, setMonth] = useState(() => dayjs(shopNow()).format('YYYY-MM'));

  function confirm() {
    const first = dayjs(`${month}-01`);
    onConfirmMoment?.(first, first.endOf('month'));
    onConfirm();
  }

  return (
    <View>
      <MonthGrid chosen={month} onChoose={setMonth} />
      <ButtonBar onCancel={onCancel} onConfirm={confirm} />
    </View>
  );
}
