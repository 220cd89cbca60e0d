import { withLoading } from '../../../components/popup/withLoading';
import { stores } from '../../../core/stores';

/**
 * The page that edits price types. It waits for the shops: a business with several may have a rule for
 * each, of which the page for a single shop keeps one.
 */
export async function priceTypeEditor() {
  const { shopManageStore } = stores;
  if (!shopManageStore.allShops.length) await withLoading(shopManageStore.loadAllShops);
  return shopManageStore.hasMultipleShop ? 'PriceTypeRulesScreen' : 'PriceTypeEditScreen';
}
