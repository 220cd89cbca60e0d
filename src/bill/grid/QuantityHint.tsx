import { observer } from 'mobx-react-lite';
import { StyleSheet, Text } from 'react-native';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { type TextKey, t } from '../../core/texts/i18n';
import { BillType } from '../BillType';
import { takesMinus } from '../editor/enteredNum';
import type { PickerEditorStore } from '../goodsPicker/PickerEditorStore';

type Bill = Pick<PickerEditorStore, 'billType' | 'enableNegativeGoods' | 'disablePositiveGoods'>;

const MINUS_HINTS: Partial<Record<BillType, TextKey>> = {
  [BillType.SALE]: 'minusMakesExchange',
  [BillType.PURCHASE]: 'minusGoesToSupplier',
};

function hintOf(bill: Bill) {
  if (bill.billType === BillType.CHECK) return 'countWhatIsThere';
  return takesMinus(bill) ? MINUS_HINTS[bill.billType] : undefined;
}

/** Below the quantities: how goods come back on a sale, or go back with a purchase, and what a count asks for. */
export const QuantityHint = observer(function QuantityHint({ bill }: { bill: Bill }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const hint = hintOf(bill);
  return hint ? <Text style={styles.hint}>{t(hint)}</Text> : null;
});

function getStyles(theme: Theme) {
  return StyleSheet.create({
    hint: { ...texts(theme).note, paddingHorizontal: 20, paddingVertical: 8 },
  });
}
