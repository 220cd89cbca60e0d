import { ScreenScale } from '../../../components/theme/ScreenScale';
import type { GoodsItem } from '../../../db/GoodsItem';
import type { ScreenProps } from '../../../navigation/ScreenProps';
import { BillType } from '../../BillType';
import type { SaleEditor } from './SaleEditor';

type Navigation = ScreenProps['navigation'];

/** Finds goods by a photo and opens the page on which their quantities are entered. */
export function addGoodsByImage({ store, navigation }: Pick<SaleEditor, 'store' | 'navigation'>) {
  store.tracking.trackSaleFeatureOpen('goods_add', 'image');
  navigation.navigate('AddGoodsByImageScreen', {
    onItemPress({ localGoodsItem }: { localGoodsItem: GoodsItem }, imageNavigation: Navigation) {
      const item = store.newStyle(localGoodsItem);
      const name = localGoodsItem.priceBySku
        ? 'DiffPriceGroupGoodsSelScreen'
        : 'GroupGoodsSelectionScreen';
      const params = {
        store,
        item,
        SPUItem: item,
        priceType: 'sale',
        billType: BillType.SALE,
        compId: store.customer?.id ?? 0,
        saleTrackingSource: 'image',
      };
      // A phone returns to the photo, from which further goods may be taken.
      if (!ScreenScale.isLandscape()) {
        imageNavigation.push(name, params);
        return;
      }
      imageNavigation.goBack();
      navigation.navigate(name, params);
    },
  });
}
