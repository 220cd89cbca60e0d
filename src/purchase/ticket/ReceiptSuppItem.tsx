import { StyleSheet, Text, View } from 'react-native';
import { SwipeRow } from '../../components/list/SwipeRow';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import { BindLocalSuppView } from './BindLocalSuppView';
import { ReceiptSuppCard } from './ReceiptSuppCard';
import type { ReceiptSupplier } from './ReceiptSuppSvc';

interface Props {
  item: ReceiptSupplier;
  onBind: () => void;
  onSubscribe: () => void;
  onCancel: () => void;
}

/** A supplier who sends receipts; a swipe binds him, or begins or ends the subscription. */
export function ReceiptSuppItem({ item, onBind, onSubscribe, onCancel }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { flag, suppName } = item;
  const bind = { text: t('relatedSuppliers'), isSafe: true, onPress: onBind };
  const subscription = flag
    ? { text: t('unsubscribeReceipts'), onPress: onCancel }
    : { text: t('subscribeReceipts'), isSafe: true, onPress: onSubscribe };
  return (
    <SwipeRow rightActions={flag ? [bind, subscription] : [subscription]}>
      <View style={styles.row}>
        <ReceiptSuppCard item={item}>
          <Text style={[styles.state, flag ? styles.on : null]}>
            {flag ? t('subscribedReceipts') : null}
          </Text>
        </ReceiptSuppCard>
        {flag ? <BindLocalSuppView suppName={suppName} onPress={onBind} /> : null}
      </View>
    </SwipeRow>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  return StyleSheet.create({
    row: { paddingBottom: 10, backgroundColor: colors.qk_secondaryBackgroundColor },
    state: texts(theme).note,
    on: { color: colors.qk_greenColor },
  });
}
