import { stores } from '../core/stores';

/** A discount that the shop derives from recharges is nobody's to set. */
export function isDiscountGoverned() {
  try {
    const { cust_discount_recharge_config: config } = stores.commonStore.businessParams;
    return String(JSON.parse(String(config)).control) === 'true';
  } catch {
    return false;
  }
}
