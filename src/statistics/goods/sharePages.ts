import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { stores } from '../../core/stores';
import type { GoodsProperty } from '../reportRows';
import { GoodPropsClassPercentStore, GoodPropsPercentStore } from './GoodPropsPercentStore';

const isShown: Partial<Record<GoodsProperty, () => boolean>> = {
  sizeId: () => stores.commonStore.isClothesIndustry,
  brandId: () => PermissionSvc.filterHandler('brandId'),
  suppId: () => PermissionSvc.filterHandler('suppId'),
};

/** A page with shares for each property that the shop has and the user may see. */
export const sharePages = (): GoodPropsPercentStore[] => [
  new GoodPropsClassPercentStore(),
  ...(['colorId', 'sizeId', 'brandId', 'suppId'] as const)
    .filter((property) => isShown[property]?.() ?? true)
    .map((property) => new GoodPropsPercentStore(property)),
];
