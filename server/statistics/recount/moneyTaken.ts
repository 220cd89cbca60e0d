/*
 * Turns the day's recharge, card and collection bills of some shops into pairs of a bill and its
 * sums. Each kind of bill fills its own sums and leaves the others 0, so that callers can add up
 * all pairs alike.
 */
import { minus } from '../../../src/core/numbers/DecimalMath';
import type { Asked } from './asked';

const COLLECTION = 8;
const CASH_BACK = 5;

/** What customers paid in, for visit passes and memberships, and of their debts. */
export function moneyTaken({ papers, shops }: Pick<Asked, 'papers' | 'shops'>) {
  const nothing = {
    rechargeMoney: 0,
    giftsMoney: 0,
    cashBackMoney: 0,
    cardRechargeMoney: 0,
    receiveMoney: 0,
    recFavorMoney: 0,
  };
  const recharges = papers.today('recharge', shops).map((bill) => {
    const rechargeMoney = bill.payMoney;
    // One payway that isn't paid holds back the whole gift, though the money of the bill still
    // counts.
    const isPaid = bill.form.payways.every(({ payFlag }) => Number(payFlag) === 1);
    const gift = isPaid ? Number(bill.giftsMoney ?? 0) : 0;
    // Some pay in a sum that has its gift in it.
    const isOneSum = !Number(bill.rechargeMoney) && rechargeMoney;
    // With 100 paid in, a gift of 120 and no rechargeMoney, 20 was given on top; a gift smaller
    // than the payment gives 0, not a sum below it.
    const given = isOneSum ? Math.max(0, minus(gift, rechargeMoney)) : gift;
    const kind = bill.srcType === CASH_BACK ? 'cashBackMoney' : 'giftsMoney';
    return { bill, sums: { ...nothing, rechargeMoney, [kind]: given } };
  });
  const cards = [...papers.today('timesCard', shops), ...papers.today('svipBill', shops)].map(
    (bill) => ({ bill, sums: { ...nothing, cardRechargeMoney: bill.payMoney } }),
  );
  const collections = papers
    .today('sale', shops)
    .filter(({ srcType }) => srcType === COLLECTION)
    .map((bill) => ({
      bill,
      sums: { ...nothing, receiveMoney: bill.payMoney, recFavorMoney: bill.favorMoney ?? 0 },
    }));
  return [...recharges, ...cards, ...collections];
}
