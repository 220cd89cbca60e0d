/*
 * Tints, opens and removes a goods line of a sale. Opening hands the editor page the store itself
 * along with the line.
 */
import { useTheme } from '../../../components/theme/ThemeKit';
import type { Activity } from '../../../core/Activity';
import { BillType } from '../../BillType';
import type { BillDetailItem } from '../../editor/BillDetailItem';
import type { SaleEditor } from './SaleEditor';

interface Promotion {
  matchAct?: Activity;
  actDisable: boolean;
}

/** Goods that a promotion favours stand out. */
export function useTint({ matchAct, actDisable }: Promotion) {
  // The theme hook runs before any condition, so the order of hooks stays the same from render to
  // render; undefined means no tint.
  const { colors } = useTheme();
  return matchAct && !actDisable ? colors.qk_tertiaryNoticeBackgroundColor : undefined;
}

export function openLine({ store, navigation }: SaleEditor, item: BillDetailItem) {
  navigation.navigate('BillDetailEditor', {
    store,
    item,
    priceType: 'sale',
    billType: BillType.SALE,
    goodsPriceType: store.goodsPriceType,
  });
}

export function removeLine({ store }: SaleEditor, { key }: BillDetailItem, isGift: boolean) {
  // Gifts are kept apart from sold goods, so the key alone doesn't say which line is meant.
  store.deleteDetailItem(key, isGift);
  store.tracking.trackSaleFeatureApply('goods_remove', 'sku');
}
