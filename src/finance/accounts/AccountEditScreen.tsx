import { observer } from 'mobx-react-lite';
import { useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { CustomKeyboardToolbar } from '../../components/form/CustomKeyboardToolbar';
import { FormEditorCell } from '../../components/form/FormEditorCell';
import { FormScroll } from '../../components/form/FormScroll';
import { FormSwitchCell } from '../../components/form/FormSwitchCell';
import { RemarkView } from '../../components/form/RemarkView';
import { ActionSheet } from '../../components/popup/ActionSheet';
import { AppAlert } from '../../components/popup/AppAlert';
import { asyncConfirmAlert } from '../../components/popup/asyncConfirmAlert';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { withLoading } from '../../components/popup/withLoading';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import { useUnsavedWork } from '../../duo/useUnsavedWork';
import type { ScreenProps } from '../../navigation/ScreenProps';
import type { Account } from '../accountApi';
import { AccountEditStore } from './AccountEditStore';
import { ACCOUNT_KINDS, isFilledByHand } from './accountKinds';
import { balanceText } from './balanceText';

interface Params {
  mode?: 'add' | 'edit';
  /** The one that is changed. */
  account?: Account;
}

/** Adds an account or changes one. */
export const AccountEditScreen = observer(function AccountEditScreen({
  navigation,
  route,
}: ScreenProps<Params | undefined>) {
  const [store] = useState(() => new AccountEditStore(route.params?.account));
  const leave = useUnsavedWork({ navigation, route, hasChanges: () => store.hasChanges });
  const isBusy = useRef(false);
  const { form, account, isAdd } = store;
  const isByHand = !account || isFilledByHand(account);
  // One that fills itself can't be stopped: its money would come nevertheless.
  const canBeSwitched = !isAdd && (isByHand || !store.isInUse);
  const kind = ACCOUNT_KINDS.find(
    ({ acctType, chanId }) => acctType === form.acctType && chanId === form.chanId,
  );

  async function work(doIt: () => Promise<unknown>) {
    if (isBusy.current) return;
    isBusy.current = true;
    try {
      await withLoading(doIt);
    } catch (error) {
      showError(error);
    } finally {
      isBusy.current = false;
    }
  }

  function onAccountSaveClick() {
    if (!store.isComplete) return AppAlert.alert(t('checkAllInput'));
    return work(async () => {
      await store.saveAccount();
      Toast.success(t('saveSuccess'));
      if (navigation.isFocused()) navigation.goBack();
    });
  }

  /** Says so too where the mark of the default account went on to another one. */
  const switchAtOnce = (message: string, change: () => Promise<string | undefined>) =>
    work(async () => {
      const name = await change();
      Toast.success(name ? t('defaultAccountNow', { name }) : message);
    });

  const setAsDefaultAccount = (isDefault: boolean) =>
    isAdd
      ? store.setAsDefaultAccount(isDefault)
      : switchAtOnce(t('operateSuccess'), () => store.setAsDefaultAccount(isDefault));

  async function switchUseEnable(isInUse: boolean) {
    if (!isInUse && store.asksBeforeStop) {
      const isSure = await asyncConfirmAlert({ message: t('isStopAccount'), showCancelBtn: true });
      if (!isSure) return;
    }
    const message = t(isInUse ? 'openSuccess' : 'stopSuccess');
    switchAtOnce(message, () => store.switchUseEnable(isInUse));
  }

  function onChooseAccountTypeClick() {
    const options = ACCOUNT_KINDS.map(({ title }) => t(title));
    ActionSheet.showActionSheetWithOptions(
      { title: t('accountType'), options, cancelText: t('cancel') },
      (index) => {
        const { acctType, chanId } = ACCOUNT_KINDS[index];
        store.change({ acctType, chanId });
      },
    );
  }

  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={t(isAdd ? 'accountAdd' : 'accountEdit')}
        navigationRightItem={t('save')}
        onRightClickHandler={onAccountSaveClick}
        onLeftClickHandler={leave}
        enableBackToHome="ask"
        shouldCheckKeyboardFocus
      />
      <DuoContentSafeAreaView>
        <FormScroll>
          <View style={styles.group}>
            <FormEditorCell
              required
              title={t('name')}
              placeholder={t('inputName')}
              value={form.name}
              maxLength={40}
              onValueChange={(name) => store.change({ name })}
              showSeparator
            />
            <FormEditorCell
              required
              title={t('type')}
              placeholder={t('pleaseSelect')}
              value={kind ? t(kind.title) : account?.vxCaption?.chanId}
              readOnly={!isByHand}
              onPress={isByHand ? onChooseAccountTypeClick : undefined}
              showSeparator
            />
            <FormEditorCell
              title={t('accountName')}
              placeholder={t('inputAccountPeople')}
              value={form.bankingName}
              maxLength={40}
              onValueChange={(bankingName) => store.change({ bankingName })}
              showSeparator
            />
            <FormEditorCell
              title={t('accountNumber')}
              placeholder={t('inputAccountNumber')}
              value={form.acctNo}
              maxLength={40}
              onValueChange={(acctNo) => store.change({ acctNo })}
              showSeparator
            />
            {store.hasOpening ? (
              <FormEditorCell
                title={t('accountOpeningBalance')}
                placeholder={t('inputMoney')}
                type="num"
                needRound
                isMoney
                value={form.balMoney || ''}
                onValueChange={(text) => store.change({ balMoney: Number(text) || 0 })}
              />
            ) : (
              <FormEditorCell
                title={t('accountBalance')}
                value={balanceText(account?.balMoney)}
                readOnly
              />
            )}
          </View>
          <View style={styles.group}>
            <FormSwitchCell
              title={t('printForTicket')}
              value={form.printFlag === 1}
              onValueChange={(isPrinted) => store.change({ printFlag: Number(isPrinted) })}
            />
            {isByHand ? (
              <FormSwitchCell
                title={t('defaultAccount')}
                value={store.isDefault}
                onValueChange={setAsDefaultAccount}
              />
            ) : null}
            {canBeSwitched ? (
              <FormSwitchCell
                title={t('isInUse')}
                value={store.isInUse}
                onValueChange={switchUseEnable}
              />
            ) : null}
          </View>
          <View style={styles.group}>
            <RemarkView value={form.rem} onChangeText={(rem) => store.change({ rem })} />
          </View>
        </FormScroll>
        <CustomKeyboardToolbar />
      </DuoContentSafeAreaView>
    </Page>
  );
});

const styles = StyleSheet.create({
  group: { marginTop: 10 },
});
