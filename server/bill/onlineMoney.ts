import { randomUUID } from 'node:crypto';
import { total } from '../core/ledger';
import { insert, roundMoney } from '../core/record';
import type { Form, Session } from '../core/session';

export const isOnline = ({ tallyType }: Form) => Number(tallyType) === 2;

interface Refund {
  accountId: number;
  missing: number;
  billId: number;
  billKind: string;
}

/** Ends a request that gives back more online money than there is; it is done after a top-up. */
export class WaitsForTopUp extends Error {
  constructor(readonly refund: Refund) {
    super(`在线支付账户余额不足，还差${refund.missing}元`);
  }
}

/** To be asked when a bill has given online money back: its account can't owe any. */
export function checkOnlineAccounts(billKind: string, bill: { id: number; form: Form }) {
  const ways = (bill.form.payways as Form[]).filter(isOnline);
  for (const accountId of new Set(ways.map((way) => Number(way.accountId)))) {
    const missing = roundMoney(-total('account', accountId));
    if (missing > 0) throw new WaitsForTopUp({ accountId, missing, billId: bill.id, billKind });
  }
}

/** Keeps the request until the money is there, and answers where to pay it. */
export function awaitTopUp(
  { refund, message }: WaitsForTopUp,
  request: { apiKey: string; form: Form },
  session: Session,
) {
  const token = randomUUID();
  insert('topUp', { token, refund, request, isBoss: session.isBoss }, session);
  const rechargeUrl = `${session.origin}/web/topUp?token=${token}`;
  return { code: 400, subCode: 401, msg: message, data: { rechargeUrl } };
}
