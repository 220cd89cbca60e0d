import { BillCustomPayModelType } from '../../../src/bill/BillCustomPayModelType';
import type { SaleFormPayWay } from '../../../src/bill/saleForm';
import { plus } from '../../../src/core/numbers/DecimalMath';
import { keepsDebtApart } from '../../bill/billMoney';
import type { ShownLine } from '../../bill/saleBill';
import type { Fields } from '../../core/forms/form';
import type { StoryCustomer } from './StoryCustomer';
import { SESSION } from './storyShop';

export const sumOf = <Field extends string>(rows: Fields<Field>[], field: Field) =>
  plus(0, ...rows.map((row) => Number(row[field])));

/**
 * What was fixed on the day of a bill: from which purchase goods came back that were brought without their bill,
 * what of the customer's money paid it, and what of his phone's, since the rest went back to him at once. A sale that
 * was paid in part stays sold, also when a phone is to pay all of it later.
 */
export function fixedOn(customer: StoryCustomer, place: number) {
  const { details, fin, payways } = customer.page(place);
  const returned = details.map(({ returnNum }: ShownLine) => returnNum);
  const byPhone = payways.filter(({ tallyType }: SaleFormPayWay) => tallyType === 2);
  const arrived = byPhone.map(({ money, payFlag }: SaleFormPayWay) => [money, payFlag]);
  return [returned, fin.storeValueCost, fin.giftPayMoney, arrived, customer.waits(place)];
}

/** What the page of a bill tells of it. */
function shownOf(customer: StoryCustomer, place: number) {
  const { main, details, waysBack = [], billedCash } = customer.page(place);
  const gifts = waysBack.filter(
    ({ typeId }: SaleFormPayWay) => typeId === BillCustomPayModelType.storedGiftPay,
  );
  return {
    place,
    unpaid: main.unpaidMoney as number,
    worth: details.map(({ moneyForReturn }: ShownLine) => moneyForReturn) as number[],
    moneyBack: sumOf(waysBack, 'money'),
    giftBack: sumOf(gifts, 'money'),
    cashBack: billedCash?.giftsMoney ?? 0,
  };
}

/** All that a customer and his friend have, and what the pages tell of these bills. */
export function holdings(customer: StoryCustomer, places: number[]) {
  const { balance, storedBalance, giftBalance, score } = customer.purse();
  return {
    balance,
    // In one purse with his debts it is no matter on which side of it his money lies.
    stored: keepsDebtApart(SESSION) ? storedBalance : balance,
    gifts: giftBalance,
    score,
    coupons: customer.coupons().length,
    ofFriend: customer.purse(customer.friendId).giftBalance,
    openBills: customer.openBills().sort((a, b) => a.place - b.place),
    bills: places.map((place) => shownOf(customer, place)),
  };
}
