import { LocalEventKeys, LocalSettings } from '../../../core/LocalSettings';
import { stores } from '../../../core/stores';
import type { Navigation } from './FunctionItem';

/** Clothes can be added in several ways, which are shown until the user has had enough of them. */
export function addGoods(navigation: Navigation) {
  const { hideAddGoodsMethodGuide } = LocalEventKeys;
  const isHidden = LocalSettings.getLocalSettingByKeyAsync(hideAddGoodsMethodGuide) === '1';
  if (!isHidden && stores.commonStore.isClothesIndustry) navigation.navigate('AddGoodsGuideModal');
  else navigation.navigate('GoodsEditScreen', { type: 'add' });
}
