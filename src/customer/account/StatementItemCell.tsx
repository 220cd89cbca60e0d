import { StyleSheet, Text, View } from 'react-native';
import { OnlinePayType, onlinePayTypeOf } from '../../bill/payment/OnlinePayType';
import { Touchable } from '../../components/form/Touchable';
import { AccountIcon } from '../../components/icons/AccountIcon';
import { AccountIconType } from '../../components/icons/AccountIcons';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { type TextKey, t } from '../../core/texts/i18n';
import { moneyText } from '../../core/texts/moneyText';
import { captioned } from '../../core/texts/punctuation';
import { accountRecordKind } from '../../finance/accounts/accountRecordKinds';
import { balanceFigure } from '../balanceFigure';
import type { StatementRow } from '../CustomerApiSvc';
import { jumpToSaleBillDetail } from '../jumpHelper';
import type { TargetType } from '../TargetType';
import { statementTagColor } from './statementTags';

const wallets: Partial<Record<OnlinePayType, AccountIconType>> = {
  [OnlinePayType.Alipay]: AccountIconType.Alipay,
  [OnlinePayType.Wechat]: AccountIconType.Wechat,
};

interface OnlinePayment {
  onlinePayFlag?: number;
  onlinePayType?: number | string;
}

/** The wallet of a bill that was paid online; which one is known once the money is there. */
function walletIcon({ onlinePayFlag, onlinePayType }: OnlinePayment) {
  if (onlinePayFlag === undefined) return undefined;
  const wallet = Number(onlinePayFlag) === 1 && onlinePayTypeOf(onlinePayType);
  return (wallet && wallets[wallet]) || AccountIconType.OnlinePay;
}

const FIGURES: [field: 'totalMoney' | 'payMoney' | 'rechargeMoney' | 'prepaid', title: TextKey][] =
  [
    ['totalMoney', 'billMoney'],
    ['payMoney', 'paidMoney'],
    ['rechargeMoney', 'rechargeMoney'],
    ['prepaid', 'orderDeposit'],
  ];

/** One bill of a statement; a tap opens it. */
export function StatementItemCell({ item, party }: { item: StatementRow; party: TargetType }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const balance = balanceFigure(item.balance, party);
  if (item.otherShopsMoney !== undefined) {
    return (
      <View style={styles.card}>
        <Text style={styles.shop}>{t('otherBills')}</Text>
        <View style={styles.figures}>
          <Text style={styles.figure}>{moneyText(item.otherShopsMoney)}</Text>
          <Text style={[styles.figure, styles.balance]}>
            {`${t(balance.title)} ${balance.value}`}
          </Text>
        </View>
      </View>
    );
  }
  const { id, billNo, bizType, shopId, rem, vxCaption } = item;
  const kind = accountRecordKind(bizType);
  const icon = walletIcon(item);
  const figures = FIGURES.filter(([field]) => Number(item[field]));
  return (
    <Touchable
      style={styles.card}
      accessibilityRole="button"
      onPress={() => jumpToSaleBillDetail({ billId: id, shopId, bizType })}
    >
      <View style={styles.head}>
        <Text style={styles.shop} numberOfLines={1}>
          {vxCaption?.shopId}
          <Text style={styles.note}>{` (${billNo})`}</Text>
        </Text>
        {icon ? <AccountIcon iconType={icon} /> : null}
        <Text style={[styles.tag, { backgroundColor: statementTagColor(bizType) }]}>
          {kind ? t(kind.title) : vxCaption?.bizType}
        </Text>
      </View>
      {rem ? <Text style={styles.note}>{captioned(t('remark'), rem)}</Text> : null}
      <View style={styles.figures}>
        {figures.map(([field, title]) => (
          <Text key={field} style={styles.figure}>
            {`${t(title)} ${moneyText(Number(item[field]))}`}
          </Text>
        ))}
        {item.balance === undefined ? null : (
          <Text style={[styles.figure, styles.balance]}>
            {`${t(balance.title)} ${balance.value}`}
          </Text>
        )}
      </View>
    </Touchable>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    card: {
      gap: 10,
      paddingHorizontal: 16,
      paddingVertical: 12,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    head: { flexDirection: 'row', alignItems: 'center', gap: 10 },
    shop: { ...text.value, flex: 1 },
    note: text.note,
    tag: {
      ...text.caption,
      overflow: 'hidden',
      paddingHorizontal: 10,
      borderRadius: 10,
      // The tags keep their light colours in the dark theme.
      color: '#3d4245',
    },
    figures: { flexDirection: 'row', flexWrap: 'wrap', rowGap: 6 },
    figure: { ...text.body, width: '50%' },
    balance: { fontWeight: '600', color: colors.qk_primaryInfoColor },
  });
}
