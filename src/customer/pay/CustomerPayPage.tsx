import { reaction } from 'mobx';
import { observer } from 'mobx-react-lite';
import { type ReactNode, useCallback, useEffect, useRef, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { BusinessDayRow } from '../../bill/editorPage/BusinessDayRow';
import { OperatorRow } from '../../bill/editorPage/OperatorRow';
import { AccountIconTypeForChanId } from '../../bill/paying/accounts/AccountIconTypeForChanId';
import { OtherPayWays } from '../../bill/paying/accounts/OtherPayWays';
import { ScanControlledPayingItemCell } from '../../bill/paying/accounts/ScanControlledPayingItemCell';
import { MeantPress } from '../../bill/paying/MeantPress';
import { ScanPayGuard } from '../../bill/payment/ScanPayGuard';
import { ConfirmButton } from '../../components/form/ConfirmButton';
import { CustomKeyboardToolbar } from '../../components/form/CustomKeyboardToolbar';
import { endEditing } from '../../components/form/endEditing';
import { FormEditorCell } from '../../components/form/FormEditorCell';
import { FormScroll } from '../../components/form/FormScroll';
import { RemarkView } from '../../components/form/RemarkView';
import { NewbieTaskWrapper } from '../../components/guide/newbie/NewbieTaskWrapper';
import { useReading } from '../../components/list/useReading';
import { isDateMeant } from '../../components/popup/isDateMeant';
import { showError } from '../../components/popup/showError';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { shopNow } from '../../core/numbers/DateUtl';
import { RoleParamKeys } from '../../core/parameters/RoleParamKeys';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { moneyText } from '../../core/texts/moneyText';
import { counted } from '../../core/texts/punctuation';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import { useUnsavedWork } from '../../duo/useUnsavedWork';
import type { ScreenProps } from '../../navigation/ScreenProps';
import type { CustomerItem } from '../CustomerItem';
import { nameWithNumber } from '../nameWithNumber';
import type { CustomerPayStore } from './CustomerPayStore';
import { partyBalance } from './partyBalance';
import { UnpaidOrders } from './UnpaidOrders';

interface Props extends ScreenProps {
  store: CustomerPayStore;
  title: string;
  /** Opens the list of what was paid so far. */
  onHistory?: () => void;
  /** Asks at once whose money it is. */
  asksForParty?: boolean;
  /** Between the accounts and the rest: what only this kind of payment has. */
  children?: ReactNode;
  /** Starts what follows the amounts, once these are loaded. */
  onLoaded?: () => (() => void)[];
  onConfirm: () => Promise<void>;
}

/** The form of every payment between the shop and somebody. */
export const CustomerPayPage = observer(function CustomerPayPage(props: Props) {
  const { navigation, route, store, title, children, onHistory, onConfirm } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  const latest = useRef(props);
  latest.current = props;
  const isSaving = useRef(false);
  const [press] = useState(
    () => new MeantPress(() => (store.accounts.filled.length ? store.submitBtnTitle : '')),
  );
  const leave = useUnsavedWork({ navigation, route, hasChanges: () => store.isTouched });
  const isSupplier = store.kind === 'pay';
  const isPartyFixed = store.isEdit || store.isForBill;
  // What is typed over a bill that is still loading would be lost.
  const { isReading, unread } = useReading(() => store.load());
  const isReady = !isReading && (!unread || store.isLoaded);
  const isFilled = isReady || (isReading && !store.isEdit);

  const chooseParty = useCallback(() => {
    navigation.navigate('CustomerSelection', {
      type: isSupplier ? 'provider' : 'customer',
      emptyHidden: true,
      itemSelectedHandler(item?: CustomerItem) {
        if (!item) return;
        store.setParty({ id: item.id, name: item.name, mobile: item.mobile });
        store.meetParty().catch(showError);
      },
    });
  }, [navigation, store, isSupplier]);

  useEffect(() => {
    if (latest.current.asksForParty && !store.isEdit && !store.party) chooseParty();
  }, [store, chooseParty]);

  useEffect(() => {
    if (!isReady) return;
    const stops = latest.current.onLoaded?.() ?? [];
    return () => {
      for (const stop of stops) stop();
    };
  }, [isReady]);

  useEffect(() => store.accounts.watchStopped(), [store]);

  useEffect(() => {
    if (isSupplier) return;
    const follow = () => navigation.isFocused() && store.accounts.handleClosedScanPay();
    const refresh = () => {
      ScanPayGuard.refreshScanPayStatus().then((isKnown) => isKnown && follow());
    };
    const stopWatching = reaction(() => stores.commonStore.scanPayClosed, follow);
    const stopFocus = navigation.addListener('focus', refresh);
    refresh();
    return () => {
      stopWatching();
      stopFocus();
    };
  }, [navigation, store, isSupplier]);

  async function confirm() {
    if (isSaving.current) return;
    isSaving.current = true;
    try {
      await endEditing();
      await store.settled();
      if (press.isOutdated()) return;
      const renewDate = () => store.setProDate(shopNow());
      if (store.isEdit || store.isInAdvance || (await isDateMeant(store, store.proDate, renewDate)))
        await onConfirm();
    } finally {
      isSaving.current = false;
    }
  }

  /** The order's page comes after it: there is what is left to pay, and the paper that says so. */
  function payForOrder(orderId: number) {
    const payways = store.handOver();
    navigation.replace('OrderDetailsScreen', { key: orderId });
    navigation.navigate('OrderDepositScreen', { orderId, payways });
  }

  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={title}
        navigationRightItem={onHistory && t('payRecords')}
        onRightClickHandler={onHistory}
        onLeftClickHandler={leave}
        enableBackToHome="ask"
      />
      {isFilled ? (
        <DuoContentSafeAreaView>
          <FormScroll>
            <View style={styles.group}>
              <FormEditorCell
                title={t(isSupplier ? 'provider' : 'customer')}
                value={store.party && nameWithNumber(store.party)}
                placeholder={t('pleaseSelect')}
                required
                readOnly={isPartyFixed}
                onPress={isPartyFixed ? undefined : chooseParty}
                showSeparator
              />
              <FormEditorCell title={t('balance')} value={partyBalance(store)} readOnly />
            </View>
            {store.kind === 'receipt' && !isPartyFixed ? (
              <UnpaidOrders figures={store.balanceInfo} onSelect={payForOrder} />
            ) : null}
            {store.isInAdvance ? children : null}
            <Accounts store={store} />
            {store.isInAdvance ? null : children}
            {store.isForBill ? null : <Circumstances store={store} navigation={navigation} />}
          </FormScroll>
          <ConfirmBar store={store} isReady={isReady} onPressIn={press.begin} onConfirm={confirm} />
          <CustomKeyboardToolbar />
        </DuoContentSafeAreaView>
      ) : (
        unread
      )}
    </Page>
  );
});

