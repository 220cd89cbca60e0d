/*
 * Finds the recharge record tied to a sale by searching the stored JSON.
 */
import { RechargeBillSrcType } from '../../src/bill/RechargeBillSrcType';
import type { Bill } from '../core/billKinds';
import { row } from '../core/records/db';

/** The recharge with which a sale gives cash back. */
export function cashBackBill(saleId: number): Bill | undefined {
  // Recharges with any other flag are passed over, so none may be found.
  const found = row<{ data: string }>(
    `SELECT data FROM rec WHERE kind = 'recharge' AND flag = 1
     AND json_extract(data, '$.relBillId') = ? AND json_extract(data, '$.srcType') = ?`,
    saleId,
    RechargeBillSrcType.billedCash,
  );
  return found && JSON.parse(found.data);
}
