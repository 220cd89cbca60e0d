import { RechargeBillSrcType } from '../../src/bill/RechargeBillSrcType';
import type { SaleForm } from '../../src/bill/saleForm';
import { Features } from '../../src/core/rights/Features';
import { hadBefore, keepsDebtApart, movesSame } from '../bill/billMoney';
import { keepDeposits } from '../bill/paidOut';
import { postBill } from '../bill/postBill';
import { isAllIn, isPaidUp, rechargedOn } from '../bill/rechargeMoney';
import { addSteps, type Bill } from '../core/billKinds';
import { shopParam, usesScore } from '../core/params';
import { may } from '../core/people/rights';
import { refuse, type Session } from '../core/people/session';
import { amount, CENT, moneyOf, sum } from '../core/records/amounts';
import { wasMadeBy } from '../core/records/once';
import {
  annotate,
  belongsToShop,
  find,
  type Rec,
  records,
  roundMoney,
} from '../core/records/record';
import { bringsSame, giveCoupons, planFor } from '../marketing/couponPlans';
import { hasGivenCoupons, voidGivenCoupons } from '../marketing/promotions';
import { forgetReward, rewardRecharge, settleRechargeRewards } from '../marketing/referralRewards';
import { openDeposits } from '../orders/orderDeliveries';
import { rechargeScoreBack } from '../points/points';
import { settle } from '../standing/settle';
import { customerAccount, rechargesLeft } from '../standing/standingOf';
import { giftsBack, rechargeGift, warnOfGiftsLeft } from './rechargeGifts';
import { tellOfRecharge } from './tellHolder';

belongsToShop('rechargeRule');

const RULE_HAS_CHANGED = -5003;
const NEEDS_TIER = -5004;

/** What is written on a recharge. */
type Recharge = Partial<Rec<'recharge'>>;

/** What somebody owed before a recharge. The deposits of orders pay nothing else. */
function owedThen(compId: number, recharge: number) {
  const deposits = openDeposits(compId, 0, 0, recharge);
  return sum([deposits, -hadBefore(recharge, compId, 'balance', 'stored')]);
}

/**
 * What somebody owes is paid first, wherever his money comes in: only the rest is a recharge. A bill whose customer and
 * amount stay keeps what it had paid. Where debts are kept apart from recharged money, it pays none.
 */
export function debtPaidBy(
  { main, payways = [] }: { main: Recharge; payways?: SaleForm['payways'] },
  session: Session,
) {
  const compId = Number(main.compId) || 0;
  const paid = moneyOf(payways);
  const old = find('recharge', main.id, session) as Bill | undefined;
  if (old?.compId === compId && moneyOf(old.form.payways) === paid) return old.paidDebt ?? 0;
  if (paid <= 0 || !compId || keepsDebtApart(session)) return 0;
  return Math.max(0, Math.min(paid, owedThen(compId, old?.id ?? Number.MAX_SAFE_INTEGER)));
}

const FIGURES = ['rechargeMoney', 'giftsMoney', 'giftsScore', 'rechargeEventId'] as const;

const hasSameFigures = (a: Recharge, b: Recharge) =>
  FIGURES.every((field) => amount(a[field]) === amount(b[field]));

/** A gift that claims to come from the rule is the rule's. */
function checkGift(
  main: Recharge,
  { recharged, debt }: Record<'recharged' | 'debt', number>,
  gift: number,
  session: Session,
) {
  const isFixed = shopParam('recharge_rule_fixed_money', session) === '1';
  if (!main.rechargeEventId) {
    if (isFixed && recharged > 0) refuse('本店按固定档位充值，请使用新版客户页面', NEEDS_TIER);
    return false;
  }
  const given = rechargeGift(recharged, session);
  if (isFixed && given?.step.from !== recharged) {
    if (debt) refuse(`客户还欠${debt}元，请先收款，再按档位充值`);
    refuse('本店只能按固定档位充值，请选择档位', RULE_HAS_CHANGED);
  }
  const isRight =
    given?.id === Number(main.rechargeEventId) &&
    given.cashMoney === gift &&
    given.score === amount(main.giftsScore);
  if (!isRight) refuse('充值规则已变更，请重新选择', RULE_HAS_CHANGED);
  return isFixed;
}

