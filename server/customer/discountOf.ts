import type { Rec } from '../core/record';
import type { Session } from '../core/session';
import { vipLevels } from '../points/vipLevels';

/** A customer's own discount, or that of his level. */
export function discountOf(customer: Rec, session: Session): number {
  if (customer.discount) return customer.discount;
  const level = vipLevels(session).find(({ custRank }) => custRank === Number(customer.rank ?? 0));
  return level?.discount ?? 1;
}
