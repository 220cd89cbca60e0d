import { linesOf } from '../bill/billLines';
import type { Bill, Line } from '../core/billKinds';
import { roundPrice, shopMoney, smallestMoney } from '../core/params';
import type { Session } from '../core/people/session';
import { find } from '../core/records/record';
import { styleOf } from '../goods/styles';
import { returnedOf, returnsOf } from './goodsLeft';
import { usualDiscount } from './priceNow';

const GIFT = 2;

const soldOn = (bill: number) =>
  linesOf(bill).filter(({ num, price, typeId }) => num > 0 && price > 0 && Number(typeId) !== GIFT);

/**
 * Whether the customer has another size for some goods of a sale that came back, for which he paid what these had cost
 * after their coupon: its money is in that size now.
 */
export function isCouponPassedOn({ id: sale, compId }: Bill, session: Session) {
  const customer = find('sc_user_cust', compId, session);
  // What his own discount or an offer makes cheaper by now has nothing of it.
  const rates = new Map(
    soldOn(sale).map(({ tenantSpuId, realPrice, price }) => {
      const style = styleOf(tenantSpuId, session);
      const usual = style ? usualDiscount(style, customer, session) : 1;
      return [tenantSpuId, Math.min(realPrice / price, usual)];
    }),
  );
  const least = smallestMoney(shopMoney(session));
  const hasItsMoney = ({ tenantSpuId, realPrice, price, timeLimitDiscountActId }: Line) =>
    !timeLimitDiscountActId &&
    realPrice <= roundPrice(price * (rates.get(tenantSpuId) ?? 0), session) - least;
  // Another size can have come back for yet another one.
  const bills = new Set([sale]);
  for (const bill of bills) {
    for (const next of new Set(returnsOf(bill).map((one) => one.bill))) {
      const others = bills.has(next) ? [] : soldOn(next).filter(hasItsMoney);
      if (!others.length) continue;
      const returned = returnedOf(next);
      if (others.some(({ id, num }) => num > (returned.get(id) ?? 0))) return true;
      bills.add(next);
    }
  }
  return false;
}
