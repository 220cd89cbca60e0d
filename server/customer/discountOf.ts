import { shopParam } from '../core/params';
import type { Session } from '../core/people/session';
import type { Rec } from '../core/records/record';
import { vipLevels } from '../points/vipLevels';
import { paidRankOf } from './runningRanks';

const BY_CUSTOMER = '1';

function usualDiscount(customer: Rec<'sc_user_cust'>, session: Session): number {
  if (customer.discount) return customer.discount;
  if (shopParam('sales_discount_mode', session) === BY_CUSTOMER) return 1;
  const level = vipLevels(session).find(({ custRank }) => custRank === Number(customer.rank ?? 0));
  return level?.discount ?? 1;
}

/** A customer's own discount, or that of his level where levels have one; a rank that he pays for only makes it cheaper. */
export const discountOf = (customer: Rec<'sc_user_cust'>, session: Session): number =>
  Math.min(usualDiscount(customer, session), paidRankOf(customer.id, session)?.discount ?? 1);
