import { StyleSheet, Text, View } from 'react-native';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { plus } from '../../core/numbers/DecimalMath';
import { Generals } from '../../core/rights/Generals';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { t } from '../../core/texts/i18n';
import { moneyText } from '../../core/texts/moneyText';
import { piecesText } from '../../core/texts/piecesText';
import type { DistributionSums } from './DistributionBill';

/** How much was sent, how much goes back, and what is left of both. */
export function SumsTable({ sums }: { sums: DistributionSums }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { salesNum, backNum, salesMoney, backMoney, totalNum } = sums;
  const seesMoney = PermissionSvc.hasGeneralPermission(Generals.purprice);
  const rows: [title: string, num: number, money: number][] = [
    [t('sentGoods'), salesNum, salesMoney],
    [t('return'), backNum, backMoney],
    [t('total'), totalNum, plus(salesMoney, backMoney)],
  ];
  return (
    <View style={styles.table}>
      {rows.map(([title, num, money]) => (
        <View key={title} style={styles.row}>
          <Text style={styles.title}>{title}</Text>
          <Text style={styles.cell}>{piecesText(num)}</Text>
          {seesMoney ? <Text style={styles.cell}>{moneyText(money)}</Text> : null}
        </View>
      ))}
    </View>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  const cell = { flex: 1, textAlign: 'center' } as const;
  return StyleSheet.create({
    table: { marginTop: 10, backgroundColor: colors.qk_secondaryBackgroundColor },
    row: {
      height: 42,
      flexDirection: 'row',
      alignItems: 'center',
      borderBottomWidth: StyleSheet.hairlineWidth,
      borderBottomColor: colors.qk_primarySeparatorColor,
    },
    title: { ...text.body, ...cell },
    cell: { ...text.value, ...cell },
  });
}
