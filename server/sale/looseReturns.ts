import type { SaleForm } from '../../src/bill/saleForm';
import { linesOf } from '../bill/billLines';
import type { Bill } from '../core/billKinds';
import { refuse, type Session } from '../core/people/session';
import { amount } from '../core/records/amounts';
import { get } from '../core/records/record';
import { isRefund } from '../points/points';
import { customerStandings } from '../standing/standingOf';
import { stillHeld, takeLatest } from './lastBought';

/**
 * Goods may come back on a bill that names no sale. What gift money had paid for can't be had in cash that
 * way: the sale itself gives it back as it came.
 */
export function checkLooseReturns({ main, details = [] }: SaleForm, session: Session) {
  const { id, compId } = main;
  if (!Number(compId) || amount(main.totalMoney) >= 0 || isRefund(main as unknown as Bill)) return;
  // What the edited bill took back before stays.
  const standings = customerStandings(Number(compId));
  const known = new Map(linesOf(Number(id) || 0).map((line) => [line.id, line.num]));
  for (const line of details) {
    if (amount(line.num) >= Math.min(0, known.get(Number(line.id)) ?? 0)) continue;
    for (const { bill } of takeLatest(stillHeld(line, { id, compId }, session), -line.num)) {
      const sale = get('sale', bill, session) as Bill;
      // Only the shop that sold it can open the sale.
      if (sale.shopId !== session.shopId || !standings.get(bill)?.gift) continue;
      refuse(`货品由单据${sale.billNo}的赠送金支付，请打开该单据退货`);
    }
  }
}
