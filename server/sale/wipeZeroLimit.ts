import { parseFavorConfig, stepOf } from '../../src/bill/sale/autoFavor';
import { discountLeft } from '../../src/bill/sale/discountLeft';
import { usualChange } from '../../src/bill/sale/usualChange';
import type { SaleFormLine } from '../../src/bill/saleForm';
import { FORBID_MODIFY_FAVOR_MONEY_PARAM_CODE } from '../../src/core/parameters/RoleParamKeys';
import { Features } from '../../src/core/rights/Features';
import { param, priceScale, shopParam } from '../core/params';
import { lowestDiscount } from '../core/people/limits';
import { may, rolesOf } from '../core/people/rights';
import type { Session } from '../core/people/session';
import { currencyOf } from '../core/places/currencies';
import { styleOf } from '../goods/styles';

/** How much change the shop's rule can take off a bill, whoever sells. */
function wipedByItself(session: Session) {
  try {
    const { enable, rule } = parseFavorConfig(shopParam('rofa_sales_auto_favor_config', session));
    return enable ? stepOf(rule) : 0;
  } catch {
    return 0;
  }
}

/** What his lowest discount leaves of goods to whoever may change their prices. Special prices are held. */
function leftOf(details: SaleFormLine[], session: Session) {
  if (!may(Features.sale.modifyPrice, session)) return 0;
  const goods = details.filter((line) => styleOf(line.tenantSpuId, session)?.special !== 1);
  return discountLeft(goods, lowestDiscount(session), priceScale(session));
}

/**
 * How much change the person may wipe off a bill of so much money, and what he hears who wipes off more. `atOnce` says
 * how much the shop takes off such a bill by itself.
 */
export function wipeZeroLimit(
  money: number,
  session: Session,
  details: SaleFormLine[] = [],
  atOnce = wipedByItself(session),
): [most: number, refusal: string] {
  const refusal = '您没有抹零的权限';
  if (session.isBoss) return [Number.POSITIVE_INFINITY, refusal];
  if (!may(Features.sale.wipeZero, session)) return [0, refusal];
  const change = () =>
    Math.max(
      atOnce,
      usualChange(money, priceScale(session), currencyOf(session).small),
      leftOf(details, session),
    );
  const setsAnyPrice = may(Features.sale.modifyPrice, session) && !lowestDiscount(session);
  const ceiling =
    Number(shopParam('favor_money_ceil', session)) ||
    (setsAnyPrice ? Number.POSITIVE_INFINITY : change());
  const isForbidden = rolesOf(session).some(
    ({ id }) => param('role', id, FORBID_MODIFY_FAVOR_MONEY_PARAM_CODE) === '1',
  );
  if (!isForbidden) return [ceiling, `抹零金额不能超过${ceiling}`];
  return [Math.min(ceiling, atOnce), refusal];
}
