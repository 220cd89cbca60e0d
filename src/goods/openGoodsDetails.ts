import { Features } from '../core/rights/Features';
import { PermissionSvc } from '../core/rights/PermissionSvc';
import type { ScreenProps } from '../navigation/ScreenProps';

/** Opens the page of a style, or says that the user may not see it. */
export function openGoodsDetails(navigation: ScreenProps['navigation'], goodsId?: number) {
  if (!PermissionSvc.hasPermissionAndShowMessage(Features.goods.query)) return;
  navigation.navigate('GoodsDetailsScreen', { type: 'check', goodsId });
}
