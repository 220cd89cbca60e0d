import { Features } from '../../../src/core/rights/Features';
import { Generals } from '../../../src/core/rights/Generals';
import { correctedSince } from '../../chain/distribution';
import { RECEIPT } from '../../chain/wholesale';
import { allow, maySee } from '../../core/people/rights';
import { type Form, type Handler, refuse, type Session, writing } from '../../core/people/session';
import { withoutFigures } from '../../core/people/withoutMoney';
import { amount, sum } from '../../core/records/amounts';
import { withCaptions } from '../../core/records/captions';
import { rows } from '../../core/records/db';
import { once } from '../../core/records/once';
import {
  get,
  insert,
  type ListOptions,
  list,
  listRecords,
  pageOf,
  type Rec,
  roundMoney,
  update,
} from '../../core/records/record';
import {
  billsToShop,
  doneReceipts,
  finishReceipts,
  orderedReceipts,
  ownSuppliers,
  receiptsOf,
  seenTicket,
  TICKET,
  threeMonthsAgo,
  ticketRows,
} from '../receipts';
import { totalsOnPicture } from '../ticketPictures';

const { purchase } = Features;

// --- Photographed tickets -----------------------------------------------------------------------

const ALBUM: ListOptions = {
  ofShop: true,
  where: (_form, { shopId }) => ({ shopId }),
  search: ['suppId', 'rem'],
  orderBy: 'createdDate desc',
  each: (ticket, session) => seenTicket(ticket, session),
};

const idsOf = (docId: unknown) =>
  String(docId ?? '')
    .split(',')
    .filter(Boolean);

/** What was sent of a ticket; the rest stays as it is. */
function ticketFields(form: Form, session: Session) {
  const { docId, rem, suppId, flag, totalNum, totalMoney }: Form = form;
  const fields: Form = {};
  if (docId !== undefined) fields.docId = idsOf(docId).join();
  if (rem !== undefined) fields.rem = String(rem ?? '').slice(0, 200);
  if (suppId !== undefined) {
    fields.suppId = Number(suppId) ? get('sc_org_supp', suppId, session).id : 0;
  }
  if (flag !== undefined)
    fields.flag = Number(flag) === TICKET.stored ? TICKET.stored : TICKET.open;
  if (totalNum !== undefined) fields.totalNum = amount(totalNum);
  // Nobody changes unseen what a ticket comes to.
  if (totalMoney !== undefined && maySee(Generals.purprice, session)) {
    fields.totalMoney = amount(totalMoney);
  }
  return fields;
}

/** Each shop has an album of its own. */
function ticketOf(id: unknown, session: Session) {
  const ticket = get('ticketAlbum', id, session);
  if (ticket.flag < 0) refuse('小票不存在或已作废');
  return ticket.shopId === session.shopId ? ticket : refuse('请切换到对应门店后再操作');
}

const saveTicket = once((form, session) => {
  const known = Number(form.id) > 0 ? ticketOf(form.id, session) : undefined;
  const empty = { docId: '', rem: '', suppId: 0, totalNum: 0, totalMoney: 0 };
  const fields = { ...(known ?? empty), ...ticketFields(form, session) };
  if (!fields.docId) refuse('请上传小票图片');
  const { id, ver } = known
    ? update('ticketAlbum', known.id, fields, session)
    : insert('ticketAlbum', fields, session);
  return { val: id, ver };
});

const deleteTicket = writing(({ id }, session) => {
  const ticket = ticketOf(id, session);
  return { val: update('ticketAlbum', ticket.id, { flag: -1 }, session).id };
});

// --- Receipts -----------------------------------------------------------------------------------

const found = (form: Form, session: Session) => {
  const photographed = listRecords('ticketAlbum', {}, session, ALBUM).rows;
  return ticketRows(form, photographed, session);
};

const listTickets: Handler = (form, session) => {
  const all = found(form, session);
  const shown = pageOf(all, form);
  return {
    rows: withCaptions(shown, session).map((row) => seenTicket(row, session)),
    total: all.length,
  };
};

/** A bill that was sold to the caller's unit. */
function receipt({ billId, epid }: Form, session: Session) {
  const [bill] = Number(billId) ? billsToShop({ billId: Number(billId) }, session) : [];
  const isMeant = bill && (!epid || Number(epid) === bill.seller.unitId);
  return isMeant ? bill : refuse('小票不存在或已作废');
}

function goodsOf(lines: Form[]) {
  const kept = ['id', 'tenantSpuId', 'dresCode', 'dresName', 'docId', 'unit', 'colorId', 'sizeId'];
  const figures = ['barcode', 'num', 'price', 'realPrice', 'money', 'vxCaption', 'vxDocCaptions'];
  return lines.map((line) =>
    Object.fromEntries([...kept, ...figures].map((name) => [name, line[name]])),
  );
}

