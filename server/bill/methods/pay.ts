/*
 * Answers what a till asks while a bill is being paid: how stored and gift money may be used,
 * which coupons fit, what points, coupons or cash the bill would bring, and whether an online
 * payment can start, has arrived or goes back. The handlers keep nothing between requests; they
 * read rules and records by session each time. Trials for coupons and cash back only calculate,
 * while the rule savers write. The table at the end ties each handler to its key and, where one is
 * needed, to a right.
 */
import {
  PayMode,
  PayMoneyRoundMode,
  PayPriority,
  PayType,
  type StoredPayRule,
} from '../../../src/bill/StoredPayRules';
import type { SaleForm } from '../../../src/bill/saleForm';
import { plus } from '../../../src/core/numbers/DecimalMath';
import { Features } from '../../../src/core/rights/Features';
import { param, tenantOf } from '../../core/params';
import { allow, everybody, may, type Right } from '../../core/people/rights';
import { type Form, type Handler, refuse, type Session } from '../../core/people/session';
import { sendCode } from '../../core/people/smsCodes';
import {
  dateText,
  get,
  insert,
  type Rec,
  records,
  saveSetting,
  setting,
  settingOf,
  update,
} from '../../core/records/record';
import { say } from '../../core/texts/say';
import moneyMethods from '../../customer/methods/money';
import { cashBackOf } from '../../marketing/cashBack';
import { shownCoupons, withoutGoods } from '../../marketing/couponKinds';
import { type CouponPlan, planFor, planInForce, plannedCoupons } from '../../marketing/couponPlans';
import {
  actReductions,
  dueForCoupons,
  isCouponValid,
  ownCouponOff,
  termsOf,
} from '../../marketing/promotions';
import { SCORE_RULES, scoreRule } from '../../points/points';
import { splitStored } from '../billMoney';
import { checkPay, launchPay, refundPay } from '../onlinePay';
import { payChannelOf, takesOnlinePay } from '../payChannel';

const { sale, customer } = Features;

/**
 * What holds until a shop saves its own rule: stored money isn't opened for paying. Both the newer
 * request and the older gift form start from these values, so they agree on a shop without a
 * setting.
 */
const STORED_PAY_RULE = {
  payMode: PayMode.Unopened,
  giftPayMode: PayType.CustomAmount,
  giftPayValue: 0,
  giftPayMoneyRoundMode: PayMoneyRoundMode.None,
  storeValuePayMode: PayType.CustomAmount,
  storeValuePayValue: 0,
  storeValuePayMoneyRoundMode: PayMoneyRoundMode.None,
  payPriority: PayPriority.StoreValue,
};

/**
 * Codes of the older form's `payMode`, used for reading and saving alike. When the rule is closed
 * it says 0 instead.
 */
const RATIO = 1;
const FIXED = 2;

/** What the shop's rule for stored money says of gift money, in an older form. */
const giftRule: Handler = (_form, session) => {
  // Saved fields win over the defaults, and a field that was never saved keeps its default.
  const rule: StoredPayRule = { ...STORED_PAY_RULE, ...settingOf('rechargePayMode', session) };
  // The older form knows gift money only as paid separately, so any other mode is told as closed.
  const isOpen = rule.payMode === PayMode.SeparatePay;
  // As much as the cashier likes is all of it.
  const isFree = rule.giftPayMode === PayType.CustomAmount;
  // A fixed rule of 20 gives payMode 2 and payValue 20. A free amount has no code of its own and
  // goes out as a ratio of 100.
  const type = rule.giftPayMode === PayType.ByFixedAmount ? FIXED : RATIO;
  return {
    opened: isOpen ? 1 : 0,
    payMode: isOpen ? type : 0,
    payValue: isFree ? 100 : Number(rule.giftPayValue) || 0,
    giftPayMoneyRoundMode:
      rule.giftPayMoneyRoundMode === PayMoneyRoundMode.Floor ? 'floor' : 'none',
  };
};

