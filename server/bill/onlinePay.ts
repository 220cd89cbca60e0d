import { AccountsTypes } from '../../src/bill/AccountsTypes';
import { PayTypes, UN_PAY_ONLINE_TYPEID } from '../../src/bill/PayTypes';
import {
  FAILED,
  isOnline,
  isPaidOnline,
  isWaiting,
  ONLINE,
  REFUNDED,
} from '../../src/bill/payment/onlineWays';
import type { SaleFormPayWay } from '../../src/bill/saleForm';
import { daily } from '../core/background/daily';
import { type Bill, type BillKind, steps } from '../core/billKinds';
import { CodedAnswer, type Handler, refuse, type Session } from '../core/people/session';
import { sum } from '../core/records/amounts';
import { once } from '../core/records/once';
import { annotate, get, insert, type Rec, records, timeText, update } from '../core/records/record';
import { rechargeScore } from '../points/points';
import { onlineMoneyLeft, paidMoneyLeft } from '../sale/moneyBack';
import { laterMoneyOf } from './accountMoney';
import { cancelBill } from './bill';
import { accountMoney, mayOwe } from './billMoney';
import { stillOwed, waitingMoney } from './lateMoney';
import { checkGivingBack, checkOnlineAccounts } from './onlineMoney';
import { takesOnlinePay } from './payChannel';
import { tellOfPayment } from './payNotices';
import { postBill } from './postBill';
import { dayOfSale, isOnlyDebt, isUnsold, markLines, soldState, unsoldSales } from './unsold';

// There is no bank behind this server: the code that is scanned decides what happens.
const ALIPAY_CODE = /^(2[5-9]|30)/;
// Whoever types some digits by hand wants to see a payment: only codes as long as a wallet's can fail.
/** A code with which nobody ever pays. */
const NEVER = /^\d{15,}9$/;
/** A code after which the launch itself stays without a clear answer. */
const UNSURE = /^\d{15,}8$/;
const UNSURE_CODE = -11;

const WALLET = {
  alipay: PayTypes[AccountsTypes.ALIPAY] as number,
  wechat: PayTypes[AccountsTypes.WECHAT] as number,
};

const attemptOf = (billId: unknown, session: Session): Rec<'onlinePay'> | undefined =>
  records('onlinePay', { billId: Number(billId), flag: 1 }, session).at(-1);

/** As long as a till waits for a phone, and a little more. */
const WAIT_MS = 2 * 60_000;

/** Somebody has just saved the bill, or scanned a code for it: its customer may be typing his password. */
export function isUnderWay(
  { id, createdDate }: Pick<Bill, 'id' | 'createdDate'>,
  session: Session,
) {
  const since = timeText(new Date(Date.now() - WAIT_MS));
  return [createdDate, attemptOf(id, session)?.updatedDate ?? ''].some((time) => time > since);
}

const hasFailed = ({ payFlag }: SaleFormPayWay) => payFlag === FAILED;

function changePayways(
  kind: BillKind,
  bill: Bill,
  payways: SaleFormPayWay[],
  session: Session,
  payBillNo?: string,
) {
  const payMoney = accountMoney(payways);
  const form = {
    ...bill.form,
    payways,
    ...(payBillNo && { payBillNo, payTime: timeText() }),
  };
  const paid = { ...bill, form, payMoney };
  // A sale's points are those of what is due, a recharge's of what was paid.
  const points = kind === 'recharge' && rechargeScore(paid, session);
  // A customer who has left with the goods owes them.
  const isNowSold = isUnsold(bill) && (payMoney > 0 || payways.some(hasFailed));
  const sold = isNowSold && { settledAs: soldState(bill), proDate: dayOfSale(bill) };
  // The drawers of an earlier day were counted without it.
  const laterMoney = isNowSold ? [] : laterMoneyOf(bill, paid, 'today');
  const later = laterMoney.length > 0 && { laterMoney };
  const changes = { form, payMoney, ...points, ...sold, ...later };
  const changed = update(kind, bill.id, changes, session) as Bill;
  if (isNowSold) markLines(changed);
  postBill(changed, session);
  return changed;
}

/** Takes a payment code; the money comes with a later look at the payment's state. */
export const launchPay =
  (kind: BillKind): Handler =>
  ({ billId, payCode }, session) => {
    const bill = get(kind, billId, session) as Bill;
    const code = String(payCode ?? '').replace(/\D/g, '');
    if (!bill.form.payways.some(isWaiting) || stillOwed(kind, bill) <= 0) {
      refuse('单据没有待支付的金额');
    }
    if (!takesOnlinePay(session)) refuse('当前门店未开通在线支付');
    if (code.length < 6) refuse('付款码无效，请重新扫码');
    const wallet = ALIPAY_CODE.test(code) ? WALLET.alipay : WALLET.wechat;
    // The customer agrees to this sum, whatever becomes of the bill while he types his password.
    const money = waitingMoney(bill);
    const accountId = bill.form.payways.find(isWaiting)?.accountId;
    const neverPays = NEVER.test(code);
    const attempt = { billId: bill.id, accountId, wallet, money, polls: 0, neverPays };
    // Somebody scans again because nothing came of the first time.
    const former = attemptOf(bill.id, session);
    if (former) update('onlinePay', former.id, { flag: 0 }, session);
    insert('onlinePay', attempt, session);
    if (UNSURE.test(code)) return new CodedAnswer(UNSURE_CODE, '支付结果未知，正在查询');
    return { val: false };
  };

