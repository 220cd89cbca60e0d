import { BillRecordType } from '../../src/bill/BillRecordType';
import { isWaiting } from '../../src/bill/payment/onlineWays';
import {
  hasGrades,
  lowerMoneyLimit,
  type ScoreDeductionItem,
  type ScoreGrade,
  scoreDeductionItemOf,
  upperMoneyLimit,
} from '../../src/bill/sale/scoreDeduction';
import type { SaleForm } from '../../src/bill/saleForm';
import { linesMoney } from '../bill/billLines';
import {
  balancesOf,
  billBalance,
  favorOf,
  isPrincipal,
  mayOwe,
  movesSame,
  otherCostOf,
  ownPrice,
  pendingMoney,
  roundedGoods,
  specialMoney,
} from '../bill/billMoney';
import { canSettle } from '../bill/canSettle';
import { owedBefore, renewDebts } from '../bill/lateMoney';
import { checkMayRefund, checkPaidOut } from '../bill/paidOut';
import { forgetSold, noteReturns, noteSold } from '../bill/sold';
import { isAllToCome, isOnlyDebt, isUnsold, soldState, UNSOLD } from '../bill/unsold';
import { moveDelivery, tellOfDelivery } from '../chain/tellOfDelivery';
import { moveOrder } from '../chain/tellOfOrder';
import { addSteps, type Bill } from '../core/billKinds';
import type { Fields } from '../core/forms/form';
import { priceScale, shopParam, toPrice, usesScore } from '../core/params';
import { refuse, refuseEnded, type Session } from '../core/people/session';
import { checkCode } from '../core/people/smsCodes';
import { amount, CENT, moneyOf, sum } from '../core/records/amounts';
import { rows } from '../core/records/db';
import { total } from '../core/records/ledger';
import { isOwnSave } from '../core/records/once';
import { find, get, idsIn, type Rec, roundMoney, update } from '../core/records/record';
import { warnOfGiftsLeft } from '../customer/rechargeGifts';
import { followRecharges } from '../customer/rechargeSteps';
import { tellOfSale } from '../customer/tellHolder';
import { describeGroupon, grouponMoney, moveVouchers } from '../marketing/groupon';
import {
  couponShares,
  forgetCouponCosts,
  freeUsedCoupons,
  fullReductionOf,
  hasGivenCoupons,
  offByLine,
  offersOf,
  refuseEndedActivity,
  spendCoupons,
  timeLimitActs,
  voidGivenCoupons,
} from '../marketing/promotions';
import { rewardSale } from '../marketing/referralRewards';
import { noteDelivery } from '../orders/deliveries';
import { giveForOrder, settleOrderCoupons } from '../orders/orderCoupons';
import { asDelivery, depositFor } from '../orders/orderDeliveries';
import { SCORE_RULES, scoreRule } from '../points/points';
import { bookCash } from '../standing/givenCash';
import { letOffBy, returnedSinceLetOff } from '../standing/letOff';
import { settle, warnOfSpent } from '../standing/settle';
import { openBalancesOf } from '../standing/standingOf';
import { termsOf } from '../standing/terms';
import { warnOfParcel } from './handOut';
import { costsBack, usedPurchases } from './lastBought';
import { checkLooseReturns, returnGiftMoney } from './looseReturns';
import { owedBeside } from './owedBeside';
import { checkReturnDays } from './returnDays';
import { giveToSeller } from './sellers';
import { checkStoredShares } from './storedShares';
import { tellBuyer } from './tellBuyer';

// --- What is due ------------------------------------------------------------------------------

/** The earlier bills that a sale settles. */
const settledIn = (fin?: SaleForm['fin']) => idsIn({ ids: fin?.verifyBillIds });

