import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import type { GoodsItem } from '../../db/GoodsItem';
import { StrideShopStockStore } from './StrideShopStockStore';

/** Opens what other shops have of goods, or says why there is nothing to see. */
export async function showOtherStock(goodsItem: GoodsItem, open: () => unknown) {
  try {
    if (await StrideShopStockStore.hasStockOf(goodsItem)) open();
    // Who may see it finds it there, whatever it is.
    else
      Toast.show(t(stores.shopManageStore.hasMultipleShop ? 'otherStockHidden' : 'noOtherStock'));
  } catch (error) {
    showError(error);
  }
}
