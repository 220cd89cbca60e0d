import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { PickerSheet } from '../../components/picker/PickerSheet';
import { Wheel } from '../../components/picker/Wheel';
import { t } from '../../core/texts/i18n';
import { writtenMonthOfYear } from '../../core/texts/writtenDay';
import { navigationRef } from '../../navigation/navigationRef';
import type { ScreenProps } from '../../navigation/ScreenProps';

interface Props {
  /** Month and day. */
  value: number[];
  onConfirm: (days: number[]) => void;
}

/** Days of a month; 29 February comes in leap years, and means the last day in others. */
const daysOfMonth = (month: number) => new Date(2024, month, 0).getDate();

const upTo = (count: number, labelOf: (value: number) => string) =>
  Array.from({ length: count }, (_, index) => ({ value: index + 1, label: labelOf(index + 1) }));

/** Chooses a day of the year. */
export const ScoreClearDatePicker = {
  show(props: Props) {
    navigationRef.navigate('FullModalScreen', {
      contentStyle: styles.host,
      renderContent: (navigation: ScreenProps['navigation']) => (
        <Picker
          {...props}
          onConfirm={(days) => {
            navigation.goBack();
            props.onConfirm(days);
          }}
          onDismiss={() => navigation.goBack()}
        />
      ),
    });
  },
};

function Picker({ value, onConfirm, onDismiss }: Props & { onDismiss: () => void }) {
  const [month, setMonth] = useState(value[0] || 1);
  const [chosen, setDay] = useState(value[1] || 1);
  const last = daysOfMonth(month);
  const day = Math.min(chosen, last);
  return (
    <PickerSheet
      title={t('scoreClearYearly')}
      leftText={t('cancel')}
      rightText={t('confirm')}
      onLeft={onDismiss}
      onRight={() => onConfirm([month, day])}
    >
      <View style={styles.wheels}>
        <Wheel options={upTo(12, writtenMonthOfYear)} value={month} onChange={setMonth} />
        <Wheel
          options={upTo(last, (date) => date + t('dayOfDate'))}
          value={day}
          onChange={setDay}
        />
      </View>
    </PickerSheet>
  );
}

const styles = StyleSheet.create({
  host: { justifyContent: 'flex-end', backgroundColor: '#0000007A' },
  wheels: { flexDirection: 'row' },
});
