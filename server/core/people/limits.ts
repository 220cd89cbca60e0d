import { BillRecordType } from '../../../src/bill/BillRecordType';
import type { SaleForm } from '../../../src/bill/saleForm';
import { RoleParamKeys } from '../../../src/core/parameters/RoleParamKeys';
import { type BillKind, KINDS } from '../billKinds';
import type { Fields } from '../forms/form';
import { param } from '../params';
import { amount } from '../records/amounts';
import { daysAgo } from '../records/record';
import { rolesOf } from './rights';
import type { Session } from './session';

/** Some positions see only the sales that they made themselves. */
export const seesOwnSalesOnly = (session: Session) =>
  !session.isBoss &&
  rolesOf(session).some(({ id }) => param('role', id, RoleParamKeys.ONLY_SHOW_OWN_SALES) === '1');

export const soldBy = ({ ownerId, ownerIds }: Fields<'ownerId' | 'ownerIds'>, userId: number) =>
  [ownerId, ...String(ownerIds ?? '').split(',')].map(Number).includes(userId);

/** A sale that somebody else made, for who sees only his own. */
export const isOthersSale = (
  bill: Fields<'kind' | 'createdBy' | 'ownerId' | 'ownerIds'>,
  session: Session,
) =>
  bill.kind === 'sale' &&
  bill.createdBy !== session.userId &&
  !soldBy(bill, session.userId) &&
  seesOwnSalesOnly(session);

/** The lowest discount that the person's position lets him give, as a fraction; 0 where it names none. */
export function lowestDiscount(session: Session) {
  const limits = rolesOf(session).map(({ id }) =>
    param('role', id, RoleParamKeys.SALES_MIN_DISCOUNT),
  );
  return Number(limits.find((limit) => limit !== undefined)) || 0;
}

/** A day, or the first one that the person's position lets him look back to. */
export function notBeforeAllowed(day: unknown, session: Session) {
  const roles = session.isBoss ? [] : rolesOf(session);
  const days = roles.map(({ id }) => param('role', id, RoleParamKeys.search_prodate_his));
  const limit = Number(days.find(Boolean)) || 0;
  const asked = String(day ?? '');
  if (!limit) return asked;
  const first = daysAgo(limit - 1);
  return [asked, first].sort()[1];
}

const { MODIFY_SALE_BILL_PRODATE_ENABLE: OF_SALES, PERMIT_MODIFYING_BILL_PRO_DATE: OF_PAYMENTS } =
  RoleParamKeys;

/** The parameter by which a position may date a bill on another day. */
const DAY_PARAMS: Partial<Record<BillKind, string>> = {
  sale: OF_SALES,
  order: OF_SALES,
  recharge: OF_PAYMENTS,
  supplierPayment: OF_PAYMENTS,
  purchase: OF_PAYMENTS,
  purchaseOrder: OF_PAYMENTS,
  income: OF_PAYMENTS,
  expense: OF_PAYMENTS,
};

/** Whether the person's position lets him say on which day something was sold or paid. */
export function datesFreely(kind: BillKind, srcType: unknown, session: Session) {
  const isCollection = Number(srcType) === BillRecordType.CollectionBill;
  const code = isCollection ? OF_PAYMENTS : DAY_PARAMS[kind];
  return (
    session.isBoss || !code || rolesOf(session).every(({ id }) => param('role', id, code) !== '0')
  );
}

/**
 * Whether the person may date a new bill, or move a saved one, to this day. Yesterday is right for a till
 * in another time zone, and for what was sold before the network or the day had ended.
 */
export function mayDate(kind: BillKind, { main, payways = [] }: SaleForm, session: Session) {
  const { srcType, proDate } = main;
  if (String(proDate) >= daysAgo(1)) return true;
  // Goods may have come earlier, as long as nobody takes money out of a drawer that was counted since.
  const isPaid = payways.some(({ money }) => amount(money));
  if (KINDS[kind].party === 'sc_org_supp' && KINDS[kind].due !== 'nothing' && !isPaid) return true;
  return datesFreely(kind, srcType, session);
}
