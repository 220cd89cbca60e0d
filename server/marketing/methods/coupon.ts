import { randomUUID } from 'node:crypto';
import { Features } from '../../../src/core/rights/Features';
import type { Fields } from '../../core/forms/form';
import type { HandlerOf, Handlers } from '../../core/forms/handlers';
import { mayEnter } from '../../core/people/authorizations';
import { allow, may, need } from '../../core/people/rights';
import { type Handler, refuse, type Session, writing } from '../../core/people/session';
import { value } from '../../core/records/db';
import { once } from '../../core/records/once';
import {
  flag,
  get,
  idsIn,
  insert,
  listRecords,
  type Rec,
  records,
  update,
} from '../../core/records/record';
import { visitorAddress } from '../../core/visitorAddress';
import { partyOptions } from '../../customer/parties';
import { namedToday, type OfferedGoods, spuListOf } from '../../goods/goodsRange';
import {
  COUPON_KIND_STATE,
  type CouponForm,
  couponReader,
  givenKind,
  isInState,
  newCoupon,
  shownCoupons,
} from '../couponKinds';
import {
  type CouponPlan,
  type PlanForm,
  planStates,
  readPlan,
  savePlan,
  switchPlan,
  tryBirthday,
  tryWelcome,
} from '../couponPlans';
import {
  askToGiveAgain,
  couponCustomers,
  groupedByCoupon,
  issueCoupons,
  selectedCustomers,
  servedToday,
} from '../grantCoupons';
import { toChange } from '../ownOffers';

const { coupons, customer } = Features;

const ALL = 0;

/** Shows kinds with whether the person may stop them and add goods, or only give them out. */
function kindReader(session: Session) {
  const read = couponReader(session);
  return (coupon: Rec<'coupon'>) => ({
    ...read(coupon),
    mayChange: mayEnter(coupon.shopId, session),
  });
}

/** The kinds of coupons in some states. Their goods can be thousands, and no list shows them. */
const listKinds: HandlerOf<'vx-rofa-fetchListForSeller'> = (
  { flags = '0,1', sendType, ...form },
  session,
) => {
  const asked = { ...form, ...(Number(sendType) !== ALL && { sendType }) };
  return listRecords('coupon', asked, session, {
    search: ['title'],
    omit: ['spuList'],
    optional: ['bizType', 'bizTypeNe', 'sendType'],
    conditions: () => [isInState(flags)],
    each: kindReader(session),
  });
};

function oneKind(id: unknown, session: Session) {
  const coupon = kindReader(session)(get('coupon', id, session));
  return { ...coupon, ...(coupon.spuList && { spuList: namedToday(coupon.spuList, session) }) };
}

/** Whom a form gives a coupon to: those named, or all of a selection. */
function customersOf(
  { selectAll, custIds }: Fields<'selectAll' | 'custIds'>,
  session: Session,
): number[] {
  return selectAll ? selectedCustomers(selectAll, session) : idsIn({ ids: custIds || undefined });
}

const saveKind: Handler<CouponForm & Fields<'custIds' | 'selectAll'>> = (form, session) => {
  const { id } = insert('coupon', newCoupon(form, session), session);
  const custIds = customersOf(form, session);
  if (form.selectAll && !custIds.length) refuse('没有符合条件的客户');
  if (custIds.length) {
    need(coupons.grant, session);
    issueCoupons([{ couponId: id, num: form.grantNum || 1, custIds }], session);
  }
  return { val: id };
};

const issue: HandlerOf<'vx-rofa-grantCoupsV2', 'couponId' | 'custId' | 'num'> = (
  { list, selectAll, ...form },
  session,
) => {
  const entries = list ?? [form];
  const given = groupedByCoupon(
    selectAll
      ? [{ ...entries[0], custIds: selectedCustomers(selectAll, session) }]
      : entries.map(({ custId, ...entry }) => ({ ...entry, custIds: [custId] })),
  );
  askToGiveAgain(given, form, session);
  issueCoupons(given, session);
  const couponIds = given.map(({ couponId }) => couponId);
  const custIds = given.flatMap((one) => one.custIds);
  return { val: servedToday(couponIds, custIds, session).length };
};

