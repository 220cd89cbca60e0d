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
import { PayWays } from '../../StoredPayRules';
import type { SaleEditorStore } from '../../sale/SaleEditorStore';
import { payingRowStyles } from '../payingRowStyles';
import { getStoreKeys } from './getStoreKeys';
import { switchStoredPay } from './switchStoredPay';

interface Props {
  store: SaleEditorStore;
  payWay?: PayWays;
  accountIconType: AccountIconType;
  title: string;
}

/** Turns the payment with one kind of the customer's stored money on or off. */
export const StoredPaySwitchCell = observer(function StoredPaySwitchCell(props: Props) {
  const { store, payWay = PayWays.Gift, accountIconType, title } = props;
  const row = withPropsStyles(useTheme(), payingRowStyles);
  const styles = withPropsStyles(useTheme(), getStyles);
  const keys = getStoreKeys(payWay);
  const { storedPayment } = store;
  return (
    <View style={styles.cell}>
      <View style={row.row}>
        <LabelledSwitch
          style={row.words}
          accessibilityLabel={title}
          value={storedPayment[keys.isOn]}
          onValueChange={(isOn) => switchStoredPay(store, payWay, isOn)}
        >
          <View style={row.left}>
            <AccountIcon iconType={accountIconType} />
            <Text style={row.title}>{title}</Text>
          </View>
          <Text style={row.switchCaption}>
            {t('valid')}
            <Text style={styles.money}>{moneyText(storedPayment[keys.real])}</Text>
          </Text>
        </LabelledSwitch>
      </View>
      {storedPayment[keys.hasTip] ? <Text style={styles.tip}>{t(keys.tip)}</Text> : null}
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
