import { linesOf } from '../bill/billLines';
import { shopMoney, smallestMoney } from '../core/params';
import type { Session } from '../core/people/session';
import { returnedOf, returnsOf } from './goodsLeft';

const GIFT = 2;

const soldOn = (bill: number) =>
  linesOf(bill).filter(({ num, price, typeId }) => num > 0 && price > 0 && Number(typeId) !== GIFT);

/**
 * Whether the customer has another size for some goods of a sale that came back, for which he paid what these had cost
 * after their coupon: its money is in that size now.
 */
export function isCouponPassedOn(sale: number, session: Session) {
  const rates = new Map(
    soldOn(sale).map(({ tenantSpuId, realPrice, price }) => [tenantSpuId, realPrice / price]),
  );
  const least = smallestMoney(shopMoney(session));
  const isIn = (bill: number): boolean => {
    const later = new Set(returnsOf(bill).flatMap((one) => (one.bill > bill ? one.bill : [])));
    return [...later].some((next) => {
      // What an offer made cheaper has nothing of it.
      const others = soldOn(next).filter(
        ({ tenantSpuId, realPrice, price, timeLimitDiscountActId }) =>
          !timeLimitDiscountActId && realPrice <= price * (rates.get(tenantSpuId) ?? 0) - least,
      );
      const returned = returnedOf(next);
      const isKept = others.some(({ id, num }) => num > (returned.get(id) ?? 0));
      return isKept || (others.length > 0 && isIn(next));
    });
  };
  return isIn(sale);
}