/** The debts of earlier bills of the same customer. */
function openDebt({ main, fin }: SaleForm, editedBill: number, session: Session) {
  const compId = Number(main.compId);
  const bills = settledIn(fin).map((id) => get('sale', id, session) as Bill);
  for (const bill of bills) {
    const isTheirs = bill.flag === 1 && bill.compId === compId;
    if (!isTheirs || !canSettle(bill, editedBill, session)) refuse(`单据${bill.billNo}不能核销`);
  }
  const old = find('sale', editedBill, session) as Bill | undefined;
  const isSame =
    old?.compId === compId &&
    !isUnsold(old) &&
    amount(fin?.verifyMoney) === old.verified &&
    settledIn(fin).sort().join() === settledIn(old.form.fin).sort().join();
  // Whatever was paid of them since, the bill may go on saying what they came to on its day.
  if (isSame) return old.verified;
  const open = bills.length ? openBalancesOf(compId, editedBill) : undefined;
  return sum(bills.map(({ id }) => open?.get(id) ?? 0));
}

function pointsFit(
  item: ScoreDeductionItem,
  { money, score }: ScoreGrade,
  maxMoney: number,
  session: Session,
) {
  if (hasGrades(item)) {
    return item.deductionRules.some((grade) => grade.money === money && grade.score === score);
  }
  const { deductionRule: rule } = item;
  const isWorthIt = money * rule.score < (score + 1) * rule.money;
  const isAllowed = maxMoney + CENT >= lowerMoneyLimit(item, priceScale(session));
  return isWorthIt && isAllowed && money <= upperMoneyLimit(item, maxMoney) + CENT;
}

interface PointsMoney {
  scoreMoney: number;
  /** What points could pay at most. */
  maxMoney: number;
  editedBill: number;
}

/** Points pay what the shop's rule says; an edited bill keeps what it had. */
function checkPointsMoney({ main }: SaleForm, pay: PointsMoney, session: Session) {
  const { scoreMoney, maxMoney, editedBill } = pay;
  const usedScore = amount(main.usedScore);
  if (scoreMoney <= 0) return;
  if (scoreMoney > maxMoney + CENT) refuse('积分抵扣金额超过应收金额');
  const old = editedBill ? (find('sale', editedBill, session) as Bill | undefined) : undefined;
  if (old && old.scoreMoney === scoreMoney && old.usedScore === usedScore) return;
  const item = scoreDeductionItemOf({
    modeText: shopParam('sale_bill_score_mode', session),
    configText: shopParam('sale_bill_score_config', session),
    baseRule: scoreRule(SCORE_RULES.deduction, session),
    allScore: total('score', Number(main.compId)),
  });
  const isOpen = item && usesScore(session);
  if (!isOpen || !pointsFit(item, { money: scoreMoney, score: usedScore }, maxMoney, session)) {
    refuse('积分抵扣规则已变更，请重新选择积分抵扣');
  }
}

/** What a sale brings its customer for his money. */
const promiseOf = ({ grouponPaid, terms, ...sale }: Pick<Bill, 'due'> & Partial<Bill>) =>
  JSON.stringify([ownPrice(sale), amount(grouponPaid), terms]);

/**
 * What has counted as sold goes on counting, however it is to be paid now: its customer has the goods, and owes them. It
 * stays settled as it was, unless it promises something else.
 */
function stateOfSale(
  form: SaleForm,
  own: Parameters<typeof promiseOf>[0],
  isAnew: boolean,
  old?: Bill,
) {
  const wasSold = old && !isUnsold(old);
  if (!wasSold && isAllToCome(form, own)) return { settledAs: UNSOLD };
  const isSame = old?.compId === Number(form.main.compId) && promiseOf(old) === promiseOf(own);
  return { settledAs: wasSold && isSame && !isAnew ? old.settledAs : soldState(own) };
}

/** How much a payment lets off of what is owed on its day; only the rest is credit, whatever becomes of these debts. */
function debtLetOff({ main }: SaleForm, favor: number, old?: Bill) {
  const compId = Number(main.compId) || 0;
  if (favor <= 0 || !compId) return undefined;
  if (old?.compId === compId && old.due === -favor) return old.paidDebt;
  const open = [...openBalancesOf(compId, old?.id).values()];
  return Math.min(favor, -sum(open.filter((balance) => balance < 0)));
}

