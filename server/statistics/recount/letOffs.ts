import { minus, plus } from '../../../src/core/DecimalMath';
import type { Form } from '../../core/session';
import type { Papers } from './papers';
import { grouped, sumOf } from './sums';

const COLLECTION = 8;
const RETURN = 9;

/** Paid less due: what a customer has left beyond a bill, or below 0 what he still owes for it. */
export function balanceOf({ form, due, storedPaid, giftPaid, grouponPaid, prepaid }: Form) {
  const paid = sumOf(moneyWays(form.payways), ({ money }) => money);
  return plus(paid, storedPaid, giftPaid, grouponPaid, prepaid, -due);
}

const STORED = [16, 33554432];

/** Money that has come, without what customers had paid in before. */
export const moneyWays = (ways: Form[]) =>
  ways.filter(({ payFlag, typeId }) => Number(payFlag) === 1 && !STORED.includes(Number(typeId)));

const oldestFirst = (sales: Map<number, number>) => [...sales.keys()].sort((a, b) => a - b);
const newestFirst = (sales: Map<number, number>) => oldestFirst(sales).toReversed();

/** What a bill took off the price of an earlier sale. */
export interface LetOff {
  sale: number;
  by: number;
  money: number;
}

/**
 * What the shop let off later of the price of sales. What a customer leaves pays the debt for goods that came
 * back with it, then his oldest; what is let off with it is missing from the newest, and without any debt from
 * the last goods that he has still.
 */
export function letOffs(papers: Papers): LetOff[] {
  const found: LetOff[] = [];
  // A sale that was written in another name first is his since it was changed.
  const since = new Map<number, number>();
  for (const { id, model, modelId, main } of papers.every('billChange')) {
    if (model === 'sales_bill' && main.compId) since.set(modelId, id);
  }
  const placeOf = ({ id }: Form) => since.get(id) ?? id;
  const sales = papers.inForce('sale').filter(({ compId }) => compId);
  for (const own of grouped(sales, ({ compId }) => compId).values()) {
    const bills = own.sort((a, b) => placeOf(a) - placeOf(b));
    const owed = new Map<number, number>();
    const kept = new Map<number, number>();
    /** Takes money off some sales until nothing is left of it. */
    const take = (money: number, from: Map<number, number>, ids: number[]) => {
      let rest = money;
      return ids.map((id) => {
        const part = Math.max(0, Math.min(rest, from.get(id) ?? 0));
        rest = minus(rest, part);
        from.set(id, minus(from.get(id) ?? 0, part));
        return { id, part };
      });
    };
    for (const bill of bills) {
      const { id, srcType, relBillId, totalMoney, form } = bill;
      const balance = balanceOf(bill);
      for (const paid of String(form.fin?.verifyBillIds ?? '').split(','))
        owed.delete(Number(paid));
      if (srcType === COLLECTION) {
        const off = bill.favorMoney ?? 0;
        const ofDebts = take(off, owed, newestFirst(owed));
        const rest = minus(
          off,
          sumOf(ofDebts, ({ part }) => part),
        );
        const ofGoods = take(rest, kept, newestFirst(kept));
        for (const { id: sale, part: money } of [...ofDebts, ...ofGoods]) {
          if (money) found.push({ sale, by: id, money });
        }
        take(minus(balance, off), owed, oldestFirst(owed));
      } else if (srcType === RETURN) {
        kept.set(relBillId, plus(kept.get(relBillId) ?? 0, totalMoney));
        take(balance, owed, [relBillId, ...oldestFirst(owed)]);
      } else {
        // Vouchers, cards and gift money come back as they were.
        kept.set(id, plus(bill.due, bill.verified, -bill.grouponPaid, -bill.giftPaid));
        take(balance, owed, oldestFirst(owed));
        if (balance < 0) owed.set(id, -balance);
      }
    }
  }
  return found;
}
