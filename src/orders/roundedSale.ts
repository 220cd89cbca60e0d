import { roundAmount } from '../bill/editor/roundAmount';
import { stores } from '../core/stores';

/** What goods come to on a sale, as the shop rounds it. */
export function roundedSale(money: number) {
  const { salesRoundoffMode, priceScale } = stores.commonStore;
  return roundAmount(money, salesRoundoffMode, priceScale);
}
