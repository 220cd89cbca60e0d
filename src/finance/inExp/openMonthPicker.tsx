import dayjs from 'dayjs';
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { PickerSheet } from '../../components/picker/PickerSheet';
import { SlideModal } from '../../components/picker/SlideModal';
import { Wheel } from '../../components/picker/Wheel';
import { DateUtl } from '../../core/DateUtl';
import { t } from '../../core/i18n';

const YEARS_BACK = 20;

const options = (from: number, to: number) =>
  Array.from({ length: to - from + 1 }, (_, index) => ({
    value: from + index,
    label: String(from + index).padStart(2, '0'),
  }));

interface Props {
  /** Such as "2026-03". */
  month: string;
  onOk: (month: string) => void;
  onDismiss: () => void;
}

function MonthWheels({ month, onOk, onDismiss }: Props) {
  const [date, setDate] = useState(() => dayjs(`${month}-01`));
  const thisYear = dayjs().year();
  return (
    <PickerSheet
      title={t('selectDate')}
      leftText={t('cancel')}
      rightText={t('confirm')}
      onLeft={onDismiss}
      onRight={() => onOk(DateUtl.monthStr(date.toDate()))}
    >
      <View style={styles.wheels}>
        <Wheel
          options={options(thisYear - YEARS_BACK, thisYear + 1)}
          value={date.year()}
          onChange={(year) => setDate((former) => former.year(year))}
        />
        <Wheel
          options={options(1, 12)}
          value={date.month() + 1}
          onChange={(chosen) => setDate((former) => former.month(chosen - 1))}
        />
      </View>
    </PickerSheet>
  );
}

/** Lets the user turn to another month. */
export function openMonthPicker(month: string, onChoose: (month: string) => void) {
  const sheet = SlideModal.show(
    <MonthWheels
      month={month}
      onOk={async (chosen) => {
        await sheet.close();
        onChoose(chosen);
      }}
      onDismiss={() => sheet.close()}
    />,
    { slideModalType: 'bottom' },
  );
}

const styles = StyleSheet.create({ wheels: { flexDirection: 'row' } });