function dueOf(form: SaleForm, editedBill: number, session: Session) {
  const { main, details = [], payways = [] } = form;
  const other = otherCostOf(form, session);
  const favor = favorOf(form, session);
  const srcType = Number(main.srcType);
  const old = find('sale', editedBill, session) as Bill | undefined;
  const grouponPaid = grouponMoney(form, old?.form, session);
  if (srcType === BillRecordType.CollectionBill) {
    const owed = owedBeside(Number(main.compId) || 0, session);
    if (grouponPaid > owed + CENT) refuse('团购券只能抵扣未付的欠款');
    const isByPhone = payways.some(isWaiting);
    const debtsThen = isByPhone ? owedBefore(Number(main.compId)) : undefined;
    const paidDebt = debtLetOff(form, favor, old);
    const own = { due: -favor, grouponPaid, debtsThen, paidDebt };
    return { ...own, ...stateOfSale(form, own, false, old) };
  }
  if (srcType === BillRecordType.SaleReturnBill) {
    // The shop may give back less than the goods were sold for.
    if (amount(main.totalMoney) < linesMoney(details, session) - CENT)
      refuse('退款金额超过可退金额');
    return { due: amount(main.totalMoney), grouponPaid };
  }
  const actMoney = fullReductionOf(form, session);
  const shares = couponShares(form, session);
  const coupMoney = sum(shares.map(({ money }) => money));
  const scoreMoney = specialMoney(form, '66666', session);
  const verified = openDebt(form, editedBill, session);
  const dueFor = (money: number) =>
    money < 0 ? money - other - scoreMoney + favor : money + other - scoreMoney - favor;
  const off = sum([actMoney, coupMoney]);
  const exact = linesMoney(details, session);
  // What was paid for goods comes back as it was, also where the shop rounds its bills.
  const isAsPaid =
    details.every(({ num, money }) => amount(num) < 0 || !amount(money)) &&
    toPrice(dueFor(sum([exact, -off, -verified])), session) === amount(main.totalMoney);
  const goods = roundMoney((isAsPaid ? exact : roundedGoods(form, session, old, off)) - off);
  const due = dueFor(roundMoney(goods - verified));
  checkPointsMoney(form, { scoreMoney, maxMoney: due + scoreMoney, editedBill }, session);
  const deposit = depositOf(form, { due: toPrice(due, session), grouponPaid }, editedBill, session);
  const dueAlone = toPrice(dueFor(goods), session);
  const isAnew = old !== undefined && isOwnSave(form, old.id, session);
  const terms = termsOf(form, old, isAnew, session);
  const own = { due: toPrice(due, session), dueAlone, verified, grouponPaid, ...deposit, terms };
  return {
    ...own,
    ...stateOfSale(form, own, isAnew, old),
    actMoney,
    offers: offersOf(form, session),
    coupMoney,
    scoreMoney,
    couponShares: shares,
  };
}

function depositOf(
  form: SaleForm,
  { due, grouponPaid }: { due: number; grouponPaid: number },
  editedBill: number,
  session: Session,
) {
  const { payways = [] } = form;
  const principal = moneyOf(payways.filter(isPrincipal));
  const others = sum([moneyOf(payways), -principal, grouponPaid]);
  return depositFor(form, { due, others, principal }, editedBill, session);
}

// --- What a sale may do -----------------------------------------------------------------------

/** What nobody has paid yet of a bill, or was paid out beyond what is the customer's. */
function missingMoney(bill: Bill, session: Session) {
  const missing = -billBalance(bill) - pendingMoney(bill.form.payways);
  const isCollection = Number(bill.srcType) === BillRecordType.CollectionBill;
  return isCollection ? missing - Math.max(0, balancesOf(bill.compId, session).balance) : missing;
}

/** Debts need a customer, and a shop that allows them. */
function checkPaid(bill: Bill, session: Session, old?: Bill) {
  const missing = missingMoney(bill, session);
  if (missing <= CENT) return;
  // What has been open since its day may stay so, whether or not the shop gives credit by now.
  const wasOpen = old && old.compId === bill.compId ? missingMoney(old, session) : 0;
  if (isOnlyDebt(bill, missing)) refuse('请输入付款金额');
  if (!bill.compId) refuse('没有选择客户，不能欠款');
  if (!mayOwe(session) && missing > wasOpen + CENT) refuse('不允许欠款，请收齐款项');
}