/** The older form names one coupon, and customers by their own ids or by those of their cards. */
const issueToMany: HandlerOf<'vx-rofa-grantCoups'> = (form, session) => {
  const { coupId, num, vipIds, custIds } = form;
  const ids = vipIds
    ? records('sc_user_cust', { vipId: vipIds, flag: 1 }, session).map(({ id }) => id)
    : idsIn({ ids: custIds });
  const given = [{ couponId: coupId, num, custIds: ids }];
  askToGiveAgain(given, form, session);
  return { val: issueCoupons(given, session) };
};

const hadOf = (custId: number, couponId: unknown) =>
  value(
    `SELECT count(*) FROM rec WHERE json_extract(data, '$.coupId') = ?
     AND json_extract(data, '$.custId') = ? AND flag > 0`,
    Number(couponId) || 0,
    custId,
  ) ?? 0;

/** Customers who have a coupon or don't, for whoever gives coupons out or may see all customers. */
const listCustomers: HandlerOf<'vx-mdm-listCustForCouponV2'> = (form, session) => {
  if (!may(coupons.grant, session) && !may(customer.query, session)) return { rows: [], total: 0 };
  const seesPhones = may(customer.checkPhone, session);
  const options = partyOptions('sc_user_cust');
  return listRecords('sc_user_cust', { couponId: 0, ...form, flag: 1 }, session, {
    ...options,
    each: ({ id, userName, mobile, vipId = 0, omcFlag = 0 }) => ({
      id,
      name: userName,
      vipId,
      omcFlag,
      couponNum: hadOf(id, form.couponId),
      ...(seesPhones && { mobile }),
    }),
  });
};

const listCardHolders: HandlerOf<'vx-rofa-fetchListCustForCoup'> = (
  { coupId, searchToken },
  session,
) => {
  const had = new Set(couponCustomers({ couponId: coupId, haveCoupon: 1 }, session));
  const found = records('sc_user_cust', { searchToken, flag: 1 }, session);
  return {
    rows: found.map(({ id, vipId, rank }) => ({ id, vipId, rank, haveCoup: had.has(id) })),
  };
};

/** Goods can be added to a coupon that holds for some; taking them away would break a promise. */
const addGoods: Handler<Fields<'id' | 'spuList'>> = ({ id, spuList }, session) => {
  const coupon = givenKind(id, session);
  if (Number(coupon.spuRange) !== 3) refuse('此优惠券适用于全部货品，无需添加');
  const known = new Set((coupon.spuList ?? []).map(({ spuId }: OfferedGoods) => Number(spuId)));
  const added = spuListOf({ spuList }, session).filter(({ spuId }) => !known.has(spuId));
  update('coupon', coupon.id, { spuList: [...(coupon.spuList ?? []), ...added] }, session);
  return { val: added.length };
};

/** What customers open by an address that nobody can guess: a coupon to claim, or the shop's card. */
const makeShare: Handler<Fields<'jsonString'>> = ({ jsonString }, session) => {
  const { couponId } = jsonString ?? {};
  if (couponId) givenKind(couponId, session);
  return { id: insert('share', { couponId, shareId: randomUUID() }, session).shareId };
};

const plan = (planKind: CouponPlan, right: string = coupons.rules) => ({
  read: (_form: unknown, session: Session) => readPlan(planKind, session),
  save: allow(
    right,
    once((form: PlanForm, session) => savePlan(planKind, form, session)),
  ),
  enable: allow(
    right,
    writing(({ id }, session) => switchPlan(planKind, id, 1, session)),
  ),
  disable: allow(
    right,
    writing(({ id }, session) => switchPlan(planKind, id, 0, session)),
  ),
});

