import { observer } from 'mobx-react-lite';
import { StyleSheet, Text, View } from 'react-native';
import { AccountIconTypeForChanId } from '../../bill/paying/accounts/AccountIconTypeForChanId';
import { Touchable } from '../../components/form/Touchable';
import { AccountIcon } from '../../components/icons/AccountIcon';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import { FittingText } from '../../platform/FittingText';
import type { Account } from '../accountApi';
import { balanceText } from './balanceText';

interface Props {
  account: Account;
  onPress: () => void;
}

/** An account with what lies on it. */
export const AccountRow = observer(function AccountRow({ account, onPress }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { name, chanId, flag, defaultFlag, balMoney } = account;
  return (
    <Touchable style={styles.row} accessibilityRole="button" onPress={onPress}>
      <AccountIcon iconType={AccountIconTypeForChanId(chanId)} />
      <View style={styles.account}>
        <Text style={styles.name} numberOfLines={1}>
          {name}
        </Text>
        {defaultFlag === 1 ? <Text style={styles.tag}>{t('defaultMark')}</Text> : null}
        {flag === 1 ? null : <Text style={styles.tag}>{t('noUse')}</Text>}
      </View>
      <View style={styles.balance}>
        <FittingText style={styles.money}>{balanceText(balMoney)}</FittingText>
      </View>
    </Touchable>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    row: {
      minHeight: 56,
      flexDirection: 'row',
      alignItems: 'center',
      gap: 10,
      paddingHorizontal: 16,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    account: {
      flexShrink: 1,
      flexDirection: 'row',
      flexWrap: 'wrap',
      alignItems: 'center',
      columnGap: 10,
      rowGap: 2,
    },
    name: text.name,
    tag: text.tag,
    balance: { flex: 1, minWidth: 80, alignItems: 'flex-end' },
    money: text.amount,
  });
}