/**
 * Turns the older form back into the stored rule. A free amount, which `giftRule` shows as a ratio
 * of 100, comes back as a real ratio of 100, so saving an unchanged form can change the stored
 * mode.
 */
const saveGiftRule: Handler = (form, session) => {
  const value = Number(form.payValue);
  const isFixed = Number(form.payMode) === FIXED;
  const isOpen = Number(form.opened) === 1;
  // Closing comes before the checks, so a form that only closes the rule needs no valid amount.
  if (!isOpen) return saveSetting('rechargePayMode')({ payMode: PayMode.Unopened }, session);
  // Written as a negation so that a missing or unreadable value, which becomes NaN, is refused
  // too.
  if (!(value > 0)) refuse('请输入大于0的抵扣值');
  if (!isFixed && value > 100) refuse('抵扣比例不能超过100%');
  // Rounding down is kept for ratios only. With a fixed amount the choice is dropped and stored as
  // none.
  const isFloor = !isFixed && form.giftPayMoneyRoundMode === 'floor';
  const rule = {
    payMode: PayMode.SeparatePay,
    giftPayMode: isFixed ? PayType.ByFixedAmount : PayType.ByReceivableRatio,
    giftPayValue: value,
    giftPayMoneyRoundMode: isFloor ? PayMoneyRoundMode.Floor : PayMoneyRoundMode.None,
  };
  return saveSetting('rechargePayMode')(rule, session);
};

const usableCoupons: Handler = (given, session) => {
  const form = given as SaleForm;
  const custId = Number(form.main?.compId) || 0;
  // Worked out once, because every coupon below is measured against the same reductions.
  const reduced = actReductions(form, session);
  const due = dueForCoupons(form, session);
  // Only the day counts for validity: '2026-01-01 10:00:00' is cut to '2026-01-01'. Without a date
  // on the bill it is today.
  const proDate = String(form.main?.proDate ?? dateText()).slice(0, 10);
  const own = records('custCoupon', { custId }, session).filter((mine) =>
    isCouponValid(mine, proDate, Number(form.main?.id)),
  );
  const coupons = own.map((mine) => {
    // A coupon never takes off more than is due: one worth 50 on a bill with 30 due gives 30.
    const money = Math.min(due, ownCouponOff(mine, form, reduced, session).money);
    // Coupons that give nothing stay in the list with usableFlag 0, so the till can still show
    // them.
    return { ...couponOf(mine, session), usableFlag: money > 0 ? 1 : 0, money };
  });
  // The comparison is strict and starts from 0, so the first of equal coupons wins and one that
  // gives nothing is never the best.
  const best = coupons.reduce<Form | undefined>(
    (top, coupon) => (coupon.money > (top?.money ?? 0) ? coupon : top),
    undefined,
  );
  return { usableCoups: coupons, optiCoup: best ? [best] : [] };
};

/** A customer's coupon with what its kind says. */
export function couponOf(mine: Rec<'custCoupon'>, session: Session): Form {
  // Without terms the coupon still gets an answer, just with few fields.
  const coupon = termsOf(mine, session) ?? {};
  const { execType, execNum } = coupon.execDto ?? {};
  const limit = Number(coupon.groupValueLimit ?? 0);
  // With execType 1 and execNum 8 this reads 8折, otherwise an execNum of 10 reads 减10元. A limit of
  // 100 puts 满100元 in front.
  const effect = Number(execType) === 1 ? `${execNum}折` : `减${execNum}元`;
  // The customer's own record comes second, so its fields, the id among them, replace those of the
  // kind. The fields after it replace both.
  return {
    ...coupon,
    ...mine,
    mineId: mine.id,
    cardType: Number(execType) === 1 ? 0 : 1,
    subTitle: say(limit ? `满${limit}元${effect}` : effect),
  };
}