const letsOffSame = (old: Rec, { compId, favorMoney }: Fields<'compId' | 'favorMoney'>) =>
  old.compId === Number(compId) && amount(old.favorMoney) === amount(favorMoney);

/** Goods came back for what this bill had left of their price: it has to stay so. */
function checkLaterReturns(id: number) {
  const billNo = returnedSinceLetOff(id);
  if (billNo) refuse(`优惠过欠款的货品已在单据${billNo}退回，请先作废该单据`);
}

/** Where the shop wants it, customers confirm with a code from their phone that their money pays, or more of it than before. */
function checkConsent(bill: Bill, { verifyCode: code }: SaleForm, session: Session, old?: Bill) {
  const isAsked = shopParam('sales_pay_stored_value_need_verify', session) === '1';
  const { compId } = bill;
  const ownMoneyOn = ({ storedPaid, giftPaid }: Bill) => sum([storedPaid, giftPaid]);
  const agreed = old?.compId === compId ? Math.max(0, ownMoneyOn(old)) : 0;
  if (!isAsked || ownMoneyOn(bill) <= agreed) return;
  checkCode(get('sc_user_cust', compId, session).mobile, code, 'pay');
}

// --- What follows from it ---------------------------------------------------------------------

/** Marks the earlier bills whose debts this one settles, and no others any more. */
function markVerified({ id: billId }: Bill, ids: number[], session: Session) {
  const known = rows<{ id: number }>(
    "SELECT id FROM rec WHERE kind = 'sale' AND json_extract(data, '$.verifiedBy') = ?",
    billId,
  );
  for (const id of ids) update('sale', id, { verifiedBy: billId }, session);
  for (const { id } of known) {
    if (!ids.includes(id)) update('sale', id, { verifiedBy: 0 }, session);
  }
}

function tellCustomer(sale: Bill, session: Session) {
  tellBuyer(sale, session);
  tellOfSale(sale, session);
}

/** The order that a sale delivers goods of knows what has come of it. */
function noteOrder({ srcType, relBillId }: Bill, session: Session) {
  const isDelivery = srcType === BillRecordType.OrderBill;
  if (isDelivery && find('order', relBillId, session)) noteDelivery('order', relBillId, session);
}

addSteps('order', {
  prepare(form, session) {
    if (find('order', form.main.id, session)?.doneFlag) refuseEnded('订单已发货或已完成，不能修改');
    if (!form.details?.length) refuse('请选择货品');
    if (form.details.some(({ num }) => amount(num) < 0)) refuse('订单不能有退货');
    return form;
  },
  undo(order, { isCancelled, givesAnew }, session) {
    if (isCancelled) noteDelivery('order', order.id, session);
    if (givesAnew) voidGivenCoupons(order.id, session);
  },
  follow(order, _lines, givesAnew, session, old) {
    noteDelivery('order', order.id, session);
    if (order.terms && !givesAnew) settleOrderCoupons(order, session);
    else giveForOrder(order, session);
    if (old && old.compId !== order.compId) moveOrder(old, session);
  },
  paid(order, session) {
    if (!hasGivenCoupons(order.id)) giveForOrder(order, session);
  },
  // Its goods leave later without another code.
  confirm: checkConsent,
});

