import { StyleSheet, Text } from 'react-native';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { seesCosts } from '../../core/rights/seesCosts';
import { t } from '../../core/texts/i18n';
import type { OrderRecord } from '../../orders/delivery/OrderDetailsStore';

/** What an order brings costs what was ordered: says where a new price is entered. */
export function OrderPricesNote({ order }: { order?: Pick<OrderRecord, 'details'> }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  if (!order || !seesCosts()) return null;
  // Once something of it has come, an order can't be changed any more.
  const isBegun = order.details?.some(({ deliverNum }) => deliverNum > 0);
  return <Text style={styles.note}>{t(isBegun ? 'newPriceAfterOrder' : 'newPriceInOrder')}</Text>;
}

function getStyles(theme: Theme) {
  return StyleSheet.create({
    note: { ...texts(theme).note, paddingHorizontal: 16, paddingVertical: 10 },
  });
}
