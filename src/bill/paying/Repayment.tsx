import { observer } from 'mobx-react-lite';
import { Text, View } from 'react-native';
import { LabelledSwitch } from '../../components/form/LabelledSwitch';
import { useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { Generals } from '../../core/rights/Generals';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { t } from '../../core/texts/i18n';
import { moneyText } from '../../core/texts/moneyText';
import type { SaleEditorStore } from '../sale/SaleEditorStore';
import { payingRowStyles } from './payingRowStyles';

/** The customer can pay back what he owes together with this bill. */
export const Repayment = observer(function Repayment({ bill }: { bill: SaleEditorStore }) {
  const styles = withPropsStyles(useTheme(), payingRowStyles);
  // Who may not see balances would read one here.
  if (!bill.buyer.mayRepay || !PermissionSvc.hasGeneralPermission(Generals.customerBalance))
    return null;
  return (
    <View style={styles.row}>
      <LabelledSwitch
        style={styles.words}
        accessibilityLabel={t('repayment')}
        value={bill.buyer.repaysDebt}
        onValueChange={(isOn) => bill.buyer.repayDebt(isOn)}
      >
        <Text
          style={styles.plainTitle}
        >{`${t('repayment')} ${moneyText(bill.buyer.repayableMoney)}`}</Text>
      </LabelledSwitch>
    </View>
  );
});