addSteps('sale', {
  prepare(given, session) {
    const isCollection = Number(given.main.srcType) === BillRecordType.CollectionBill;
    // Somebody may come only to pay what he owes.
    const isEmpty = !given.details?.length && !given.fin?.verifyBillIds;
    if (!isCollection && isEmpty) refuse('请选择货品');
    // They would leave for nothing, and no report would know.
    if (isCollection && given.details?.length) refuse('收款单不能有货品');
    const saved = find('sale', given.main.id, session);
    if (saved?.timesCardId) refuseEnded('次卡消费单不能修改');
    refuseEndedActivity(given, session);
    if (saved && !letsOffSame(saved, given.main)) checkLaterReturns(saved.id);
    const form = asDelivery(given, session);
    checkReturnDays(form, session);
    checkLooseReturns(form, session);
    // Who only pays pays his oldest debts, whichever bills he names.
    const fin = isCollection ? { ...form.fin, verifyBillIds: undefined } : form.fin;
    return { ...form, fin, billGroupon: describeGroupon(form, session) };
  },
  mayEnd(sale) {
    checkLaterReturns(sale.id);
  },
  undo(sale, { isCancelled, givesAnew, origins = [] }, session) {
    if (isCancelled) {
      forgetSold(sale.id);
      // Later returns take along the part that they would have without it.
      for (const origin of origins) noteReturns(origin, session);
      forgetCouponCosts(sale.id, session);
      noteOrder(sale, session);
      // Whatever follows has to see which debts are open again.
      markVerified(sale, [], session);
      const ended = { ...sale, flag: 0 };
      settle(ended, session);
      rewardSale(ended, { paid: 0 }, session);
      followRecharges(sale.compId, session);
      // Who cancels a sale says what becomes of its vouchers, coupons and cash.
      if (!isUnsold(sale)) tellOfDelivery(sale, session, 'withdrawn');
      return;
    }
    moveVouchers(sale.form, 1, session);
    freeUsedCoupons(sale.id, session);
    if (!givesAnew) return;
    bookCash(sale, 0, session);
    voidGivenCoupons(sale.id, session);
  },
  due: dueOf,
  marks(sale, session) {
    return [...usedPurchases(sale, session), ...letOffBy(sale.id)];
  },
  accept(sale, session, old) {
    checkPaid(sale, session, old);
    checkMayRefund(sale, session, old);
    checkStoredShares(sale, old, session);
  },
  describeLines(sale, lines, session) {
    const offs = offByLine(sale, lines, session);
    const costs = costsBack(lines, sale, session);
    return timeLimitActs(lines, sale.proDate, session).map((id, index) => ({
      timeLimitDiscountActId: id,
      cost: costs[index],
      ...offs[index],
    }));
  },
  follow(sale, _lines, givesAnew, session, old) {
    noteOrder(sale, session);
    if (!isUnsold(sale)) markVerified(sale, settledIn(sale.form.fin), session);
    checkPaidOut(sale, session, old);
    const paid = returnGiftMoney(sale, session, old);
    spendCoupons(sale, session);
    moveVouchers(sale.form, -1, session);
    if (old?.compId && old.compId !== sale.compId) settle({ ...old, flag: 0 }, session);
    // What its former customer was let off of it is due again by now.
    noteSold(paid, session);
    if (givesAnew) giveToSeller(sale, session);
    if (isUnsold(sale)) return;
    const wasSold = old && !isUnsold(old);
    settle(sale, session);
    // Whoever only buys and pays leaves them as they are.
    const mayMove = old ? !movesSame(old, sale) : sale.payMoney < 0 || sale.storedPaid < 0;
    for (const custId of new Set(mayMove ? [old?.compId ?? 0, sale.compId] : []))
      followRecharges(custId, session);
    // What is let off only now can't be of goods that have come back since.
    if (old && !letsOffSame(old, sale)) checkLaterReturns(sale.id);
    if (wasSold && old.compId !== sale.compId) moveDelivery(old, sale, session);
    else tellOfDelivery(sale, session, wasSold ? 'changed' : 'made');
    if (!wasSold) tellCustomer(sale, session);
  },
  paid(given, session, isFirst) {
    const sale = isFirst ? renewDebts(given, session) : given;
    if (isFirst) {
      markVerified(sale, settledIn(sale.form.fin), session);
      noteSold(sale, session);
      noteOrder(sale, session);
    }
    settle(sale, session);
    if (!isFirst) return;
    tellOfDelivery(sale, session, 'made');
    tellCustomer(sale, session);
  },
  warnings: (sale, session, old) => [
    ...warnOfSpent(sale, session, old),
    ...warnOfParcel(sale, old, session),
    ...warnOfGiftsLeft(get('sale', sale.id, session) as Bill, session, old),
  ],
  // A code serves only once.
  confirm: checkConsent,
});
