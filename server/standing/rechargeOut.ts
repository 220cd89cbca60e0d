import { BillRecordType } from '../../src/bill/BillRecordType';
import { keepsDebtApart } from '../bill/billMoney';
import type { Bill } from '../core/billKinds';
import type { Session } from '../core/people/session';
import { sum } from '../core/records/amounts';
import { total } from '../core/records/ledger';
import { get } from '../core/records/record';
import { returnsOf } from '../sale/goodsLeft';
import { salesBehind } from './settle';

/** What has gone out of the customer's own money that had paid for goods which come back with a bill. */
function ownMoneyOut({ id, compId }: Bill, session: Session) {
  const sales = [...salesBehind(id)];
  const returns = sales.flatMap((sale) => returnsOf(sale).map(({ bill }) => bill));
  const bills = Array.from(
    new Set([id, ...sales, ...returns]),
    (bill) => get('sale', bill, session) as Bill,
  ).filter((bill) => bill.compId === compId);
  const paid = bills.flatMap(({ payMoney, prepaid = 0 }) => [payMoney, prepaid]);
  return Math.min(sum(bills.map(({ storedPaid }) => storedPaid)), -sum(paid));
}

/** How much recharged money goes out with a sale or a payment, and not with a recharge: what isn't the customer's credit. */
export function rechargeOut(bill: Bill, session: Session) {
  const { compId, srcType, payMoney } = bill;
  if (!(compId > 0) || payMoney >= 0) return 0;
  const isCollection = srcType === BillRecordType.CollectionBill;
  if (isCollection && keepsDebtApart(session)) return 0;
  const money = isCollection ? -total('balance', compId) : ownMoneyOut(bill, session);
  return Math.max(0, Math.min(-payMoney, money));
}