/** A payment, even of nothing, gives away no more than the shop's rule does, or what somebody agreed to before. */
function checkOwnGift(
  gift: number,
  { recharged, score, old }: { recharged: number; score: number; old?: Recharge },
  session: Session,
) {
  if (may(Features.customer.adjustScore, session)) return;
  const given = rechargeGift(recharged, session);
  // It was agreed for so much money, not for less.
  const agreed = old && recharged >= rechargedOn(old as Bill) - CENT ? old : undefined;
  const mostMoney = Math.max(0, given?.cashMoney ?? 0, amount(agreed?.giftsMoney));
  const mostScore = Math.max(0, given?.score ?? 0, amount(agreed?.giftsScore));
  if (gift > mostMoney + CENT || score > mostScore) refuse('您只能按充值规则赠送');
}

const withHead = (form: SaleForm, more: Recharge): SaleForm => ({
  ...form,
  main: { ...form.main, ...more },
});

/** Where payments are gift money, they come back as money, and what the shop gave on top doesn't. */
function checkPaidOut(main: Recharge, paidOut: number, session: Session) {
  const recharges = records(
    'recharge',
    { compId: Number(main.compId), flag: 1 },
    session,
  ) as Bill[];
  const paid = recharges
    .filter(({ id, rechargeMoney, form }) => id !== main.id && isAllIn(rechargeMoney, form.payways))
    .map(rechargedOn);
  if (paidOut > sum(paid) + CENT) refuse(`最多可退${sum(paid)}元，其余是赠送金`);
}

function prepare(given: SaleForm, session: Session): SaleForm {
  // Where customers have no points, a tier that names some gives none.
  const keepsScore = usesScore(session) || Number(given.main.id) > 0;
  const form = keepsScore ? given : withHead(given, { giftsScore: 0 });
  const main: Recharge = form.main;
  const { payways = [] } = form;
  const paid = moneyOf(payways);
  const isOneSum = isAllIn(main.rechargeMoney, payways);
  if (!isOneSum && Math.abs(amount(main.rechargeMoney) - paid) > CENT) {
    refuse(`充值金额不符：${amount(main.rechargeMoney)}，实收${paid}`);
  }
  const isByServer = Object.values<number>(RechargeBillSrcType).includes(Number(main.srcType));
  if (isByServer) return form;
  if (!Number(main.compId)) refuse('请选择客户');
  if (isOneSum && paid < 0) checkPaidOut(main, -paid, session);
  const gift = roundMoney(amount(main.giftsMoney) - (isOneSum ? paid : 0));
  if (!paid && !gift && !amount(main.giftsScore)) refuse('请输入充值金额');
  const old = find('recharge', main.id, session);
  if (old && hasSameFigures(old, main)) {
    return withHead(form, { isFixedMoney: old.isFixedMoney });
  }
  const isHeardOf = old && !wasMadeBy(form, old.id, session);
  if (isHeardOf && old.isFixedMoney) refuse('固定档位充值的单据不能修改金额');
  const debt = debtPaidBy(form, session);
  const recharged = roundMoney(paid - debt);
  const isFixedMoney = checkGift(main, { recharged, debt }, gift, session) ? 1 : 0;
  checkOwnGift(gift, { recharged, score: amount(main.giftsScore), old }, session);
  // A gift that was corrected by hand isn't the rule's any more.
  return withHead(form, { rechargeEventId: Number(main.rechargeEventId) || 0, isFixedMoney });
}

