import { endLinksTo, linked, linkTo, ON_PHONE } from '../core/people/customerLinks';
import { broughtCookie, keepCookie } from '../core/people/phoneCookies';
import { isSameNumber, numberMeant } from '../core/people/phoneNumbers';
import type { Session } from '../core/people/session';
import type { Rec } from '../core/records/record';

export const hasNumber = (customer: Rec<'sc_user_cust'>, mobile: string) =>
  Boolean(mobile) && isSameNumber(customer.mobile, mobile, customer);

const proofOf = (customer: Rec<'sc_user_cust'>) =>
  ON_PHONE + numberMeant(customer.mobile, customer);

/** What the phone of a customer keeps who has proved his number. It stands in no address: people forward those. */
export const ownToken = (customer: Rec<'sc_user_cust'>) =>
  linkTo('sc_user_cust', customer.id, proofOf(customer));

/** Whose phone keeps it. His number may be somebody else's by now. */
export function customerBehind(token: unknown) {
  const { record, proof = '' } = linked(token, 'sc_user_cust') ?? {};
  const [, number = ''] = proof.split(ON_PHONE);
  return record?.flag === 1 && hasNumber(record, number) ? record : undefined;
}

export const keepPhone = (customer: Rec<'sc_user_cust'>) =>
  keepCookie(`customer${customer.unitId}`, ownToken(customer));

/** Which customer of a business has proved his number on the phone that asks. */
export function onThisPhone({ unitId }: Pick<Session, 'unitId'>) {
  const customer = customerBehind(broughtCookie(`customer${unitId}`));
  if (customer?.unitId !== unitId) return undefined;
  keepPhone(customer);
  return customer;
}

/** What takes the place of a code where this phone has proved the number before. */
export function proofHere(mobile: string, unit: Pick<Session, 'unitId'>) {
  const known = onThisPhone(unit);
  return known && hasNumber(known, mobile) ? ownToken(known) : '';
}

export const forgetPhones = (custId: number) => endLinksTo('sc_user_cust', custId);
