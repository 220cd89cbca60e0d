import { readPicture } from '../core/documents/readPicture';
import type { Session } from '../core/people/session';
import { insert, records } from '../core/records/record';
import { billsToShop } from './receipts';

/** Pictures are uploaded for nobody in particular. */
const NOBODY: Session = { id: '', unitId: 0, shopId: 0, userId: 0, isBoss: false, origin: '' };

/** The texts of all codes on a picture; a picture that can't be read is a picture all the same. */
async function codesOn(content: Uint8Array) {
  try {
    return await readPicture('codes', content);
  } catch (error) {
    console.error('No codes read:', error);
    return [];
  }
}

/** The bill that an address names, as the tickets of suppliers have it. */
const billNamedBy = (text: unknown) =>
  Number(/\/eTicket\?\S*pk=(\d+)$/.exec(String(text ?? ''))?.[1]) || 0;

export const SAME_NUMBER = '多家供应商有相同单号，请在供应商小票中选择该单据';

/**
 * The bills that codes can stand for: a ticket has its address, the paper of a supplier's own till its
 * number, which others may have given too.
 */
export function billsBehind(codes: string[], session: Session) {
  const billId = codes.map(billNamedBy).find(Boolean);
  if (billId) return billsToShop({ billId }, session);
  if (!codes.length) return [];
  return billsToShop({}, session).filter(({ billNo }) => codes.includes(billNo));
}

/** Looks for the codes of a bill, or of goods, on a picture that was just uploaded. */
export async function readTicketPicture(docId: string, content: Uint8Array) {
  const codes = await codesOn(content);
  const billId = codes.map(billNamedBy).find(Boolean);
  const [barcode] = codes;
  if (barcode) insert('ticketPicture', { docId, billId, barcode, codes }, NOBODY);
}

/** What was read on a picture. */
export const codesOnPicture = (
  docId: unknown,
): { billId?: number; barcode?: string; codes?: string[] } =>
  (docId && records('ticketPicture', { docId: String(docId) }, NOBODY)[0]) || {};

/** The ticket on a picture; nothing of a picture that shows none, or somebody else's. */
export function billsOnPicture(docId: unknown, session: Session) {
  const { billId, codes = [] } = codesOnPicture(docId);
  return billId ? billsToShop({ billId }, session) : billsBehind(codes, session);
}

/** What it comes to. */
export function totalsOnPicture(docId: unknown, session: Session) {
  const [bill, another] = billsOnPicture(docId, session);
  return bill && !another ? { totalNum: bill.totalNum, totalMoney: bill.goodsMoney } : {};
}
