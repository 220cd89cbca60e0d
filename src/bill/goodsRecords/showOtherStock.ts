import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { t } from '../../core/texts/i18n';
import type { GoodsItem } from '../../db/GoodsItem';
import { StrideShopStockStore } from './StrideShopStockStore';

/** Opens what other shops have of goods, or says that only this one has them. */
export async function showOtherStock(goodsItem: GoodsItem, open: () => unknown) {
  try {
    if (await StrideShopStockStore.hasStockOf(goodsItem)) open();
    else Toast.show(t('noOtherStock'));
  } catch (error) {
    showError(error);
  }
}
