import { hasCard } from '../../src/customer/card/hasCard';
import { shopParam } from '../core/params';
import type { Session } from '../core/people/session';
import type { Rec } from '../core/records/record';

/** A shop may keep its coupons for members. */
export const mayHaveCoupons = (customer: Rec<'sc_user_cust'>, session: Session) =>
  shopParam('rofa_coupon_owner_mode', session) === '1' || hasCard(customer);
