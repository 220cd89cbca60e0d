import { LocalEventKeys, LocalSettings } from '../../../core/parameters/LocalSettings';
import { PermissionSvc } from '../../../core/rights/PermissionSvc';
import { stores } from '../../../core/stores';
import type { Navigation } from './FunctionItem';

/** Clothes can be added in several ways, which are shown until the user has had enough of them. */
export function addGoods(navigation: Navigation) {
  const { hideAddGoodsMethodGuide } = LocalEventKeys;
  const isHidden = LocalSettings.getLocalSettingByKeyAsync(hideAddGoodsMethodGuide) === '1';
  if (!isHidden && stores.commonStore.isClothesIndustry) navigation.navigate('AddGoodsGuideModal');
  else navigation.navigate('GoodsEditScreen', { type: 'add' });
}

/** For ways that lead to new goods without asking themselves whether the chain lets the shop make any. */
export const ifChainAllows =
  (open: (navigation: Navigation) => void) => async (navigation: Navigation) => {
    if (await PermissionSvc.checkChainAllowCreateSpu()) open(navigation);
  };
