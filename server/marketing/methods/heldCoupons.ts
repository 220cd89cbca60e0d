import { Features } from '../../../src/core/rights/Features';
import { HIDDEN } from '../../../src/core/texts/hidden';
import type { Fields, NamedRecords } from '../../core/forms/form';
import type { HandlerOf, Handlers } from '../../core/forms/handlers';
import { allow, may } from '../../core/people/rights';
import { type Handler, refuse, type Session, writing } from '../../core/people/session';
import { caption } from '../../core/records/captions';
import { once } from '../../core/records/once';
import { find, get, idsIn } from '../../core/records/record';
import { getParty } from '../../customer/parties';
import { customerStats, kindStats } from '../couponStats';
import { countHeld, type HeldForm, listHeld, usableIds, voidHeld } from '../heldCoupons';
import { COUPON_STATE } from '../promotions';

const { coupons, customer } = Features;

const customerIdOf = ({ custId }: HeldForm, session: Session) =>
  getParty('sc_user_cust', custId, session).id;

const listOfCustomer: HandlerOf<'vx-rofa-getListBuyerCouponsForSeller'> = (
  { flags, pageNo, pageSize, ...form },
  session,
) => listHeld({ flags, pageNo, pageSize, custId: customerIdOf(form, session) }, session);

/** Who holds what is for those who give coupons out, or may see all customers. */
const forWhoSeesCustomers =
  <Sent>(handler: Handler<Sent>): Handler<Sent> =>
  (form, session) => {
    if (!may(coupons.grant, session) && !may(customer.query, session))
      refuse('您没有查看客户的权限');
    return handler(form, session);
  };

/** What a list of one coupon's pieces asks for, whoever holds them. */
const conditionsOfCoupon = ({ couponId, ...form }: HeldForm, session: Session): HeldForm => {
  const { searchToken, flags, receiveDateGte, receiveDateLte, pageNo, pageSize } = form;
  const asked = { searchToken, flags, receiveDateGte, receiveDateLte, pageNo, pageSize };
  return { ...asked, couponId: get('coupon', couponId, session).id };
};

/** All pieces of a coupon, each with its holder. */
const listOfCoupon: Handler<HeldForm> = (form, session) => {
  const found = listHeld(conditionsOfCoupon(form, session), session);
  const seesPhones = may(customer.checkPhone, session);
  const rows = found.rows.map((held) => {
    const holder = find('sc_user_cust', held.custId, session);
    const mobile = seesPhones ? (holder?.mobile ?? '') : HIDDEN;
    return { ...held, custName: caption('custId', held.custId, session), mobile };
  });
  return { ...found, rows };
};

/** Named ones, or all that the list finds less some; used and expired ones stay as they are. */
const cancelSeveral: Handler<HeldForm & Fields<'excludeIds' | 'ids' | 'selectAll'>> = (
  { selectAll, excludeIds, ...form },
  session,
) => {
  const usable = usableIds(conditionsOfCoupon(form, session), session);
  const ids = (selectAll ? excludeIds : form.ids) || undefined;
  const named = new Set(idsIn({ ids }));
  const chosen = usable.filter((id) => (selectAll ? !named.has(id) : named.has(id)));
  if (!chosen.length) refuse('没有可作废的优惠券');
  return { val: voidHeld(chosen, session) };
};

/** One that was used or has ended meanwhile isn't cancelled any more. */
const cancelOne: Handler<NamedRecords> = (form, session) => {
  const [id] = idsIn(form);
  const { custId, flag } = get('custCoupon', id, session);
  getParty('sc_user_cust', custId, session);
  if (flag === COUPON_STATE.void) return { val: 0 };
  if (!usableIds({ custId }, session).includes(id)) refuse('此优惠券已使用、已过期或已作废');
  return { val: voidHeld([id], session) };
};

export default {
  'vx-rofa-getListBuyerCouponsForSeller': listOfCustomer,
  'vx-rofa-getStatisticBuyerCouponsForSeller': (form, session) =>
    countHeld(customerIdOf(form, session), session),
  'vx-rofa-deleteCoupon': allow(customer.deleteCoupon, writing(cancelOne)),
  'vx-rofa-couponGrant-list': forWhoSeesCustomers(listOfCoupon),
  'vx-rofa-couponGrant-cancel': allow(customer.deleteCoupon, once(cancelSeveral)),
  'vx-rofa-coupon-stat': forWhoSeesCustomers(kindStats),
  'vx-rofa-coupon-custStat': forWhoSeesCustomers(customerStats),
} satisfies Handlers;
