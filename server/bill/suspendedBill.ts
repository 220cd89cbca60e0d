import type { SaleForm } from '../../src/bill/saleForm';
import type { BillKind } from '../core/billKinds';
import { refuse, refuseEnded, type Session } from '../core/people/session';
import { amount, sum } from '../core/records/amounts';
import { row } from '../core/records/db';
import { nextBillNo } from '../core/records/nextBillNo';
import { refuseIfSent } from '../core/records/once';
import { dateText, find, insert, type Rec, update } from '../core/records/record';
import { refuseOutdated } from '../core/records/seen';
import { waitingLines, waitingParts } from './billForm';

/** An order is made in the editor of the bill that it announces, and put aside as one. */
const MADE_AS: Partial<Record<BillKind, BillKind>> = { order: 'sale', purchaseOrder: 'purchase' };

const editorOf = (kind: BillKind) => MADE_AS[kind] ?? kind;

/** The suspended bill that a form names. What was put aside elsewhere says nothing of prices and people here. */
export function suspendedFor(kind: BillKind, { pendId, main }: SaleForm, session: Session) {
  const found = find('pend', pendId ?? main.id, session);
  return found && editorOf(found.billKind) === editorOf(kind) ? found : undefined;
}

/** A bill that was put aside under a key, whoever has changed it since. */
function pendBegunAs(hashKey: string, session: Session) {
  const found = row<{ data: string }>(
    `SELECT data FROM rec WHERE json_extract(data, '$.firstKey') = ?
     AND kind = 'pend' AND unitId = ?`,
    hashKey,
    session.unitId,
  );
  return found && (JSON.parse(found.data) as Rec<'pend'>);
}

/**
 * The suspended bill that a form goes on with: the one it names, or one that was put aside under the
 * same key without the caller hearing of it. One that was deleted meanwhile takes nothing from the
 * form, which is complete in itself.
 */
export function pendedBill(kind: BillKind, form: SaleForm, session: Session) {
  const { pendVer, main } = form;
  const found = suspendedFor(kind, form, session);
  const named = found?.flag === 1 || found?.doneBy ? found : undefined;
  const pended = named ?? (main.hashKey ? pendBegunAs(main.hashKey, session) : undefined);
  // The form changes the very bill that came of it.
  if (!pended || (pended.doneBy && pended.doneBy === Number(main.id))) return undefined;
  if (pended.shopId !== session.shopId) refuse('请切换到对应门店后再操作');
  if (pended.doneBy) refuseEnded(`挂单${pended.billNo}已完成，不能再次提交`);
  if (pended.flag !== 1) return undefined;
  const isNewest = named && (!pendVer || Number(pendVer) === named.ver);
  if (!isNewest && pended.hashKey !== main.hashKey) {
    refuseOutdated(`挂单${pended.billNo}`);
  }
  return pended;
}

/** A suspended bill keeps its newest form and moves nothing. */
export function suspend(kind: BillKind, form: SaleForm, session: Session) {
  const { main, details = [] } = form;
  // Whatever was changed of it since: what is sold can't wait to be sold.
  refuseIfSent({ hashKey: main.hashKey }, session);
  if (main.shopId && Number(main.shopId) !== session.shopId) refuse('请切换到对应门店后再操作');
  const known = pendedBill(kind, form, session);
  const { id: _id, ver: _ver, ...head } = main;
  const fields = {
    ...head,
    firstKey: known?.firstKey ?? main.hashKey,
    billKind: kind,
    compId: Math.max(0, Number(main.compId) || 0),
    totalNum: sum(details.map(({ num }) => amount(num))),
    details: waitingLines(details),
    form: waitingParts(form),
    billNo: known?.billNo ?? nextBillNo('GD', dateText(), session),
    isPend: 1,
  };
  return known ? update('pend', known.id, fields, session) : insert('pend', fields, session);
}
