import { balancesOf } from '../bill/billMoney';
import type { Session } from '../core/people/session';
import { sum } from '../core/records/amounts';
import { openDeposits } from '../orders/orderDeliveries';

/** What somebody owes beside a bill. The deposits of his orders pay for their goods alone. */
export const owedBeside = (compId: number, session: Session, editedBill = 0) =>
  Math.max(0, sum([openDeposits(compId), -balancesOf(compId, session, editedBill).balance]));
