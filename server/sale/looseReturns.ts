import type { SaleForm } from '../../src/bill/saleForm';
import { linesOf } from '../bill/billLines';
import { amount } from '../core/amounts';
import type { Bill } from '../core/billKinds';
import { get } from '../core/record';
import { refuse, type Session } from '../core/session';
import { isRefund } from '../points/points';
import { lastBought } from './lastBought';
import { moneyLeft } from './moneyBack';

/**
 * Goods may come back on a bill that names no sale. What gift money had paid for can't be had in cash that
 * way: the sale itself gives it back as it came.
 */
export function checkLooseReturns({ main, details = [] }: SaleForm, session: Session) {
  const compId = Number(main.compId) || 0;
  if (!compId || amount(main.totalMoney) >= 0 || isRefund(main as unknown as Bill)) return;
  // What the edited bill took back before stays.
  const known = new Map(linesOf(Number(main.id) || 0).map(({ id, num }) => [id, num]));
  for (const line of details) {
    if (amount(line.num) >= Math.min(0, known.get(Number(line.id)) ?? 0)) continue;
    const bought = lastBought({ ...line, compId }, session);
    const sale = bought && (get('sale', bought.bill, session) as Bill);
    // Only the shop that sold it can open the sale.
    if (sale?.shopId !== session.shopId || !moneyLeft(sale, session).gift) continue;
    refuse(`货品由单据${sale.billNo}的赠送金支付，请打开该单据退货`);
  }
}