const scoreRules: Handler = (_form, session) => {
  // A kind without a rule becomes an empty list and vanishes here, so the code below meets real
  // rules only.
  const rules = [SCORE_RULES.consumption, SCORE_RULES.recharge, SCORE_RULES.deduction].flatMap(
    (kind) => scoreRule(kind, session) ?? [],
  );
  // The rule by which points are earned now. Deduction is about spending them and may be active
  // beside it, so it is passed over.
  const active = rules.find((rule) => rule.flag === 1 && rule.domainKind !== SCORE_RULES.deduction);
  const items = rules.map((rule) => [rule.domainKind, { ...rule, scoreFlag: 1 }]);
  const { domainKind, money, score } = active ?? {};
  // Each rule stands under its domainKind, next to the fields of the earning rule. If none is
  // active, those three are undefined.
  return { domainKind, money, score, ...Object.fromEntries(items) };
};

/** Points come from buying or from recharging, never from both. */
const saveScoreRule: Handler = ({ domainKind, money, score }, session) => {
  const kind = Number(domainKind);
  const isKnown = Object.values<number>(SCORE_RULES).includes(kind);
  // The negated comparisons refuse NaN as well. A score of 0 is accepted, money of 0 isn't.
  if (!isKnown || !(Number(money) > 0) || !(Number(score) >= 0)) refuse('请输入大于0的数字');
  const fields = { domainKind: kind, money: Number(money), score: Number(score), flag: 1 };
  // An existing rule of this kind is updated, so saving again doesn't add a second row.
  const known = scoreRule(kind, session);
  if (known) update('scoreRule', known.id, fields, session);
  else insert('scoreRule', fields, session);
  const earning: number[] = [SCORE_RULES.consumption, SCORE_RULES.recharge];
  // `1 - index` picks the other one of the pair: for recharge (1) it is consumption (0). Deduction
  // isn't in the pair, so saving it switches nothing off.
  const other = earning.includes(kind) && scoreRule(earning[1 - earning.indexOf(kind)], session);
  if (other) update('scoreRule', other.id, { flag: 0 }, session);
  return { val: 1 };
};

/** The coupons that a bill of this amount would bring its customer. */
const promised =
  (plan: 'billedCoupsPlan' | 'rechargeCoupsPlan'): Handler =>
  ({ details = [], money }, session) => {
    // The sum starts from `money`: two pieces at 30 without money make 60, and a recharge of 100
    // without details makes 100. If both come, they add up.
    const amount = details.reduce(
      (sum: number, { price, buyNum }: Form) => sum + Number(price) * Number(buyNum),
      Number(money) || 0,
    );
    const planned = plannedCoupons(planFor(plan, session), amount, session);
    const coupons = planned.map(({ coupon, num }) => ({ ...withoutGoods(coupon), num }));
    return { rows: shownCoupons(coupons, session) };
  };

/** Without a rule there is no cash back, and an empty answer says so. */
const cashBackTrial: Handler = (given, session) => {
  const { main, details = [], payways = [], fin } = given as SaleForm;
  // The part paid with gift money is handed on separately, since the calculation takes it beside
  // the amount due.
  const { giftPaid } = splitStored(payways, Number(main.compId), session);
  // Only a negative balance changes what is due: a total of 100 with a balance of -30 gives 70,
  // with +30 it stays 100.
  const { verifyMoney = 0, balance = 0 } = fin ?? {};
  // What the customer will owe brings its cash when he pays it.
  const due = plus(main.totalMoney, verifyMoney, Math.min(0, balance));
  const trial = cashBackOf({ details, due, giftPaid }, session);
  return trial && { billedCashAmount: trial.money, calcProcessDigest: trial.steps };
};

/** Money goes back after a return or after a sale is voided. */
const refundRight: Right = ({ billId }, session) =>
  !billId || may(sale.refund, session) ? [] : sale.invalidate;

