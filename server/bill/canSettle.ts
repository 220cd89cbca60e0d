import type { Bill } from '../core/billKinds';
import { shopParam } from '../core/params';
import type { Session } from '../core/people/session';
import { isUnsold } from './unsold';

/** A bill is settled by one other bill, of its own shop unless the unit's shops settle for one another. */
export function canSettle(
  { id, shopId, verifiedBy, settledAs }: Bill,
  editedBill: number,
  session: Session,
): boolean {
  // Nobody owes it, or it would settle itself.
  if (isUnsold({ settledAs }) || id === editedBill) return false;
  if (verifiedBy) return verifiedBy === editedBill;
  return shopId === session.shopId || shopParam('sales_verify_overshop', session) !== '0';
}
