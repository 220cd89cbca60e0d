import { observer } from 'mobx-react-lite';
import { StyleSheet, Text } from 'react-native';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { type TextKey, t } from '../../core/texts/i18n';
import { BillType } from '../BillType';
import type { PickerEditorStore } from '../goodsPicker/PickerEditorStore';

type Bill = Pick<PickerEditorStore, 'billType' | 'enableNegativeGoods' | 'disablePositiveGoods'>;

const HINTS: Partial<Record<BillType, TextKey>> = {
  [BillType.SALE]: 'minusMakesExchange',
  [BillType.PURCHASE]: 'minusGoesToSupplier',
};

/** Below the quantities: how goods come back on a sale, or go back with a purchase. */
export const ExchangeHint = observer(function ExchangeHint({ bill }: { bill: Bill }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const hint = HINTS[bill.billType];
  if (!hint || !bill.enableNegativeGoods || bill.disablePositiveGoods) return null;
  return <Text style={styles.hint}>{t(hint)}</Text>;
});

function getStyles(theme: Theme) {
  return StyleSheet.create({
    hint: { ...texts(theme).note, paddingHorizontal: 20, paddingVertical: 8 },
  });
}
