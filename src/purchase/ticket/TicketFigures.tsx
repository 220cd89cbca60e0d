import { Text, View } from 'react-native';
import { useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { t } from '../../core/texts/i18n';
import { purchaseMoneyText } from '../purchasePrices';
import type { TicketRow } from './TicketApiSvc';
import { ticketCellStyles } from './ticketCellStyles';
import { ticketStateText } from './ticketState';

/** What a ticket comes to, and whether its goods are in stock. */
export function TicketFigures({ item }: { item: TicketRow }) {
  const styles = withPropsStyles(useTheme(), ticketCellStyles);
  const { isPhoto, totalNum = 0, totalMoney, doneFlag, correctedFlag } = item;
  const money = purchaseMoneyText(totalMoney);
  // Who only keeps the pictures of a paper writes down no totals.
  const isCounted = !isPhoto || totalNum || totalMoney;
  return (
    <View style={styles.line}>
      <Text style={styles.figures} numberOfLines={1}>
        {isCounted ? `${t('ticketPieces', { count: totalNum })}  ${money}` : ''}
      </Text>
      <Text style={[styles.state, (!doneFlag || Boolean(correctedFlag)) && styles.open]}>
        {ticketStateText(item)}
      </Text>
    </View>
  );
}
