import { noteSold } from '../bill/sold';
import type { Bill } from '../core/billKinds';
import type { Session } from '../core/people/session';
import { rows } from '../core/records/db';
import { get, update } from '../core/records/record';
import { hasVouchers, revokeVouchers, spendVouchersAgain } from '../marketing/groupon';
import { isAllBack } from './goodsLeft';

/** A ticked box, or one that the sender doesn't know. */
export const isChosen = (choice: unknown) => String(choice) !== 'false';

/** The customer has the vouchers of a sale again, noted on the refund that brought the last of its goods. */
export function giveVouchersBack(sale: Bill, reply: { val: number }, session: Session) {
  revokeVouchers(sale, session);
  const refund = update('sale', reply.val, { vouchersBack: sale.grouponPaid }, session) as Bill;
  noteSold(refund, session);
  return { ...reply, ver: refund.ver };
}

/**
 * After a bill was cancelled or changed that took goods back, its customer may have some again that vouchers paid. Says
 * which of these he has used meanwhile.
 */
export function spendVouchersFor({ id, compId, relBillId }: Bill, session: Session): string[] {
  const givers = rows<{ id: number }>(
    `SELECT id FROM rec INDEXED BY rec_of_vouchers
     WHERE unitId = ?1 AND json_extract(data, '$.vouchersBack') > 0 AND (flag = 1 OR id = ?2)
     AND (json_extract(data, '$.relBillId') = ?3 OR ?4 > 0 AND json_extract(data, '$.compId') = ?4)`,
    session.unitId,
    id,
    relBillId || 0,
    compId,
  );
  return givers.flatMap((found) => {
    const giver = get('sale', found.id, session) as Bill;
    const sale = get('sale', giver.relBillId, session) as Bill;
    if (hasVouchers(sale) || isAllBack(sale.id)) return [];
    // The last of the goods may have come with another one, which stays.
    if (giver.flag === 1) {
      noteSold(update('sale', giver.id, { vouchersBack: 0 }, session) as Bill, session);
    }
    return spendVouchersAgain(sale, session).map(
      (title) => `退回的团购券“${title}”已再次使用，作废后会抵扣两次。`,
    );
  });
}
