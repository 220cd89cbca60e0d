import { DictType } from '../../src/db/DictType';
import type { Session } from '../core/people/session';
import { dateText, find, records } from '../core/records/record';
import { discountOf } from '../customer/discountOf';
import { isCouponValid, runningActs } from './promotions';

/** A till that was told other offers than these reads them again. */
export const offersNow = (session: Session) =>
  runningActs(dateText(), session)
    .map(({ id, ver }) => `${id}.${ver}`)
    .join();

export const ownCoupons = (custId: number, session: Session, editedBill = 0) =>
  records('custCoupon', { custId }, session).filter((own) =>
    isCouponValid(own, dateText(), editedBill),
  );

/** The same for what a customer gets: his discount, his prices and his coupons. */
export function favoursNow(custId: unknown, session: Session) {
  const customer = find('sc_user_cust', custId, session);
  if (!customer) return undefined;
  const coupons = ownCoupons(customer.id, session).map(({ id }) => id);
  // Stopped, it is no longer his.
  const price = { typeId: DictType.priceType, codeValue: customer.priceType || 0, flag: 1 };
  const priceType = records('sc_dict', price, session)[0]?.codeValue;
  return [discountOf(customer, session), priceType, ...coupons].join();
}
