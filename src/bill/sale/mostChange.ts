import { plus } from '../../core/numbers/DecimalMath';
import { Features } from '../../core/rights/Features';
import { lowestDiscount } from '../../core/rights/lowestDiscount';
import { stores } from '../../core/stores';
import { mayEditPrice } from '../grid/goodsPrice';
import { discountLeft, type ListedLine } from './discountLeft';
import type { SaleEditorStore } from './SaleEditorStore';
import { usualChange } from './usualChange';

/**
 * How much the user may wipe off a bill of so much money by hand, with the shop's own limit, or 0 for none. Who may
 * change prices lets off by his lowest discount, whether he takes it off the goods or off their sum.
 */
export function mostChange(limit: number, money: number, goods: readonly ListedLine[] = []) {
  const { commonStore, userStore } = stores;
  if (userStore.isBoss()) return Number.POSITIVE_INFINITY;
  if (limit) return limit;
  const { priceScale, moneyUnitData } = commonStore;
  const change = usualChange(money, priceScale, moneyUnitData?.small);
  if (!commonStore.hasPermission(Features.sale.modifyPrice)) return change;
  const lowest = lowestDiscount();
  return lowest
    ? Math.max(change, discountLeft(goods, lowest, priceScale))
    : Number.POSITIVE_INFINITY;
}

/** The same of a sale. Where nobody can type a price, none is let off, and money that goes out has no discount. */
export function mostOffSale(limit: number, bill: SaleEditorStore) {
  const { detailItems, isReturn, totalMoney, favorMoney } = bill;
  const goods = detailItems.filter(
    ({ goodsItem, num }) => !isReturn && mayEditPrice(bill, goodsItem, num),
  );
  const lines = goods.map((line) => bill.detailItem(line));
  return mostChange(limit, plus(totalMoney, favorMoney), lines);
}
