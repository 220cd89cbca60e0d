import { fullBill } from '../bill/saleBill';
import type { Bill } from '../core/billKinds';
import { get } from '../core/record';
import type { Form, Session } from '../core/session';
import { lastBought, type Wanted } from './lastBought';

/** What the customer last really paid for a piece that he still has, with all that was taken off. */
export function returnPriceOf(wanted: Wanted, session: Session): number | undefined {
  const line = lastBought(wanted, session);
  if (!line) return undefined;
  const { details } = fullBill(get('sale', line.bill, session) as Bill, session);
  const sold = details.find(({ id }: Form) => id === line.id);
  const left = sold.num - sold.returnNum;
  return left > 0 ? Math.round((sold.moneyForReturn / left) * 100) / 100 : undefined;
}
