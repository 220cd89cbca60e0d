import { endLinksTo, linked, linkTo } from '../core/people/customerLinks';
import { isSameNumber, numberMeant, plainNumber } from '../core/people/phoneNumbers';
import type { Rec } from '../core/records/record';

export const hasNumber = (customer: Rec<'sc_user_cust'>, mobile: string) =>
  Boolean(mobile) && isSameNumber(customer.mobile, mobile, customer);

/** What a customer keeps who has proved his number: with it his phone shows what is his. */
export const ownToken = (customer: Rec<'sc_user_cust'>) =>
  linkTo('sc_user_cust', customer.id, numberMeant(customer.mobile, customer));

/** Whose it is. His number may be somebody else's by now. */
export function customerBehind(token: unknown) {
  const { record, proof = '' } = linked(token, 'sc_user_cust') ?? {};
  if (record?.flag !== 1 || !proof) return undefined;
  // Older links name a number from abroad without its "+".
  const isTheirs = hasNumber(record, proof) || proof === plainNumber(record.mobile);
  return isTheirs ? record : undefined;
}

export const forgetPhones = (custId: number) => endLinksTo('sc_user_cust', custId);
