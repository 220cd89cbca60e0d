import { Features } from '../core/rights/Features';
import { Generals } from '../core/rights/Generals';
import { stores } from '../core/stores';

/** Goods are passed on at a price of this kind: 0 is what they cost. */
export function maySeeTransferPrices() {
  const { commonStore } = stores;
  const type = commonStore.transferPriceType;
  if (!type && !commonStore.hasGeneralPermission(Generals.purprice)) return false;
  if (commonStore.businessParams.inv_move_price_view_by_price_auth !== '1') {
    return commonStore.hasPermission(Features.transferOut.showAndEditTransferPrice);
  }
  const right = Features.goods[`stdprice${type}` as keyof typeof Features.goods];
  return !right || commonStore.hasPermission(right);
}
