import type { SaleForm } from '../../src/bill/saleForm';
import type { Bill } from '../core/billKinds';
import { refuse, type Session } from '../core/people/session';
import { amount, CENT, moneyOf, sum } from '../core/records/amounts';
import { find } from '../core/records/record';
import { owedBeside } from './owedBeside';
import { wipeZeroLimit } from './wipeZeroLimit';

/**
 * Only who may wipe change off a sale lets a debt off, and no more than is left of it: all else would be money that
 * nobody has paid. What somebody agreed to before stays.
 */
export function checkLetOff(
  { main, payways = [] }: SaleForm,
  favorMoney: number,
  session: Session,
) {
  if (session.isBoss || !favorMoney) return;
  const compId = Number(main.compId) || 0;
  const old = find('sale', main.id, session) as Bill | undefined;
  const paid = moneyOf(payways);
  const isKept = old?.compId === compId && paid <= moneyOf(old.form.payways) + CENT;
  const agreed = isKept ? amount(old.favorMoney) : 0;
  if (favorMoney <= agreed + CENT) return;
  const [most, refusal] = wipeZeroLimit(sum([Math.max(0, paid), favorMoney]), session, [], 0);
  if (favorMoney > most + CENT) refuse(refusal);
  const left = sum([owedBeside(compId, session, old?.id), -Math.max(0, paid)]);
  if (favorMoney > Math.max(0, left) + CENT) refuse('优惠金额不能超过客户未付的欠款');
}
