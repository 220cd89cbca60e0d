/*
 * Tells which kinds of bill wait for the person asking, as counts by kind or as a single yes or
 * no. Both handlers walk the same table, which pairs each kind with the right it needs and the
 * function that finds it, so the two answers can't disagree.
 */
import { Features } from '../../src/core/Features';
import { billList } from '../billList';
import { count } from '../record';
import { may } from '../rights';
import type { Form, Handler, Session } from '../session';

interface Todo {
  itemCnt: number;
  proDateGte?: string;
  proDateLte?: string;
}

const suspended =
  (billKind: string) =>
  (session: Session): Todo => ({
    itemCnt: count('pend', { billKind, shopId: session.shopId, flag: 1 }, session),
  });

const FAILED = -1;

/** Asked by the very condition with which the list behind it opens. */
function failedPayments(session: Session): Todo {
  const asked = { onlinePayFlagIn: FAILED, flag: 1, shopId: session.shopId, pageSize: 0 };
  const { rows } = billList('sale')(asked, session) as { rows: Form[] };
  // The dates sort as text, so the first and the last are the span of the failures; without rows
  // both are undefined.
  const days = rows.map(({ proDate }) => proDate).sort();
  return { itemCnt: rows.length, proDateGte: days[0], proDateLte: days.at(-1) };
}

const KINDS: Record<string, [right: string, find: (session: Session) => Todo]> = {
  salesPendBill: [Features.sale.query, suspended('sale')],
  purPendBill: [Features.purchase.query, suspended('purchase')],
  salesPayFailureBill: [Features.sale.query, failedPayments],
};

/** What waits for this person in this shop, by kind. */
const todos = (session: Session) =>
  Object.entries(KINDS).flatMap(([kind, [right, find]]): [string, Todo][] => {
    // Without the right nothing is looked up, and the count of 0 drops the kind just as an empty
    // result does.
    const todo = may(right, session) ? find(session) : { itemCnt: 0 };
    return todo.itemCnt ? [[kind, todo]] : [];
  });

export default {
  'vx-rofa-todo-list': (_form, session) => Object.fromEntries(todos(session)),
  'vx-rofa-hasTodo': (_form, session) => ({ val: todos(session).length > 0 }),
} satisfies Record<string, Handler>;
