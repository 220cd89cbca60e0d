import type { Bill } from '../core/billKinds';
import { shopParam } from '../core/params';
import type { Session } from '../core/session';

/** A bill is settled by one other bill, of its own shop unless the unit's shops settle for one another. */
export function canSettle(
  { shopId, verifiedBy }: Bill,
  editedBill: number,
  session: Session,
): boolean {
  if (verifiedBy) return verifiedBy === editedBill;
  return shopId === session.shopId || shopParam('sales_verify_overshop', session) !== '0';
}
