import type { SaleForm } from '../../src/bill/saleForm';
import type { Session } from '../core/people/session';
import { amount, moneyOf, sum } from '../core/records/amounts';
import { accountOf, settlingOf } from '../standing/account';
import { entriesOf } from '../standing/entries';
import { NEXT, type Returned } from '../standing/entry';
import { accountBefore } from '../standing/standingOf';
import { broughtFrom, takeLatest } from './lastBought';

/** Goods of his own that a customer brings back on a bill, by the lines on which he had bought them. */
function returnedOn({ main, details = [] }: SaleForm, session: Session): Returned[] {
  const compId = Number(main?.compId) || 0;
  const taken = new Map<number, number>();
  return (compId ? details : []).flatMap((line) => {
    const count = -amount(line.num);
    if (count <= 0) return [];
    return takeLatest(broughtFrom(line, main, session), count, taken).flatMap((from) => {
      const { bill: sale, id, num } = from;
      const money = (-amount(line.money) * num) / count;
      return from.compId === compId ? { sale, line: id, num, money } : [];
    });
  });
}

/**
 * What a customer still owes for goods that he brings back. It ends with them: only the rest of their price is money.
 * By the bill on which each debt stands, since this one may settle that besides.
 */
export function owedForReturns(form: SaleForm, session: Session) {
  const returned = new Map<number, number>();
  for (const { sale, money } of returnedOn(form, session)) {
    returned.set(sale, sum([returned.get(sale) ?? 0, money]));
  }
  if (!returned.size) return [];
  const { compId, id } = form.main;
  // For a changed bill, what he owed on its day: nothing that he has paid since was for these goods.
  const { bills } = accountBefore(Number(compId), Number(id) || NEXT, [...returned.keys()]);
  return [...returned].flatMap(([sale, money]) => {
    const standing = bills.get(sale);
    if (!standing?.owed) return [];
    return { id: settlingOf(standing, bills).id, money: Math.min(money, standing.owed) };
  });
}

/** What of the price of such goods is no money: gift money had paid it, and pays no others that are taken for them. */
export function giftForReturns(form: SaleForm, session: Session) {
  const returned = returnedOn(form, session);
  if (!returned.length) return 0;
  const { main, details = [] } = form;
  const id = Number(main.id) || NEXT;
  const entries = entriesOf(Number(main.compId), [...new Set(returned.map(({ sale }) => sale))]);
  const price = moneyOf(details.filter(({ num }) => num > 0));
  const paidOut = Math.max(0, -moneyOf(details));
  const unknownGoods = sum([price, -moneyOf(details), -moneyOf(returned)]);
  const next = { id, price, money: price, paidOut, returned, unknownGoods };
  const { bills } = accountOf([...entries.filter((entry) => entry.id < id), next]);
  return bills.get(id)?.giftOut ?? 0;
}
