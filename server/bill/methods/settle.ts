import type { Bill } from '../../core/billKinds';
import type { Handler } from '../../core/people/session';
import { pageOf, records } from '../../core/records/record';
import { findVouchers } from '../../marketing/groupon';
import { openBalance } from '../../sale/settledDebts';
import { checkReading } from '../billList';
import { canSettle } from '../canSettle';

/** The bills of a customer that were paid short or over, and that no other bill settles. */
const openBills: Handler = (form, session) => {
  checkReading('sale', session);
  const editedBill = Number(form.verifyBillId) || 0;
  const compId = Number(form.compId);
  // Who isn't named has paid what he bought.
  const bills = (compId > 0 ? records('sale', { compId, flag: 1 }, session) : []) as Bill[];
  const found = bills
    .filter((bill) => bill.id !== editedBill && canSettle(bill, editedBill, session))
    .map((bill) => ({ ...bill, balance: openBalance(bill, editedBill) }))
    .filter(({ balance }) => balance)
    .reverse();
  const shown = pageOf(found, form);
  return {
    rows: shown.map(({ id, billNo, proDate, due, balance }) => ({
      id,
      billNo,
      proDate,
      totalMoney: due,
      balance,
    })),
    total: found.length,
  };
};

export default {
  'vx-rofa-salesbill-openBills': openBills,
  'vx-qtr-groupon-findCoupons': ({ code }, session) => ({ rows: findVouchers(code, session) }),
} satisfies Record<string, Handler>;
