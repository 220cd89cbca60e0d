import { Features } from '../../core/rights/Features';
import { lowestDiscount } from '../../core/rights/lowestDiscount';
import { stores } from '../../core/stores';
import { usualChange } from './usualChange';

/** How much the user may wipe off a bill of so much money by hand, with the shop's own limit, or 0 for none. */
export function mostChange(limit: number, money: number) {
  const { commonStore, userStore } = stores;
  if (userStore.isBoss()) return Number.POSITIVE_INFINITY;
  if (limit) return limit;
  // Whoever sells at any price takes any sum off it. A lowest discount would hold for nothing if it ended here.
  const setsAnyPrice = commonStore.hasPermission(Features.sale.modifyPrice) && !lowestDiscount();
  if (setsAnyPrice) return Number.POSITIVE_INFINITY;
  return usualChange(money, commonStore.priceScale, commonStore.moneyUnitData?.small);
}
