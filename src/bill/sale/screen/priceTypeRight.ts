import { Features } from '../../../core/Features';
import { t } from '../../../core/i18n';
import { PermissionSvc } from '../../../core/PermissionSvc';
import { stores } from '../../../core/stores';

const rights = Features.goods as Record<string, string | undefined>;

/** Whether the user may sell at this of the shop's prices. */
export function mayUsePriceType(code: number | string) {
  const right = rights[`stdprice${code}`];
  return right !== undefined && PermissionSvc.hasPermission(right);
}

export const usablePriceTypes = () =>
  stores.priceTypeStore.availablePriceList.filter(({ codeValue }) => mayUsePriceType(codeValue));

export function priceTypeTitle(code: number | string) {
  const type = stores.priceTypeStore.availablePriceList.find(
    ({ codeValue }) => String(codeValue) === String(code),
  );
  return type?.codeName ?? t('defaultPrice');
}
