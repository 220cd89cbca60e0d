import { Features } from '../../../src/core/rights/Features';
import type { Fields, Paged } from '../../core/forms/form';
import type { HandlerOf, Handlers } from '../../core/forms/handlers';
import { joinShop } from '../../core/people/knownTo';
import { allow } from '../../core/people/rights';
import { seenNumber } from '../../core/people/seenNumber';
import { type Handler, refuse } from '../../core/people/session';
import { get, listRecords } from '../../core/records/record';
import { newCustomer, ownerOfNumber } from '../../marketing/claimant';
import { marketStep } from '../memberCards';
import { getParty } from '../parties';
import { joinCard } from '../takeCard';

/* People who took the card of a shop. */

/** Those who are no customers yet; with `withKnown` all others too, each with his customer. */
const listVisitors: Handler<Fields<'searchToken' | 'withKnown'> & Paged> = (
  { pageNo, pageSize, searchToken, withKnown },
  session,
) =>
  listRecords(
    'cardVisitor',
    { pageNo, pageSize, searchToken, flag: Number(withKnown) === 1 ? '0,1' : 1 },
    session,
    {
      search: ['nickName', 'mobile'],
      orderBy: 'flag desc,id desc',
      each: (visitor) => ({ ...visitor, mobile: seenNumber(visitor.mobile, session) }),
    },
  );

/** His card is that of a customer whom the shop knows already. */
const linkVisitor: HandlerOf<'vx-mdm-relevanceVisitor'> = ({ id, localCustId }, session) => {
  const visitor = get('cardVisitor', id, session);
  return joinCard(visitor, getParty('sc_user_cust', localCustId, session), session).id;
};

/** Whoever has his number already is who he is. */
const addVisitor: HandlerOf<'vx-mdm-createCustomerByVisitor'> = ({ id }, session) => {
  const { nickName: userName, mobile = '' } = get('cardVisitor', id, session);
  const known = mobile && ownerOfNumber(mobile, session);
  if (known) {
    if (known.flag === 0) refuse('该客户已停用');
    const { id: localCustId } = joinShop('sc_user_cust', known, session);
    return { val: linkVisitor({ id, localCustId }, session) };
  }
  const customer = newCustomer({ userName, mobile }, session);
  linkVisitor({ id, localCustId: customer.id }, session);
  return { val: customer.id };
};

export default {
  'vx-amkt-fetchUnbindCustomer': marketStep(Features.customer.query, listVisitors),
  'vx-mdm-loadVisitorList': allow(Features.customer.query, listVisitors),
  'vx-mdm-relevanceVisitor': allow(Features.customer.add, linkVisitor),
  'vx-mdm-createCustomerByVisitor': allow(Features.customer.add, addVisitor),
} satisfies Handlers;
