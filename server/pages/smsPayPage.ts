/*
 * Shows an order of text messages found by its token and, once paid, adds the messages to the
 * shop's balance. The order's flag steers it: 1 still waits for payment, and any other value leads
 * straight to the success text.
 */
import { reaches, whyUnreached } from '../core/outside';
import { changeSmsBalance } from '../core/people/smsBalance';
import { atShop } from '../core/places/shopClock';
import { row, transaction } from '../core/records/db';
import { type Rec, update } from '../core/records/record';

const findOrder = (token: string): Rec<'smsOrder'> | undefined => {
  const found = row<{ data: string }>(
    "SELECT data FROM rec WHERE kind = 'smsOrder' AND json_extract(data, '$.token') = ?",
    token,
  );
  return found && JSON.parse(found.data);
};

/** Where a package of text messages is paid; its button brings them, once. */
export function smsPayPage(token: string, isPaid: boolean) {
  const order = findOrder(token);
  if (!order) return '<p>此订单不存在。</p>';
  const { id, unitId, shopId, createdBy: userId, flag, money, count } = order;
  if (!reaches('sms', order)) return `<p>${whyUnreached('sms')}</p>`;
  if (flag === 1 && !isPaid) {
    return `<h3>短信充值</h3><p>${count}条短信，共${money}元</p>
<form method="post"><button>支付</button></form>`;
  }
  if (flag === 1) {
    // The payer has no login here, so the booking runs in the name of whoever created the order.
    const session = { id: '', unitId, shopId, userId, isBoss: true, origin: '' };
    // Both changes belong in one transaction: the flag of 2 keeps a second press from adding the
    // messages again, and must not be stored without them.
    const pay = () => {
      update('smsOrder', id, { flag: 2 }, session);
      changeSmsBalance(count, `充值${money}元`, session);
    };
    atShop(session, () => transaction(pay));
  }
  return `<p>支付成功，${count}条短信已到账。</p>`;
}
