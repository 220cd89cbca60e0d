import { mayEnd, type TodoKey } from '../../../src/home/todo/todoRights';
import { billList } from '../../bill/billList';
import { stillOwed } from '../../bill/lateMoney';
import { isUnderWay } from '../../bill/onlinePay';
import { waitingDistributions } from '../../chain/distribution';
import { listChainTransfers } from '../../chain/methods/chainTransfer';
import { listRequisitions } from '../../chain/methods/requisition';
import type { UpstreamType } from '../../chain/upstreams';
import type { Bill, BillKind } from '../../core/billKinds';
import type { Fields } from '../../core/forms/form';
import type { Handlers } from '../../core/forms/handlers';
import { may } from '../../core/people/rights';
import type { Handler, Session } from '../../core/people/session';
import { count, get } from '../../core/records/record';
import { ORDER } from '../../orders/deliveries';
import { PLAN } from '../../stock/checks';
import { listAsks } from '../../stock/methods/askBill';
import { listTransfers } from '../../stock/methods/transfer';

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

/** Asked by the very condition with which the list behind it opens. */
const bills =
  (
    kind: BillKind,
    condition: Fields<'doneFlag' | 'onlinePayFlagIn'>,
    waits = (_bill: Bill, _session: Session) => true,
  ) =>
  (session: Session): Todo => {
    const asked = { ...condition, flag: 1, shopId: session.shopId, pageSize: 0 };
    const found = billList(kind)(asked, session) as { rows: Bill[] };
    const rows = found.rows.filter((bill) => waits(bill, session));
    const days = rows.map(({ proDate }) => proDate).sort();
    return { itemCnt: rows.length, proDateGte: days[0], proDateLte: days.at(-1) };
  };

/** What other shops sent here or want from here, as those lists tell it. */
const between =
  (list: Handler, condition: Record<string, number>) =>
  (session: Session): Todo => {
    const { rows } = list({ ...condition, shopId: session.shopId, pageSize: 0 }, session) as {
      rows: { bizDate?: string }[];
    };
    const days = rows.map(({ bizDate }) => bizDate).sort();
    return { itemCnt: rows.length, proDateGte: days[0], proDateLte: days.at(-1) };
  };

const INCOMING = 2;

const distributions =
  (type: UpstreamType) =>
  (session: Session): Todo => {
    const days = waitingDistributions(session, type).map(({ bill }) => bill.proDate);
    return { itemCnt: days.length, proDateGte: days.at(-1), proDateLte: days[0] };
  };

const openChecks = (session: Session): Todo => ({
  itemCnt: count('checkPlan', { shopId: session.shopId, flag: PLAN.open }, session),
});

/** Payments that failed, and those that a till has given up, as long as nobody has paid otherwise. */
const unpaid = (kind: BillKind) =>
  bills(
    kind,
    { onlinePayFlagIn: '-1,0' },
    (bill, session) =>
      !isUnderWay(bill, session) && stillOwed(kind, get(kind, bill.id, session) as Bill) > 0,
  );
const open = { doneFlag: [ORDER.open, ORDER.begun].join() };

const KINDS: Record<TodoKey, (session: Session) => Todo> = {
  salesPendBill: suspended('sale'),
  purPendBill: suspended('purchase'),
  salesOrderBill: bills('order', open),
  purOrderBill: bills('purchaseOrder', open),
  checkBill: openChecks,
  moveBill: between(listTransfers, { inOutType: INCOMING, flagIn: 1 }),
  askBill: between(listAsks, { type: INCOMING, doneFlags: 1 }),
  chainMoveBill: between(listChainTransfers, { inOutType: INCOMING, inOutFlag: 1, flag: 1 }),
  chainMoveAskBill: between(listRequisitions, { type: INCOMING, askFlags: 1, flag: 1 }),
  purDistBill: distributions('chain'),
  linkDistBill: distributions('link'),
  salesPayFailureBill: unpaid('sale'),
  rechargePayFailureBill: unpaid('recharge'),
};

const kinds = Object.keys(KINDS) as TodoKey[];

const todoOf = (kind: TodoKey, session: Session): Todo =>
  mayEnd(kind, (right) => may(right, session)) ? KINDS[kind](session) : { itemCnt: 0 };

/** Sales that a phone was to pay, where nobody waits for it any more. */
export const unpaidSales = (session: Session) => todoOf('salesPayFailureBill', session).itemCnt;

/** What waits for this person in this shop, by kind. */
export function todosOf(session: Session): Record<string, Todo> {
  const todos = kinds.map((kind) => [kind, todoOf(kind, session)] as const);
  return Object.fromEntries(todos.filter(([, { itemCnt }]) => itemCnt));
}

export default {
  'vx-rofa-todo-list': (_form, session) => todosOf(session),
  'vx-rofa-hasTodo': (_form, session) => ({
    val: kinds.some((kind) => todoOf(kind, session).itemCnt),
  }),
} satisfies Handlers;
