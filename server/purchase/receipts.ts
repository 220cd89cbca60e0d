import { Features } from '../../src/core/rights/Features';
import { Generals } from '../../src/core/rights/Generals';
import { withoutFigures } from '../../src/core/rights/withoutFigures';
import { searchFor, wordsIn } from '../../src/core/texts/searchable';
import { correctedSince, distributionsOf } from '../chain/distribution';
import { unitUpstreams } from '../chain/upstreams';
import { isForShop, RECEIPT, salesToBuyer, type WholesaleBill } from '../chain/wholesale';
import type { Fields } from '../core/forms/form';
import { maySee, need } from '../core/people/rights';
import { ownerOfShop, refuse, type Session } from '../core/people/session';
import { caption, withCaptions } from '../core/records/captions';
import { rows, value } from '../core/records/db';
import {
  annotate,
  dateText,
  find,
  get,
  insert,
  type Rec,
  records,
  update,
} from '../core/records/record';
import { ORDER } from '../orders/deliveries';

/** Storage states of a photographed ticket. */
export const TICKET = { open: 1, stored: 2 } as const;

/** What became of a photograph that was sent to be read. */
export const PHOTO = { failed: -1, read: 2, stored: 3 } as const;

/** Which receipts are in stock or ordered. */
export const doneReceipts = (session: Session) =>
  new Set(records('receiptDone', { flag: 1 }, session).map(({ billId }) => billId as number));

/** Receipts that somebody has only marked as received, with his name. */
export const markedReceipts = (session: Session) =>
  new Map(
    records('receiptDone', { flag: 1 }, session)
      .filter(({ purBillId }) => !purBillId)
      .map((done) => [done.billId as number, caption('createdBy', done.createdBy, session)]),
  );

/** Of which receipts the goods are ordered, and still to come. */
export const orderedReceipts = (session: Session) =>
  new Set(
    rows<{ billId: number }>(
      `SELECT json_extract(done.data, '$.billId') billId FROM rec done
       JOIN rec ordered ON ordered.id = json_extract(done.data, '$.purBillId')
       WHERE done.kind = 'receiptDone' AND done.unitId = ? AND done.flag = 1
       AND ordered.kind = 'purchaseOrder'
       AND coalesce(json_extract(ordered.data, '$.doneFlag'), 0) IN (?, ?)`,
      session.unitId,
      ORDER.open,
      ORDER.begun,
    ).map(({ billId }) => billId),
  );

/** The purchase or purchase order that a receipt became. */
export function bookedReceipt(billId: number, session: Session) {
  const [done] = records('receiptDone', { billId, flag: 1 }, session);
  if (!done?.purBillId) return;
  const booked = find('purchaseOrder', done.purBillId, session);
  return { id: Number(done.purBillId) || 0, isOrder: Boolean(booked) };
}

/** A receipt is stored or ordered by a bill of the shop's own, as it is now: the supplier may change it. */
export function bookReceipt(
  bill: WholesaleBill,
  purBillId: number,
  session: Session,
  newStyles: number[] = [],
) {
  const { id: billId, ver: billVer, goodsMoney } = bill;
  const fields = { billId, purBillId, billVer, goodsMoney, newStyles, sent: bill.sent() };
  const former = records('receiptDone', { billId, flag: 1 }, session).find(
    (done) => !done.purBillId || done.purBillId === purBillId,
  );
  return former
    ? update('receiptDone', former.id, fields, session)
    : insert('receiptDone', fields, session);
}

/** Its purchase or order was cancelled: the receipt waits again. */
export function reopenReceipt(purBillId: number, session: Session) {
  for (const { id } of records('receiptDone', { purBillId }, session)) {
    update('receiptDone', id, { flag: -1 }, session);
  }
  // The photo from which it came can go into stock anew.
  for (const { id } of records('ocrTicket', { purBillId }, session)) {
    update('ocrTicket', id, { state: PHOTO.read, purBillId: 0 }, session);
  }
}

export function finishReceipts(billIds: number[], session: Session) {
  const done = doneReceipts(session);
  const open = billIds.filter((billId) => !done.has(billId));
  for (const billId of open) insert('receiptDone', { billId }, session);
  return open.length;
}

/** Suppliers by the code under which their own shops know them. */
export const ownSuppliers = (session: Session, flag = '1') =>
  new Map(
    records('sc_org_supp', { flag }, session)
      .filter(({ targetSn }) => targetSn)
      .map((supplier) => [supplier.targetSn as string, supplier]),
  );

