import { stores } from '../../core/stores';
import type { BillCustomer } from '../editor/BillCustomer';

/** The discount of a sale without a customer. */
export function guestDiscount() {
  const { discountMode, discountsByGoods, systemParam } = stores.commonStore;
  const { unified_sales_discount: unified, discount_for_guest: guest } = systemParam;
  if (discountsByGoods) return 1;
  return Number(discountMode === '3' ? unified : guest) || 1;
}

/** Whether the discount is that of who buys: his level's, or his own alone. */
export const followsCustomer = () => ['0', '1'].includes(stores.commonStore.discountMode);

/** What a new piece of goods gets off before anybody changes it. Nobody pays more for having said his name. */
export const usualDiscount = (customer?: BillCustomer | null) =>
  customer && followsCustomer()
    ? Math.min(Number(customer.discount) || 1, guestDiscount())
    : guestDiscount();
