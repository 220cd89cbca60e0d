import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import type { BillFullPayWay } from '../../bill/details/BillFullRecord';
import { TimesCardOpenDetailView } from '../../bill/paying/timesCard/TimesCardOpenDetailView';
import { payWayName } from '../../bill/payWayName';
import { useReading } from '../../components/list/useReading';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { t } from '../../core/i18n';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { tellMoneyChanged } from '../pay/tellMoneyChanged';
import { type TimesCardBill, timesCardApi } from './timesCardApi';

const payText = (payways: BillFullPayWay[]) =>
  payways.map((way) => `${payWayName(way)}:${way.money}`).join();

/** The bill that sold a card, where its online part can still be paid. */
export const TimesCardOpenDetailScreen = observer(function TimesCardOpenDetailScreen({
  route,
}: ScreenProps<{ billId: number }>) {
  const { billId } = route.params;
  const styles = withPropsStyles(useTheme(), getStyles);
  const [bill, setBill] = useState<TimesCardBill>();
  const { read, emptiness } = useReading(async () => {
    setBill((await timesCardApi.bill({ id: billId })).data);
  });
  if (!bill) {
    return (
      <View style={styles.page}>
        <NavigationHeaderWithRoute navigationTitleItem={t('timesCardBill')} />
        {emptiness}
      </View>
    );
  }

  const { compId } = bill.main;
  function follow() {
    tellMoneyChanged('time_card', compId);
    read();
  }

  const store = { orderData: bill, payway: payText(bill.payways ?? []) };
  return <TimesCardOpenDetailView store={store} onPaid={follow} />;
});

function getStyles(theme: Theme) {
  return StyleSheet.create({
    page: { flex: 1, backgroundColor: theme.colors.qk_primaryBackgroundColor },
  });
}
