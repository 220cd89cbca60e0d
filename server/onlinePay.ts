/*
 * Plays the online payment of a bill: a scanned code opens an attempt, later looks at it mark the
 * waiting payways as paid, and a refund marks them as given back. The attempt is a stored record
 * that carries the wallet and the number of looks from launch to check. Both changes of payways
 * pass through one function, which works out the paid sum anew and posts the bill again. A refund
 * that the account can't cover stores a top-up instead; its page brings the money but leaves the
 * bill alone, so the refund has to be asked for again.
 */
import { randomUUID } from 'node:crypto';
import { AccountsTypes } from '../src/bill/AccountsTypes';
import { PayTypes, UN_PAY_ONLINE_TYPEID } from '../src/bill/PayTypes';
import type { SaleFormPayWay } from '../src/bill/saleForm';
import { accountFor, type Bill, type BillKind, ONLINE_CHANNELS, postBill } from './bill';
import { row, transaction } from './db';
import { post, total } from './ledger';
import { push } from './push';
import { dateText, find, get, insert, type Rec, records, roundMoney, update } from './record';
import { isOnline } from './saleBill';
import { CodedAnswer, type Handler, refuse, type Session } from './session';

// There is no bank behind this server: the code that is scanned decides what happens.
const ALIPAY_CODE = /^(2[5-9]|30)/;
/** The last digit of a code with which nobody ever pays. */
const NEVER = '9';
/** The last digit of a code after which the launch itself stays without a clear answer. */
const UNSURE = '8';
const UNSURE_CODE = -11;

const WALLET = {
  alipay: PayTypes[AccountsTypes.ALIPAY] as number,
  wechat: PayTypes[AccountsTypes.WECHAT] as number,
};

/**
 * A payFlag of '0' counts as waiting too, but a missing one becomes NaN and doesn't.
 */
const isWaiting = (payway: SaleFormPayWay) => isOnline(payway) && Number(payway.payFlag) === 0;

const attemptOf = (billId: unknown, session: Session): Rec | undefined =>
  records('onlinePay', { billId: Number(billId) }, session).at(-1);

/**
 * Builds payMoney from the changed payways instead of adjusting the old sum: with 200 paid and 50
 * waiting it is 200, and 250 once the 50 is paid.
 */
function changePayways(
  kind: BillKind,
  bill: Bill,
  change: (payway: SaleFormPayWay) => SaleFormPayWay,
  session: Session,
) {
  const payways = bill.form.payways.map(change);
  const payMoney = payways
    .filter(({ payFlag, accountId }) => Number(payFlag) === 1 && accountId)
    .reduce((sum, { money }) => sum + Number(money), 0);
  const form = { ...bill.form, payways };
  postBill(
    update(kind, bill.id, { form, payMoney: roundMoney(payMoney) }, session) as Bill,
    session,
  );
}

/** Takes a payment code; the money comes with a later look at the payment's state. */
export const launchPay =
  (kind: BillKind): Handler =>
  ({ billId, payCode }, session) => {
    const bill = get(kind, billId, session) as Bill;
    // Spaces and dashes of a typed code drop out, and a missing code becomes empty and fails the
    // length check.
    const code = String(payCode ?? '').replace(/\D/g, '');
    if (bill.flag !== 1 || !bill.form.payways.some(isWaiting)) refuse('单据没有待支付的金额');
    if (code.length < 6) refuse('付款码无效，请重新扫码');
    const wallet = ALIPAY_CODE.test(code) ? WALLET.alipay : WALLET.wechat;
    const attempt = { billId: bill.id, wallet, polls: 0, neverPays: code.endsWith(NEVER) };
    // Stored before the unclear answer below, because checkPay has to find the attempt after that
    // answer too.
    insert('onlinePay', attempt, session);
    if (code.endsWith(UNSURE)) return new CodedAnswer(UNSURE_CODE, '支付结果未知，正在查询');
    return { val: false };
  };

