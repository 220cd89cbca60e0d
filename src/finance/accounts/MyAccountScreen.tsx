import { observer } from 'mobx-react-lite';
import { useEffect } from 'react';
import { StyleSheet, Text } from 'react-native';
import { FormFooter } from '../../components/form/FormFooter';
import { FormSwitchCell } from '../../components/form/FormSwitchCell';
import { RefreshableList } from '../../components/list/RefreshableList';
import { SeparatorLine } from '../../components/list/SeparatorLine';
import { useReading } from '../../components/list/useReading';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { useWhenBack } from '../../navigation/useWhenBack';
import { inShop } from '../../staff/shops/inShop';
import type { Account } from '../accountApi';
import { OnlinePayInvitation } from '../onlinePay/OnlinePayInvitation';
import { AccountRow } from './AccountRow';

/** Where the shop's money is. */
export const MyAccountScreen = observer(function MyAccountScreen({
  navigation,
}: Pick<ScreenProps, 'navigation'>) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { accountsStore } = stores;
  const { filterAccounts, onlinePayAccount, listData } = accountsStore;
  const mayEdit = PermissionSvc.hasPermission(Features.accounts.edit);
  const others = filterAccounts.filter((account) => account !== onlinePayAccount);
  const accounts = onlinePayAccount ? [onlinePayAccount, ...others] : others;

  const { read, list } = useReading(() => accountsStore.refresh());
  useWhenBack(read);
  // Nobody else wants the stopped ones.
  useEffect(
    () => () => {
      if (stores.accountsStore.flag) stores.accountsStore.showStopped(false);
    },
    [],
  );

  function onAccountDetail(account: Account) {
    accountsStore.select(account);
    navigation.navigate('AccountDetailScreen', { accountId: account.id, item: account });
  }

  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={inShop(t('moneyAccounts'))}
        navigationRightItem={mayEdit ? t('sortAction') : undefined}
        onRightClickHandler={() => navigation.navigate('AccountsSortScreen')}
      />
      <DuoContentSafeAreaView>
        <Text style={styles.tip}>{t('printAccountTip')}</Text>
        <FormSwitchCell
          title={t('showStopAccount')}
          value={accountsStore.flag}
          onValueChange={accountsStore.showStopped}
        />
        {listData ? <OnlinePayInvitation /> : null}
        <RefreshableList
          data={accounts}
          estimatedItemSize={56}
          keyExtractor={({ id }: Account) => String(id)}
          ItemSeparatorComponent={SeparatorLine}
          {...list}
          renderItem={({ item }: { item: Account }) => (
            <AccountRow account={item} onPress={() => onAccountDetail(item)} />
          )}
        />
        {mayEdit ? (
          <FormFooter
            text={t('addAccount')}
            onClick={() => navigation.navigate('AccountEditScreen', { mode: 'add' })}
          />
        ) : null}
      </DuoContentSafeAreaView>
    </Page>
  );
});

function getStyles(theme: Theme) {
  return StyleSheet.create({
    tip: { ...texts(theme).note, paddingHorizontal: 16, paddingVertical: 10 },
  });
}
