import { Features } from '../../../src/core/rights/Features';
import { readingRights } from '../../../src/core/rights/readingRights';
import type { Fields, Paged } from '../../core/forms/form';
import type { HandlerOf, Handlers } from '../../core/forms/handlers';
import { allow, need, needAny } from '../../core/people/rights';
import { seenNumber } from '../../core/people/seenNumber';
import { type Handler, refuse, type Session } from '../../core/people/session';
import { once } from '../../core/records/once';
import { listRecords, type Rec, records } from '../../core/records/record';
import { say } from '../../core/texts/say';
import { newCustomer, ownerOfNumber } from '../../marketing/claimant';
import { noteCustomerChange } from '../customerChanges';
import { customerRow, getParty, partyOptions } from '../parties';
import { noteShown } from '../shownCards';
import { joinCard, passCard } from '../takeCard';

const STOPPED = 0;

/** Who holds a membership card: it carries a number of its own or the customer's mobile number. */
function holderOf(cardNo: unknown, session: Session, flag = 1) {
  const number = String(cardNo ?? '');
  if (!number) return;
  const customers = records('sc_user_cust', { flag }, session);
  const byCard = customers.find((customer) => customer.cardNo === number);
  // Beside one of plastic, the card taken online has a number that only its own record names.
  const [taken] = byCard ? [] : records('cardVisitor', { cardNo: number, flag: 0 }, session);
  const isHolder = ({ id, vipId }: Rec<'sc_user_cust'>) =>
    id === taken?.custId && vipId === taken.vipId;
  const holder = byCard ?? customers.find(isHolder) ?? ownerOfNumber(number, session);
  return holder?.flag === flag ? holder : undefined;
}

const createHolder: HandlerOf<'vx-amkt-createCustomer'> = ({ cardNo }, session) => {
  if (!cardNo) refuse('会员卡号不能为空');
  const known = holderOf(cardNo, session);
  if (known) return { val: known.id };
  if (holderOf(cardNo, session, STOPPED)) refuse('该客户已停用');
  const number = String(cardNo);
  const userName = say(`会员${number.slice(-4)}`);
  const customer = newCustomer({ userName, cardNo: number, mobile: '', vipFlag: 1 }, session);
  // Otherwise somebody else could still be joined with his card.
  const [waiting] = records('cardVisitor', { cardNo: number, flag: 1 }, session);
  if (waiting) joinCard(waiting, customer, session);
  noteShown(customer.id, session);
  return { val: customer.id };
};

/** Who can take a card over: customers without one. */
const listWithoutCard: Handler<Fields<'searchToken'> & Paged> = (
  { searchToken, pageNo, pageSize },
  session,
) => {
  need(Features.customer.query, session);
  const form = { searchToken, pageNo, pageSize, flag: 1, cardRecFlag: 0 };
  return listRecords('sc_user_cust', form, session, partyOptions('sc_user_cust'));
};

/** A card goes on to another customer, with its numbers. Nobody has two. */
const moveCard: Handler<Fields<'vipId' | 'holderId' | 'custId'>> = (
  { vipId, holderId, custId },
  session,
) => {
  const card = Number(vipId);
  const receiver = getParty('sc_user_cust', custId, session);
  // He got it already when the first answer was lost.
  if (card && Number(receiver.vipId) === card) return { val: receiver.id };
  if (receiver.flag !== 1) refuse('该客户已停用');
  if (Number(receiver.vipId)) refuse('该客户已有会员卡');
  const [holder] = card ? records('sc_user_cust', { vipId: card, flag: '0,1' }, session) : [];
  if (!holder) refuse('该会员卡已解绑');
  // A colleague gave it to somebody else, who would lose it unasked.
  if (holder.id !== Number(holderId)) refuse('该会员卡已换绑给其他客户');
  getParty('sc_user_cust', holder.id, session);
  passCard(holder, receiver, session);
  for (const one of [holder, receiver]) {
    noteCustomerChange(one, getParty('sc_user_cust', one.id, session), session);
  }
  return { val: receiver.id };
};

export default {
  'vx-mdm-listCustWithoutVip': listWithoutCard,
  'vx-mdm-changeBindVip': allow(Features.customer.add, moveCard),
  'vx-amkt-fetchCustomer': ({ cardNo }, session) => {
    needAny([...readingRights.sale, ...readingRights.recharge], session);
    const holder = holderOf(cardNo, session);
    if (holder) noteShown(holder.id, session);
    return (
      holder && {
        ...customerRow(holder, session),
        name: holder.userName,
        mobile: seenNumber(holder.mobile, session),
      }
    );
  },
  'vx-amkt-createCustomer': allow(Features.customer.add, once(createHolder)),
} satisfies Handlers;