/** Not yet at the first look; at the second one the money is there. */
export const checkPay =
  (kind: BillKind): Handler =>
  ({ billId }, session) => {
    const bill = get(kind, billId, session) as Bill;
    const online = bill.form.payways.filter(isOnline);
    // The length test matters: a bill without online payways has none waiting either and would
    // pass for paid.
    if (online.length && !online.some(isWaiting)) return { val: true };
    const attempt = attemptOf(billId, session);
    if (!attempt || attempt.neverPays) return { val: false };
    update('onlinePay', attempt.id, { polls: attempt.polls + 1 }, session);
    // Relies on attempt still holding the count from before the update: 0 at the first look, 1 at
    // the second.
    if (attempt.polls < 1) return { val: false };
    const paid = { payFlag: 1, typeId: UN_PAY_ONLINE_TYPEID + attempt.wallet };
    changePayways(kind, bill, (way) => (isWaiting(way) ? { ...way, ...paid } : way), session);
    return { val: true };
  };

/**
 * Being neither 0 nor 1, it keeps a refunded payway from waiting again, from counting in payMoney
 * and from being refunded twice.
 */
const REFUNDED = 2;

/** Gives online money back, as far as the online account has it. */
export const refundPay =
  (kind: BillKind): Handler =>
  ({ billId, finIoId }, session) => {
    const bill = get(kind, Number(billId) || finIoId, session) as Bill;
    const paid = bill.form.payways.filter((way) => isOnline(way) && Number(way.payFlag) === 1);
    const money = roundMoney(paid.reduce((sum, way) => sum + Number(way.money), 0));
    const accountId =
      paid[0]?.accountId ??
      ONLINE_CHANNELS.flatMap((channel) => accountFor(channel, bill.shopId, session) ?? [])[0];
    // With 300 to give back and 120 in the account, 180 is missing, and the top-up is for just
    // that.
    const missing = roundMoney(money - total('account', Number(accountId)));
    if (missing > 0 && find('account', accountId, session)) {
      const token = randomUUID();
      const topUp = { token, money: missing, accountId: Number(accountId), billId: bill.id };
      insert('topUp', { ...topUp, billKind: kind }, session);
      const rechargeUrl = `${session.origin}/web/topUp?token=${token}`;
      const message = `在线支付账户余额不足，还差${missing}元`;
      return new CodedAnswer(400, message, { rechargeUrl }, 401);
    }
    changePayways(
      kind,
      bill,
      (way) => (isOnline(way) && Number(way.payFlag) === 1 ? { ...way, payFlag: REFUNDED } : way),
      session,
    );
    return { val: true };
  };

/** The page behind the address that a refund without cover gives: its button brings the money. */
export function topUpPage(token: string, isPaid: boolean) {
  // A paid top-up has flag 0 and isn't found, so sending the page's form again moves no money.
  const found = row<{ data: string }>(
    "SELECT data FROM rec WHERE kind = 'topUp' AND flag = 1 AND json_extract(data, '$.token') = ?",
    token,
  );
  if (!found) return '<p>此充值已完成或不存在。</p>';
  const { id, unitId, createdBy, accountId, billId, billKind, money } = JSON.parse(found.data);
  if (!isPaid)
    return `<p>充值 ${money} 元，用于退款</p><form method="post"><button>支付</button></form>`;
  const session = { id: '', unitId, shopId: 0, userId: createdBy, isBoss: false, origin: '' };
  // Money and flag change together; otherwise a failure between them could leave a paid top-up
  // open for a second payment.
  transaction(() => {
    post(id, dateText(), [{ what: 'account', a: accountId, num: money }]);
    update('topUp', id, { flag: 0 }, session);
  });
  push(
    { type: 'KZMessageRefundRecharge', body: { op: 'recharge', billId, billType: billKind } },
    { unitId },
  );
  return '<p>充值成功，退款可以继续。</p>';
}
