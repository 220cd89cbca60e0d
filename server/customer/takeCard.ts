import { randomInt } from 'node:crypto';
import { usesScore } from '../core/params';
import { waysToWrite } from '../core/people/phoneNumbers';
import { ownerOfShop, refuse, type Session } from '../core/people/session';
import { rows } from '../core/records/db';
import { total } from '../core/records/ledger';
import { annotate, insert, type Rec, records, update } from '../core/records/record';
import { claimant, phoneName } from '../marketing/claimant';
import { noteCustomerChange } from './customerChanges';

/** Joins who took a card with the customer whom the shop knows. */
export function joinCard(
  { id, flag, cardNo, vipId }: Rec<'cardVisitor'>,
  customer: Rec<'sc_user_cust'>,
  session: Session,
) {
  if (flag !== 1) refuse('该会员卡用户已关联客户');
  if (Number(customer.vipId)) refuse('该客户已有会员卡');
  const wasMember = Number(customer.vipFlag) || 0;
  update('cardVisitor', id, { flag: 0, custId: customer.id, wasMember }, session);
  // A card of plastic goes on serving.
  const own = { cardNo: customer.cardNo || cardNo, vipId, vipFlag: 1 };
  const holder = update('sc_user_cust', customer.id, own, session);
  noteCustomerChange(customer, holder, session);
  return holder;
}

/** Who took a card once wasn't noted as a member on his file. */
export function enrolFormerHolders() {
  for (const { id, unitId, shopId } of rows<Pick<Rec<'sc_user_cust'>, 'id' | 'unitId' | 'shopId'>>(
    `SELECT id, unitId, shopId FROM rec WHERE kind = 'sc_user_cust'
     AND json_extract(data, '$.vipId') > 0 AND ifnull(json_extract(data, '$.vipFlag'), 0) = 0`,
  )) {
    const session = ownerOfShop({ unitId, shopId });
    annotate('sc_user_cust', id, { vipFlag: 1 }, session);
    for (const card of records('cardVisitor', { custId: id }, session)) {
      annotate('cardVisitor', card.id, { wasMember: 0 }, session);
    }
  }
}

const NUMBERS = [10 ** 9, 10 ** 10] as const;

/** Of a holder: the record and number of the card that he took online, and the number that he has in plastic. */
export function cardsOf({ id: custId, vipId, cardNo = '' }: Rec<'sc_user_cust'>, session: Session) {
  const [taken] = records('cardVisitor', { vipId, custId }, session);
  // Beside one of plastic, older records name that one's number.
  const ownNumber = Number(vipId) >= NUMBERS[0] ? String(vipId) : taken?.cardNo;
  const online: string = taken ? ownNumber : cardNo;
  // It stays his, whoever gets the other card.
  return { taken, online, plastic: online === cardNo ? '' : cardNo };
}

/** A member who has points stays one. */
export const hasPoints = (custId: number, session: Session) =>
  usesScore(session) && total('score', custId) !== 0;

/** What stays with a holder whose card ends or goes on: he is a member only if he was one without it, or has points. */
export function withoutCard(holder: Rec<'sc_user_cust'>, session: Session) {
  const { taken, plastic } = cardsOf(holder, session);
  // Older cards don't say it.
  const wasMember = Number(taken?.wasMember ?? holder.vipFlag);
  const isMember = plastic || wasMember || hasPoints(holder.id, session);
  return { vipId: 0, cardNo: plastic, vipFlag: isMember ? 1 : 0 };
}

/** A holder's card is another customer's from now on, with its numbers. */
export function passCard(
  holder: Rec<'sc_user_cust'>,
  receiver: Rec<'sc_user_cust'>,
  session: Session,
) {
  const { id, vipId, omcFlag = 0, memberCode = '' } = holder;
  const { taken, online } = cardsOf(holder, session);
  const left = { ...withoutCard(holder, session), omcFlag: 0, memberCode: '' };
  update('sc_user_cust', id, left, session);
  const { userName: nickName, mobile, cardNo } = receiver;
  const bound = { vipId, vipFlag: 1, cardNo: cardNo || online, omcFlag, memberCode };
  update('sc_user_cust', receiver.id, bound, session);
  const wasMember = Number(receiver.vipFlag) || 0;
  const own = { cardNo: online, custId: receiver.id, wasMember, isUnnamed: 0 };
  if (taken) update('cardVisitor', taken.id, own, session);
  else if (online) insert('cardVisitor', { ...own, nickName, mobile, vipId, flag: 0 }, session);
}

/** Gives whoever has proved his number the shop's card, once. */
export function takeCard(shop: Rec<'shop'>, mobile: string): Rec<'sc_user_cust'> {
  const session = ownerOfShop({ ...shop, shopId: shop.id });
  const customer = claimant(mobile, session);
  if (Number(customer.vipId)) return customer;
  // The till reads it, so nobody may guess another one's.
  const vipId = randomInt(...NUMBERS);
  const { userName: nickName } = customer;
  // Whom nobody has named may be one of the regulars: the shop can say so.
  const isUnnamed = nickName === phoneName(mobile) ? 1 : 0;
  const own = { nickName, mobile, cardNo: String(vipId), vipId, isUnnamed };
  const mobileIn = waysToWrite(mobile, session).join();
  const [waiting] = records('cardVisitor', { mobileIn, flag: 1 }, session);
  if (waiting) return joinCard(waiting, customer, session);
  // Who had one before stands among its holders already.
  const [former] = records('cardVisitor', { custId: customer.id, flag: 0 }, session);
  const visitor = former
    ? update('cardVisitor', former.id, { ...own, flag: 1 }, session)
    : insert('cardVisitor', own, session);
  return joinCard(visitor, customer, session);
}
