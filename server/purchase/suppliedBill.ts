import type { WholesaleBill } from '../chain/wholesale';
import type { Fields } from '../core/forms/form';
import { refuse, type Session } from '../core/people/session';
import { sum } from '../core/records/amounts';
import { get } from '../core/records/record';
import { billsToShop, bookedReceipt } from './receipts';
import type { SuppliedStyle } from './supplierGoods';
import { billsBehind, billsOnPicture, SAME_NUMBER } from './ticketPictures';

/** Whatever names a supplier's bill: its code, the address on its paper, a photograph or who read it. */
export type NamedBill = Fields<
  'sn' | 'targetUnitId' | 'billId' | 'url' | 'docId' | 'id' | 'ocrTicketId'
>;

export type FindBill = (form: NamedBill, session: Session) => WholesaleBill;

/** The bill that a code names; a plain address of a ticket ends with its number. */
export function scannedBill({ sn, targetUnitId, billId, url }: NamedBill, session: Session) {
  const id = Number(billId);
  const [bill, another] = id
    ? billsToShop({ billId: id }, session)
    : billsBehind([String(url ?? '')], session);
  if (another) refuse(SAME_NUMBER);
  const isMeant =
    bill &&
    (!sn || sn === bill.seller.uniCode) &&
    (!targetUnitId || Number(targetUnitId) === bill.seller.unitId);
  return isMeant ? bill : refuse('没有找到该单据，请确认是供应商开给本店的单据');
}

export function photographedBill({ docId }: NamedBill, session: Session) {
  const [bill, another] = billsOnPicture(docId, session);
  if (another) refuse(SAME_NUMBER);
  return bill ?? refuse('图片中没有识别到货品，请重新拍摄');
}

export function recognisedBill({ id, ocrTicketId }: NamedBill, session: Session) {
  const ticket = get('ocrTicket', ocrTicketId ?? id, session);
  const [bill] = ticket.billId ? billsToShop({ billId: ticket.billId }, session) : [];
  return bill ?? refuse(ticket.reason || '小票还没有识别成功');
}

/** Nobody takes in what the supplier has corrected since. */
export function checkVersion({ ver }: WholesaleBill, { billVer }: Fields<'billVer'>) {
  if (billVer !== undefined && Number(billVer) !== ver) {
    refuse('供应商已修改该单据，请核对后重新入库', -1, { subCode: -4008 });
  }
}

/** Each bill goes in once, whoever asks and from wherever he has it. */
export function checkOpen(bill: WholesaleBill, session: Session) {
  const booked = bookedReceipt(bill.id, session);
  if (!booked) return;
  const data = booked.id ? { val: booked.id } : {};
  if (booked.isOrder) refuse('该单据已生成采购订单', -1, { subCode: -4007, data });
  refuse('该单据已入库', -1, { subCode: -4006, data });
}

export const moneyOf = (styles: SuppliedStyle[]) => sum(styles.map(({ money }) => money));
