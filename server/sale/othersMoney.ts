import type { SaleForm } from '../../src/bill/saleForm';
import type { Bill } from '../core/billKinds';
import { refuse, type Session } from '../core/people/session';
import { amount } from '../core/records/amounts';
import { rows } from '../core/records/db';
import { get } from '../core/records/record';
import { NEXT } from '../standing/entry';
import { accountBefore } from '../standing/standingOf';

/** What the shop kept for a customer had paid a part of his goods before they came back, or he still owed one. */
function wasHisAlone({ id, compId, storedPaid }: Bill, broughtOn: number) {
  const {
    owed = 0,
    gift = 0,
    recharged = 0,
  } = accountBefore(compId, broughtOn, [id]).bills.get(id) ?? {};
  return owed > 0 || gift > 0 || recharged > 0 || amount(storedPaid) > 0;
}

/**
 * Whoever brings goods with their receipt has money or others for them, but not for what was only their customer's: what he
 * got for it could come back for money. What a changed bill had taken back of him stays.
 */
export function refuseOthersMoney({ main, details = [] }: SaleForm, session: Session) {
  const origins = details.flatMap(({ num, relBillDetId }) => (num < 0 && relBillDetId) || []);
  if (!origins.length) return;
  const id = Number(main.id) || NEXT;
  const sales = rows<{ bill: number }>(
    `SELECT DISTINCT bill FROM line WHERE id IN (SELECT value FROM json_each(?1))
     AND unitId = ?2 AND +kind = 'sale' AND compId > 0 AND compId <> ?3
     AND id NOT IN (SELECT relId FROM line WHERE bill = ?4 AND compId = ?3 AND relId > 0)`,
    JSON.stringify(origins),
    session.unitId,
    Math.max(0, amount(main.compId)),
    id,
  );
  for (const { bill } of sales) {
    const sale = get('sale', bill, session) as Bill;
    if (wasHisAlone(sale, id)) {
      refuse(`单据${sale.billNo}由储值支付或尚未付清，钱只能退给原顾客，请选择原顾客`);
    }
  }
}
