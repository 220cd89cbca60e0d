import { reaction } from 'mobx';
import { observer } from 'mobx-react-lite';
import { useEffect, useRef, useState } from 'react';
import { StyleSheet, Text, TextInput, TouchableOpacity, View } from 'react-native';
import { KeyboardAwareScrollView } from 'react-native-keyboard-controller';
import { AmountField } from '../../components/form/AmountField';
import { ConfirmButton } from '../../components/form/ConfirmButton';
import { plainField } from '../../components/form/plainField';
import { NewbieTaskManager } from '../../components/guide/newbie/NewbieTaskManager';
import { NewbieTaskWrapper } from '../../components/guide/newbie/NewbieTaskWrapper';
import { AccountIcon } from '../../components/icons/AccountIcon';
import { Tick } from '../../components/icons/Tick';
import { useReading } from '../../components/list/useReading';
import { showError } from '../../components/popup/showError';
import { withLoading } from '../../components/popup/withLoading';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { EventBus } from '../../core/events/EventBus';
import { EventTypes } from '../../core/events/EventTypes';
import { minus } from '../../core/numbers/DecimalMath';
import { asSeen } from '../../core/saving/asSeen';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { moneyText } from '../../core/texts/moneyText';
import { captioned } from '../../core/texts/punctuation';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import type { ScreenProps } from '../../navigation/ScreenProps';
import type { BillFullRecord } from '../details/BillFullRecord';
import { EmptyAmountPress } from '../paying/accounts/EmptyAmountPress';
import { refundIcon } from './refundAccounts';
import { refundAnew } from './refundAnew';
import {
  type RefundFormGroup,
  type RefundFormItem,
  SalesBillRefundInfoStore,
} from './SalesBillRefundInfoStore';
import { SalesRefundHeader } from './SalesRefundHeader';
import { submitRefund } from './submitRefund';

interface Params {
  billItem: BillFullRecord;
  /** By line; without it everything comes back. */
  refundNums?: Map<number, number>;
  /** The choice of goods beneath hears what has changed of the sale. */
  onReadAnew?: (billItem: BillFullRecord) => void;
}

/** This page and the choice of goods beneath it. */
const PAGES = 2;

/** Whichever way he came. */
const REFUND_STEPS = [
  'createSalesBackBillSelSalesBill',
  'createSalesBackBillClickRefund',
  'createSalesBackBillConfirmRefund',
] as const;

/** The second page of a refund: how the money goes back. */
export const SalesBillRefundInfoScreen = observer(function SalesBillRefundInfoScreen({
  navigation,
  route,
}: ScreenProps<Params>) {
  const { billItem, refundNums, onReadAnew } = route.params;
  const styles = withPropsStyles(useTheme(), getStyles);
  const [store, setStore] = useState(() => new SalesBillRefundInfoStore(billItem, refundNums));
  const close = () => navigation.pop(PAGES);

  // Without the rule nothing would go back to the customer's purse.
  const { unread } = useReading(() => store.loadStoredGiftDeductionRule(), {
    subject: store,
  });

  useEffect(
    () =>
      reaction(
        () => stores.commonStore.scanPayClosed,
        () => store.accounts.handleClosedScanPay(),
      ),
    [store],
  );

  useEffect(() => {
    stores.accountsStore.getAvailableAccountsSync();
    return store.accounts.watchStopped();
  }, [store]);

  async function submit() {
    try {
      const isDone = await asSeen(
        () => submitRefund(store),
        async () => {
          const { now, parts } = await withLoading(() => refundAnew(store));
          onReadAnew?.(now.billItem);
          EventBus.emit(EventTypes.SYNC_SALE, { id: billItem.main.id });
          if (now.totalNum) setStore(now);
          else close();
          return parts;
        },
      );
      if (!isDone) return;
      close();
      NewbieTaskManager.shared().report(...REFUND_STEPS);
    } catch (error) {
      showError(error);
    }
  }

  const header = <SalesRefundHeader title={t('refundPayment')} onClose={close} />;
  if (unread) {
    return (
      <DuoContentSafeAreaView>
        {header}
        {unread}
      </DuoContentSafeAreaView>
    );
  }
  return (
    <DuoContentSafeAreaView>
      {header}
      <KeyboardAwareScrollView style={styles.form} keyboardShouldPersistTaps="handled">
        <Text style={styles.summary}>
          {`${t('piecesComingBack')} `}
          <Text style={styles.highlight}>{store.totalNum}</Text>
          {`    ${t('retRefundAmount')} `}
          <Text style={styles.highlight}>{moneyText(store.totalMoney)}</Text>
        </Text>
        {store.payableMoney < store.totalMoney ? (
          <Text style={styles.hint}>
            {t('unpaidIsCancelled', {
              money: moneyText(minus(store.totalMoney, store.payableMoney)),
            })}
          </Text>
        ) : null}
        {store.voucherMoney ? (
          <Text style={styles.hint}>
            {t('voucherStays', { money: moneyText(store.voucherMoney) })}
          </Text>
        ) : null}
        {store.keptNote ? <Text style={styles.hint}>{store.keptNote}</Text> : null}
        {store.visibleGroups.map((group) => (
          <View key={group.key} style={styles.group}>
            {group.title ? <Text style={styles.groupTitle}>{group.title}</Text> : null}
            {group.items.map((row, index) => (
              <NewbieTaskWrapper
                key={row.key}
                taskStepKey={
                  group.key === 'refundAccount' && !index
                    ? 'createSalesBackBillClickRefundFillAmount'
                    : undefined
                }
                isAbove
              >
                <FormRow group={group} row={row} store={store} />
              </NewbieTaskWrapper>
            ))}
          </View>
        ))}
      </KeyboardAwareScrollView>
      <View style={styles.footer}>
        <View style={styles.sums}>
          <Text style={styles.total}>
            {captioned(t('moneyGoingBack'))}
            <Text style={styles.money}>{moneyText(store.actualRefundMoney)}</Text>
          </Text>
          {store.returnToOriginal ? (
            <Text style={styles.note}>{store.waysBackTexts.join('\n')}</Text>
          ) : null}
          {/* What comes and goes with a tap on an account stands where it moves none of them. */}
          {store.moneyToSend ? (
            <Text style={styles.note}>
              {t('sendMoneyBack', { money: moneyText(store.moneyToSend) })}
            </Text>
          ) : null}
          {store.stoppedNote ? (
            <Text style={[styles.note, styles.warning]}>{store.stoppedNote}</Text>
          ) : null}
        </View>
        <NewbieTaskWrapper taskStepKey="createSalesBackBillConfirmRefund" isAbove autoDone={false}>
          <ConfirmButton title={t('confirmRefund')} style={styles.submit} onPress={submit} />
        </NewbieTaskWrapper>
      </View>
    </DuoContentSafeAreaView>
  );
});

