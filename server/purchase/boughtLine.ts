import { BillRecordType } from '../../src/bill/BillRecordType';
import { paidPrice } from '../../src/bill/paidPrice';
import type { SaleFormLine } from '../../src/bill/saleForm';
import { isSameSku } from '../bill/billLines';
import type { Bill, Line } from '../core/billKinds';
import type { NamedSku } from '../core/forms/form';
import { priceScale } from '../core/params';
import { refuse, type Session } from '../core/people/session';
import { amount, sum } from '../core/records/amounts';
import { row, rows } from '../core/records/db';
import { groupedBy } from '../core/records/groupedBy';
import { get } from '../core/records/record';
import { paidShareOf } from './paidShareOf';

/** Goods that may go back from a certain purchase. */
export type SentBack = NamedSku & Partial<Pick<SaleFormLine, 'num' | 'boughtLineId'>>;

/** The line of a purchase from which goods go back, if somebody has chosen them there. */
export function boughtLineOf(line: SentBack, { unitId }: Session) {
  if (!line.boughtLineId || amount(line.num) >= 0) return undefined;
  const bought = row<Line & { compId: number }>(
    `SELECT * FROM line WHERE id = ? AND unitId = ? AND kind = 'purchase' AND flag = 1 AND num > 0`,
    line.boughtLineId,
    unitId,
  );
  return bought && isSameSku(bought, line) ? bought : undefined;
}

/** What was paid for a piece of it, as the page on which it was chosen says. */
export const boughtPrice = (
  { bill, realPrice }: Line,
  session: Session,
  share = paidShareOf(bill, session),
) => paidPrice(realPrice, share, priceScale(session));

interface Back {
  line: number;
  bill: number;
  num: number;
}

/** What went back of each line of a purchase since. */
export const sentBackOf = (purchase: number) =>
  rows<Back>(
    `SELECT bought.id line, back.bill, -back.num num FROM line bought
     JOIN line back INDEXED BY line_by_style
       ON back.tenantSpuId = bought.tenantSpuId AND back.kind = 'purchase' AND back.flag = 1
       AND back.num < 0 AND json_extract(back.data, '$.boughtLineId') = bought.id
     WHERE bought.bill = ?`,
    purchase,
  );

/** The bills by which it went back, but for those that its supplier has in books of his own. */
export const billsBackOf = (purchase: number, session: Session) =>
  [...new Set(sentBackOf(purchase).map(({ bill }) => bill))]
    .map((id) => get('purchase', id, session) as Bill)
    .filter(({ partnerBillId, srcType }) => !partnerBillId && srcType !== BillRecordType.WrReturn);

/** What went back of a purchase doesn't go back again. Other pieces can go along with those that were chosen there. */
export function checkPiecesLeft(lines: SaleFormLine[], editedBill: number, session: Session) {
  for (const [id, own] of groupedBy(lines, ({ boughtLineId }) => boughtLineId)) {
    const bought = boughtLineOf(own[0], session);
    if (!bought) continue;
    const others = sentBackOf(bought.bill).filter(
      ({ line, bill }) => line === id && bill !== editedBill,
    );
    const back = sum([...own.map(({ num }) => -amount(num)), ...others.map(({ num }) => num)]);
    if (others.length && back > bought.num) refuse('退货数量超过可退数量');
  }
}
