import { LocalEventKeys, LocalSettings } from '../../../core/LocalSettings';
import { stores } from '../../../core/stores';
import { hasRoute } from '../../../navigation/routeRegistry';
import type { Navigation } from './FunctionItem';

const GUIDE = 'AddGoodsGuideModal';

/** Clothes can be added in several ways, which are shown until the user has had enough of them. */
export function addGoods(navigation: Navigation) {
  const { hideAddGoodsMethodGuide } = LocalEventKeys;
  const isHidden = LocalSettings.getLocalSettingByKeyAsync(hideAddGoodsMethodGuide) === '1';
  const hasSeveralWays = hasRoute(GUIDE) && stores.commonStore.isClothesIndustry;
  if (!isHidden && hasSeveralWays) navigation.navigate(GUIDE);
  else navigation.navigate('GoodsEditScreen', { type: 'add' });
}
