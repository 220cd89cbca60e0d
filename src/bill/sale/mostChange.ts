import { Features } from '../../core/rights/Features';
import { stores } from '../../core/stores';
import { usualChange } from './usualChange';

/** How much the user may wipe off a bill of so much money by hand, with the shop's own limit, or 0 for none. */
export function mostChange(limit: number, money: number) {
  const { commonStore, userStore } = stores;
  if (userStore.isBoss()) return Number.POSITIVE_INFINITY;
  if (limit || commonStore.hasPermission(Features.sale.modifyPrice)) {
    return limit || Number.POSITIVE_INFINITY;
  }
  return usualChange(money, commonStore.priceScale, commonStore.moneyUnitData?.small);
}
