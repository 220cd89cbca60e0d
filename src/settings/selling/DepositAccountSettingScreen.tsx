import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { StyleSheet, Text } from 'react-native';
import { ListViewTextArrowCell } from '../../components/form/ListViewTextArrowCell';
import { SeparatorLine } from '../../components/list/SeparatorLine';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import type { Account } from '../../finance/accountApi';
import { isFilledByHand } from '../../finance/accounts/accountKinds';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { ParameterStore } from '../ParameterStore';
import { SettingPage } from '../SettingPage';
import { saveSetting } from '../saveSetting';

const CODE = 'order_deposit_account';

/** The account that the till proposes for the deposit of an order. */
export const DepositAccountSettingScreen = observer(function DepositAccountSettingScreen(
  props: ScreenProps,
) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const [store] = useState(() => new ParameterStore([CODE]));
  const { availableAccounts } = stores.accountsStore;
  const account = availableAccounts
    .filter(isFilledByHand)
    .find(({ id }) => String(id) === store.value(CODE));
  const choose = (id: number | string) => saveSetting(() => store.save({ [CODE]: id }));

  return (
    <SettingPage title={t('depositAccountSetting')} source={store}>
      {() => (
        <>
          <ListViewTextArrowCell
            title={t('depositAccountSetting')}
            value={account?.name ?? t('usualAccount')}
            tapHandler={() =>
              props.navigation.navigate('AccountChooseScreen', {
                isByHand: true,
                selectedHandler: ({ id }: Account) => choose(id),
              })
            }
          />
          {account ? (
            <>
              <SeparatorLine />
              <ListViewTextArrowCell
                arrowHidden
                title={t('useUsualAccount')}
                tapHandler={() => choose('')}
              />
            </>
          ) : null}
          <Text style={styles.note}>{t('depositAccountNote')}</Text>
        </>
      )}
    </SettingPage>
  );
});

function getStyles(theme: Theme) {
  return StyleSheet.create({
    note: { ...texts(theme).note, paddingHorizontal: 16, paddingVertical: 10 },
  });
}
