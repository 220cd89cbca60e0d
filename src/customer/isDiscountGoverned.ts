import { stores } from '../core/stores';

/** A discount that the shop derives from recharges is nobody's to set. */
export function isDiscountGoverned(
  config: unknown = stores.commonStore.businessParams.cust_discount_recharge_config,
) {
  try {
    return String(JSON.parse(String(config)).control) === 'true';
  } catch {
    return false;
  }
}
