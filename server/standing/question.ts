import { keepsDebtApart } from '../bill/billMoney';
import type { Bill } from '../core/billKinds';
import type { Fields } from '../core/forms/form';
import type { Session } from '../core/people/session';
import { amount, CENT, sum } from '../core/records/amounts';
import { accountOf } from './account';
import { entriesOf, entriesWithout } from './entries';
import { type Entry, NEXT } from './entry';

/** Money that is paid out on a recharge which isn't saved yet. */
export const payoutOn = (
  { id, payMoney, rechargeMoney }: Pick<Bill, 'id' | 'payMoney'> & Fields<'rechargeMoney'>,
  session: Session,
): Entry => ({
  id: id || NEXT,
  money: payMoney,
  recharge: amount(rechargeMoney) ? 'money' : 'gift',
  stored: keepsDebtApart(session) ? 0 : undefined,
});

/** What a customer has without a record, and with it; one that isn't saved yet is named as it will be. */
function without(compId: number, id: number, given?: Entry) {
  const entries = entriesOf(compId);
  const others = entriesWithout(entries, id);
  const all = given ? [...others, given].sort((a, b) => a.id - b.id) : entries;
  return [accountOf(others), accountOf(all)];
}

/** What a payment takes along of each recharge: how much he had of it, and how much he has then. */
export function rechargesLess(compId: number, id: number, given?: Entry) {
  const [before, after] = without(compId, id, given).map(({ money }) => money.recharges);
  return [...before].flatMap(([recharge, had]) => {
    const has = after.get(recharge) ?? 0;
    return has < had ? { recharge, had, has } : [];
  });
}

/** Whether a bill pays out more than its customer has: that would be a loan out of the drawer. */
export function lendsMoney(compId: number, bill: number) {
  const [before, after] = without(compId, bill).map(({ bills }) => [...bills.values()]);
  const isMore = (what: 'owed' | 'lent') =>
    sum([...after.map((one) => one[what]), ...before.map((one) => -one[what])]) > CENT;
  return isMore('owed') || isMore('lent');
}
