import { withLoading } from '../../../components/popup/withLoading';
import { stores } from '../../../core/stores';
import type { ScreenProps } from '../../../navigation/ScreenProps';

/** The page that edits price types. It waits for the shops: in a business with several it says that the rule is for all. */
export async function priceTypeEditor() {
  const { shopManageStore } = stores;
  if (!shopManageStore.allShops.length) await withLoading(shopManageStore.loadAllShops);
  return shopManageStore.hasMultipleShop ? 'PriceTypeRulesScreen' : 'PriceTypeEditScreen';
}

/** Opens the price that the shop's goods have first, or all of them where it can't be told. */
export async function editDefaultPriceType(
  navigation: Pick<ScreenProps['navigation'], 'navigate'>,
) {
  const { priceTypeStore } = stores;
  const [editor] = await Promise.all([priceTypeEditor(), priceTypeStore.getPriceItems()]);
  const usual = priceTypeStore.priceList.find(({ isDefault }) => isDefault);
  navigation.navigate('PriceTypeScreen');
  if (!usual) return;
  priceTypeStore.select(usual);
  navigation.navigate(editor);
}