/** The business behind such a code; 0 for one that has no books here. */
const unitOf = (sn: string) =>
  value("SELECT unitId FROM rec WHERE kind = 'unit' AND json_extract(data, '$.uniCode') = ?", sn) ??
  0;

/** Suppliers that were bound before their record said which business they are. */
export function nameBoundUnits() {
  for (const { data } of rows<{ data: string }>(
    `SELECT data FROM rec WHERE kind = 'sc_org_supp' AND flag = 1
     AND json_extract(data, '$.targetSn') <> '' AND json_extract(data, '$.targetUnitId') IS NULL`,
  )) {
    const supplier = JSON.parse(data) as Rec<'sc_org_supp'>;
    const session = ownerOfShop(supplier);
    annotate('sc_org_supp', supplier.id, { targetUnitId: unitOf(supplier.targetSn) }, session);
  }
}

/**
 * What is in stock and was corrected since goes on with the supplier for whom it was booked. What nobody
 * has booked yet comes with whoever stands for its sender then.
 */
export function checkRebinding(sn: string, session: Session) {
  const changed = unitUpstreams(session)
    .filter(({ upUniCode }) => upUniCode === sn)
    .flatMap(({ shopIds, upUnitId }) =>
      shopIds
        .flatMap((shopId) => distributionsOf(undefined, { ...session, shopId }))
        .filter(({ isChanged, upstream }) => isChanged && upstream.upUnitId === upUnitId),
    );
  // Some are for any shop.
  const num = new Set(changed.map(({ bill }) => bill.id)).size;
  if (num) refuse(`对方修改了${num}张已入库的单据，请先重新入库再更换供应商`);
}

/** One supplier of the shop's own books stands for one that sends receipts. */
export function bindSupplier(sn: string, suppId: unknown, session: Session) {
  const supplier = get('sc_org_supp', suppId, session);
  if (supplier.flag !== 1) refuse('该供应商已停用');
  if (supplier.targetSn && supplier.targetSn !== sn) refuse('该供应商已关联其他电子小票供应商');
  const former = ownSuppliers(session).get(sn);
  if (former?.id === supplier.id) return supplier.id;
  if (former) {
    // All that he delivers from now on would be owed to somebody else.
    need(Features.provider.update, session);
    checkRebinding(sn, session);
    update('sc_org_supp', former.id, { targetSn: '', targetUnitId: null }, session);
  }
  // A head office or a linked wholesaler is the same one in all its bills, and in what it is asked for.
  const now = { suppId: supplier.id };
  for (const { id, suppId: before } of records('upstream', { upUniCode: sn, flag: 1 }, session)) {
    annotate('upstream', id, now, session);
    for (const kind of ['chainAskBill', 'chainReplen'] as const) {
      for (const asked of records(kind, { suppId: before, flag: '-1,0,1' }, session)) {
        annotate(kind, asked.id, now, session);
      }
    }
  }
  const bound = { targetSn: sn, targetUnitId: unitOf(sn) };
  return update('sc_org_supp', supplier.id, bound, session).id;
}

/** Whose receipts come in. */
const subscribed = (session: Session) =>
  new Set(records('receiptSupp', { flag: 1 }, session).map(({ sn }) => sn as string));

/** What suppliers sold to the caller's shop, the newest first. */
export const billsToShop = (
  asked: { billId?: number; from?: string; to?: string },
  session: Session,
) =>
  salesToBuyer({ ...asked, withOrders: true }, session).filter((bill) => isForShop(bill, session));

/** The bills of those suppliers whose receipts the shop wants. */
export function receiptsOf(asked: { from?: string; to?: string }, session: Session) {
  const wanted = subscribed(session);
  return billsToShop(asked, session).filter(({ seller }) => wanted.has(seller.uniCode));
}

function receiptRow(
  bill: WholesaleBill,
  done: Set<number>,
  suppliers: Map<string, Rec<'sc_org_supp'>>,
) {
  const { id, type, billNo, proDate, totalNum, goodsMoney, seller } = bill;
  const supplier = suppliers.get(seller.uniCode);
  return {
    id,
    type,
    billNo,
    proDate,
    totalNum,
    totalMoney: goodsMoney,
    billId: id,
    sn: seller.uniCode,
    epid: seller.unitId,
    suppId: supplier?.id ?? 0,
    suppName: supplier?.name ?? seller.name,
    suppShopName: seller.shopName,
    doneFlag: done.has(id) ? 1 : 0,
  };
}

/** The tickets that somebody has photographed in the shop, as they stand among receipts. */
function photographed(session: Session) {
  const { shopId } = session;
  const tickets = records('ticketAlbum', { shopId }, session);
  return withCaptions(tickets, session).map((ticket) => ({
    ...ticket,
    isPhoto: 1,
    proDate: ticket.createdDate.slice(0, 10),
    doneFlag: ticket.flag === TICKET.stored ? 1 : 0,
  }));
}

