import { observer } from 'mobx-react-lite';
import { useEffect } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { AccountIconTypeForChanId } from '../../../bill/paying/accounts/AccountIconTypeForChanId';
import { ScanControlledPayingItemCell } from '../../../bill/paying/accounts/ScanControlledPayingItemCell';
import { endEditing } from '../../../components/form/endEditing';
import { FormEditorCell } from '../../../components/form/FormEditorCell';
import { FormFooter } from '../../../components/form/FormFooter';
import { type Theme, useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { texts } from '../../../components/theme/texts';
import { Generals } from '../../../core/rights/Generals';
import { stores } from '../../../core/stores';
import { t } from '../../../core/texts/i18n';
import { moneyText } from '../../../core/texts/moneyText';
import { balanceFigure } from '../../../customer/balanceFigure';
import { TargetType } from '../../../customer/TargetType';
import { BottomSheetPage } from '../../../goods/batchAdd/BottomSheetPage';
import type { ScreenProps } from '../../../navigation/ScreenProps';
import type { SupplierPayment } from '../../SupplierPayment';

interface Params {
  payment: SupplierPayment;
  /** The goods are only ordered yet. */
  isOrder?: boolean;
  /** Stores the bill with what was paid. */
  onConfirm: () => void;
}

/** From which accounts a supplier is paid as his goods come in. */
export const ScanStoragePayScreen = observer(function ScanStoragePayScreen({
  navigation,
  route,
}: ScreenProps<Params>) {
  const { payment, isOrder, onConfirm } = route.params;
  const styles = withPropsStyles(useTheme(), getStyles);
  const { accounts, totalMoney, balanceText, providerExtra } = payment;
  const note = accounts.stoppedNote ?? balanceText;
  const balance = balanceFigure(providerExtra?.balance, TargetType.supplier);
  const seesBalance = stores.commonStore.hasGeneralPermission(Generals.providerBalance);

  useEffect(() => accounts.watchStopped(), [accounts]);

  function confirm() {
    endEditing();
    navigation.goBack();
    onConfirm();
  }

  return (
    <BottomSheetPage
      title={t(isOrder ? 'scanOrderAndPay' : 'scanStoreAndPay')}
      navigation={navigation}
      button={
        <FormFooter
          text={t(isOrder ? 'scanConfirmOrder' : 'scanConfirmStorage')}
          onClick={confirm}
        />
      }
    >
      <View style={styles.head}>
        <Text style={styles.total}>{moneyText(totalMoney)}</Text>
        {note ? <Text style={styles.note}>{note}</Text> : null}
      </View>
      {seesBalance && providerExtra?.balance !== undefined ? (
        <FormEditorCell title={t(balance.title)} value={balance.value} readOnly />
      ) : null}
      {accounts.items.map((item) => (
        <ScanControlledPayingItemCell
          key={item.account.id}
          title={item.account.name}
          iconType={AccountIconTypeForChanId(item.account.chanId)}
          item={item}
          placeholder={t('inputMoney')}
          onChange={(amount) => accounts.setAmount(item.account, amount)}
          onChangeEnd={() => undefined}
          onTitlePress={() => accounts.tap(item.account.id)}
          onAmountPress={() => accounts.touch(item.account.id)}
        />
      ))}
    </BottomSheetPage>
  );
});

function getStyles(theme: Theme) {
  const text = texts(theme);
  return StyleSheet.create({
    head: { alignItems: 'center', gap: 4, paddingBottom: 12 },
    total: text.figure,
    note: { ...text.note, textAlign: 'center' },
  });
}
