import { observer } from 'mobx-react-lite';
import { useRef } from 'react';
import { ScrollView, StyleSheet, Text, type TextInput, View } from 'react-native';
import { keepFocus } from '../../../components/form/keepFocus';
import { Touchable } from '../../../components/form/Touchable';
import { NewbieTaskManager } from '../../../components/guide/newbie/NewbieTaskManager';
import { NewbieTaskWrapper } from '../../../components/guide/newbie/NewbieTaskWrapper';
import { AccountIconType } from '../../../components/icons/AccountIcons';
import { type Theme, useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { texts } from '../../../components/theme/texts';
import { stores } from '../../../core/stores';
import { t } from '../../../core/texts/i18n';
import { moneyText } from '../../../core/texts/moneyText';
import { bracketed } from '../../../core/texts/punctuation';
import { BillCustomPayModelType } from '../../BillCustomPayModelType';
import { PayModeUtl } from '../../payment/PayModeUtl';
import type { CustomPayModel, PayItem } from '../../payment/payItems';
import { ScanPayGuard } from '../../payment/ScanPayGuard';
import { AccountIconTypeForChanId } from '../accounts/AccountIconTypeForChanId';
import type { BillPayingScreenStore } from '../BillPayingScreenStore';
import { giveChange } from '../change/giveChange';
import { Locked } from '../PayBar';
import { NumberKeyboard } from './NumberKeyboard';
import { PadField } from './PadField';
import type { PayEntry } from './PayEntry';
import { PaymentCell } from './PaymentCell';
import { payKeyText } from './payKeyText';

interface Props {
  page: BillPayingScreenStore;
  entry: PayEntry;
  onConfirm: () => void;
  /** Pays the bill as it stands, with so much change for the customer. */
  onPay: (change: number) => void;
}

/** What is still missing stands where somebody types it. */
function openTitle({ payingStore, change }: BillPayingScreenStore) {
  if (change) return `${t('changeToGive')} ${moneyText(change)}`;
  return payingStore.owe > payingStore.openRest ? payingStore.openText : t('hintInputAmount');
}

/** Where the money goes, and how much of it. */
export const SalePayEditView = observer(function SalePayEditView(props: Props) {
  const { page, entry, onConfirm, onPay } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  const field = useRef<TextInput>(null);
  const { cash } = entry;
  const typedModels = page.customPayModels.filter(({ payMode }) =>
    PayModeUtl.isCustomAmount(payMode),
  );
  const step = NewbieTaskManager.shared().dueOf(
    'createSalesBillSelPayMethod',
    'createSalesBillInputPayAmount',
  );

  function choose(payment: PayItem | CustomPayModel) {
    entry.choose(payment);
    field.current?.focus();
  }

  return (
    <ScrollView style={styles.column} keyboardShouldPersistTaps="always" {...keepFocus}>
      <Locked page={page}>
        <View style={styles.grid}>
          {page.bill.accounts.items.map((item, index) => (
            <AccountCell
              key={item.account.id}
              item={item}
              isCurrent={entry.isCurrent(item)}
              isFirst={!index}
              onChoose={choose}
            />
          ))}
          {typedModels.map((model) => (
            <PaymentCell
              key={model.type}
              iconType={
                model.type === BillCustomPayModelType.storedGiftPay
                  ? AccountIconType.StoredBonus
                  : AccountIconType.Stored
              }
              title={model.title}
              isCurrent={entry.isCurrent(model)}
              onPress={() => choose(model)}
            />
          ))}
        </View>
        <NewbieTaskWrapper
          style={styles.amount}
          taskStepKey={step === 'createSalesBillInputPayAmount' ? step : undefined}
          isAbove
          autoDone={false}
        >
          <Text style={styles.title}>{entry.title}</Text>
          {cash && !page.bill.isReturn ? (
            <Touchable
              style={styles.giveChange}
              accessibilityRole="button"
              onPress={() => giveChange(page, cash, onPay)}
            >
              <Text style={styles.change}>{t('giveChange')}</Text>
            </Touchable>
          ) : null}
          <PadField
            ref={field}
            title={entry.title}
            text={entry.text}
            isNew={entry.isNew}
            isWhole={!stores.commonStore.priceScale}
            autoFocus
            onChangeText={(text, replacesAll) => entry.change(text, replacesAll)}
            onSubmitEditing={onConfirm}
          />
        </NewbieTaskWrapper>
        <View style={styles.keyboard}>
          <NumberKeyboard
            title={openTitle(page)}
            confirmText={payKeyText(page)}
            error={entry.error}
            refusals={entry.refusals}
            disabledKeys={['-']}
            onKey={(key) => entry.press(key)}
            onDelete={() => entry.erase()}
            onClear={() => entry.clear()}
            onConfirm={onConfirm}
          />
        </View>
      </Locked>
    </ScrollView>
  );
});

interface CellProps {
  item: PayItem;
  isCurrent: boolean;
  isFirst: boolean;
  onChoose: (item: PayItem) => void;
}

const AccountCell = observer(function AccountCell(props: CellProps) {
  const { item, isCurrent, isFirst, onChoose } = props;
  const { account } = item;
  const isClosed = stores.commonStore.scanPayClosed && ScanPayGuard.isScanPayAccount(account);
  return (
    <PaymentCell
      iconType={AccountIconTypeForChanId(account.chanId)}
      title={isClosed ? account.name + bracketed(t('accountUnavailable')) : account.name}
      isCurrent={isCurrent}
      isClosed={isClosed}
      taskStepKey={isFirst ? 'createSalesBillSelPayMethod' : undefined}
      onPress={() => onChoose(item)}
    />
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    column: { flexGrow: 1, backgroundColor: colors.qk_secondaryBackgroundColor },
    grid: { flexDirection: 'row', flexWrap: 'wrap', padding: 8 },
    amount: { height: 60, flexDirection: 'row', alignItems: 'center', paddingHorizontal: 20 },
    title: { ...text.value, flexShrink: 0, color: colors.qk_tertiaryInfoColor },
    giveChange: {
      flexShrink: 0,
      minWidth: 48,
      height: '100%',
      paddingHorizontal: 10,
      alignItems: 'center',
      justifyContent: 'center',
    },
    change: { ...text.note, color: colors.qk_primaryColor },
    keyboard: { alignItems: 'center', paddingBottom: 16 },
  });
}
