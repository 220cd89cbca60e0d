/*
 * Lets the seller answer what a shop has asked for, by sending what his stock allows or by
 * refusing. The form offers the open bills as an id with its version, and both deeds run through
 * one wrapper, which reads the bill anew and compares versions before it acts. Sending saves a
 * sale first and then answers the ask bill with what went into that sale; refusing only answers
 * it.
 */
import { BillRecordType } from '../../../src/bill/BillRecordType';
import { callAs } from '../../call';
import { ASK_BILL, type AskedLine, answerAskBill } from '../../chain/askBills';
import { sendingForm } from '../../chain/sendingForm';
import { stockThere } from '../../chain/upstreamGoods';
import { escaped } from '../../core/documents/html';
import type { Session } from '../../core/people/session';
import { sum } from '../../core/records/amounts';
import { transaction } from '../../core/records/db';
import { get, type Rec, records } from '../../core/records/record';
import { skuKey } from '../../stock/openGoods';
import type { Deed, Trade } from './Deed';

/** What the shop wants and he hasn't answered. */
const openBills = ({ session, buyer }: Trade) =>
  records(ASK_BILL, { side: 'in', compId: buyer.id, askFlag: 1, flag: 1 }, session);

/** Sends what he has of it. The sale is the delivery for which the shop waits. */
export function sendAsked(bill: Rec<'chainAskBill'>, session: Session) {
  const lines = bill.details as AskedLine[];
  const styleIds = [...new Set(lines.map(({ tenantSpuId }) => tenantSpuId))];
  const stock = new Map(
    stockThere(styleIds, session).map(({ invKey, stockNum }) => [invKey, stockNum]),
  );
  // Caps each line at the stock: 5 asked with 3 there sends 3. A line with no stock, or with stock
  // below zero, drops out, so it never reaches the sale.
  const pieces = lines.flatMap((line): [AskedLine, number][] => {
    const num = Math.min(line.num, stock.get(skuKey(line)) ?? 0);
    return num > 0 ? [[line, num]] : [];
  });
  const buyer = get('sc_user_cust', bill.compId, session);
  const srcType = BillRecordType.RetailStoreBill;
  return transaction(() => {
    // With nothing to send no sale is saved; code 0 still lets the bill be answered, with an empty
    // map and no sale to point to. A refused sale returns its message before the bill is answered.
    const { code, msg, data } = pieces.length
      ? callAs(session, 'vx-rofa-saveBill', sendingForm(pieces, buyer, session, { srcType }))
      : { code: 0, msg: '', data: undefined };
    if (code) return msg;
    const sent = new Map(pieces.map(([line, num]) => [skuKey(line), num]));
    answerAskBill(bill, sent, data && { id: data.val, billNo: data.billNo }, session);
    return `${bill.billNo}：要货${bill.totalNum}件，发货${sum([...sent.values()])}件`;
  });
}

function refuseAsked(bill: Rec<'chainAskBill'>, session: Session) {
  answerAskBill(bill, new Map(), undefined, session);
  return `${bill.billNo}：未发货`;
}

const fields = (trade: Trade) => {
  const options = openBills(trade).map(
    ({ id, ver, billNo, totalNum }) =>
      `<option value="${id} ${ver}">${escaped(billNo)}：${totalNum}件</option>`,
  );
  return options.length ? `<select name="ask">${options.join('')}</select>` : '没有待处理的要货单';
};

const deed = (title: string, run: typeof sendAsked): Deed => ({
  title,
  fields,
  run({ ask = '' }, { session }) {
    // Without open bills the form has no select, so nothing is named and the empty sentence shows
    // no result.
    if (!ask) return '';
    // "12 3" means bill 12 as it stood at version 3.
    const [id, ver] = String(ask).split(' ');
    const bill = get(ASK_BILL, id, session);
    // He answers what he has read.
    if (bill.ver !== Number(ver)) return `${bill.billNo}：门店已修改，请核对后再处理`;
    return run(bill, session);
  },
});

/** What he does about goods that the shop asks for. */
export const askedDeeds: Record<string, Deed> = {
  sendAsked: deed('按库存发出要货单', sendAsked),
  refuseAsked: deed('不发要货单', refuseAsked),
};
