import { runInAction } from 'mobx';
import { observer } from 'mobx-react-lite';
import { useRef } from 'react';
import { Text, type TextInput, View } from 'react-native';
import { NumberField } from '../../../components/form/NumberField';
import { useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { round } from '../../../core/numbers/DecimalMath';
import { stores } from '../../../core/stores';
import { discountText } from '../../../core/texts/discountText';
import { t } from '../../../core/texts/i18n';
import type { CellProps } from './CellProps';
import { getEntryStyles } from './entryStyles';

/** The price of picked goods. */
export const GoodsAddItemSKUPriceCell = observer(function GoodsAddItemSKUPriceCell(
  props: CellProps,
) {
  const { goodsItem, store } = props;
  const field = useRef<TextInput>(null);
  const styles = withPropsStyles(useTheme(), getEntryStyles);
  const line = store.stashDetails.get(goodsItem.key);
  if (!line) return null;
  const { showDiscount, realPrice } = line;
  const { billShowDiscount, priceScale } = stores.commonStore;

  function changePrice(price: number) {
    runInAction(() => line?.agreePrice(round(price, priceScale)));
  }

  return (
    <View style={styles.row}>
      <Text style={styles.title} onPress={() => field.current?.focus()}>
        {t('unitPrice')}
      </Text>
      {billShowDiscount && showDiscount < 1 ? (
        <Text style={styles.discount}>{discountText(showDiscount)}</Text>
      ) : null}
      <View style={styles.space} />
      <NumberField
        ref={field}
        title={`${goodsItem.name} ${t('unitPrice')}`}
        style={styles.field}
        value={round(realPrice, priceScale)}
        isMoney
        takesSame
        onChange={changePrice}
      />
    </View>
  );
});
