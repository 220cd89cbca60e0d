import { randomInt } from 'node:crypto';
import { ownerOfShop } from '../core/customerLinks';
import { insert, type Rec, records, update } from '../core/record';
import { refuse, type Session } from '../core/session';
import { provesNumber } from '../core/smsCodes';
import { claimant } from '../marketing/claimant';

/** Joins who took a card with the customer whom the shop knows. */
export function joinCard(
  { id, flag, cardNo, vipId }: Rec<'cardVisitor'>,
  customer: Rec<'sc_user_cust'>,
  session: Session,
) {
  if (flag !== 1) refuse('该会员卡用户已关联客户');
  if (Number(customer.vipId)) refuse('该客户已有会员卡');
  update('cardVisitor', id, { flag: 0, custId: customer.id }, session);
  // A card of plastic goes on serving.
  const own = { cardNo: customer.cardNo || cardNo, vipId };
  return update('sc_user_cust', customer.id, own, session);
}

/** What a customer has in plastic is his, whoever gets the card that he took online. */
export function plasticNumber(customer: Rec<'sc_user_cust'>, session: Session): string {
  const { id: custId, vipId, cardNo = '' } = customer;
  const [taken] = records('cardVisitor', { vipId, custId }, session);
  return taken && taken.cardNo !== cardNo ? cardNo : '';
}

const NUMBERS = [10 ** 9, 10 ** 10] as const;

/** Gives whoever proves his number the shop's card, once. */
export function takeCard(shop: Rec<'shop'>, mobile: string, code: string): Rec<'sc_user_cust'> {
  provesNumber(mobile, code, 'claim');
  const session = ownerOfShop({ ...shop, shopId: shop.id });
  const customer = claimant(mobile, session);
  if (Number(customer.vipId)) return customer;
  // The till reads it, so nobody may guess another one's.
  const vipId = randomInt(...NUMBERS);
  const own = { nickName: customer.userName, mobile, cardNo: String(vipId), vipId };
  const [waiting] = records('cardVisitor', { mobile, flag: 1 }, session);
  if (waiting) return joinCard(waiting, customer, session);
  // Who had one before stands among its holders already.
  const [former] = records('cardVisitor', { custId: customer.id, flag: 0 }, session);
  const visitor = former
    ? update('cardVisitor', former.id, { ...own, flag: 1 }, session)
    : insert('cardVisitor', own, session);
  return joinCard(visitor, customer, session);
}
