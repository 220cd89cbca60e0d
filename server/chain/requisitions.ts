import type { Session } from '../core/people/session';
import { sum } from '../core/records/amounts';
import { type Rec, records, update } from '../core/records/record';
import { type Sku, skuKey } from '../stock/openGoods';
import { bothSides, type Side } from './chainPartners';

export const NOT_SENT = 1;
const ENDED = 2;

export function requisitionSides(requisition: Rec<'requisition'>, session: Session) {
  const { shopId: from, targetShopId: to } = requisition;
  return bothSides('requisition', requisition, { from, to }, session);
}

export const setRequisition = ({ record, owner }: Side, fields: Partial<Rec<'requisition'>>) =>
  update('requisition', record.id, fields, owner);

/** What a shop asks for of one colour and size. */
export interface WantedGoods extends Sku {
  num: number;
  rem: string;
  /** What was sent of it, once somebody has. */
  actualMoveNum?: number;
}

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
  const nums = (requisition.details as WantedGoods[]).map((line) => sent.get(skuKey(line)) ?? 0);
  for (const side of requisitionSides(requisition, session)) {
    const details = (side.record.details as WantedGoods[]).map((line, index) => ({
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
      const details = (side.record.details as WantedGoods[]).map(
        ({ actualMoveNum: _, ...line }) => line,
      );
      setRequisition(side, { ...open, details });
    }
  }
}