/** The pay lines of a bill, of which a phone has paid so much; the rest of its money has gone back. */
function withArrived(
  { form }: Bill,
  { accountId, wallet }: Rec<'onlinePay'>,
  [kept, returned]: [number, number],
): SaleFormPayWay[] {
  const typeId = UN_PAY_ONLINE_TYPEID + wallet;
  let toKeep = kept;
  let toReturn = returned;
  const payways = form.payways.flatMap((way) => {
    if (!isWaiting(way)) return way;
    const money = Number(way.money);
    const own = Math.min(toKeep, money);
    const back = Math.min(toReturn, sum([money, -own]));
    toKeep = sum([toKeep, -own]);
    toReturn = sum([toReturn, -back]);
    return [
      { ...way, typeId, money: own, payFlag: 1 },
      { ...way, typeId, money: back, payFlag: REFUNDED },
      { ...way, money: sum([money, -own, -back]) },
    ].filter((part) => part.money);
  });
  // The bill has become cheaper, or was paid in another way.
  const beyond = { typeId, accountId, money: toReturn, payFlag: REFUNDED, tallyType: ONLINE };
  return toReturn > 0 ? [...payways, beyond] : payways;
}

/** Not yet at the first look; at the second one the money is there. */
export const checkPay =
  (kind: BillKind): Handler =>
  ({ billId }, session) => {
    const bill = get(kind, billId, session) as Bill;
    const online = bill.form.payways.filter(isOnline);
    if (online.length && !online.some(isWaiting)) {
      const isVoid = bill.flag !== 1 || online.every(({ payFlag }) => payFlag === REFUNDED);
      return { val: !isVoid, isVoid };
    }
    const attempt = attemptOf(billId, session);
    if (!attempt || attempt.neverPays) return { val: false, isVoid: stillOwed(kind, bill) <= 0 };
    update('onlinePay', attempt.id, { polls: attempt.polls + 1 }, session);
    if (attempt.polls < 1) return { val: false };
    update('onlinePay', attempt.id, { flag: 0 }, session);
    const payBillNo = `ZF${attempt.id}`;
    const waiting = waitingMoney(bill);
    // Older attempts don't say how much.
    const arrived = Number(attempt.money ?? waiting);
    const kept = Math.min(arrived, waiting, stillOwed(kind, bill));
    const payways = withArrived(bill, attempt, [kept, sum([arrived, -kept])]);
    if (kept <= 0) {
      // The money goes straight back, and nothing else moves.
      annotate(kind, bill.id, { form: { ...bill.form, payways, payBillNo } }, session);
      return { val: false, isVoid: true };
    }
    const changed = changePayways(kind, bill, payways, session, payBillNo);
    steps[kind]?.paid?.(changed, session, isUnsold(bill));
    tellOfPayment(bill.shopId, kept, session);
    return { val: arrived >= waiting };
  };

/**
 * The same look, after which nobody waits any more: a customer who has left with the goods owes them. What his phone
 * pays later ends that debt.
 */
export const checkSalePay: Handler = (given, session) => {
  const state = checkPay('sale')(given, session) as { val: boolean; isVoid?: boolean };
  const sale = get('sale', given.billId, session) as Bill;
  const isLeft = Number(given.becomesDebt) === 1 && !state.val && !state.isVoid;
  if (!isLeft || !isUnsold(sale) || sale.due <= 0 || isOnlyDebt(sale, sale.due)) return state;
  if (!sale.compId || !mayOwe(session)) refuse('不允许欠款，请收齐款项');
  const fail = (way: SaleFormPayWay) => (isWaiting(way) ? { ...way, payFlag: FAILED } : way);
  const changed = changePayways('sale', sale, sale.form.payways.map(fail), session);
  steps.sale?.paid?.(changed, session, true);
  return state;
};

/** Gives the online money of a sale back, but for what its returns have given; one that is out of force has none. */
export const refundPay = once((form, session) => {
  const sale = get('sale', form.billId, session) as Bill;
  let left = sale.flag === 1 ? Math.min(onlineMoneyLeft(sale), paidMoneyLeft(sale)) : 0;
  if (left <= 0) {
    if (sale.flag === 1 && sale.form.payways.some(isWaiting))
      refuse('顾客还没有付款，没有可退的钱');
    return { val: true };
  }
  checkGivingBack(sale, form, session);
  const giveBack = (way: SaleFormPayWay) => {
    if (!isPaidOnline(way)) return way;
    const back = Math.min(left, Number(way.money));
    left = sum([left, -back]);
    return [
      { ...way, money: back, payFlag: REFUNDED },
      { ...way, money: sum([Number(way.money), -back]) },
    ].filter(({ money }) => money);
  };
  const payways = sale.form.payways.flatMap(giveBack);
  const changed = changePayways('sale', sale, payways, session);
  steps.sale?.paid?.(changed, session);
  checkOnlineAccounts('sale', sale);
  return { val: true };
});

/**
 * Nobody has to look after what a phone was to pay of earlier debts and didn't on that day: they stand on their own bills.
 * Where a code was taken, its money may have come unseen.
 */
daily({
  name: 'unpaidDebts',
  hour: 3,
  // Where its shop stands the day may not be over.
  isForCustomers: true,
  work(session, day) {
    for (const { id, shopId, createdDate, salesNum, due, verified = 0 } of unsoldSales(session)) {
      // Something may be let off of them.
      const isOfDebts = !salesNum && sum([due, verified]) <= 0;
      const attempt = attemptOf(id, session);
      const isOver = createdDate < day && (!attempt || attempt.neverPays);
      if (isOfDebts && isOver) cancelBill('sale', id, { ...session, shopId });
    }
  },
});
