import { callAs } from '../call';
import { row, transaction } from '../core/db';
import { escaped } from '../core/html';
import { post } from '../core/ledger';
import { push } from '../core/push';
import { dateText, type Rec, update } from '../core/record';
import type { Session } from '../core/session';

const findTopUp = (token: string): Rec<'topUp'> | undefined => {
  const found = row<{ data: string }>(
    "SELECT data FROM rec WHERE kind = 'topUp' AND flag = 1 AND json_extract(data, '$.token') = ?",
    token,
  );
  return found && JSON.parse(found.data);
};

/** The page behind the address that a refund without cover gives: its button brings the money. */
export function topUpPage(token: string, isPaid: boolean) {
  const topUp = findTopUp(token);
  if (!topUp) return '<p>此充值已完成或不存在。</p>';
  const { id, unitId, shopId, createdBy: userId, isBoss, refund, request } = topUp;
  const { accountId, missing, billId, billKind } = refund;
  if (!isPaid) {
    return `<p>充值 ${missing} 元，用于退款</p><form method="post"><button>支付</button></form>`;
  }
  const session: Session = {
    id: '',
    unitId,
    shopId,
    userId,
    isBoss,
    origin: '',
    isRepeated: true,
  };
  transaction(() => {
    post(id, dateText(), [{ what: 'account', a: accountId, num: missing }]);
    update('topUp', id, { flag: 0 }, session);
  });
  const { code, msg } = callAs(session, request.apiKey, request.form);
  push(
    { type: 'KZMessageRefundRecharge', body: { op: 'recharge', billId, billType: billKind } },
    { unitId },
  );
  return code === 0
    ? '<p>充值成功，已退款。</p>'
    : `<p>充值成功，但退款未完成：${escaped(msg)}</p>`;
}
