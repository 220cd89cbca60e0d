import { observer } from 'mobx-react-lite';
import { Text, TouchableOpacity, View } from 'react-native';
import { AmountField } from '../../../components/form/AmountField';
import { AccountIcon } from '../../../components/icons/AccountIcon';
import { AccountIconType } from '../../../components/icons/AccountIcons';
import { useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { t } from '../../../core/texts/i18n';
import { moneyText } from '../../../core/texts/moneyText';
import { BillCustomPayModelType } from '../../BillCustomPayModelType';
import { PayModeUtl } from '../../payment/PayModeUtl';
import type { CustomPayModel } from '../../payment/payItems';
import { PayWays } from '../../StoredPayRules';
import type { SaleEditorStore } from '../../sale/SaleEditorStore';
import { payingRowStyles } from '../payingRowStyles';
import { StoredPaySwitchCell } from './StoredPaySwitchCell';
import { spendableMoney } from './spendableMoney';

interface Props {
  store: SaleEditorStore;
  model: CustomPayModel;
  onChange: (amount: number) => void;
  onNamePress: () => void;
}

/** One kind of money that the shop keeps for the customer, and how much of it pays. */
export const StoredValueOrGiftPayment = observer(function StoredValueOrGiftPayment(props: Props) {
  const { store, model, onChange, onNamePress } = props;
  const styles = withPropsStyles(useTheme(), payingRowStyles);
  const isGift = model.type === BillCustomPayModelType.storedGiftPay;
  const iconType = isGift ? AccountIconType.StoredBonus : AccountIconType.Stored;
  if (PayModeUtl.isDeduction(model.payMode)) {
    return (
      <StoredPaySwitchCell
        store={store}
        payWay={isGift ? PayWays.Gift : PayWays.StoreValue}
        accountIconType={iconType}
        title={model.title}
      />
    );
  }

  const spendable = spendableMoney(store, model);
  const money = moneyText(spendable);

  return (
    <View style={styles.row}>
      <TouchableOpacity style={styles.left} accessibilityRole="button" onPress={onNamePress}>
        <AccountIcon iconType={iconType} />
        <Text style={styles.title}>{model.title}</Text>
      </TouchableOpacity>
      <AmountField
        title={model.title}
        // What there is stands in it, too.
        style={[styles.value, { flexGrow: 1 }]}
        value={model.value}
        placeholder={t('valid') + money}
        check={(amount) => (amount > spendable ? t('storedMoneyNotEnough', { money }) : undefined)}
        onChange={(amount) => onChange(Math.min(amount, spendable))}
      />
    </View>
  );
});
