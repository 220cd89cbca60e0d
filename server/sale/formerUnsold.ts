import { linesOf } from '../bill/billLines';
import { postBill } from '../bill/postBill';
import { forgetSold } from '../bill/sold';
import { isAllToCome, markLines, UNSOLD } from '../bill/unsold';
import type { Bill } from '../core/billKinds';
import { ownerOfShop } from '../core/people/session';
import { rows, value } from '../core/records/db';
import { annotate, get } from '../core/records/record';
import { PLAN } from '../stock/checks';
import { noteOrder } from './saleSteps';

/**
 * Something came of the sale all the same: somebody known owes it, which his shop reminds him of, its goods were brought
 * back, or the shop has been counted since, with them or without.
 */
function isTakenUp({ id, compId, shopId, createdDate }: Bill) {
  const returned = `SELECT count(*) FROM line WHERE flag = 1 AND relId > 0
    AND relId IN (SELECT id FROM line WHERE bill = ?)`;
  const counted = `SELECT count(*) FROM rec WHERE kind = 'checkPlan' AND shopId = ? AND flag = ?
    AND json_extract(data, '$.updatedDate') >= ?`;
  return Boolean(
    compId || value(returned, id) || value(counted, shopId, PLAN.processed, createdDate),
  );
}

/** Sales that a phone was to pay counted once from the start, whatever came of it. */
export function noteFormerUnsold() {
  const awaited = ['"payFlag":-1', '"payFlag":0'].map((flag) => `instr(data, '${flag}') > 0`);
  for (const { id, unitId, shopId } of rows<Pick<Bill, 'id' | 'unitId' | 'shopId'>>(
    `SELECT id, unitId, shopId FROM rec WHERE kind = 'sale' AND flag = 1 AND (${awaited.join(' OR ')})`,
  )) {
    const session = ownerOfShop({ unitId, shopId });
    const sale = get('sale', id, session) as Bill;
    if (!isAllToCome({ ...sale.form, main: sale, details: linesOf(id) }, sale)) continue;
    if (isTakenUp(sale)) continue;
    const unsold = annotate('sale', id, { settledAs: UNSOLD }, session) as Bill;
    markLines(unsold);
    postBill(unsold, session);
    forgetSold(id);
    noteOrder(unsold, session);
  }
}
