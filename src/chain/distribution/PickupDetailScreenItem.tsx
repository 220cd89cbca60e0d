import { StyleSheet, Text, View } from 'react-native';
import { Touchable } from '../../components/form/Touchable';
import { StatusTag } from '../../components/list/StatusTag';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { DateUtl } from '../../core/numbers/DateUtl';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { seesCosts } from '../../core/rights/seesCosts';
import { t } from '../../core/texts/i18n';
import { moneyText } from '../../core/texts/moneyText';
import { navigationRef } from '../../navigation/navigationRef';
import type { Pickup } from './DistributionSvc';

const RECEIVED = 2;
const OUTGOING = 1;

/** Goods that went to a distributor; a tap opens their bill. */
export function PickupDetailScreenItem({ item }: { item: Pickup }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { id, inShopName, billNo, bizDate, totalNum, totalMoney, inOutFlag } = item;
  const isReceived = Number(inOutFlag) === RECEIVED;

  function open() {
    if (!PermissionSvc.hasPermissionAndShowMessage(Features.transferIn.chainTransferTab)) return;
    navigationRef.push('ChainTransfersDetailsScreen', { id, type: OUTGOING });
  }

  return (
    <Touchable role="button" style={styles.row} onPress={open}>
      <View style={styles.line}>
        <Text style={styles.name} numberOfLines={1}>
          {inShopName}
        </Text>
        <StatusTag
          text={t(isReceived ? 'receivedGoods' : 'notReceivedYet')}
          status={isReceived ? 'success' : 'warning'}
        />
      </View>
      <View style={styles.line}>
        <Text style={styles.note}>{`${DateUtl.dateText(bizDate)} · ${billNo}`}</Text>
        <Text style={styles.amount}>
          {[
            t('ticketPieces', { count: totalNum }),
            totalMoney === undefined || !seesCosts() ? '' : moneyText(totalMoney),
          ]
            .filter(Boolean)
            .join(' · ')}
        </Text>
      </View>
    </Touchable>
  );
}

function getStyles(theme: Theme) {
  const text = texts(theme);
  return StyleSheet.create({
    row: {
      gap: 8,
      paddingHorizontal: 16,
      paddingVertical: 12,
      backgroundColor: theme.colors.qk_secondaryBackgroundColor,
    },
    line: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: 8 },
    name: { ...text.name, flex: 1 },
    note: { ...text.note, flexGrow: 1 },
    amount: text.value,
  });
}
