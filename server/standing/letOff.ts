import { postBill } from '../bill/postBill';
import type { Bill } from '../core/billKinds';
import type { Session } from '../core/people/session';
import { amount, sum } from '../core/records/amounts';
import { row, rows, run } from '../core/records/db';
import { addFlows, type Flow } from '../core/records/ledger';
import { annotate, get } from '../core/records/record';
import type { Entry } from './entry';
import type { Standing } from './standing';

/** What a bill has let off, as it stands in the ledger. */
export const letOffBy = (billId: number) =>
  rows<Flow>("SELECT what, a, b, c, num FROM flow WHERE bill = ? AND what = 'letOff'", billId);

const textOf = (flows: readonly Flow[]) =>
  JSON.stringify(flows.map(({ a, num }) => [a, num]).sort());

/** Reports know by the ledger which sales brought less than was due. What no goods are there for was let off of nothing. */
export function bookLetOff(
  bills: ReadonlyMap<number, Standing>,
  entries: readonly Entry[],
  session: Session,
) {
  const wanted = new Map(entries.map(({ id }) => [id, [] as Flow[]]));
  for (const { id, letOff } of bills.values()) {
    for (const { bill, num } of letOff) wanted.get(bill)?.push({ what: 'letOff', a: id, num });
  }
  for (const { id, letOff = 0 } of entries) {
    const found = wanted.get(id) ?? [];
    const lapsed = sum([letOff, ...found.map(({ num }) => -num)]);
    const flows: Flow[] = lapsed ? [...found, { what: 'letOff', a: 0, num: lapsed }] : found;
    const isSame = textOf(letOffBy(id)) === textOf(flows);
    if (isSame && !letOff) continue;
    const bill = get('sale', id, session) as Bill;
    if (!isSame) {
      run("DELETE FROM flow WHERE bill = ? AND what = 'letOff'", id);
      addFlows(id, bill.proDate, flows);
    }
    if (lapsed !== amount(bill.lapsed)) {
      postBill(annotate('sale', id, { lapsed }, session) as Bill, session);
    }
  }
}

/** A bill on which goods came back after this one had let some of their price off. */
export const returnedSinceLetOff = (billId: number) =>
  row<{ billNo: string }>(
    `SELECT json_extract(rec.data, '$.billNo') billNo FROM debtMark off
     JOIN line bought ON bought.bill = off.sale
     JOIN rec ON rec.id > off.bill AND rec.id IN (
       SELECT bill FROM line WHERE relId = bought.id AND relId > 0 AND flag = 1
       UNION ALL SELECT bill FROM returnedPiece WHERE soldLine = bought.id)
     WHERE off.what = 'letOff' AND off.bill = ? LIMIT 1`,
    billId,
  )?.billNo;
