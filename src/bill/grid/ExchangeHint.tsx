import { observer } from 'mobx-react-lite';
import { StyleSheet, Text } from 'react-native';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import { BillType } from '../BillType';
import type { PickerEditorStore } from '../goodsPicker/PickerEditorStore';

type Bill = Pick<PickerEditorStore, 'billType' | 'enableNegativeGoods'>;

/** Below the quantities of a sale: how goods come back on it. */
export const ExchangeHint = observer(function ExchangeHint({ bill }: { bill: Bill }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  if (bill.billType !== BillType.SALE || !bill.enableNegativeGoods) return null;
  return <Text style={styles.hint}>{t('minusMakesExchange')}</Text>;
});

function getStyles(theme: Theme) {
  return StyleSheet.create({
    hint: { ...texts(theme).note, paddingHorizontal: 20, paddingVertical: 8 },
  });
}