const Accounts = observer(function Accounts({ store }: { store: CustomerPayStore }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View style={styles.group}>
      {store.shownAccounts.map((item) => {
        const { account } = item;
        const isMarked = store.isInAdvance && account.defaultFlag === 1;
        return (
          <ScanControlledPayingItemCell
            key={account.id}
            title={isMarked ? account.name + counted(t('default').toLowerCase()) : account.name}
            iconType={AccountIconTypeForChanId(account.chanId)}
            item={item}
            placeholder={t('inputMoney')}
            scanPayAccount={store.kind !== 'pay' && ScanPayGuard.isScanPayAccount(account)}
            onChange={(amount) => store.setAmount(amount, account)}
            onChangeEnd={() => undefined}
            onTitlePress={() => store.moveMoney(account)}
            onAmountPress={() => store.tapAmount(account)}
          />
        );
      })}
      <OtherPayWays accounts={store.accounts} />
    </View>
  );
});

interface CircumstancesProps extends Pick<ScreenProps, 'navigation'> {
  store: CustomerPayStore;
}

/** Who, when and why. */
const Circumstances = observer(function Circumstances({ store, navigation }: CircumstancesProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { roleParams } = stores.commonStore;
  const isDateFixed = roleParams[RoleParamKeys.PERMIT_MODIFYING_BILL_PRO_DATE] === '0';
  return (
    <View style={styles.group}>
      <OperatorRow
        navigation={navigation}
        name={store.staff?.name}
        isPayment={!store.isInAdvance}
        onSelect={(staff) => store.setStaff(staff)}
      />
      {store.isInAdvance ? null : (
        <BusinessDayRow
          date={store.proDate}
          isFixed={isDateFixed}
          onSelect={(day) => store.setProDate(day)}
        />
      )}
      <RemarkView value={store.rem} onChangeText={(text) => store.setRem(text)} />
    </View>
  );
});

interface ConfirmProps {
  store: CustomerPayStore;
  isReady: boolean;
  onPressIn: () => void;
  onConfirm: () => void;
}

const ConfirmBar = observer(function ConfirmBar(props: ConfirmProps) {
  const { store, isReady, onPressIn, onConfirm } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  const { bottom } = useSafeAreaInsets();
  const { accounts, refusal } = store;
  const note = accounts.unplaced
    ? t('moneyToPlace', { money: moneyText(accounts.unplaced) })
    : refusal;
  return (
    <View style={[styles.bar, { paddingBottom: 12 + bottom }]}>
      {note ? <Text style={styles.note}>{note}</Text> : null}
      <NewbieTaskWrapper
        taskStepKey={store.kind === 'recharge' ? 'createRechargeBillPay' : undefined}
        isAbove
        autoDone={false}
      >
        <ConfirmButton
          text={store.submitBtnTitle}
          disabled={!isReady || Boolean(refusal)}
          onPressIn={onPressIn}
          onClick={onConfirm}
        />
      </NewbieTaskWrapper>
    </View>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  return StyleSheet.create({
    group: { marginTop: 10 },
    bar: { paddingHorizontal: 16, paddingTop: 12 },
    note: {
      ...texts(theme).note,
      marginBottom: 8,
      textAlign: 'center',
      color: colors.qk_orangeColor,
    },
  });
}
