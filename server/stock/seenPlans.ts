import { Features } from '../../src/core/rights/Features';
import { ANY_DAY, checkShops } from '../bill/billList';
import type { Fields } from '../core/forms/form';
import { may, type Right } from '../core/people/rights';
import { refuse, refuseEnded, type Session } from '../core/people/session';
import { get, type Rec } from '../core/records/record';
import { styleOf } from '../goods/styles';
import { hidesStock, overtakenLines, PLAN } from './checks';

const { check } = Features;

const STATES: Record<number, string> = {
  [PLAN.open]: '还未处理',
  [PLAN.processed]: '已处理',
  [PLAN.cancelled]: '已作废',
};

/** A plan of this shop, in the state that the step needs. */
export function planFor(id: unknown, state: number, session: Session) {
  const plan = get('checkPlan', id, session);
  if (plan.shopId !== session.shopId) refuse('请切换到对应门店后再操作');
  if (plan.flag !== state) refuseEnded(`盘点计划${plan.billNo}${STATES[plan.flag]}`);
  return plan;
}

/** Who isn't told the stock isn't told the difference either. */
export const openHead = (head: Rec<'checkPlan' | 'checkBill'>, session: Session) => {
  if (!hidesStock(session)) return head;
  const { diffNum: _diff, hasDiff: _has, profitLose: _lose, ...rest } = head;
  return rest;
};

/** A count in a list, with how much of it has no say any more. */
export const countHead = (bill: Rec<'checkBill'>, session: Session) => ({
  ...openHead(bill, session),
  overtakenNum: bill.flag === 1 ? overtakenLines(bill, session).length : 0,
});

/** Refuses a plan, or a count for it, that somebody may not see. Counting can take days. */
export function checkSight({ flag, shopId }: Rec<'checkPlan'>, day: string, session: Session) {
  checkShops([shopId], flag === PLAN.open ? ANY_DAY : day, session);
}

export function seenPlan({ planId, id }: Fields<'planId' | 'id'>, session: Session) {
  const plan = get('checkPlan', planId ?? id, session);
  checkSight(plan, plan.proDate, session);
  return plan;
}

/** What people read of a style. */
export function describeStyle(tenantSpuId: number, session: Session) {
  const { code = '', name = '', docId = '', unit } = styleOf(tenantSpuId, session) ?? {};
  return { tenantSpuId, dresCode: code, dresName: name, docId, unit };
}

/** Whoever counts has to see the plan as well. */
export const reading: Right = (_form, session) => (may(check.add, session) ? [] : check.query);
