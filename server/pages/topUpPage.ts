import { WaitsForTopUp } from '../bill/onlineMoney';
import { callAs } from '../call';
import { sum } from '../core/amounts';
import { row, transaction } from '../core/db';
import { escaped } from '../core/html';
import { post } from '../core/ledger';
import { wasSent } from '../core/once';
import { push } from '../core/push';
import { dateText, type Rec, update } from '../core/record';
import { type Form, Refusal, refuse, type Session } from '../core/session';
import { methods } from '../methods';

const findTopUp = (token: string): Rec<'topUp'> | undefined => {
  const found = row<{ data: string }>(
    "SELECT data FROM rec WHERE kind = 'topUp' AND flag = 1 AND json_extract(data, '$.token') = ?",
    token,
  );
  return found && JSON.parse(found.data);
};

type Payment = { what: 'account'; a: number; num: number };

/** Ends a trial, of which nothing stays. */
class Tried extends Error {}

/** What has to come in before the refund can be done; whatever else keeps it from that is thrown. */
function lacking(topUp: Rec<'topUp'>, session: Session, paid: Payment[] = []): Payment[] {
  const { id, request } = topUp;
  try {
    return transaction(() => {
      post(id, dateText(), paid);
      methods[request.apiKey](request.form, session);
      throw new Tried();
    });
  } catch (error) {
    if (error instanceof Tried) return paid;
    if (!(error instanceof WaitsForTopUp)) throw error;
    const { accountId, missing } = error.refund;
    const next: Payment = { what: 'account', a: accountId, num: missing };
    return lacking(topUp, session, [...paid, next]);
  }
}

/** Whoever pays has seen how much. */
const offer = (missing: number) =>
  `${missing ? `<p>充值 ${missing} 元，用于退款</p>` : '<p>余额已足，可以退款</p>'}
<form method="post"><input type="hidden" name="money" value="${missing}">
<button>${missing ? '支付' : '退款'}</button></form>`;

/**
 * The page behind the address that a refund without cover gives: its button brings the money. It asks for
 * what is missing by now, and for nothing when the refund is done or can't be done any more.
 */
export function topUpPage(token: string, form?: Form) {
  const topUp = findTopUp(token);
  if (!topUp) return '<p>此充值已完成或不存在。</p>';
  const { id, unitId, shopId, createdBy: userId, isBoss, refund, request } = topUp;
  const session: Session = {
    id: '',
    unitId,
    shopId,
    userId,
    isBoss,
    origin: '',
    isRepeated: true,
  };
  if (wasSent(request.form, session)) return '<p>此充值已完成或不存在。</p>';
  let missing: number;
  try {
    const payments = lacking(topUp, session);
    missing = sum(payments.map(({ num }) => num));
    if (Number(form?.money) !== missing) return offer(missing);
    transaction(() => {
      post(id, dateText(), payments);
      update('topUp', id, { flag: 0 }, session);
      const { code, msg } = callAs(session, request.apiKey, request.form);
      if (code !== 0) refuse(msg);
    });
  } catch (error) {
    if (!(error instanceof Refusal)) throw error;
    return `<p>退款不能完成，没有收款：${escaped(error.message)}</p>`;
  }
  const { billId, billKind } = refund;
  push(
    { type: 'KZMessageRefundRecharge', body: { op: 'recharge', billId, billType: billKind } },
    { unitId },
  );
  return missing ? '<p>充值成功，已退款。</p>' : '<p>已退款。</p>';
}
