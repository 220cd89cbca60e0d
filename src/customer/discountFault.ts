import { discountFrom, discountIn } from '../core/numbers/discount';
import { RoleParamKeys } from '../core/parameters/RoleParamKeys';
import { Features } from '../core/rights/Features';
import { PermissionSvc } from '../core/rights/PermissionSvc';
import { stores } from '../core/stores';
import { shortFigure } from '../core/texts/figureText';
import { t } from '../core/texts/i18n';
import { writtenPercent } from '../core/texts/writtenDiscount';
import { isDiscountAllowed } from './isDiscountAllowed';

/** Why the user can't give a customer the discount that he typed in percent. */
export function discountFault(percent: string) {
  const discount = discountFrom('percent', percent);
  if (!isDiscountAllowed(discount)) return t('batchDiscountLimit');
  if (PermissionSvc.hasPermission(Features.sale.modifyPrice)) return undefined;
  const lowest = Number(stores.commonStore.roleParams[RoleParamKeys.SALES_MIN_DISCOUNT]) || 0;
  return discount < lowest
    ? t('discountLimit', { n: shortFigure(writtenPercent(discountIn('percent', lowest))) })
    : undefined;
}
