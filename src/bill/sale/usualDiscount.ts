import { stores } from '../../core/stores';
import type { BillCustomer } from '../editor/BillCustomer';

/** The discount of a sale without a customer. */
export function guestDiscount() {
  const { discountMode, discountsByGoods, systemParam } = stores.commonStore;
  const { unified_sales_discount: unified, discount_for_guest: guest } = systemParam;
  if (discountsByGoods) return 1;
  return Number(discountMode === '3' ? unified : guest) || 1;
}

/** What a new piece of goods gets off before anybody changes it. */
export function usualDiscount(customer?: BillCustomer | null) {
  const { discountMode } = stores.commonStore;
  const followsCustomer = customer && (discountMode === '0' || discountMode === '1');
  return followsCustomer ? Number(customer.discount) || 1 : guestDiscount();
}
