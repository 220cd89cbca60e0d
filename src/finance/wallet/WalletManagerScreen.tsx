import { StackActions } from '@react-navigation/native';
import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { FormFooter } from '../../components/form/FormFooter';
import { ListViewTextArrowCell } from '../../components/form/ListViewTextArrowCell';
import { useReading } from '../../components/list/useReading';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { withLoading } from '../../components/popup/withLoading';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { ownedNavigation } from '../../duo/ownedNavigation';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { FittingText } from '../../platform/FittingText';
import { balanceText } from '../accounts/balanceText';
import { cardText } from './cardText';
import { SignPolling } from './SignPolling';
import { useComingPayments } from './useComingPayments';
import { WalletManagerStore } from './WalletManagerStore';

/** The shop's wallet: what is in it, what went where, and the way to the bank card. */
export const WalletManagerScreen = observer(function WalletManagerScreen({
  navigation,
}: ScreenProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const [store] = useState(() => new WalletManagerStore());
  const [polling] = useState(() => new SignPolling(() => store.fetchSignState()));
  const { withdraw, transactionFlow } = Features.wallet;
  const may = PermissionSvc.hasPermission;
  const { read, unread } = useReading(() => store.fetchData());

  useComingPayments(() => store.fetchData());
  useEffect(() => () => polling.stop(), [polling]);

  const openWithdrawal = () => navigation.navigate('WithDrawScreen', { store, callBack: read });

  /** Closes the signing page, whatever was opened above it since. */
  function closeSigning() {
    const { key: target, routes } = navigation.getState();
    const page = routes.findLast(({ name }) => name === 'BankSignScreen');
    if (page) navigation.dispatch({ ...StackActions.pop(), source: page.key, target });
  }

  async function onWithdraw() {
    const owned = ownedNavigation(navigation);
    try {
      const { status, webUrl, signUrl, signData } = await withLoading(() => store.fetchSignState());
      if (!owned.isCurrent()) return;
      if (status === 1) openWithdrawal();
      else if (status !== 0) Toast.show(t('bankCardSignFail'));
      else {
        navigation.navigate('BankSignScreen', {
          url: `${webUrl}?action=${signUrl}&formData=${signData}`,
          callback: () => polling.stop(),
        });
        polling.start((isSigned) => {
          closeSigning();
          if (isSigned) openWithdrawal();
          else Toast.show(t('bankCardSignFail'));
        });
      }
    } catch (error) {
      showError(error);
    }
  }

  const { wallet: held, bankCard } = store;
  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={t('wallet')} />
      <DuoContentSafeAreaView>
        <ScrollView>
          {held ? (
            <>
              <View style={styles.card}>
                <Text style={styles.caption}>{t('walletBalance')}</Text>
                <FittingText style={styles.balance}>{balanceText(held.balance)}</FittingText>
                <Text style={styles.caption}>
                  {t('withdrawalsUnderWay', { money: balanceText(held.underWay) })}
                </Text>
              </View>
              <ListViewTextArrowCell
                title={t('settlementCard')}
                value={bankCard.bankAccountNo ? cardText(bankCard) : t('none')}
                arrowHidden
              />
            </>
          ) : (
            unread
          )}
          <ListViewTextArrowCell
            title={t('withdrawals')}
            tapHandler={() => navigation.navigate('WithDrawHistoryScreen')}
          />
          {may(transactionFlow) ? (
            <ListViewTextArrowCell
              title={t('walletMoves')}
              tapHandler={() => navigation.navigate('WalletBillScreen')}
            />
          ) : null}
          <Text style={styles.protection}>{t('walletProtected')}</Text>
        </ScrollView>
        {may(withdraw) ? (
          <FormFooter text={t('withdraw')} disabled={!held?.isOpen} onClick={onWithdraw} />
        ) : null}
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
    caption: text.note,
    balance: { ...text.figure, fontSize: 34 },
    protection: { ...text.caption, margin: 20, textAlign: 'center' },
  });
}
