/*
 * Draws one style of the sale as a cell and, while item.isOpen holds, a row for each of its SKUs
 * with the number still open and a field for the number going out. It holds no state of its own:
 * opening and closing go to store.switchLinesDelivery, and typed or stepped numbers go to
 * store.setNum. As an observer it redraws when observable values read during its render change.
 */
import { observer } from 'mobx-react-lite';
import { StyleSheet, Text, View } from 'react-native';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import { BillDeliveryGoodsItemCell } from './BillDeliveryGoodsItemCell';
import { DeliveryNumCell } from './DeliveryNumCell';
import type { DeliveryGoods, SaleBillDeliveryStore } from './SaleBillDeliveryStore';

interface Props {
  store: SaleBillDeliveryStore;
  /**
   * Its SKU rows are keyed by colorId and sizeId, so that pair has to be unique within one item.
   */
  item: DeliveryGoods;
}

/** A style of a saved sale; once it is taken along, its colours and sizes can be counted. */
export const DeliveryGoodsItem = observer(function DeliveryGoodsItem({ store, item }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View style={styles.item}>
      <BillDeliveryGoodsItemCell
        item={item}
        extIsOpen={item.isOpen}
        onOpenStatusChanged={(isOpen) => store.switchLinesDelivery([item], !isOpen)}
      />
      {item.isOpen
        ? item.skus.map((sku) => (
            <View key={`${sku.colorId} ${sku.sizeId}`} style={styles.sku}>
              <View style={styles.what}>
                <Text style={styles.specs} numberOfLines={1}>
                  {sku.specs || item.dresName}
                </Text>
                <Text style={styles.open}>{`${t('notDeliveryNumber')} ${sku.unDeliveryNum}`}</Text>
              </View>
              <DeliveryNumCell
                title={[item.dresName, sku.specs].filter(Boolean).join(' ')}
                num={sku.deliveryNum}
                unit={item.unitName}
                onValueChanged={(num) => store.setNum(item, sku, num)}
              />
            </View>
          ))
        : null}
    </View>
  );
});

/**
 * The text column takes flex 1, so long specs are cut to one line instead of pushing the number
 * cell off the row.
 */
function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    item: { marginBottom: 8, backgroundColor: colors.qk_secondaryBackgroundColor },
    sku: {
      minHeight: 52,
      flexDirection: 'row',
      alignItems: 'center',
      gap: 10,
      paddingLeft: 76,
      paddingRight: 16,
      paddingVertical: 6,
    },
    what: { flex: 1, gap: 2 },
    specs: text.body,
    open: text.note,
  });
}
