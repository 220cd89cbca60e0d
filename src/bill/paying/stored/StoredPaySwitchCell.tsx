import { observer } from 'mobx-react-lite';
import { StyleSheet, Text, View } from 'react-native';
import { LabelledSwitch } from '../../../components/form/LabelledSwitch';
import { AccountIcon } from '../../../components/icons/AccountIcon';
import type { AccountIconType } from '../../../components/icons/AccountIcons';
import { ScreenScale } from '../../../components/theme/ScreenScale';
import { type Theme, useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { texts } from '../../../components/theme/texts';
import { t } from '../../../core/texts/i18n';
import { moneyText } from '../../../core/texts/moneyText';
import { BillCustomPayModelType } from '../../BillCustomPayModelType';
import type { CustomPayModel } from '../../payment/payItems';
import type { StoredPayment } from '../../sale/StoredPayment';
import { payingRowStyles } from '../payingRowStyles';

interface Props {
  storedPayment: StoredPayment;
  model: CustomPayModel;
  accountIconType: AccountIconType;
}

/** Turns the payment with one kind of the customer's stored money on or off. */
export const StoredPaySwitchCell = observer(function StoredPaySwitchCell(props: Props) {
  const { storedPayment, model, accountIconType } = props;
  const { type, title } = model;
  const row = withPropsStyles(useTheme(), payingRowStyles);
  const styles = withPropsStyles(useTheme(), getStyles);
  const isGift = type === BillCustomPayModelType.storedGiftPay;
  const tip = isGift ? 'storedGiftPayMoneyChangedTip' : 'storedValuePrincipalChangedTip';
  return (
    <View style={styles.cell}>
      <View style={row.row}>
        <LabelledSwitch
          style={row.words}
          accessibilityLabel={title}
          value={storedPayment.isOn(type)}
          onValueChange={(isOn) => storedPayment.turn(type, isOn)}
        >
          <View style={row.left}>
            <AccountIcon iconType={accountIconType} />
            <Text style={row.title}>{title}</Text>
          </View>
          <Text style={row.switchCaption}>
            {t('valid')}
            <Text style={styles.money}>{moneyText(storedPayment.deductionOf(type))}</Text>
          </Text>
        </LabelledSwitch>
      </View>
      {storedPayment.hasChanged(type) ? <Text style={styles.tip}>{t(tip)}</Text> : null}
    </View>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    cell: { backgroundColor: colors.qk_secondaryBackgroundColor },
    money: { fontWeight: '600', color: colors.qk_primaryInfoColor },
    tip: {
      ...text.caption,
      paddingLeft: 60 * ScreenScale.marginScale(),
      paddingRight: 16,
      paddingBottom: 8,
      color: colors.qk_orangeColor,
    },
  });
}
