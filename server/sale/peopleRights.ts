import { BillRecordType } from '../../src/bill/BillRecordType';
import type { SaleForm } from '../../src/bill/saleForm';
import { RoleParamKeys } from '../../src/core/parameters/RoleParamKeys';
import { suspendedFor } from '../bill/suspendedBill';
import type { BillKind } from '../core/billKinds';
import { param } from '../core/params';
import { rolesOf } from '../core/people/rights';
import { type Form, refuse, type Session } from '../core/people/session';
import { rows } from '../core/records/db';
import { wasMadeBy } from '../core/records/once';
import { find, idsIn, type Rec } from '../core/records/record';
import { wasShown } from '../customer/shownCards';

const {
  MODIFY_SALE_BILL_OWNER: ON_NEW,
  MODIFY_SALE_BILL_OWNER_ON_EDIT: ON_EDIT,
  MODIFY_SELECT_CUSTOMER: NO_CUSTOMER,
} = RoleParamKeys;

const says = (code: string, value: string, session: Session) =>
  !session.isBoss && rolesOf(session).some(({ id }) => param('role', id, code) === value);

const sellersOf = ({ ownerId, ownerIds }: Form) => idsIn({ ids: ownerIds || ownerId });

/** The bills with which an editor can begin: a suspended one, a copied one, or whose goods come or go. */
function sourcesOf(kind: BillKind, form: SaleForm, session: Session) {
  const { main, details = [] } = form;
  const lines = details.flatMap(({ relBillDetId }) => Number(relBillDetId) || []);
  const named = [main.id, main.relBillId, main.copyOf].map((id) => Number(id) || 0);
  const former = rows<{ data: string }>(
    `SELECT data FROM rec WHERE unitId = ? AND kind IN ('sale', 'order') AND id IN (
       SELECT value FROM json_each(?)
       UNION SELECT bill FROM line WHERE id IN (SELECT value FROM json_each(?)))`,
    session.unitId,
    JSON.stringify(named),
    JSON.stringify(lines),
  ).map(({ data }): Form => JSON.parse(data));
  return [suspendedFor(kind, form, session) ?? [], former].flat();
}

const LATEST = 500;

/** Those for whom the person has sold lately: a new sale begins with the salesperson of the last one. */
const formerSellers = ({ unitId, shopId, userId }: Session) =>
  rows<{ data: string }>(
    "SELECT data FROM rec WHERE kind = 'sale' AND unitId = ? AND shopId = ? ORDER BY id DESC LIMIT ?",
    unitId,
    shopId,
    LATEST,
  )
    .map(({ data }): Rec<'sale'> => JSON.parse(data))
    .filter(({ createdBy }) => createdBy === userId)
    .flatMap(sellersOf);

/** Who may not say who made a bill leaves those whom the page proposes by itself. */
export function checkSellers(given: Form, sources: Form[], isNew: boolean, session: Session) {
  if (!says(isNew ? ON_NEW : ON_EDIT, '0', session)) return;
  const proposed = [...(isNew ? [session.userId] : []), ...sources.flatMap(sellersOf)];
  const others = sellersOf(given).filter((id) => !proposed.includes(id));
  const former = isNew && others.length ? formerSellers(session) : [];
  if (others.some((id) => !former.includes(id))) refuse('您的岗位不能修改经办人');
}

/** Who may not choose customers sells to those who show their cards, and goes on with begun bills. */
function checkBuyer({ main }: SaleForm, sources: Form[], session: Session) {
  const compId = Number(main.compId) || 0;
  if (compId <= 0) return;
  if (!says(NO_CUSTOMER, '1', session) || wasShown(compId, session)) return;
  const isKnown = sources.some((source) => Number(source.compId) === compId);
  if (!isKnown) refuse('您的岗位不能选择客户，请扫描客户的会员卡');
}

/** What a position leaves to its holders of who sells and who buys. */
export function checkPeople(kind: BillKind, form: SaleForm, session: Session) {
  // Whoever takes a customer's money says whose it is, and who took it.
  const isCollection = Number(form.main.srcType) === BillRecordType.CollectionBill;
  if (isCollection && !form.details?.length) return;
  const saved = find(kind, form.main.id, session);
  const isNew = !saved || wasMadeBy(form, saved.id, session);
  const sources = isNew ? sourcesOf(kind, form, session) : [saved];
  checkSellers(form.main, sources, isNew, session);
  checkBuyer(form, sources, session);
}
