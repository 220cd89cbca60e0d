import { minus, plus, times } from '../../../src/core/DecimalMath';
import type { Form } from '../../core/session';
import type { Papers } from './papers';
import { grouped, sumOf } from './sums';

const COLLECTION = 8;
const RETURN = 9;

/** Paid less due: what a customer has left beyond a bill, or below 0 what he still owes for it. */
function balanceOf({ form, due, storedPaid, giftPaid, grouponPaid, prepaid }: Form) {
  const paid = sumOf(moneyWays(form.payways), ({ money }) => money);
  return plus(paid, storedPaid, giftPaid, grouponPaid, prepaid, -due);
}

const STORED = [16, 33554432];

/** Money that has come, without what customers had paid in before. */
export const moneyWays = (ways: Form[]) =>
  ways.filter(({ payFlag, typeId }) => Number(payFlag) === 1 && !STORED.includes(Number(typeId)));

const oldestFirst = (sales: Map<number, number>) => [...sales.keys()].sort((a, b) => a - b);
const newestFirst = (sales: Map<number, number>) => oldestFirst(sales).toReversed();

/**
 * What the shop let off later of the price of each sale. What a customer leaves pays the debt for goods that came
 * back with it, then his oldest; what is let off with it is missing from the newest, and without any debt from
 * the last goods that he has still.
 */
function letOffs(papers: Papers) {
  const found = new Map<number, number>();
  // A sale that was written in another name first is his since it was changed.
  const since = new Map<number, number>();
  for (const { id, model, modelId, main } of papers.every('billChange')) {
    if (model === 'sales_bill' && main.compId) since.set(modelId, id);
  }
  const placeOf = ({ id }: Form) => since.get(id) ?? id;
  const sales = papers.every('sale').filter(({ flag, compId }) => flag === 1 && compId);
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
        for (const one of [...ofDebts, ...ofGoods]) {
          found.set(one.id, plus(found.get(one.id) ?? 0, one.part));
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

/** A sale with what it counts for. */
export interface Sold extends Form {
  money: number;
  num: number;
  cost: number;
  lines: Form[];
}

/** The sales of the day, returns among them. Who only pays an earlier debt buys nothing. */
export function soldOn(papers: Papers, shops: readonly number[]): Sold[] {
  const letOff = letOffs(papers);
  return papers
    .of('sale', shops)
    .filter(({ proDate, srcType }) => proDate === papers.day && srcType !== COLLECTION)
    .map((sale) => {
      const lines = papers.linesOf(sale);
      return {
        ...sale,
        lines,
        // What was due, without earlier debts that were paid along with it. A voucher that the customer
        // has again paid nothing, and what is let off was never earned.
        money: plus(
          sale.totalMoney,
          sale.verified,
          -(sale.vouchersBack ?? 0),
          -(letOff.get(sale.id) ?? 0),
        ),
        num: sumOf(lines, ({ num }) => num),
        cost: sumOf(lines, ({ cost, num }) => times(cost, num)),
      };
    });
}
