import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { AmountField } from '../../components/form/AmountField';
import { CustomKeyboardToolbar } from '../../components/form/CustomKeyboardToolbar';
import { endEditing } from '../../components/form/endEditing';
import { FormFooter } from '../../components/form/FormFooter';
import { Touchable } from '../../components/form/Touchable';
import { showError } from '../../components/popup/showError';
import { withLoading } from '../../components/popup/withLoading';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { moneyText } from '../../core/texts/moneyText';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { askBankAccount } from './askBankAccount';
import { cardText } from './cardText';
import type { WalletManagerStore } from './WalletManagerStore';
import { WithDrawStore } from './WithDrawStore';

interface Params {
  store: WalletManagerStore;
  /** The wallet has changed. */
  callBack: () => void;
}

/** Says how much goes from the wallet to the bank card. */
export const WithDrawScreen = observer(function WithDrawScreen({
  navigation,
  route,
}: ScreenProps<Params>) {
  const { store: wallet, callBack } = route.params;
  const styles = withPropsStyles(useTheme(), getStyles);
  const [store] = useState(() => new WithDrawStore(wallet));
  const { money, balance } = store;

  useEffect(() => {
    store.checkFormer().catch(showError);
  }, [store]);

  async function submit() {
    endEditing();
    try {
      const isAsked = wallet.bankCard.ownAccountId === null;
      const account = isAsked ? await askBankAccount() : undefined;
      if (isAsked && account === undefined) return;
      const { val: id } = await withLoading(() => store.submit(account));
      navigation.replace('WithDrawApplySuccess', { id, money: store.money });
    } catch (error) {
      showError(error);
    }
    // After an error too: the answer may have got lost, and the money be gone.
    callBack();
  }

  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={t('withdraw')} />
      <DuoContentSafeAreaView>
        <View style={styles.card}>
          <Text style={styles.title}>{t('withdrawTo', { card: cardText(wallet.bankCard) })}</Text>
          <Text style={styles.note}>{t('withdrawalTakesTime')}</Text>
          <View style={styles.amount}>
            <Text style={styles.symbol}>{stores.commonStore.curMoneySymbol}</Text>
            <AmountField
              autoFocus
              title={t('withdrawalMoney')}
              value={money || ''}
              placeholder="0.00"
              style={styles.field}
              onChange={(amount) => store.setMoney(amount)}
            />
          </View>
          {balance === undefined ? null : (
            <View style={styles.all}>
              <Text style={styles.note}>{t('withdrawable', { money: moneyText(balance) })}</Text>
              <Touchable
                hitSlop={10}
                accessibilityRole="button"
                onPress={() => {
                  endEditing();
                  store.takeAll();
                }}
              >
                <Text style={styles.link}>{t('withdrawAll')}</Text>
              </Touchable>
            </View>
          )}
        </View>
        <FormFooter text={t('confirmWithdrawal')} disabled={money <= 0} onClick={submit} />
        <CustomKeyboardToolbar />
      </DuoContentSafeAreaView>
    </Page>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    card: {
      margin: 12,
      padding: 20,
      gap: 8,
      borderRadius: 10,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    title: text.name,
    note: text.note,
    amount: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: 8,
      marginTop: 12,
      borderBottomWidth: StyleSheet.hairlineWidth,
      borderBottomColor: colors.qk_primaryBorderColor,
    },
    symbol: text.figure,
    field: { ...text.figure, flex: 1, height: 56, fontSize: 34, textAlign: 'left' },
    all: { flexDirection: 'row', justifyContent: 'space-between', marginTop: 4 },
    link: text.link,
  });
}
