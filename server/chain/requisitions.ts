import type { Form, Session } from '../core/people/session';
import { sum } from '../core/records/amounts';
import { type Rec, records, update } from '../core/records/record';
import { bothSides, type Side } from './chainPartners';

export const NOT_SENT = 1;
const ENDED = 2;

export function requisitionSides(requisition: Rec<'requisition'>, session: Session) {
  const { shopId: from, targetShopId: to } = requisition;
  return bothSides('requisition', requisition, { from, to }, session);
}

export const setRequisition = ({ record, owner }: Side, fields: Form) =>
  update('requisition', record.id, fields, owner);

export const keyOf = ({ tenantSpuId, colorId, sizeId }: Form) =>
  [tenantSpuId, colorId, sizeId].join('_');

/** What the other business had asked for, and gets with this transfer. */
export const answeredBy = ({ billNo }: Rec<'chainTransfer'>, session: Session) =>
  records('requisition', { moveOutBillNo: billNo, side: 'in' }, session);

/** Both note what goes out of each line; they have the lines in the same order. */
export function noteSent(
  requisition: Rec<'requisition'>,
  sent: ReadonlyMap<string, number>,
  moveOutBillNo: string,
  session: Session,
) {
  const nums = (requisition.details as Form[]).map((line) => sent.get(keyOf(line)) ?? 0);
  for (const side of requisitionSides(requisition, session)) {
    const details = (side.record.details as Form[]).map((line, index) => ({
      ...line,
      actualMoveNum: nums[index],
    }));
    const actualTotalMoveNum = sum(nums);
    setRequisition(side, { askFlag: ENDED, moveOutBillNo, details, actualTotalMoveNum });
  }
}

/** What was asked for and doesn't go out after all can be sent another time. */
export function reopenAnswered(transfer: Rec<'chainTransfer'>, session: Session) {
  const open = { askFlag: NOT_SENT, moveOutBillNo: '', actualTotalMoveNum: 0 };
  for (const requisition of answeredBy(transfer, session)) {
    for (const side of requisitionSides(requisition, session)) {
      const details = (side.record.details as Form[]).map(({ actualMoveNum: _, ...line }) => line);
      setRequisition(side, { ...open, details });
    }
  }
}
