import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { PickerSheet } from '../../components/picker/PickerSheet';
import { Wheel } from '../../components/picker/Wheel';
import { t } from '../../core/texts/i18n';
import {
  CUSTOM_DATE_PICKER_MAX_DATE,
  FIRST_DATE,
  getPendingDateFromPickerValues,
} from './dateWheel';

interface Props {
  value: Date;
  onOk: (date: Date) => void;
  onDismiss: () => void;
}

const range = (from: number, to: number) =>
  Array.from({ length: to - from + 1 }, (_, index) => from + index);

/** Three wheels for one end of a range of days. */
export function DateWheels({ value, onOk, onDismiss }: Props) {
  const [date, setDate] = useState(value);
  const values = [date.getFullYear(), date.getMonth(), date.getDate()];
  const daysInMonth = new Date(date.getFullYear(), date.getMonth() + 1, 0).getDate();
  const columns = [
    range(FIRST_DATE.getFullYear(), CUSTOM_DATE_PICKER_MAX_DATE.getFullYear()),
    range(0, 11),
    range(1, daysInMonth),
  ];

  function turn(column: number, to: number) {
    setDate(getPendingDateFromPickerValues(date, values.with(column, to), column));
  }

  return (
    <PickerSheet
      title={t('selectDate')}
      leftText={t('cancel')}
      rightText={t('confirm')}
      onLeft={onDismiss}
      onRight={() => onOk(date)}
    >
      <View style={styles.wheels}>
        {columns.map((options, column) => (
          <Wheel
            // biome-ignore lint/suspicious/noArrayIndexKey: the columns stand for year, month and day
            key={column}
            options={options.map((option) => ({
              value: option,
              label: String(column === 1 ? option + 1 : option).padStart(2, '0'),
            }))}
            value={values[column]}
            onChange={(to) => turn(column, to)}
          />
        ))}
      </View>
    </PickerSheet>
  );
}

const styles = StyleSheet.create({
  wheels: { flexDirection: 'row', paddingHorizontal: 24, gap: 8 },
});