const fullTicket: Handler = (form, session) => {
  const bill = receipt(form, session);
  const {
    id: billId,
    type,
    billNo,
    proDate,
    totalNum,
    goodsMoney,
    totalMoney,
    payMoney,
    seller,
  } = bill;
  const { clerk: opName, buyer: compName, payways, settled, balance } = bill.account();
  const details = goodsOf(bill.lines());
  const of = (field: 'num' | 'money', isSold: boolean) =>
    sum(details.filter(({ num }) => num >= 0 === isSold).map((line) => Math.abs(line[field])));
  const main = {
    billId,
    type,
    billNo,
    proDate,
    totalNum,
    goodsMoney,
    totalMoney,
    payMoney,
    opName,
    compName,
    epid: seller.unitId,
    salesNum: of('num', true),
    salesMoney: of('money', true),
    backNum: of('num', false),
    backMoney: of('money', false),
    doneFlag: doneReceipts(session).has(billId) ? 1 : 0,
    orderedFlag: orderedReceipts(session).has(billId) ? 1 : 0,
    correctedFlag: correctedSince([bill], session).size,
  };
  if (maySee(Generals.purprice, session)) {
    const seen = maySee(Generals.providerBalance, session) && { balance };
    return { main, details, payways, settled, ...seen };
  }
  return {
    main: withoutFigures(main),
    details: details.map(withoutFigures),
    payways: [],
    settled: settled.map(withoutFigures),
  };
};

/** The parcel of a bill. Some carriers tell its way only to who knows the receiver's phone number. */
const traceInfo: Handler = (form, session) => {
  const bill = receipt(form, session);
  const parcel = rows<{ data: string }>(
    `SELECT data FROM rec WHERE kind = 'parcel' AND flag = 1 AND unitId = ?
     AND json_extract(data, '$.billId') = ?`,
    bill.seller.unitId,
    bill.id,
  ).map(({ data }) => JSON.parse(data) as Rec)[0];
  const phone = String(form.receiverPhone ?? '').replace(/\D/g, '');
  if (!parcel || (parcel.receiverPhone && parcel.receiverPhone !== phone)) return {};
  const { logisCompName, waybillNo, traces } = parcel;
  return { logisCompName, waybillNo, traces };
};

/** Nothing of it is done twice: what is confirmed stays so. */
const confirmAll = writing((_form, session) => {
  const open = receiptsOf({}, session).map(({ id }) => id);
  return { val: finishReceipts(open, session) };
});

// --- What came of them --------------------------------------------------------------------------

/** Pieces of a style that the shop took in from a supplier since a day, by its code. */
function takenIn(suppId: number, from: string, session: Session) {
  return new Map(
    rows<{ code: string; num: number }>(
      `SELECT json_extract(style.data, '$.code') code, sum(line.num) num
       FROM line JOIN rec style ON style.id = line.tenantSpuId
       WHERE line.compId = ? AND line.kind = 'purchase' AND line.flag = 1 AND line.shopId = ?
       AND line.proDate >= ? GROUP BY code`,
      suppId,
      session.shopId,
      from,
    ).map(({ code, num }) => [code, num]),
  );
}

const listGoods: Handler = (form, session) => {
  const from = threeMonthsAgo();
  const suppliers = ownSuppliers(session);
  const styles = new Map<string, Form>();
  for (const bill of receiptsOf({ from }, session)) {
    if (bill.type === RECEIPT.order) continue;
    const supplier = suppliers.get(bill.seller.uniCode);
    for (const line of bill.lines()) {
      const key = `${bill.seller.unitId} ${line.dresCode}`;
      const known = styles.get(key);
      styles.set(key, {
        id: key,
        code: line.dresCode,
        name: line.dresName,
        docId: line.docId,
        suppId: supplier?.id ?? 0,
        suppName: supplier?.name ?? bill.seller.name,
        proDate: known?.proDate ?? bill.proDate,
        sentNum: roundMoney((known?.sentNum ?? 0) + line.num),
      });
    }
  }
  const taken = new Map([...suppliers.values()].map(({ id }) => [id, takenIn(id, from, session)]));
  const word = String(form.searchToken || form.searchKey || '')
    .trim()
    .toLowerCase();
  const all = [...styles.values()]
    .filter(({ code, name }) => `${code} ${name}`.toLowerCase().includes(word))
    .map((style) => ({ ...style, storedNum: taken.get(style.suppId)?.get(style.code) ?? 0 }));
  return {
    rows: withCaptions(pageOf(all, form), session).map((row) => seenTicket(row, session)),
    total: all.length,
  };
};

export default {
  'vx-rofa-ticketAlbum-list': allow(purchase.query, list('ticketAlbum', ALBUM)),
  'vx-rofa-ticketAlbum-getById': allow(purchase.query, ({ id }, session) =>
    seenTicket(withCaptions([ticketOf(id, session)], session)[0], session),
  ),
  'vx-rofa-ticketAlbum-save': allow(purchase.add, saveTicket),
  'vx-rofa-ticketAlbum-delete': allow(purchase.add, deleteTicket),
  'vx-rofa-xin-parseTicketLite': allow(purchase.add, ({ bizDocId }, session) => {
    const totals = totalsOnPicture(bizDocId, session);
    return maySee(Generals.purprice, session) ? totals : withoutFigures(totals);
  }),

  'vx-rofa-ticketBrief-list': allow(purchase.query, listTickets),
  'vx-rofa-ticketBrief-count': allow(purchase.query, (form, session) => ({
    val: found(form, session).length,
  })),
  'vx-rofa-ticketBrief-getTicketFullV2': allow(purchase.query, fullTicket),
  'vx-rofa-serviceAccount-getTraceInfo': allow(purchase.query, traceInfo),
  'vx-mdm-ticketBatchConfirm': allow(purchase.storage, confirmAll),
  'vx-rofa-receiptGoods-list': allow(purchase.query, listGoods),
} satisfies Record<string, Handler>;
