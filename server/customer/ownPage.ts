import { endProofsFor, linked, linkTo } from '../core/people/customerLinks';
import { cookie, keepCookie } from '../core/people/phoneCookies';
import { isSameNumber, numberMeant } from '../core/people/phoneNumbers';
import type { Session } from '../core/people/session';
import type { Rec } from '../core/records/record';

type Unit = Pick<Session, 'unitId'>;

export const hasNumber = (customer: Rec<'sc_user_cust'>, mobile = '') =>
  Boolean(mobile) && isSameNumber(customer.mobile, mobile, customer);

/** Tokens for a number alone stood in addresses once, which people forward: they prove nothing. */
const ON_PHONE = 'phone ';

/** What the phone of a customer keeps who has proved his number. */
export const ownToken = (customer: Rec<'sc_user_cust'>) =>
  linkTo('sc_user_cust', customer.id, ON_PHONE + numberMeant(customer.mobile, customer));

/** Whose phone keeps it. His number may be somebody else's by now. */
export function customerBehind(token: unknown) {
  const { record, proof = '' } = linked(token, 'sc_user_cust') ?? {};
  const [, number] = proof.split(ON_PHONE);
  return record?.flag === 1 && hasNumber(record, number) ? record : undefined;
}

const cookieOf = ({ unitId }: Unit) => `customer${unitId}`;

/** From now on the asking phone is this customer's. */
export const keepPhone = (customer: Rec<'sc_user_cust'>) =>
  keepCookie(cookieOf(customer), ownToken(customer));

/** Which customer of a business has proved his number on the asking phone. */
export function onThisPhone(unit: Unit) {
  const customer = customerBehind(cookie(cookieOf(unit)));
  if (customer?.unitId !== unit.unitId) return undefined;
  // Each visit makes it last.
  keepPhone(customer);
  return customer;
}

/** Whether the asking phone needs no code for a number. */
export function isProvenHere(mobile: string | undefined, unit: Unit) {
  const customer = onThisPhone(unit);
  return Boolean(customer && hasNumber(customer, mobile));
}

export const forgetPhones = (custId: number) => endProofsFor('sc_user_cust', custId);
