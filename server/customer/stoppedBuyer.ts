import { BillRecordType } from '../../src/bill/BillRecordType';
import type { Bill } from '../core/billKinds';
import { stateFields, stateIn } from '../core/people/knownTo';
import type { Session } from '../core/people/session';
import { amount, moneyOf } from '../core/records/amounts';
import { find, update } from '../core/records/record';
import { noteCustomerChange } from './customerChanges';

/** Whether a bill brings its customer more than was his already: no debt that he pays, and nothing that he had ordered. */
function isNewBusiness({ kind, srcType, salesNum, paidDebt, form }: Bill) {
  if (kind === 'recharge') return moneyOf(form.payways) > amount(paidDebt);
  return kind !== 'sale' || (salesNum > 0 && srcType !== BillRecordType.OrderBill);
}

/** Who was stopped and buys again is in use again. Says so, for who saves the bill. */
export function resumeBuyer(bill: Bill, old: Bill | undefined, session: Session) {
  const customer = find('sc_user_cust', bill.compId, session);
  if (!customer || stateIn('sc_user_cust', customer, session) !== 0) return [];
  if (old?.compId === bill.compId || !isNewBusiness(bill)) return [];
  const inUse = stateFields('sc_user_cust', customer, 1, session);
  const now = update('sc_user_cust', customer.id, inUse, session);
  noteCustomerChange({ ...customer, flag: 0 }, now, session);
  return ['该客户已停用，保存后将恢复使用'];
}