interface RowProps {
  group: RefundFormGroup;
  row: RefundFormItem;
  store: SalesBillRefundInfoStore;
}

const FormRow = observer(function FormRow({ group, row, store }: RowProps) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const { account } = row;
  const field = useRef<TextInput>(null);
  const isOff = store.isScanPayItemDisabled(row) || store.scanRefundLocked;

  if (typeof row.value === 'boolean') {
    const isChoice = group.key === 'refundMethod';
    return (
      <TouchableOpacity
        style={[styles.row, isOff && styles.off]}
        accessibilityRole={isChoice ? 'radio' : 'checkbox'}
        aria-checked={row.value}
        onPress={() => store.onToggle(group.key, row.key)}
      >
        <Text style={styles.label}>{row.title}</Text>
        <Tick isOn={row.value} />
      </TouchableOpacity>
    );
  }

  return (
    <View style={[styles.row, isOff && styles.off]}>
      <TouchableOpacity
        style={styles.account}
        accessibilityRole={account ? 'button' : undefined}
        disabled={!account}
        onPress={() => store.onAccountTapped(row.key)}
      >
        {account ? <AccountIcon iconType={refundIcon(account.chanId)} /> : null}
        <Text style={styles.label}>{row.title}</Text>
      </TouchableOpacity>
      <View style={styles.value}>
        {account ? (
          <AmountField
            ref={field}
            title={row.title}
            style={styles.input}
            value={row.value}
            placeholder="0"
            editable={!isOff}
            canBeNegative={false}
            check={(amount) => store.checkAmount(row.key, amount)}
            onChange={(amount) => store.typeAmount(row.key, amount)}
          />
        ) : (
          <TextInput
            style={styles.input}
            accessibilityLabel={row.title}
            value={row.value}
            editable={!isOff}
            secureTextEntry={row.key === 'securityCode'}
            placeholder={t(row.key === 'securityCode' ? 'inputSecurityCode' : 'inputRemark')}
            placeholderTextColor={colors.qk_quaternaryInfoColor}
            onChangeText={(text) => store.setText(group.key, text)}
          />
        )}
        {account && !Number(row.value) && !isOff ? (
          <EmptyAmountPress field={field} onPress={() => store.tapAmount(row.key)} />
        ) : null}
      </View>
    </View>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    form: { flex: 1 },
    summary: { ...text.body, paddingHorizontal: 20, paddingVertical: 13 },
    highlight: { color: colors.qk_primaryInfoColor, fontWeight: '700' },
    hint: { ...text.note, paddingHorizontal: 20, paddingBottom: 12 },
    warning: { color: colors.qk_redColor },
    group: { marginBottom: 10, backgroundColor: colors.qk_secondaryBackgroundColor },
    groupTitle: { ...text.label, fontWeight: '600', paddingHorizontal: 20, paddingVertical: 12 },
    row: {
      minHeight: 46,
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'space-between',
      gap: 12,
      paddingHorizontal: 20,
      borderTopWidth: StyleSheet.hairlineWidth,
      borderTopColor: colors.qk_primarySeparatorColor,
    },
    off: { opacity: 0.4 },
    account: { flex: 1, minHeight: 46, flexDirection: 'row', alignItems: 'center', gap: 10 },
    label: { ...text.value, flexShrink: 1 },
    // Browsers give a field room for twenty letters, whatever its neighbour needs.
    value: { flex: 1, minWidth: 0, height: 44 },
    input: { ...text.value, ...plainField, flex: 1, textAlign: 'right' },
    footer: {
      minHeight: 56,
      flexDirection: 'row',
      alignItems: 'center',
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    sums: { flex: 1, paddingVertical: 6, paddingHorizontal: 20 },
    total: text.value,
    note: text.note,
    money: text.amount,
    submit: { minWidth: 120, marginRight: 16, paddingHorizontal: 16 },
  });
}
