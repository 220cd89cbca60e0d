import type { SaleForm } from '../../src/bill/saleForm';
import type { Session } from '../core/people/session';
import { amount, sum } from '../core/records/amounts';
import { settlingOf } from '../standing/account';
import { NEXT } from '../standing/entry';
import { accountBefore } from '../standing/standingOf';
import { broughtFrom, takeLatest } from './lastBought';

/**
 * What a customer still owes for goods that he brings back. It ends with them: only the rest of their price is money.
 * By the bill on which each debt stands, since this one may settle that besides.
 */
export function owedForReturns({ main, details = [] }: SaleForm, session: Session) {
  const compId = Number(main?.compId) || 0;
  const taken = new Map<number, number>();
  const returned = new Map<number, number>();
  for (const line of compId ? details : []) {
    const count = -amount(line.num);
    if (count <= 0) continue;
    for (const from of takeLatest(broughtFrom(line, main, session), count, taken)) {
      if (from.compId !== compId) continue;
      const money = (-amount(line.money) * from.num) / count;
      returned.set(from.bill, sum([returned.get(from.bill) ?? 0, money]));
    }
  }
  if (!returned.size) return [];
  // For a changed bill, what he owed on its day: nothing that he has paid since was for these goods.
  const { bills } = accountBefore(compId, Number(main.id) || NEXT, [...returned.keys()]);
  return [...returned].flatMap(([sale, money]) => {
    const standing = bills.get(sale);
    if (!standing?.owed) return [];
    return { id: settlingOf(standing, bills).id, money: Math.min(money, standing.owed) };
  });
}
