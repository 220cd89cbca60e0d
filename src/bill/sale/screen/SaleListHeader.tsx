import { observer } from 'mobx-react-lite';
import { StyleSheet, View } from 'react-native';
import { DiscountCell } from '../../../components/form/DiscountCell';
import { FormEditorCell } from '../../../components/form/FormEditorCell';
import { type Theme, useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { discountFrom } from '../../../core/numbers/discount';
import { stores } from '../../../core/stores';
import { t } from '../../../core/texts/i18n';
import { GoodsButtons } from '../../editorPage/GoodsButtons';
import { useFirstGoods } from '../../editorPage/useFirstGoods';
import { billDiscount } from './billDiscount';
import { CustomerCell } from './CustomerCell';
import { choosePriceType } from './choosePriceType';
import { onScanCode } from './onScanCode';
import { PaidAlready } from './PaidAlready';
import type { SaleEditorSession } from './SaleEditorSession';

interface Props {
  editor: SaleEditorSession;
}

/** Whoever goes on to the goods has no customer to name, or did so. */
const FIRST_STEPS = [
  'createSalesBill',
  'createSalesBillSelCust',
  'createSalesBillSelGoods',
] as const;

/** Above the goods: who buys, at what discount, and the ways to put goods on the bill. */
export const SaleListHeader = observer(function SaleListHeader({ editor }: Props) {
  const { store } = editor;
  const styles = withPropsStyles(useTheme(), getStyles);
  useFirstGoods(store, ...FIRST_STEPS);
  return (
    <View style={styles.header}>
      <CustomerCell editor={editor} />
      <PaidAlready store={store} />
      {/* What was refused on one bill is no matter of the next one. */}
      <BillDiscountCell key={store.hashkey} editor={editor} />
      {store.isOrder && stores.commonStore.enableMultiplePrice ? (
        <FormEditorCell
          title={t('priceType')}
          value={store.billPriceType.name}
          onPress={() => choosePriceType(store)}
        />
      ) : null}
      <GoodsButtons
        onScan={() => onScanCode(store)}
        onAdd={() => {
          store.tracking.trackSaleFeatureOpen('goods_add', 'browse');
          editor.openGoodsPicker();
        }}
        taskStepKey="createSalesBillSelGoods"
      />
    </View>
  );
});

const BillDiscountCell = observer(function BillDiscountCell({ editor }: Props) {
  const { store } = editor;
  const percent = billDiscount.percent(store);
  const check = (text: string) => {
    const errorMessage = billDiscount.check(store, text);
    return errorMessage ? { errorMessage, echoValue: percent } : undefined;
  };
  async function change(text: string) {
    const isTaken = await billDiscount.change(store, text);
    const errorMessage = isTaken ? '' : t('discountUnchanged');
    // Its customer may have a better one.
    return { errorMessage, echoValue: billDiscount.percent(store) };
  }
  return (
    <DiscountCell
      title={t('discount')}
      value={percent}
      clearShouldCheckVal
      showSeparator
      onTyped={(text) => store.typeDiscount(text ? discountFrom('percent', text) : undefined)}
      onValueChangeCheck={check}
      onValueChange={change}
    />
  );
});

function getStyles({ colors }: Theme) {
  return StyleSheet.create({
    header: { backgroundColor: colors.qk_secondaryBackgroundColor },
  });
}
