import { useContext } from 'react';
import { Pressable, ScrollView, StyleSheet, Text, View } from 'react-native';
import { PopupContext } from '../../components/popup/ModalContainer';
import { PopupHost } from '../../components/popup/PopupHost';
import { ScreenScale } from '../../components/theme/ScreenScale';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { moneyText } from '../../core/texts/moneyText';
import type { AccountSum } from './BillQueryApi';

interface Props {
  title: string;
  accounts: readonly AccountSum[];
  /** What makes them add up to the sum of the list. */
  others: readonly { title: string; money: number }[];
}

/** Into which accounts the money of a list went. */
export const PaySumPopup = {
  show(props: Props) {
    PopupHost.show(<Accounts {...props} />, { unique: true, maskClosable: false });
  },
};

function Accounts({ title, accounts, others }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const popup = useContext(PopupContext);
  const width = ScreenScale.useGlobalModalWidth();
  const { enableCheckMultiShopBill } = stores.commonStore;
  return (
    <View style={[styles.card, { width }]}>
      <Text style={styles.title}>{title}</Text>
      <ScrollView style={styles.list}>
        {accounts.length ? null : <Text style={styles.none}>{t('noAccountMoney')}</Text>}
        {accounts.map(({ acctId, acctName, shopName, money }) => (
          <View key={acctId} style={styles.row}>
            <View style={styles.names}>
              <Text style={styles.name} numberOfLines={1}>
                {acctName}
              </Text>
              {enableCheckMultiShopBill ? (
                <Text style={styles.shop} numberOfLines={1}>
                  {shopName}
                </Text>
              ) : null}
            </View>
            <Text style={styles.money}>{moneyText(money)}</Text>
          </View>
        ))}
      </ScrollView>
      {others.map((other) => (
        <View key={other.title} style={styles.row}>
          <Text style={[styles.name, styles.names]}>{other.title}</Text>
          <Text style={styles.money}>{moneyText(other.money)}</Text>
        </View>
      ))}
      <Pressable role="button" style={styles.button} onPress={() => popup.close()}>
        <Text style={styles.confirm}>{t('confirm')}</Text>
      </Pressable>
    </View>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    card: {
      maxWidth: 420,
      borderRadius: 14,
      overflow: 'hidden',
      backgroundColor: colors.qk_popupPrimaryBackgroundColor,
    },
    title: { ...text.heading, marginVertical: 16, textAlign: 'center' },
    list: { maxHeight: 320 },
    none: { ...text.note, paddingVertical: 24, textAlign: 'center' },
    row: {
      minHeight: 48,
      flexDirection: 'row',
      alignItems: 'center',
      gap: 12,
      paddingHorizontal: 20,
    },
    names: { flex: 1 },
    name: text.value,
    shop: text.caption,
    money: text.value,
    button: {
      height: 48,
      alignItems: 'center',
      justifyContent: 'center',
      borderTopWidth: StyleSheet.hairlineWidth,
      borderTopColor: colors.qk_popBorderColor,
    },
    confirm: { ...text.name, fontWeight: '600', color: colors.qk_primaryColor },
  });
}
