import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { stores } from '../../core/stores';
import type { ScreenProps } from '../../navigation/ScreenProps';

/** Opens the page of a goods; another shop's goods are looked at, not changed. */
export function openStockOf(
  navigation: ScreenProps['navigation'],
  goodsId: number,
  shopId?: number | string,
) {
  if (!PermissionSvc.hasPermissionAndShowMessage(Features.goods.query)) return;
  const isElsewhere = shopId && String(shopId) !== String(stores.commonStore.shopId);
  navigation.push('GoodsDetailsScreen', {
    type: 'check',
    goodsId,
    ...(isElsewhere && { shopId, disabledEdit: true }),
  });
}
