import { observer } from 'mobx-react-lite';
import { useRef } from 'react';
import { Text, type TextInput, TouchableOpacity, View } from 'react-native';
import { AmountField } from '../../../components/form/AmountField';
import { AccountIcon } from '../../../components/icons/AccountIcon';
import { AccountIconType } from '../../../components/icons/AccountIcons';
import { useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { t } from '../../../core/texts/i18n';
import { moneyText } from '../../../core/texts/moneyText';
import { BillCustomPayModelType } from '../../BillCustomPayModelType';
import { PayModeUtl } from '../../payment/PayModeUtl';
import type { CustomPayModel } from '../../payment/payItems';
import type { SaleEditorStore } from '../../sale/SaleEditorStore';
import { EmptyAmountPress } from '../accounts/EmptyAmountPress';
import { payingRowStyles } from '../payingRowStyles';
import { StoredPaySwitchCell } from './StoredPaySwitchCell';

interface Props {
  store: SaleEditorStore;
  model: CustomPayModel;
  onChange: (amount: number) => void;
  /** Its name is pressed, or what there is of it. */
  onFill: () => void;
}

/** One kind of money that the shop keeps for the customer, and how much of it pays. */
export const StoredValueOrGiftPayment = observer(function StoredValueOrGiftPayment(props: Props) {
  const { store, model, onChange, onFill } = props;
  const styles = withPropsStyles(useTheme(), payingRowStyles);
  const field = useRef<TextInput>(null);
  const isGift = model.type === BillCustomPayModelType.storedGiftPay;
  const iconType = isGift ? AccountIconType.StoredBonus : AccountIconType.Stored;
  if (PayModeUtl.isDeduction(model.payMode)) {
    return (
      <StoredPaySwitchCell
        storedPayment={store.storedPayment}
        model={model}
        accountIconType={iconType}
      />
    );
  }

  const spendable = store.storedPayment.spendable(model.type);
  const money = moneyText(spendable);

  return (
    <View style={styles.row}>
      {model.value > 0 ? <View style={styles.paying} /> : null}
      <TouchableOpacity style={styles.left} accessibilityRole="button" onPress={onFill}>
        <AccountIcon iconType={iconType} />
        <Text style={styles.title}>{model.title}</Text>
      </TouchableOpacity>
      {/* What there is stands in it, too. */}
      <View style={[styles.value, { flexGrow: 1 }]}>
        <AmountField
          ref={field}
          title={model.title}
          style={{ flex: 1 }}
          value={model.value}
          placeholder={t('valid') + money}
          check={(amount) =>
            amount > spendable ? t('storedMoneyNotEnough', { money }) : undefined
          }
          onChange={(amount) => onChange(Math.min(amount, spendable))}
        />
        {model.value ? null : <EmptyAmountPress field={field} onPress={onFill} />}
      </View>
    </View>
  );
});