const parcels = (session: Session) =>
  new Set(
    rows<{ billId: number }>(
      `SELECT json_extract(data, '$.billId') billId FROM rec WHERE kind = 'parcel' AND flag = 1
       AND json_extract(data, '$.buyerUnitId') = ?`,
      session.unitId,
    ).map(({ billId }) => billId),
  );

const isIn = (given: unknown, wanted: number) =>
  given === undefined ||
  given === null ||
  given === '' ||
  String(given).split(',').map(Number).includes(wanted);

/** Everything that came from suppliers, whether the shop gets their receipts or not; orders didn't come. */
const deliveriesToShop: typeof receiptsOf = (asked, session) =>
  billsToShop(asked, session).filter(({ type }) => type !== RECEIPT.order);

/** What a list of receipts asks for. */
export type TicketFilter = Fields<
  | 'prodateGte'
  | 'prodateLte'
  | 'createdDateGte'
  | 'createdDateLte'
  | 'doneFlag'
  | 'allDeliveries'
  | 'ignoreTicketAlbum'
  | 'searchToken'
  | 'searchKey'
>;

/** A row of such a list; a photograph says less than a receipt. */
interface TicketRow {
  id: number;
  proDate: string;
  doneFlag: number;
  billNo?: string;
  suppName?: string;
  suppShopName?: string;
  rem?: string;
  vxCaption?: { suppId?: string };
}

/** Receipts, and unless they are left out photographed tickets among them, by the caller's filter. */
export function ticketRows(form: TicketFilter, session: Session) {
  const from = String(form.prodateGte ?? form.createdDateGte ?? '').slice(0, 10);
  const to = String(form.prodateLte ?? form.createdDateLte ?? '').slice(0, 10);
  const done = doneReceipts(session);
  const ordered = orderedReceipts(session);
  const sent = parcels(session);
  const suppliers = ownSuppliers(session);
  const bills = Number(form.allDeliveries) === 1 ? deliveriesToShop : receiptsOf;
  const sold = bills({ from, to: to || '9999' }, session);
  const marked = markedReceipts(session);
  const corrected = correctedSince(sold, session);
  const receipts = sold.map((bill) => ({
    ...receiptRow(bill, done, suppliers),
    parcelFlag: sent.has(bill.id) ? 1 : 0,
    orderedFlag: ordered.has(bill.id) ? 1 : 0,
    correctedFlag: corrected.has(bill.id) ? 1 : 0,
    markedBy: marked.get(bill.id),
  }));
  const photos = Number(form.ignoreTicketAlbum) === 1 ? [] : photographed(session);
  const words = wordsIn(form.searchToken || form.searchKey);
  const says = searchFor(form.searchToken || form.searchKey);
  const isNamed = maySee(Generals.provider, session);
  const isFound = ({ billNo, suppName, suppShopName, vxCaption, rem }: TicketRow) => {
    const names = isNamed ? [suppName, suppShopName, vxCaption?.suppId] : [];
    return says(billNo, rem, ...names);
  };
  const all: TicketRow[] = [...receipts, ...photos];
  return all
    .filter(({ proDate }) => proDate >= from && (!to || proDate <= to))
    .filter(({ doneFlag }) => isIn(form.doneFlag, doneFlag))
    .filter((row) => !words.length || isFound(row))
    .sort((a, b) => (a.proDate === b.proDate ? b.id - a.id : a.proDate < b.proDate ? 1 : -1))
    .map((row) => (words.length ? { ...row, matchedTokens: words } : row));
}

const NAMES = ['suppName', 'suppShopName', 'suppId'];

/** A row as the person may see it: no prices, no supplier. */
export function seenTicket(row: object, session: Session) {
  const seen = maySee(Generals.purprice, session) ? row : withoutFigures(row);
  if (maySee(Generals.provider, session)) return seen;
  const { vxCaption, ...fields } = Object.fromEntries(
    Object.entries(seen).filter(([name]) => !NAMES.includes(name)),
  );
  return { ...fields, vxCaption: { ...vxCaption, suppId: undefined } };
}

/** The first day of the three months that a goods check looks back to. */
export function threeMonthsAgo() {
  const today = new Date();
  // Three months before 31 May there is no 31st.
  const lastDay = new Date(today.getFullYear(), today.getMonth() - 2, 0);
  return dateText(new Date(lastDay.setDate(Math.min(lastDay.getDate(), today.getDate()))));
}
