import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { StyleSheet, Text } from 'react-native';
import { BillType } from '../bill/BillType';
import { type Theme, useTheme, withPropsStyles } from '../components/theme/ThemeKit';
import { texts } from '../components/theme/texts';
import { t } from '../core/texts/i18n';
import { moneyText } from '../core/texts/moneyText';
import type { ScreenProps } from '../navigation/ScreenProps';
import { DeliveryPage } from './delivery/DeliveryPage';
import { OrderDeliveryStore } from './OrderDeliveryStore';

const WORDS = {
  title: 'deliverOrder',
  open: 'notDeliveryNumber',
  now: 'currentDeliverNum',
  nothing: 'noGoodsToDeliver',
  confirm: 'confirmDelivery',
  nothingCounted: 'enterDeliverNum',
} as const;

/** Hands over, or sends, what a customer has ordered: all of it or a part. */
export const OrderDeliveryScreen = observer(function OrderDeliveryScreen(
  props: ScreenProps<{ orderId: number }>,
) {
  const { orderId } = props.route.params;
  const styles = withPropsStyles(useTheme(), getStyles);
  const [store] = useState(() => new OrderDeliveryStore(Number(orderId)));
  return (
    <DeliveryPage {...props} store={store} words={WORDS} type={BillType.ORDER}>
      <Text style={styles.money}>
        {`${t('deliveredMoney')} `}
        <Text style={styles.amount}>{moneyText(store.salesMoney)}</Text>
      </Text>
    </DeliveryPage>
  );
});

function getStyles(theme: Theme) {
  const text = texts(theme);
  return StyleSheet.create({
    money: { ...text.body, padding: 12, textAlign: 'right' },
    amount: text.amount,
  });
}
