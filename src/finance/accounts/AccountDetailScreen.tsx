import { useFocusEffect } from '@react-navigation/native';
import { observer } from 'mobx-react-lite';
import { useCallback, useEffect, useState } from 'react';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { ScanPayGuard } from '../../bill/payment/ScanPayGuard';
import { FormEditorCell } from '../../components/form/FormEditorCell';
import { FormSwitchCell } from '../../components/form/FormSwitchCell';
import { EmptyView } from '../../components/list/EmptyView';
import { showError } from '../../components/popup/showError';
import { withLoading } from '../../components/popup/withLoading';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { loadInBackground } from '../../core/loading/loadAgain';
import { saveParameter } from '../../core/parameters/saveParameter';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { stores } from '../../core/stores';
import { type TextKey, t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import type { Account } from '../accountApi';
import { incomeExpenseApi } from '../inExp/incomeExpenseApi';
import { balanceText } from './balanceText';

interface Params {
  accountId: number;
}

const CARD_KIND = 13;

/** One account: what it is, what lies on it, and the way to its records. */
export const AccountDetailScreen = observer(function AccountDetailScreen({
  navigation,
  route,
}: ScreenProps<Params>) {
  const { accountId } = route.params;
  const { accountsStore } = stores;
  const { selectedAccount } = accountsStore;
  const account =
    selectedAccount?.id === accountId ? selectedAccount : accountsStore.getAccountInfo(accountId);

  useFocusEffect(
    useCallback(() => {
      let isOpen = true;
      stores.accountsStore.loadAccountDetail(accountId, () => isOpen);
      return () => {
        isOpen = false;
      };
    }, [accountId]),
  );

  const mayEdit = Boolean(account) && PermissionSvc.hasPermission(Features.accounts.edit);
  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={t('accountDetail')}
        navigationRightItem={mayEdit ? t('edit') : undefined}
        onRightClickHandler={() =>
          navigation.navigate('AccountEditScreen', { mode: 'edit', account })
        }
      />
      <DuoContentSafeAreaView>
        {account ? <AccountRows account={account} navigation={navigation} /> : <EmptyView />}
      </DuoContentSafeAreaView>
    </Page>
  );
});

interface RowsProps extends Pick<ScreenProps, 'navigation'> {
  account: Account;
}

const AccountRows = observer(function AccountRows({ account, navigation }: RowsProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { id, name, shopId, onlineFlag, acctType, vxCaption, rem } = account;
  const isOnline = ScanPayGuard.isScanPayAccount(account);
  const yesOrNo = (flag?: number) => t(flag === 1 ? 'yes' : 'no');
  const row = (title: TextKey, value?: string) => (
    <FormEditorCell title={t(title)} value={value} readOnly showSeparator />
  );
  const { main: wallet } = Features.wallet;
  const [ownTransfers, setOwnTransfers] = useState<string>();
  useEffect(() => {
    loadInBackground(() => incomeExpenseApi.findOwnTransfers().then(setOwnTransfers));
  }, []);
  const canCorrect =
    account.openingMoney !== undefined && PermissionSvc.hasPermission(Features.accounts.edit);
  return (
    <ScrollView>
      <View style={styles.group}>
        {row('name', name)}
        {row('type', acctType === CARD_KIND ? vxCaption?.acctType : vxCaption?.chanId)}
        {row('accountName', account.bankingName)}
        {row('accountNumber', account.acctNo)}
        {row('accountBalance', balanceText(account.balMoney))}
      </View>
      {isOnline ? null : (
        <View style={styles.notes}>
          <Text style={styles.note}>{t('balanceDiffers', { page: t('incomeExpenses') })}</Text>
          <Text style={styles.note}>
            {ownTransfers ? t('cashToBankUnder', { name: ownTransfers }) : t('cashToBank')}
          </Text>
          {canCorrect ? (
            <Text style={styles.note}>{t('openingDiffers', { page: t('edit') })}</Text>
          ) : ownTransfers ? (
            <Text style={styles.note}>{t('openingWasWrong', { name: ownTransfers })}</Text>
          ) : null}
        </View>
      )}
      <View style={styles.group}>
        {row('printForTicket', yesOrNo(account.printFlag))}
        {isOnline ? <OnlinePayFirst /> : row('defaultAccount', yesOrNo(account.defaultFlag))}
        {account.flag === 1 ? null : row('accountStatus', t('noUse'))}
        <FormEditorCell
          title={t('checkAccountRecord')}
          onPress={() =>
            navigation.navigate('AccountRecordScreen', { accId: id, shopId, name, onlineFlag })
          }
          showSeparator
        />
        {isOnline && PermissionSvc.hasPermission(wallet) ? (
          <FormEditorCell
            title={t('wallet')}
            onPress={() => navigation.navigate('WalletManagerScreen')}
            showSeparator
          />
        ) : null}
        {isOnline && PermissionSvc.hasPermission(Features.shop.scanPay) ? (
          <FormEditorCell
            title={t('paymentMerchants')}
            onPress={() => navigation.navigate('MerchantManageScreen')}
            showSeparator
          />
        ) : null}
        {row('remark', rem)}
      </View>
    </ScrollView>
  );
});

/** Whether online pay takes what is due on a bill, instead of the default account. */
const OnlinePayFirst = observer(function OnlinePayFirst() {
  const isFirst = stores.commonStore.systemParam.rofa_online_pay_first === '1';
  return (
    <FormSwitchCell
      title={t('onlinePayFirst')}
      value={isFirst}
      editable={PermissionSvc.hasPermission(Features.funcSetting.setting)}
      onValueChange={(value) => {
        withLoading(() => saveParameter('rofa_online_pay_first', value)).catch(showError);
      }}
    />
  );
});

function getStyles(theme: Theme) {
  return StyleSheet.create({
    group: { marginTop: 10 },
    notes: { gap: 4, marginHorizontal: 16, marginTop: 8 },
    note: texts(theme).note,
  });
}
