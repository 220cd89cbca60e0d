import type { Session } from '../core/people/session';
import type { Rec } from '../core/records/record';
import { vipLevels } from '../points/vipLevels';
import { paidRankOf } from './runningRanks';

function usualDiscount(customer: Rec<'sc_user_cust'>, session: Session): number {
  if (customer.discount) return customer.discount;
  const level = vipLevels(session).find(({ custRank }) => custRank === Number(customer.rank ?? 0));
  return level?.discount ?? 1;
}

/** A customer's own discount, or that of his level; a rank that he pays for only makes it cheaper. */
export const discountOf = (customer: Rec<'sc_user_cust'>, session: Session): number =>
  Math.min(usualDiscount(customer, session), paidRankOf(customer.id, session)?.discount ?? 1);
