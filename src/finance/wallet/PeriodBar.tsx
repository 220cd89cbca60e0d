import dayjs from 'dayjs';
import { observer } from 'mobx-react-lite';
import { StyleSheet, Text, View } from 'react-native';
import { useNewDay } from '../../components/filter/useNewDay';
import { DateItem } from '../../components/picker/DateItem';
import { DatePicker } from '../../components/picker/DatePicker';
import { showError } from '../../components/popup/showError';
import { useTheme } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { DateUtl } from '../../core/numbers/DateUtl';
import { t } from '../../core/texts/i18n';
import type { WalletListStore } from './WalletListStore';

interface Props {
  store: Pick<WalletListStore<unknown>, 'start' | 'end' | 'setBound' | 'reload'>;
}

/** The days of a list of the wallet. */
export const PeriodBar = observer(function PeriodBar({ store }: Props) {
  const { note } = texts(useTheme());
  useNewDay({ start: store.start, end: store.end }, (start, end) => {
    store.setBound('end', DateUtl.dateFromStr(end));
    store.setBound('start', DateUtl.dateFromStr(start));
    store.reload().catch(showError);
  });
  const day = (end: 'start' | 'end') => (
    <DatePicker
      value={dayjs(store[end]).toDate()}
      onOk={(date) => {
        store.setBound(end, date);
        store.reload().catch(showError);
      }}
    >
      <DateItem onPress={() => undefined}>{store[end]}</DateItem>
    </DatePicker>
  );
  return (
    <View style={styles.bar}>
      {day('start')}
      <Text style={note}>{t('to')}</Text>
      {day('end')}
    </View>
  );
});

const styles = StyleSheet.create({
  bar: { flexDirection: 'row', alignItems: 'center', justifyContent: 'center', padding: 10 },
});
