import { push } from '../core/background/push';
import { isApart, isKnownTo, joinShop, stateIn } from '../core/people/knownTo';
import { plainNumber, waysToWrite } from '../core/people/phoneNumbers';
import { refuse, type Session } from '../core/people/session';
import { initials } from '../core/places/pinyin';
import { insert, type Rec, records } from '../core/records/record';
import { welcomeCustomer } from './couponPlans';

/** The customer who has a number. */
export function ownerOfNumber(mobile: string, session: Session) {
  // Out of an address book it may have come with what people dial before it.
  const found = records('sc_user_cust', { mobileIn: waysToWrite(mobile, session).join() }, session);
  const inUse = found.filter(({ flag }) => flag === 1);
  // Older files have some twice: what is his stands where the number is written as he writes it.
  const own = inUse.find((customer) => plainNumber(customer.mobile) === plainNumber(mobile));
  // Who stands there twice has been stopped once.
  return own ?? inUse[0] ?? found.find(({ flag }) => flag !== -1);
}

/** Somebody whom nobody typed in: a card or a number is all that is known of him. */
export function newCustomer(own: Partial<Rec<'sc_user_cust'>>, session: Session) {
  const standard = { typeId: 1, traderKind: 2, rank: 0, rem: '', namePy: initials(own.userName) };
  const customer = insert('sc_user_cust', { ...standard, ...own }, session);
  welcomeCustomer(undefined, customer, session);
  return customer;
}

/** What somebody is called whom only his phone has told. */
export const phoneName = (mobile: string) => `${mobile.slice(0, 3)}****${mobile.slice(-4)}`;

/** Whose number it is. Somebody new is a customer of the shop from now on. */
export function claimant(mobile: string, session: Session): Rec<'sc_user_cust'> {
  const known = ownerOfNumber(mobile, session);
  if (known && stateIn('sc_user_cust', known, session) === 0)
    refuse('您的会员资料已停用，请联系店员');
  const isStranger = isApart('sc_user_cust', session) && known && !isKnownTo(known, session.shopId);
  if (known && !isStranger) return known;
  // The tills find him at once.
  const { unitId } = session;
  push({ type: 'KZMessageSyncTableData', body: { val: 'sc_user_cust' } }, { unitId });
  if (known) return joinShop('sc_user_cust', known, session);
  return newCustomer({ userName: phoneName(mobile), mobile }, session);
}
