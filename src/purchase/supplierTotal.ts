import { minus, plus, round } from '../core/numbers/DecimalMath';
import { stores } from '../core/stores';

interface Extras {
  favorMoney?: number;
  otherCost?: number;
}

/** What a supplier's bill comes to. He may reckon in cents where the shop doesn't; below 0 he gives money back. */
export function supplierTotal(goodsMoney: number, { favorMoney = 0, otherCost = 0 }: Extras) {
  const size = minus(plus(Math.abs(goodsMoney), otherCost), favorMoney);
  return round(goodsMoney < 0 ? -size : size, stores.commonStore.priceScale) + 0;
}