const sale = plan('billedCoupsPlan');
const ratio = plan('billRatioCoupPlan');
const recharge = plan('rechargeCoupsPlan');
const memberDay = plan('memberDayCoupPlan');
const birthday = plan('birthdayCoupPlan');
const newCustomer = plan('newUserCoupPlan', coupons.coupons);

export default {
  'vx-rofa-fetchListForSeller': listKinds,
  'vx-rofa-getByIdForSeller': ({ id }, session) => oneKind(id, session),
  'vx-rofa-checkCoupons': (form, session) => ({
    rows: shownCoupons(records('coupon', { ids: idsIn(form).join() || '0' }, session), session).map(
      ({ id, flag: state }) => ({ id, flag: state }),
    ),
  }),
  'vx-rofa-saveCoup': allow(coupons.add, once(saveKind)),
  'vx-rofa-coupon-disable': allow(
    toChange('coupon', coupons.stop),
    flag('coupon', COUPON_KIND_STATE.stopped),
  ),
  'vx-rofa-coupon-addGoods': allow(toChange('coupon', coupons.add), writing(addGoods)),
  'vx-rofa-coupon-baseInfo': ({ id }, session) => oneKind(id, session),
  'vx-amkt-getShareId': allow(coupons.grant, writing(makeShare)),
  'vx-rofa-coupon-shareUrl': ({ shareId }, session) => ({
    val: visitorAddress(session, `/web/coupon?shareId=${encodeURIComponent(shareId)}`),
  }),

  'vx-mdm-listCustForCouponV2': listCustomers,
  'vx-rofa-fetchListCustForCoup': allow(coupons.grant, listCardHolders),
  'vx-rofa-grantCoupsV2': allow(coupons.grant, once(issue)),
  'vx-rofa-grantCoups': allow(coupons.grant, once(issueToMany)),

  'vx-rofa-giveCoupsPlan': (_form, session) => planStates(session),
  'vx-rofa-billedCoupsPlan': sale.read,
  'vx-rofa-billedCoupsPlan-save': sale.save,
  'vx-rofa-billedCoupsPlan-enable': sale.enable,
  'vx-rofa-billedCoupsPlan-disable': sale.disable,
  'vx-rofa-billRatioCoupPlan': ratio.read,
  'vx-rofa-billRatioCoupPlan-save': ratio.save,
  'vx-rofa-billRatioCoupPlan-enable': ratio.enable,
  'vx-rofa-billRatioCoupPlan-disable': ratio.disable,
  'vx-rofa-rechargeCoupsPlan': recharge.read,
  'vx-rofa-rechargeCoupsPlan-save': recharge.save,
  'vx-rofa-rechargeCoupsPlan-enable': recharge.enable,
  'vx-rofa-rechargeCoupsPlan-disable': recharge.disable,
  'vx-rofa-getMemberDayCouponPlan': memberDay.read,
  'vx-rofa-saveMemberDayCouponPlan': memberDay.save,
  'vx-rofa-enableMemberDayCouponPlan': memberDay.enable,
  'vx-rofa-disableMemberDayCouponPlan': memberDay.disable,
  'vx-rofa-getBirthdayCouponPlan': birthday.read,
  'vx-rofa-saveBirthdayCouponPlan': birthday.save,
  'vx-rofa-disableBirthdayCouponPlan': birthday.disable,
  'vx-rofa-getNewUserCouponPlan': newCustomer.read,
  'vx-rofa-saveNewUserCouponPlan': newCustomer.save,
  'vx-rofa-disableNewUserCouponPlan': newCustomer.disable,
  'vx-rofa-simulateMemberRegisterGrantCoup': (form, session) => ({
    rows: tryWelcome(form, session),
  }),
  'vx-rofa-simulateBirthdayGrantCoup': (form, session) => ({ rows: tryBirthday(form, session) }),
} satisfies Handlers;
