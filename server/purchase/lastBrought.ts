import { GIFT_LINE } from '../../src/bill/giftLine';
import { paidPrice, paidShare } from '../../src/bill/paidPrice';
import { costOf, linesOf } from '../bill/billLines';
import { favorOf } from '../bill/billMoney';
import type { Bill } from '../core/billKinds';
import { priceScale } from '../core/params';
import type { Session } from '../core/people/session';
import { amount } from '../core/records/amounts';
import { row } from '../core/records/db';
import { get } from '../core/records/record';
import { styleOf } from '../goods/styles';
import type { Sku } from '../stock/openGoods';

/**
 * Who brought a colour and size last, and what he was paid for a piece: it goes back to him for that. Where a supplier is
 * named, what he brought himself comes first.
 */
export function lastBrought(
  { tenantSpuId, colorId, sizeId }: Sku,
  session: Session,
  supplier: unknown = 0,
) {
  const found = row<{ bill: number; compId: number; realPrice: number }>(
    `SELECT bill, compId, realPrice FROM line
     WHERE tenantSpuId = ? AND kind = 'purchase' AND flag = 1 AND unitId = ?
     AND colorId = ? AND sizeId = ? AND num > 0 AND compId > 0 AND typeId <> ${GIFT_LINE}
     ORDER BY compId = ? DESC, proDate DESC, id DESC LIMIT 1`,
    Number(tenantSpuId),
    session.unitId,
    Number(colorId) || 0,
    Number(sizeId) || 0,
    Number(supplier) || 0,
  );
  if (!found) return undefined;
  const { bill, compId, realPrice } = found;
  const main = get('purchase', bill, session) as Bill;
  const favor = favorOf({ ...main.form, main }, session);
  const share = favor ? paidShare(linesOf(bill), favor) : 1;
  return { compId, price: paidPrice(realPrice, share, priceScale(session)) };
}

/** Whose goods they are when nobody says it: what goes back is his who brought it last. */
export function supplierOf(line: Sku & { num: unknown }, session: Session): number {
  const sender = amount(line.num) < 0 && lastBrought(line, session)?.compId;
  return sender || Number(styleOf(line.tenantSpuId, session)?.suppId) || 0;
}

/** What a piece is worth that goes back. */
export const backPrice = (sku: Sku, session: Session, supplier?: unknown): number =>
  lastBrought(sku, session, supplier)?.price ?? costOf(sku, session);
