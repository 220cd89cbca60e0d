import { Features } from '../../../src/core/rights/Features';
import type { Fields } from '../../core/forms/form';
import type { HandlerOf, Handlers } from '../../core/forms/handlers';
import { allow, need, needAny } from '../../core/people/rights';
import { type Handler, refuse, type Session } from '../../core/people/session';
import { caption, withCaptions } from '../../core/records/captions';
import { annotate, idsIn, type Rec, records } from '../../core/records/record';
import { countHeld } from '../../marketing/heldCoupons';
import { COUPON_STATE } from '../../marketing/promotions';
import { labelsOf } from '../customerLabels';
import { buyerOf, customerPortrait, customerStat, lastPurchase } from '../customerStat';
import { forgetPhones, hasNumber } from '../ownPage';
import { checkNumber, correctableOpening, customerRow, getParty } from '../parties';
import { withoutCard } from '../takeCard';
import { usableCards } from '../timesCards';
import { changeParty } from './partySave';

const { customer } = Features;

/** Everything that is known of a customer, as far as the person may see it. */
const fullRecord: HandlerOf<'vx-mdm-user-cust-getFullDtoById'> = ({ id }, session) => {
  needAny([customer.query, customer.add], session);
  const record = getParty('sc_user_cust', id, session);
  const { extProps = [], address = '', staffIds, ...known } = record;
  const [staffId = 0] = idsIn({ ids: staffIds });
  const { balance, storedBalance, giftBalance, score, ...userCust } = customerRow(known, session);
  return {
    userCust: {
      ...withCaptions([{ ...userCust, staffId }], session)[0],
      ...correctableOpening(known.id, session),
    },
    address: { detailAddr: address },
    labels: labelsOf(record, session),
    extProps,
  };
};

const counts = (form: Fields<'compId'>, session: Session) => ({
  couponsNum: countHeld(Number(form.compId), session)[COUPON_STATE.usable],
  timesCardReceiveNum: usableCards(Number(form.compId), session).length,
});

const couponsAndCards: HandlerOf<'vx-mdm-fetchCouponsAndTimesCard'> = (form, session) => {
  const { id } = getParty('sc_user_cust', form.compId, session);
  const buyer = buyerOf({ compId: id }, session);
  return { ...counts(form, session), lastDate: lastPurchase(buyer) ?? '' };
};

const statistics: HandlerOf<'vx-mdm-user-cust-stat'> = (form, session) => {
  const { id, avatar } = getParty('sc_user_cust', form.compId, session);
  const { custStat } = customerStat(buyerOf({ ...form, compId: id }, session));
  const name = caption('custId', id, session);
  return { ...custStat, ...counts(form, session), name, docId: avatar ?? '' };
};

const portrait: HandlerOf<'vx-bi-cust-impression-combDataForSaas'> = (form, session) => {
  need(customer.statistical, session);
  const { id } = getParty('sc_user_cust', form.compId, session);
  return customerPortrait(buyerOf({ ...form, compId: id }, session));
};

/** Takes away the number that somebody's phone has brought when it was taken for the customer's. */
function dropPhone(holder: Rec<'sc_user_cust'>, session: Session) {
  const brought = records('cardVisitor', { numberOf: holder.id, flag: '-1,0' }, session);
  for (const { id } of brought) annotate('cardVisitor', id, { numberOf: 0 }, session);
  if (!brought.some(({ mobile = '' }) => hasNumber(holder, mobile))) return;
  checkNumber(holder.mobile, '', session);
  changeParty('sc_user_cust', holder.id, { mobile: '' }, session);
}

/** The customer no longer holds the card; one of the mall is bound to somebody else there. */
const unbindCard: Handler<Fields<'custId' | 'vipId'>> = ({ custId, vipId }, session) => {
  const holder = getParty('sc_user_cust', custId, session);
  if (!Number(holder.vipId) || Number(holder.vipId) !== Number(vipId)) refuse('该会员卡已解绑');
  if (Number(holder.omcFlag) === 1) refuse('该会员卡只能更换绑定');
  changeParty('sc_user_cust', holder.id, withoutCard(holder, session), session);
  dropPhone(holder, session);
  forgetPhones(holder.id);
  return { val: holder.id };
};

export default {
  'vx-mdm-user-cust-getFullDtoById': fullRecord,
  'vx-mdm-fetchCouponsAndTimesCard': couponsAndCards,
  'vx-mdm-user-cust-stat': statistics,
  'vx-bi-cust-impression-combDataForSaas': portrait,
  'vx-mdm-unbindVip': allow(customer.add, unbindCard),
} satisfies Handlers;
