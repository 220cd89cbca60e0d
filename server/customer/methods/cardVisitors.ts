import { Features } from '../../../src/core/rights/Features';
import type { Fields, Paged } from '../../core/forms/form';
import type { HandlerOf, Handlers } from '../../core/forms/handlers';
import { reaches } from '../../core/outside';
import { isApart, isKnownTo, joinShop } from '../../core/people/knownTo';
import { allow } from '../../core/people/rights';
import { seenNumber } from '../../core/people/seenNumber';
import { type Handler, refuse, type Session } from '../../core/people/session';
import { askedCodes } from '../../core/people/smsCodes';
import { askFirst } from '../../core/records/consent';
import { annotate, find, get, listRecords, type Rec, update } from '../../core/records/record';
import { newCustomer, ownerOfNumber } from '../../marketing/claimant';
import { noteCustomerChange } from '../customerChanges';
import { marketStep } from '../memberCards';
import { HAS_NOTHING, hasNothing, joinPhone } from '../onPhone';
import { getParty } from '../parties';
import { joinCard } from '../takeCard';
import { changeParty } from './partySave';

/* People who took the card of a shop. */

const UNNAMED = "json_extract(data, '$.isUnnamed') = 1";

/** Those who are no customers yet, or may be others; with `withKnown` all the rest too, each with his customer. */
const listVisitors: Handler<Fields<'searchToken' | 'withKnown'> & Paged> = (
  { pageNo, pageSize, searchToken, withKnown },
  session,
) =>
  listRecords('cardVisitor', { pageNo, pageSize, searchToken, flag: '0,1' }, session, {
    conditions: () =>
      Number(withKnown) === 1
        ? []
        : [[`(flag = 1 OR ${UNNAMED} AND ${HAS_NOTHING("json_extract(rec.data, '$.custId')")})`]],
    search: ['nickName', 'mobile'],
    orderBy: 'flag desc,isUnnamed desc,id desc',
    each: (visitor) => ({
      ...visitor,
      mobile: seenNumber(visitor.mobile, session),
      isUnnamed: Number(visitor.isUnnamed === 1 && hasNothing(visitor.custId)),
    }),
  });

/** He is nobody whom the shop has known before. */
const nameVisitor = ({ id, custId }: Rec<'cardVisitor'>, session: Session): number =>
  update('cardVisitor', id, { isUnnamed: 0 }, session) && custId;

/** His card is that of a customer whom the shop knows already. */
function joinVisitor(
  visitor: Rec<'cardVisitor'>,
  customer: Rec<'sc_user_cust'>,
  session: Session,
): number {
  const phone = visitor.isUnnamed === 1 && find('sc_user_cust', visitor.custId, session);
  if (!phone) return joinCard(visitor, customer, session).id;
  if (phone.id === customer.id) return nameVisitor(visitor, session);
  // His phone shows what belongs to its number.
  if (customer.mobile) refuse('该客户已登记其他手机号，如已更换，请先修改客户的手机号');
  const { mobile } = phone;
  noteCustomerChange(customer, joinPhone(phone, customer, session), session);
  annotate('cardVisitor', visitor.id, { numberOf: customer.id }, session);
  return changeParty('sc_user_cust', customer.id, { mobile }, session).id;
}

const linkVisitor: HandlerOf<'vx-mdm-relevanceVisitor', 'consent'> = (form, session) => {
  const visitor = get('cardVisitor', form.id, session);
  const customer = getParty('sc_user_cust', form.localCustId, session);
  const id = joinVisitor(visitor, customer, session);
  // Whoever is taken for her pays with her money.
  const question = `“${visitor.nickName}”和“${customer.userName}”的两份资料将合并，此会员卡可使用该客户的储值和积分。请确认是同一位客户。`;
  if (visitor.custId !== customer.id) askFirst([question], form);
  return id;
};

/** Whoever has his number already is who he is. */
const addVisitor: HandlerOf<'vx-mdm-createCustomerByVisitor'> = ({ id }, session) => {
  const visitor = get('cardVisitor', id, session);
  const { nickName: userName, mobile = '' } = visitor;
  if (visitor.isUnnamed === 1) return { val: nameVisitor(visitor, session) };
  const known = mobile && ownerOfNumber(mobile, session);
  if (known) {
    if (known.flag === 0) refuse('该客户已停用');
    return { val: joinVisitor(visitor, joinShop('sc_user_cust', known, session), session) };
  }
  const customer = newCustomer({ userName, mobile }, session);
  return { val: joinVisitor(visitor, customer, session) };
};

/** Who takes the card or a coupon without a message asks for his code in the shop, where one sees whose number it is. */
function listCodes(_form: unknown, session: Session) {
  const isHidden = (known: Rec<'sc_user_cust'>) =>
    isApart('sc_user_cust', session) && !isKnownTo(known, session.shopId);
  const rows = reaches('sms', session) ? [] : askedCodes(session.unitId);
  return {
    rows: rows.map(({ mobile, ...code }) => {
      const known = ownerOfNumber(mobile, session);
      const named = known && !isHidden(known) ? { custId: known.id, userName: known.userName } : {};
      return { mobile: seenNumber(mobile, session), ...code, ...named };
    }),
  };
}

export default {
  'vx-mdm-cardCodes': allow(Features.customer.query, listCodes),
  'vx-amkt-fetchUnbindCustomer': marketStep(Features.customer.query, listVisitors),
  'vx-mdm-loadVisitorList': allow(Features.customer.query, listVisitors),
  'vx-mdm-relevanceVisitor': allow(Features.customer.add, linkVisitor),
  'vx-mdm-createCustomerByVisitor': allow(Features.customer.add, addVisitor),
} satisfies Handlers;
