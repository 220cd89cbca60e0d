import { observer } from 'mobx-react-lite';
import { useEffect, useRef, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { AccountIconTypeForChanId } from '../../bill/paying/accounts/AccountIconTypeForChanId';
import { OtherPayWays } from '../../bill/paying/accounts/OtherPayWays';
import { ScanControlledPayingItemCell } from '../../bill/paying/accounts/ScanControlledPayingItemCell';
import { MeantPress } from '../../bill/paying/MeantPress';
import { MoneyCell } from '../../bill/paying/MoneyCell';
import { ConfirmButton } from '../../components/form/ConfirmButton';
import { CustomKeyboardToolbar } from '../../components/form/CustomKeyboardToolbar';
import { endEditing } from '../../components/form/endEditing';
import { FormEditorCell } from '../../components/form/FormEditorCell';
import { FormScroll } from '../../components/form/FormScroll';
import { isDateMeant } from '../../components/popup/isDateMeant';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import { moneyText } from '../../core/texts/moneyText';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import { useUnsavedWork } from '../../duo/useUnsavedWork';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { ChainBillPayingStore, type ChainPayParams } from './ChainBillPayingStore';
import { explainRefusal, leaveStockIn } from './leaveStockIn';

/** From which accounts a distribution bill is paid, or where its money comes back. */
export const ChainBillPayingScreen = observer(function ChainBillPayingScreen({
  navigation,
  route,
}: ScreenProps<ChainPayParams>) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { bottom } = useSafeAreaInsets();
  const [store] = useState(() => new ChainBillPayingStore(route.params));
  const [press] = useState(() => new MeantPress(() => store.confirmButtonTitle));
  const isSaving = useRef(false);
  const { accounts, isReturn } = store;
  const { paidMoney } = store.params.chainBillInfo;
  const hasChanges = () => accounts.hasEntries && !store.isOver;
  const leave = useUnsavedWork({ navigation, route, hasChanges });

  useEffect(() => accounts.watchStopped(), [accounts]);

  async function confirm() {
    await endEditing();
    if (isSaving.current || press.isOutdated()) return;
    isSaving.current = true;
    try {
      const isChanged = Boolean(store.params.chainBillInfo.former);
      if (!isChanged && !(await isDateMeant(store, store.proDate, store.renewDate))) return;
      leaveStockIn(navigation, store, await store.save(), isChanged);
    } catch (error) {
      explainRefusal(error, navigation, store.end);
    } finally {
      isSaving.current = false;
    }
  }

  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={t(isReturn ? 'purchaseReturn' : 'purchasePayment')}
        navigationRightItem={t(isReturn ? 'noPay' : 'payOutLater')}
        onRightClickHandler={() => accounts.payNothing()}
        onLeftClickHandler={leave}
      />
      <DuoContentSafeAreaView>
        <FormScroll>
          <FormEditorCell
            title={t(isReturn ? 'dueMoney' : 'payableMoney')}
            value={moneyText(store.totalMoney)}
            readOnly
          />
          {store.prepaid ? (
            <FormEditorCell title={t('paidByDeposit')} value={moneyText(store.prepaid)} readOnly />
          ) : null}
          {store.paidBefore ? (
            <FormEditorCell
              title={t('paidBefore')}
              value={moneyText(Math.abs(store.paidBefore))}
              readOnly
            />
          ) : null}
          {paidMoney ? (
            <Text style={styles.paid}>
              {t('scanPaidBySupplier', { money: moneyText(Math.abs(paidMoney)) })}
            </Text>
          ) : null}
          <View style={styles.group}>
            {store.payAccounts.map((item) => (
              <ScanControlledPayingItemCell
                key={item.account.id}
                title={item.account.name}
                iconType={AccountIconTypeForChanId(item.account.chanId)}
                item={item}
                placeholder={t('hintInputAmount')}
                onChange={(amount) => accounts.setAmount(item.account, amount)}
                onChangeEnd={() => undefined}
                onTitlePress={() => store.payAllOn(item)}
                onAmountPress={() => accounts.touch(item.account.id)}
              />
            ))}
            <OtherPayWays accounts={accounts} />
          </View>
          <View style={styles.group}>
            <MoneyCell
              title={t('eraseMoney')}
              value={store.favorMoney}
              check={store.checkFavorMoney}
              onChange={store.setFavorMoney}
            />
            <MoneyCell
              title={t('otherCost')}
              value={store.otherCost}
              onChange={store.setOtherCost}
            />
          </View>
        </FormScroll>
        <View style={{ paddingBottom: bottom + 10 }}>
          <ConfirmButton
            style={styles.confirm}
            text={store.confirmButtonTitle}
            onPressIn={press.begin}
            onPress={confirm}
          />
        </View>
      </DuoContentSafeAreaView>
      <CustomKeyboardToolbar />
    </Page>
  );
});

function getStyles(theme: Theme) {
  return StyleSheet.create({
    group: { marginTop: 10 },
    paid: { ...texts(theme).note, paddingHorizontal: 16, paddingTop: 10 },
    confirm: { height: 44, marginHorizontal: 20, marginTop: 10 },
  });
}
