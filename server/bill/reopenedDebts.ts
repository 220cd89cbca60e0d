import type { Bill } from '../core/billKinds';
import type { Session } from '../core/people/session';
import { moneyOf, sum } from '../core/records/amounts';
import { annotate, records } from '../core/records/record';
import { openDeposits } from '../orders/orderDeliveries';
import { hadBefore, keepsDebtApart } from './billMoney';
import { owedBefore } from './lateMoney';
import { freePrincipal } from './paidOut';
import { postBill } from './postBill';

/** What somebody owed before a recharge, which pays it in one purse with his debts. The deposits of orders pay nothing else. */
export function owedThen(compId: number, recharge: number) {
  const deposits = openDeposits(compId, 0, 0, recharge);
  return sum([deposits, -hadBefore(recharge, compId, 'balance', 'stored')]);
}

/**
 * Recharges also pay what was open on bills before them once the bill that had paid this has ended or was less, but for
 * money that is spent by now. What fills up a former recharge that was spent stays recharged.
 */
export function payReopened(compId: number, session: Session) {
  if (!(compId > 0) || keepsDebtApart(session)) return;
  const lacking = Math.min(0, freePrincipal(compId, session));
  for (const recharge of records('recharge', { compId, flag: 1 }, session) as Bill[]) {
    const { id, form, paidDebt: paidThen = 0 } = recharge;
    const most = Math.min(moneyOf(form.payways), sum([owedThen(compId, id), lacking]));
    if (most <= paidThen) continue;
    const paidDebt = Math.min(most, sum([paidThen, owedBefore(compId, id)]));
    if (paidDebt === paidThen) continue;
    postBill(annotate('recharge', id, { paidDebt }, session) as Bill, session);
  }
}
