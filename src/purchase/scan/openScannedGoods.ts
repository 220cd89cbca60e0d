import type { EditedGoods } from '../../goods/editor/GoodsHandBack';
import type { ScreenProps } from '../../navigation/ScreenProps';
import type { ScanStorageStoreV2 } from './ScanStorageStoreV2';
import type { ScanStyle } from './ScanStyle';

interface Opened {
  store: ScanStorageStoreV2;
  style: ScanStyle;
  navigation: ScreenProps['navigation'];
  goodsId: number;
}

/** The shop's own goods of a style. New ones come into being with the delivery. */
export const savedGoodsOf = ({ edit, isStrictMatch, record }: ScanStyle) =>
  edit.goodsId ?? (isStrictMatch ? record.localTenantSpuId : undefined);

/** Opens the goods editor for a style that the shop has, which hands back what it has saved. */
export function openScannedGoods({ store, style, navigation, goodsId }: Opened) {
  navigation.navigate('GoodsEditScreen', {
    type: 'edit',
    goodsId,
    isScan: true,
    storageType: store.storageType,
    scanOriginalData: {
      previewItem: { colorSizeDetails: style.leftRows },
      data: style.leftRows,
      customEditItem: store.prices.decidedPrices(style),
    },
    // While the editor was open the style may have been taken off.
    onAddSuccess: (result: EditedGoods) => {
      if (!style.isRemoved) store.edits.updateGoods(style, result);
    },
  });
}
