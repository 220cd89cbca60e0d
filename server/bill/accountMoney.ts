import { withoutChange } from '../../src/bill/refund/withoutChange';
import type { MoneyDay } from '../../src/bill/saleForm';
import { ASKS_MONEY_DAY } from '../../src/bill/saveRefusals';
import { type Bill, KINDS } from '../core/billKinds';
import { datesFreely } from '../core/people/limits';
import { refuse, type Session } from '../core/people/session';
import { amount } from '../core/records/amounts';
import type { Flow } from '../core/records/ledger';
import { dateText, roundMoney } from '../core/records/record';
import { billBalance, isStored } from './billMoney';

/** Money that came to an account for a bill, or went, after the day of the bill was over. */
export interface LaterMoney {
  accountId: number;
  money: number;
  day: string;
}

/** Whether the drawers were counted with the money of a bill. */
export const isCounted = ({ proDate, createdDate }: Pick<Bill, 'proDate' | 'createdDate'>) =>
  proDate < dateText() && createdDate.slice(0, 10) < dateText();

/** What a bill moves on the shop's accounts, whenever that was. */
export function movedBy(bill: Bill) {
  const { money, party } = KINDS[bill.kind];
  const { compId, form, due } = bill;
  const paid = form.payways.filter((way) => !isStored(way) && Number(way.payFlag) === 1);
  const change = party && !compId && due >= 0 ? Math.max(0, billBalance(bill)) : 0;
  return withoutChange(paid, change).flatMap(({ accountId, money: part }) =>
    accountId ? { accountId: Number(accountId), money: money * amount(part) } : [],
  );
}

function added(parts: { accountId: number; money: number }[]) {
  const sums = new Map<number, number>();
  for (const { accountId, money } of parts) {
    sums.set(accountId, roundMoney((sums.get(accountId) ?? 0) + money));
  }
  return [...sums].map(([accountId, money]) => ({ accountId, money })).filter(({ money }) => money);
}

const turned = (parts: { accountId: number; money: number }[]) =>
  parts.map((part) => ({ ...part, money: -part.money }));

/** The same by day. */
export function accountFlows(bill: Bill): Flow[] {
  const later: LaterMoney[] = bill.laterMoney ?? [];
  const own = movedBy(bill);
  const atOnce = later.length ? added([...own, ...turned(later)]) : own;
  return [...atOnce, ...later].map(({ accountId, money, ...rest }) => ({
    what: 'account',
    a: accountId,
    num: money,
    ...('day' in rest && { proDate: rest.day as string }),
  }));
}

/**
 * A bill that was made today and is of an earlier day: who may not say on which day somebody paid has the money in
 * today's drawer, also what he adds to a bill that is there. There it stays.
 */
export function todaysMoneyOf(bill: Bill, old: Bill | undefined, session: Session): LaterMoney[] {
  const day = dateText();
  if (bill.proDate >= day) return [];
  const former = bill.proDate === old?.proDate ? old : undefined;
  const known: LaterMoney[] = former?.laterMoney ?? [];
  if (!known.length && datesFreely(bill.kind, bill.srcType, session)) return [];
  const changes = [...movedBy(bill), ...turned(former ? movedBy(former) : [])];
  return added([...known, ...changes]).map((part) => ({ ...part, day }));
}

/** Money that was noted on another account came when it came: what moved later did so there. */
function notedElsewhere(known: LaterMoney[], changes: { accountId: number }[], bill: Bill) {
  const now = new Set(movedBy(bill).map(({ accountId }) => accountId));
  const right = changes.find(({ accountId }) => now.has(accountId));
  const left = new Set(changes.map(({ accountId }) => accountId).filter((id) => !now.has(id)));
  return known.map((part) =>
    right && left.has(part.accountId) ? { ...part, accountId: right.accountId } : part,
  );
}

export const askMoneyDay = (proDate: string): never =>
  refuse('款项是今天收付的，还是当天记错了？', ASKS_MONEY_DAY, { data: { proDate } });

/**
 * What of a changed bill's money moves on later days. What is handed over today belongs to today's drawer, but a
 * mistyped amount to the bill's own day: only a person knows which of them it is, and older applications ask nobody.
 */
export function laterMoneyOf(old: Bill, bill: Bill, moneyDay: MoneyDay = 'then'): LaterMoney[] {
  const known: LaterMoney[] = old.laterMoney ?? [];
  if (!isCounted(old) || moneyDay === 'then') return known;
  const changes = added([...movedBy(bill), ...turned(movedBy(old))]);
  if (changes.length && moneyDay === 'ask') {
    const isSameSum = !roundMoney(changes.reduce((sum, { money }) => sum + money, 0));
    if (isSameSum) return notedElsewhere(known, changes, bill);
    askMoneyDay(old.proDate);
  }
  // With another date the bill leaves the drawer that was counted with its money.
  const isLeft = changes.length > 0 && bill.proDate !== old.proDate;
  const counted = isLeft ? added([...movedBy(old), ...turned(known)]) : [];
  return [
    ...known,
    ...counted.map((part) => ({ ...part, day: old.proDate })),
    ...changes.map((change) => ({ ...change, day: dateText() })),
  ];
}
