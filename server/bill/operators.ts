import { BillRecordType } from '../../src/bill/BillRecordType';
import type { SaleForm } from '../../src/bill/saleForm';
import { RoleParamKeys } from '../../src/core/parameters/RoleParamKeys';
import { type BillKind, KINDS } from '../core/billKinds';
import type { Fields } from '../core/forms/form';
import { param } from '../core/params';
import { rolesOf } from '../core/people/rights';
import { refuse, type Session } from '../core/people/session';
import { rows } from '../core/records/db';
import { isOwnSave } from '../core/records/once';
import { find, idsIn, type Rec } from '../core/records/record';
import { suspendedFor } from './suspendedBill';

const { MODIFY_SALE_BILL_OWNER: ON_NEW, MODIFY_SALE_BILL_OWNER_ON_EDIT: ON_EDIT } = RoleParamKeys;

/** Whether a parameter of the person's positions has this value. */
export const says = (code: string, value: string, session: Session) =>
  !session.isBoss && rolesOf(session).some(({ id }) => param('role', id, code) === value);

type Operated = Fields<'ownerId' | 'ownerIds'>;

const operatorsOf = ({ ownerId, ownerIds }: Operated) => idsIn({ ids: ownerIds || ownerId });

/** Who may not say who made a bill leaves those whom the page proposes by itself. */
export function checkOperator(
  given: Operated,
  isNew: boolean,
  session: Session,
  proposed = (): number[] => [],
) {
  if (!says(isNew ? ON_NEW : ON_EDIT, '0', session)) return;
  const others = operatorsOf(given).filter((id) => !isNew || id !== session.userId);
  // Most name themselves, and needn't wait until former bills are read.
  const known = others.length ? proposed() : [];
  if (others.some((id) => !known.includes(id))) refuse('您的岗位不能修改经办人');
}

/** The same for what moves goods between shops, or counts them: says who did it. */
export function operatorOf(given: unknown, known: number | undefined, session: Session): number {
  const ownerId = Number(given) || known || session.userId;
  checkOperator({ ownerId }, !known, session, () => (known ? [known] : []));
  return ownerId;
}

const BILLS = JSON.stringify(Object.keys(KINDS));

/** The bills with which an editor can begin: a suspended one, a copied one, or whose goods come or go. */
function sourcesOf(kind: BillKind, form: SaleForm, session: Session) {
  const { main, details = [] } = form;
  const lines = details.flatMap(({ relBillDetId }) => Number(relBillDetId) || []);
  const named = [main.id, main.relBillId, main.copyOf].map((id) => Number(id) || 0);
  const former = rows<{ data: string }>(
    `SELECT data FROM rec WHERE unitId = ? AND kind IN (SELECT value FROM json_each(?)) AND id IN (
       SELECT value FROM json_each(?)
       UNION SELECT bill FROM line WHERE id IN (SELECT value FROM json_each(?)))`,
    session.unitId,
    BILLS,
    JSON.stringify(named),
    JSON.stringify(lines),
  ).map(({ data }): Rec => JSON.parse(data));
  return [suspendedFor(kind, form, session) ?? [], former].flat();
}

/** Whether somebody enters a new bill, and what was there before it. */
export function beginningOf(kind: BillKind, form: SaleForm, session: Session) {
  const saved = find(kind, form.main.id, session);
  const isNew = !saved || isOwnSave(form, saved.id, session);
  return { isNew, sources: (): Rec[] => (isNew ? sourcesOf(kind, form, session) : [saved]) };
}

const LATEST = 500;

/** Those for whom the person has sold lately: one of them may stand on a sale that he began while he could choose. */
const formerSellers = ({ unitId, shopId, userId }: Session) =>
  rows<{ data: string }>(
    "SELECT data FROM rec WHERE kind = 'sale' AND unitId = ? AND shopId = ? ORDER BY id DESC LIMIT ?",
    unitId,
    shopId,
    LATEST,
  )
    .map(({ data }): Rec<'sale'> => JSON.parse(data))
    .filter(({ createdBy }) => createdBy === userId)
    .flatMap(operatorsOf);

/** Whoever takes a customer's money, or pays a supplier, says whose it is and who did it. */
export const isPayment = (kind: BillKind, { main, details }: SaleForm) =>
  kind === 'recharge' ||
  kind === 'supplierPayment' ||
  (Number(main.srcType) === BillRecordType.CollectionBill && !details?.length);

/** What a position leaves to its holders of who makes a bill. */
export function checkBillOperator(kind: BillKind, form: SaleForm, session: Session) {
  if (isPayment(kind, form)) return;
  const { isNew, sources } = beginningOf(kind, form, session);
  checkOperator(form.main, isNew, session, () => [
    ...sources().flatMap(operatorsOf),
    ...(isNew && kind === 'sale' ? formerSellers(session) : []),
  ]);
}
