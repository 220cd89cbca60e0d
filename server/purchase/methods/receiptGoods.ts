import { Features } from '../../../src/core/rights/Features';
import { RECEIPT } from '../../chain/wholesale';
import { allow } from '../../core/people/rights';
import type { Form, Handler, Session } from '../../core/people/session';
import { withCaptions } from '../../core/records/captions';
import { rows } from '../../core/records/db';
import { pageOf, roundMoney } from '../../core/records/record';
import { ownSuppliers, receiptsOf, seenTicket, threeMonthsAgo } from '../receipts';

const { purchase } = Features;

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
  // What a stopped one has brought was taken in all the same.
  const suppliers = ownSuppliers(session, '0,1');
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
  'vx-rofa-receiptGoods-list': allow(purchase.query, listGoods),
} satisfies Record<string, Handler>;
