/*
 * Lists the styles that suppliers sent on their receipts since the day threeMonthsAgo gives, each
 * beside the number of pieces the shop took in. listGoods first folds the receipt lines into one
 * row for each seller and style code, then has takenIn count the purchases of the shop's own
 * suppliers from the same day on. The two sides meet by the supplier's own style id or, failing
 * that, by the code. Searching comes before paging, so the total counts what was found, not what
 * is shown.
 */
import { Features } from '../../../src/core/rights/Features';
import { searchFor } from '../../../src/core/texts/searchable';
import { RECEIPT } from '../../chain/wholesale';
import type { Fields, Paged } from '../../core/forms/form';
import type { Handlers } from '../../core/forms/handlers';
import { allow } from '../../core/people/rights';
import type { Handler, Session } from '../../core/people/session';
import { withCaptions } from '../../core/records/captions';
import { rows } from '../../core/records/db';
import { pageOf, roundMoney } from '../../core/records/record';
import { originsOf } from '../../goods/originsOf';
import { styleOf } from '../../goods/styles';
import { ownSuppliers, receiptsOf, seenTicket, threeMonthsAgo } from '../receipts';

const { purchase } = Features;

/**
 * Pieces that the shop took in from a supplier since a day, by his own styles and by their codes here: either may
 * be all that tells them.
 */
function takenIn(suppId: number, from: string, session: Session) {
  // Numbers are the supplier's style ids and strings are codes here. A Map keeps 7 and '7' apart,
  // so both kinds can share it.
  const found = new Map<number | string, number>();
  for (const { id, num } of rows<{ id: number; num: number }>(
    `SELECT tenantSpuId id, sum(num) num FROM line
     WHERE compId = ? AND kind = 'purchase' AND flag = 1 AND shopId = ? AND proDate >= ?
     GROUP BY tenantSpuId`,
    suppId,
    session.shopId,
    from,
  )) {
    const style = styleOf(id, session);
    for (const key of style ? [...originsOf(style), style.code] : []) {
      // Several styles of the shop may come from one origin, so their pieces add up: 3 of one and
      // 5 of another give 8 under the origin they share.
      found.set(key, roundMoney((found.get(key) ?? 0) + num));
    }
  }
  return found;
}

/** What a supplier has sent of a style lately. */
interface SentStyle {
  id: string;
  code: string;
  name: string;
  docId: string;
  origin: number;
  suppId: number;
  suppName: string;
  proDate: string;
  sentNum: number;
}

const listGoods: Handler<Fields<'searchToken' | 'searchKey'> & Paged> = (form, session) => {
  const from = threeMonthsAgo();
  // What a stopped one has brought was taken in all the same.
  const suppliers = ownSuppliers(session, '0,1');
  const styles = new Map<string, SentStyle>();
  for (const bill of receiptsOf({ from }, session)) {
    if (bill.type === RECEIPT.order) continue;
    const supplier = suppliers.get(bill.seller.uniCode);
    for (const line of bill.lines()) {
      // Two sellers may use the same code for different goods, so the seller's unit is part of the
      // key.
      const key = `${bill.seller.unitId} ${line.dresCode}`;
      const known = styles.get(key);
      // A later line replaces the name, document and origin, while the date stays that of the
      // first bill met and the pieces add up: 10 and then 5 give 15.
      styles.set(key, {
        id: key,
        code: line.dresCode,
        name: line.dresName,
        docId: line.docId,
        origin: line.tenantSpuId,
        suppId: supplier?.id ?? 0,
        suppName: supplier?.name ?? bill.seller.name,
        proDate: known?.proDate ?? bill.proDate,
        sentNum: roundMoney((known?.sentNum ?? 0) + line.num),
      });
    }
  }
  const taken = new Map([...suppliers.values()].map(({ id }) => [id, takenIn(id, from, session)]));
  const isFound = searchFor(form.searchToken || form.searchKey);
  const all = [...styles.values()]
    .filter(({ code, name }) => isFound(code, name))
    .map(({ origin, ...style }) => {
      const stored = taken.get(style.suppId);
      // A count under the origin wins even when it is 0; the code is asked only if the origin has
      // no entry. A seller who is no supplier of the shop has suppId 0, finds no map, and shows 0.
      return { ...style, storedNum: stored?.get(origin) ?? stored?.get(style.code) ?? 0 };
    });
  return {
    rows: withCaptions(pageOf(all, form), session).map((row) => seenTicket(row, session)),
    total: all.length,
  };
};

export default {
  'vx-rofa-receiptGoods-list': allow(purchase.query, listGoods),
} satisfies Handlers;
