/*
 * Ties the shop's price types to the user's rights, for choosing among them and naming them.
 */
import { Features } from '../../../core/rights/Features';
import { PermissionSvc } from '../../../core/rights/PermissionSvc';
import { stores } from '../../../core/stores';
import { t } from '../../../core/texts/i18n';

const rights = Features.goods as Record<string, string | undefined>;

/** Whether the user may sell at this of the shop's prices. */
export function mayUsePriceType(code: number | string) {
  // Code 2 looks up the right stdprice2. A code without an entry there is refused, not let
  // through.
  const right = rights[`stdprice${code}`];
  return right !== undefined && PermissionSvc.hasPermission(right);
}

export const usablePriceTypes = () =>
  stores.priceTypeStore.availablePriceList.filter(({ codeValue }) => mayUsePriceType(codeValue));

/**
 * Codes are compared as text, so 1 and "1" find the same type; an unknown code gets the default
 * title.
 */
export function priceTypeTitle(code: number | string) {
  const type = stores.priceTypeStore.availablePriceList.find(
    ({ codeValue }) => String(codeValue) === String(code),
  );
  return type?.codeName ?? t('defaultPrice');
}