/** A recharge has the coupons that its plan brings for what is left of its money, however that came about. */
function settleCoupons(bill: Bill, money: number, session: Session, isAnew = false) {
  const before = hasGivenCoupons(bill.id) ? (bill.couponMoney ?? rechargedOn(bill)) : undefined;
  const plan = planFor('rechargeCoupsPlan', session);
  const isSame = before !== undefined && bringsSame(plan, money, before, session);
  if (isSame && !isAnew) return;
  voidGivenCoupons(bill.id, session);
  giveCoupons(bill, money, 'rechargeCoupsPlan', session);
  annotate('recharge', bill.id, { couponMoney: money }, session);
}

/** What comes on top waits for the last of the money, and goes with it. */
function giveWhenPaid(bill: Bill, session: Session, isAnew = false) {
  rewardRecharge(bill, session);
  if (!isPaidUp(bill) || !bill.compId || !bill.payMoney) return;
  if (bill.payMoney < 0) return followRecharges(bill.compId, session);
  const left = rechargesLeft(bill.compId).get(bill.id);
  if (left) settleCoupons(bill, left, session, isAnew);
}

/** Of the gifts of a rule those stay for which the money paid no debts; others were given whatever it pays. */
function settleGifts(recharge: Bill, paidIn: number, session: Session) {
  const less = [{ recharge: recharge.id, had: rechargedOn(recharge), has: paidIn }];
  const { money: giftsLess, score } = giftsBack(recharge.rechargeEventId ? less : [], session);
  const scoreLess = sum([score, rechargeScoreBack(less, session)]);
  if (giftsLess === amount(recharge.giftsLess) && scoreLess === amount(recharge.scoreLess)) return;
  const changed = annotate('recharge', recharge.id, { giftsLess, scoreLess }, session) as Bill;
  postBill(changed, session);
}

/** What is left of recharges changes when money is paid out, or isn't after all, and when they pay other debts. */
export function followRecharges(compId: number, session: Session) {
  if (!(compId > 0)) return;
  const { recharges, paidIn } = customerAccount(compId).money;
  if (!recharges.size) return;
  settleRechargeRewards(compId, session);
  for (const [id, left] of recharges) {
    const recharge = find('recharge', id, session) as Bill | undefined;
    if (!recharge) continue;
    const atShop = { ...session, shopId: recharge.shopId };
    settleGifts(recharge, paidIn.get(id) ?? 0, atShop);
    if (hasGivenCoupons(id)) settleCoupons(recharge, left, atShop);
  }
}

/** What sales promise comes with their payment, and goes with it, on whichever bill that is. */
function settleSales(bill: Bill, session: Session) {
  if (bill.payMoney) settle(bill, session);
}

/** Gifts alone, such as cash back, leave what was recharged as it is. */
const whoseMoney = ({ compId, payMoney }: Bill) => (payMoney ? [compId] : []);

addSteps('recharge', {
  prepare,
  due: (form, _editedBill, session) => ({ due: 0, paidDebt: debtPaidBy(form, session) }),
  undo(bill, { isCancelled, givesAnew }, session) {
    if (isCancelled || givesAnew) voidGivenCoupons(bill.id, session);
    if (!isCancelled) return;
    settleSales({ ...bill, flag: 0 }, session);
    for (const custId of whoseMoney(bill)) followRecharges(custId, session);
    rewardRecharge({ ...bill, flag: 0 }, session);
    forgetReward(bill, session);
  },
  follow(bill, _lines, givesAnew, session, old) {
    keepDeposits(bill, session, old);
    if (old) settleSales({ ...old, flag: 0 }, session);
    settleSales(bill, session);
    giveWhenPaid(bill, session, givesAnew);
    const moved = old && !movesSame(old, bill) ? [old, bill].flatMap(whoseMoney) : [];
    for (const custId of new Set(moved)) followRecharges(custId, session);
    if (isPaidUp(bill) && !(old && isPaidUp(old))) tellOfRecharge(bill, session);
  },
  paid(bill, session) {
    settleSales(bill, session);
    giveWhenPaid(bill, session);
    if (isPaidUp(bill)) tellOfRecharge(bill, session);
  },
  warnings: warnOfGiftsLeft,
});
