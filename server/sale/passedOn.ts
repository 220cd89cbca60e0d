import { isGiftLine } from '../../src/bill/giftLine';
import { divide, times } from '../../src/core/numbers/DecimalMath';
import { linesOf } from '../bill/billLines';
import type { Line } from '../core/billKinds';
import { roundPrice, shopMoney, smallestMoney } from '../core/params';
import type { Session } from '../core/people/session';
import { get } from '../core/records/record';
import { returnedOf, returnsOf } from './goodsLeft';

const pricedOn = (bill: number) =>
  linesOf(bill).filter((line) => line.price > 0 && !isGiftLine(line));

/**
 * The sizes on a bill that are cheaper because the first ones had a coupon. They cost less than those did before it, but
 * no less than came back for them: what is cheaper still has its price from an offer or a discount.
 */
function sizesWithItsMoney(bill: number, first: Line[], session: Session) {
  const lines = pricedOn(bill);
  const discount = Number(get('sale', bill, session).discount) || 1;
  const half = smallestMoney(shopMoney(session)) / 2;
  return lines.filter(({ num, tenantSpuId, price, realPrice, timeLimitDiscountActId }) => {
    if (num < 0 || timeLimitDiscountActId) return false;
    const isSame = (line: Line) => line.tenantSpuId === tenantSpuId;
    /** Than at so much for goods that are listed at so much. */
    const isCheaper = (cost: number, listed: number) =>
      realPrice < roundPrice(divide(times(price, cost), listed), session) - half;
    const back = lines.filter((line) => line.num < 0 && isSame(line));
    return (
      isCheaper(discount, 1) &&
      // A time-limited discount of the first one is taken off the other one apart.
      first.some(
        (line) =>
          isSame(line) &&
          isCheaper(line.timeLimitDiscountActId ? line.price : line.realPrice, line.price),
      ) &&
      back.some((line) => !isCheaper(line.realPrice, line.price))
    );
  });
}

/** Whether the customer has another size for goods of a sale that came back, and the money of its coupon is in that. */
export function isCouponPassedOn(sale: number, session: Session) {
  const first = pricedOn(sale).filter(({ num }) => num > 0);
  // Another size can have come back for yet another one.
  const bills = new Set([sale]);
  for (const bill of bills) {
    for (const next of new Set(returnsOf(bill).map((one) => one.bill))) {
      const sizes = bills.has(next) ? [] : sizesWithItsMoney(next, first, session);
      if (!sizes.length) continue;
      const returned = returnedOf(next);
      if (sizes.some(({ id, num }) => num > (returned.get(id) ?? 0))) return true;
      bills.add(next);
    }
  }
  return false;
}
