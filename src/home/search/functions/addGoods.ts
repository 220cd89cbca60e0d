import { LocalEventKeys, LocalSettings } from '../../../core/LocalSettings';
import { PermissionSvc } from '../../../core/PermissionSvc';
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

/** For ways that lead to new goods without asking themselves whether the chain lets the shop make any. */
export const ifChainAllows =
  (open: (navigation: Navigation) => void) => async (navigation: Navigation) => {
    if (await PermissionSvc.checkChainAllowCreateSpu()) open(navigation);
  };
