import { COUPON_KIND_STATE, newCoupon } from './couponKinds';
import { savePlan } from './couponPlans';
import { issueCoupons } from './grantCoupons';
import { dateText, insert, type Rec, records } from './record';
import type { Form, Session } from './session';

const DAY_MS = 24 * 60 * 60 * 1000;

const inDays = (days: number) => dateText(new Date(Date.now() + days * DAY_MS));

const off = (money: number, from: number) => ({
  execDto: { execType: 5, execNum: money },
  groupValueLimit: from,
});
const afterReceipt = (days: number) => ({
  ...{ effectPeriodType: 1, receiveEffectPeriod: days, receiveEffectPeriodUnit: 2 },
});
const between = (from: number, to: number) => ({
  effectPeriodType: 0,
  effectiveDate: `${inDays(from)} 00:00:00`,
  expiresDate: `${inDays(to)} 23:59:59`,
});

/** Customers whom no bill of the demonstration shop needs without coupons. */
const HOLDERS = [150, 158];
const CHOSEN_GOODS = 8;

/** A coupon of each kind and state, some of them in customers' hands, and what new customers get. */
export function seedCoupons(session: Session) {
  const add = (form: Form, state: Form = {}): Rec =>
    insert('coupon', { ...newCoupon({ bizType: 0, ...form }, session), ...state }, session);

  const classic = add({ title: '满300减40', ...off(40, 300), ...afterReceipt(30) });
  const [first] = records('dres_style', { flag: 1, special: 0, servFlag: 0 }, session);
  const { classId } = first;
  const goods = records('dres_style', { flag: 1, special: 0, servFlag: 0, classId }, session);
  const discount = add({
    ...{ title: '指定款85折', execDto: { execType: 1, execNum: 8.5 }, groupValueLimit: 0 },
    ...{ spuRange: 3, spuList: goods.slice(0, CHOSEN_GOODS).map(({ id }) => ({ spuId: id })) },
    ...between(0, 60),
  });
  const claimed = { sendType: 2, totalQuantity: 200, getLimit: 1 };
  add({ title: '扫码领20元', ...off(20, 199), ...afterReceipt(7), ...claimed });
  add(
    { title: '开业满100减10', ...off(10, 100), ...afterReceipt(30) },
    { flag: COUPON_KIND_STATE.stopped },
  );
  add({ title: '上月满500减80', ...off(80, 500), ...between(0, 1) }, between(-40, -10));

  const custIds = records('sc_user_cust', { flag: 1 }, session)
    .slice(...HOLDERS)
    .map(({ id }) => id);
  if (custIds.length) {
    const given = [classic, discount].map(({ id }) => ({ couponId: id, custIds }));
    issueCoupons(given, session);
  }

  const welcome = add({ title: '新客满500减50', bizType: 2, ...off(50, 500), ...afterReceipt(30) });
  const execs = [{ id: welcome.id, num: 1 }];
  savePlan('newUserCoupPlan', { shopIds: [-1], execs }, session);
}
