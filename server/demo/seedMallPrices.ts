import { saveParam } from '../core/params';
import { insert } from '../core/records/record';
import type { Unit } from './seedUnit';

/** The mall has prices of its own here, each made from one of the shop's. */
export function seedMallPrices({ session }: Unit) {
  saveParam('unit', session.unitId, 'enable_new_small_price_mode', '0', session);
  const prices = [
    { mallPriceTypeName: '商城零售价', localPriceTypeId: 1, percentage: 1, addition: 0 },
    { mallPriceTypeName: '商城会员价', localPriceTypeId: 2, percentage: 0.95, addition: 0 },
  ];
  for (const [index, price] of prices.entries()) {
    const mallPriceTypeId = index + 1;
    insert('mallPriceMap', { ...price, mallPriceTypeId, pricedec: 0 }, session);
  }
}