/** Money that came without goods is given back as a whole: its bill is cancelled, by whoever may do that. */
const refundSale: Handler = ({ billId, finIoId, ...form }, session) =>
  billId
    ? refundPay({ billId, ...form }, session)
    : moneyMethods['vx-mdm-canclePayForCollectMoney']({ ...form, id: finIoId }, session);

const refundRecharge: Handler = ({ billId, finIoId, ...form }, session) => {
  // A recharge whose flag is no longer 1 counts as given back, so a repeated request gets a plain
  // yes and cancels nothing twice. Without a billId there is nothing to look up, and finIoId names
  // the bill.
  const isDone = billId && get('recharge', billId, session).flag !== 1;
  if (isDone) return { val: true };
  const id = billId || finIoId;
  return moneyMethods['vx-rofa-finInVipRechargeBill-deleteBill']({ ...form, id }, session);
};

/**
 * Saving a rule asks for a right, while reading one names none here. The parameter
 * rofa_close_scan_pay set to '1' closes scan payment for a tenant that could otherwise take it.
 */
export default {
  'vx-config-ugr-tenant-checkOnlinePayChannel': (_form, session) => ({
    val:
      takesOnlinePay(session) && param('tenant', tenantOf(session), 'rofa_close_scan_pay') !== '1',
    type: payChannelOf(session),
    flag: 0,
    enableWalletFunc: false,
  }),
  'vx-rofa-salesbill-launchMisOnlinePay': allow(sale.add, launchPay('sale')),
  'vx-rofa-salesbill-checkMisPayFlag': allow(everybody, checkPay('sale')),
  'vx-rofa-salesbill-refound': allow(refundRight, refundSale),
  'vx-rofa-viprecharge-launchMisOnlinePay': allow(customer.chargeAdd, launchPay('recharge')),
  'vx-rofa-viprecharge-checkMisPayFlag': allow(everybody, checkPay('recharge')),
  'vx-rofa-viprecharge-refound': allow(customer.chargeCancel, refundRecharge),

  // A till may know only the end of the number.
  'vx-rofa-storedPayCaptcha-send': ({ custId, mobile }, session) =>
    sendCode(custId ? get('sc_user_cust', custId, session).mobile : mobile, 'pay'),
  'vx-fin-acct-finAcctComp-getRechargePayMode': setting('rechargePayMode', STORED_PAY_RULE),
  'vx-fin-acct-finAcctComp-saveRechargePayMode': allow(
    Features.funcSetting.setting,
    saveSetting('rechargePayMode'),
  ),
  'vx-fin-acct-finAcctComp-getGiftMoneyPayMode': giftRule,
  'vx-fin-acct-finAcctComp-saveGiftMoneyPayMode': allow(Features.funcSetting.setting, saveGiftRule),

  'vx-rofa-salesbill-usableCoups': usableCoupons,
  'vx-rofa-billedCoupsPlan-apply': promised('billedCoupsPlan'),
  'vx-rofa-rechargeCoupsPlan-apply': promised('rechargeCoupsPlan'),
  'vx-act-billedCashPlan-apply': cashBackTrial,
  'vx-rofa-findActOpenRecords': (_form, session) => {
    // Only whether a plan is in force goes out, not the plan itself.
    const isOpen = (planKind: CouponPlan) => Boolean(planInForce(planKind, session));
    return {
      billedCoupsPlan: isOpen('billedCoupsPlan'),
      billRatioCoupPlan: isOpen('billRatioCoupPlan'),
      rechargeCoupsPlan: isOpen('rechargeCoupsPlan'),
    };
  },

  'vx-score-rule-scoreRule-getRuleToMeta': scoreRules,
  'vx-score-rule-salesBillProduceScoreFact-getRuleToMeta': scoreRules,
  'vx-score-rule-scoreRule-saveRuleFromMeta': allow(Features.score.edit, saveScoreRule),
} satisfies Record<string, Handler>;
