import type { SaleForm } from '../../src/bill/saleForm';
import type { Bill } from '../core/billKinds';
import { refuse, type Session } from '../core/people/session';
import { amount } from '../core/records/amounts';
import { rows } from '../core/records/db';
import { get } from '../core/records/record';
import { standingOf } from '../standing/standingOf';

/** What the shop kept for a customer has paid a part of his goods, or he still owes one. */
function isHisAlone(sale: Bill) {
  const { owed = 0, gift = 0, recharged = 0 } = standingOf(sale) ?? {};
  return owed > 0 || gift > 0 || recharged > 0 || amount(sale.storedPaid) > 0;
}

/**
 * Whoever brings goods with their receipt has money or others for them, but not for what was only their customer's: what he
 * got for it could come back for money.
 */
export function refuseOthersMoney({ main, details = [] }: SaleForm, session: Session) {
  const origins = details.flatMap(({ num, relBillDetId }) => (num < 0 && relBillDetId) || []);
  if (!origins.length) return;
  const sales = rows<{ bill: number }>(
    `SELECT DISTINCT bill FROM line WHERE id IN (SELECT value FROM json_each(?))
     AND unitId = ? AND kind = 'sale' AND compId > 0 AND compId <> ?`,
    JSON.stringify(origins),
    session.unitId,
    Math.max(0, amount(main.compId)),
  );
  for (const { bill } of sales) {
    const sale = get('sale', bill, session) as Bill;
    if (isHisAlone(sale)) {
      refuse(`单据${sale.billNo}由储值支付或尚未付清，钱只能退给原顾客，请选择原顾客`);
    }
  }
}
