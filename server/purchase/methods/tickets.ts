/*
 * Answers what a shop asks about its tickets: the list with its count, a whole receipt, the way of
 * its parcel, and marking the open ones as received. A whole receipt and its parcel go through one
 * lookup, which accepts a bill sold to the caller's unit and meant for his shop. Figures are cut
 * at the end according to the caller's rights, so the steps before work with full amounts.
 * Confirming is the one handler here that writes.
 */
import { Features } from '../../../src/core/rights/Features';
import { Generals } from '../../../src/core/rights/Generals';
import { withoutFigures } from '../../../src/core/rights/withoutFigures';
import { correctedSince, distributionsOf, summaryOf } from '../../chain/distribution';
import { isForShop, salesToBuyer } from '../../chain/wholesale';
import type { Fields } from '../../core/forms/form';
import type { HandlerOf, Handlers } from '../../core/forms/handlers';
import { isSameNumber } from '../../core/people/phoneNumbers';
import { allow, maySee } from '../../core/people/rights';
import { refuse, type Session, writing } from '../../core/people/session';
import { sum } from '../../core/records/amounts';
import { withCaptions } from '../../core/records/captions';
import { rows } from '../../core/records/db';
import { pageOf, type Rec } from '../../core/records/record';
import {
  doneReceipts,
  finishReceipts,
  markedReceipts,
  orderedReceipts,
  receiptsOf,
  seenTicket,
  type TicketFilter,
  ticketRows,
} from '../receipts';

const { purchase } = Features;

const listTickets: HandlerOf<'vx-rofa-ticketBrief-list'> = (form, session) => {
  // The full filtered set is kept so that total counts all pages; captions are added to the shown
  // page alone.
  const all = ticketRows(form, session);
  const shown = pageOf(all, form);
  return {
    rows: withCaptions(shown, session).map((row) => seenTicket(row, session)),
    total: all.length,
  };
};

/**
 * Uses the same rows as the list, so the count agrees with its total for the same filter.
 */
const countTickets: HandlerOf<'vx-rofa-ticketBrief-count', keyof TicketFilter> = (
  form,
  session,
) => ({ val: ticketRows(form, session).length });

/** A bill that was sold to the caller's unit. */
function receipt({ billId, epid }: Fields<'billId' | 'epid'>, session: Session) {
  // A missing or zero billId skips the search and ends as a ticket that doesn't exist. With
  // withOrders the lookup takes in orders too.
  const asked = { billId: Number(billId), withOrders: true };
  const [bill] = asked.billId ? salesToBuyer(asked, session) : [];
  // epid may be left out, but one that names another seller makes the bill count as not found.
  const isMeant = bill && (!epid || Number(epid) === bill.seller.unitId);
  if (!isMeant) refuse('小票不存在或已作废');
  // By now the bill is known to be the unit's own, so the caller may be told that it lies with
  // another shop.
  return isForShop(bill, session) ? bill : refuse('请切换到对应门店后再操作');
}

const fullTicket: HandlerOf<'vx-rofa-ticketBrief-getTicketFullV2', 'billId' | 'epid'> = (
  form,
  session,
) => {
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
  // The supplier's own sku id is taken off each line before it leaves the server.
  const details = bill.lines().map(({ skuId: _theirs, ...line }) => line);
  // Lines are split by the sign of num and added up without it: 6 and -1 give 6 sold and 1
  // returned. A line of 0 pieces counts as sold.
  const of = (field: 'num' | 'money', isSold: boolean) =>
    sum(details.filter(({ num }) => num >= 0 === isSold).map((line) => Math.abs(line[field])));
  // The flags are worked out for this shop's session. toTakeInAnew is the first changed
  // distribution of this bill, and undefined when none has changed.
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
    toTakeInAnew: distributionsOf(undefined, session, billId)
      .filter(({ isChanged }) => isChanged)
      .map((found) => summaryOf(found, session))[0],
    markedBy: markedReceipts(session).get(billId),
  };
  if (maySee(Generals.purprice, session)) {
    // The balance takes a second right besides that to see costs; without it seen is false, and
    // spreading that adds no field.
    const seen = maySee(Generals.providerBalance, session) && { balance };
    return { main, details, payways, settled, ...seen };
  }
  // Ways of payment are left out altogether, while the other parts keep their fields without
  // figures.
  return {
    main: withoutFigures(main),
    details: details.map(withoutFigures),
    payways: [],
    settled: settled.map(withoutFigures),
  };
};

/** The parcel of a bill. Some carriers tell its way only to who knows the receiver's phone number. */
const traceInfo: HandlerOf<
  'vx-rofa-serviceAccount-getTraceInfo',
  'billId' | 'epid' | 'receiverPhone'
> = (form, session) => {
  // Comes first, so that a parcel is looked for just when the caller may see its bill.
  const bill = receipt(form, session);
  // The parcel is recorded with the seller's unit, not the caller's, so this query names that unit
  // itself; it takes the first valid one for the bill.
  const parcel = rows<{ data: string }>(
    `SELECT data FROM rec WHERE kind = 'parcel' AND flag = 1 AND unitId = ?
     AND json_extract(data, '$.billId') = ?`,
    bill.seller.unitId,
    bill.id,
  ).map(({ data }) => JSON.parse(data) as Rec)[0];
  const phone = parcel?.receiverPhone;
  // No parcel and a wrong phone number give the same empty reply, so nobody learns that a number
  // is needed. A parcel without a number is told without asking for one.
  if (!parcel || (phone && !isSameNumber(phone, form.receiverPhone, session))) return {};
  const { logisCompName, waybillNo, traces } = parcel;
  // The receiver's phone number is checked but not sent back.
  return { logisCompName, waybillNo, traces };
};

/** Nothing of it is done twice: what is confirmed stays so. */
const confirmAll = writing((_form, session) => {
  // An empty filter takes in all receipts that receiptsOf gives for this session, whatever the
  // caller's list is filtered by.
  const open = receiptsOf({}, session).map(({ id }) => id);
  return { val: finishReceipts(open, session) };
});

/**
 * Looking at tickets takes the right to query purchases; confirming them takes that of putting
 * goods into stock.
 */
export default {
  'vx-rofa-ticketBrief-list': allow(purchase.query, listTickets),
  'vx-rofa-ticketBrief-count': allow(purchase.query, countTickets),
  'vx-rofa-ticketBrief-getTicketFullV2': allow(purchase.query, fullTicket),
  'vx-rofa-serviceAccount-getTraceInfo': allow(purchase.query, traceInfo),
  'vx-mdm-ticketBatchConfirm': allow(purchase.storage, confirmAll),
} satisfies Handlers;
