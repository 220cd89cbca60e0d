import { BillRecordType } from '../../src/bill/BillRecordType';
import { divide } from '../../src/core/numbers/DecimalMath';
import { billBalance, ownPrice } from '../bill/billMoney';
import { postBill } from '../bill/postBill';
import { followLetOff, noteSold } from '../bill/sold';
import type { Bill } from '../core/billKinds';
import { toPrice } from '../core/params';
import type { Session } from '../core/people/session';
import { amount, sum } from '../core/records/amounts';
import { annotate, find, get } from '../core/records/record';
import { type CashTerms, cashFor } from '../marketing/cashBack';
import { bringCoupons } from '../marketing/couponPlans';
import {
  areVouchersBack,
  revokeVouchers,
  spendVouchersAgain,
  vouchersReused,
} from '../marketing/groupon';
import {
  COUPON_STATE,
  couponsOf,
  returnUsedCoupons,
  spendCouponsAgain,
  warnOfSpentCoupons,
} from '../marketing/promotions';
import { rewardSale } from '../marketing/referralRewards';
import { settleOrderCoupons } from '../orders/orderCoupons';
import { isRefund } from '../points/points';
import { originsOf } from '../sale/lastBought';
import { accountOf } from './account';
import { entriesOf } from './entries';
import type { Entry } from './entry';
import { bookCash, warnOfSpentCash } from './givenCash';
import { bookLetOff } from './letOff';
import { pointsOn } from './movedPoints';
import { NOTHING_PAID, type Paid, plusPaid, type Standing } from './standing';
import type { SaleTerms } from './terms';

/** What the boxes on the page of a return say, on which goods came back of their own sale. */
interface Choice {
  takesCash: boolean;
  /** Not there where nobody was asked. */
  takesCoupons?: boolean;
  returnsCoupons: boolean;
  returnsVouchers: boolean;
}

const isTicked = (choice: unknown) => String(choice) === 'true';

/** Whether a box was ticked, if it was there. */
const asked = (choice: unknown) => (choice === undefined ? undefined : isTicked(choice));

/** What somebody chose on a return. Older ones say it by what they took. */
function choiceOn(billId: number, session: Session): Choice | undefined {
  const refund = find('sale', billId, session) as Bill | undefined;
  if (!refund || !isRefund(refund)) return undefined;
  const { form, cashTaken = 0, couponsTaken, couponsBack, vouchersBack } = refund;
  return {
    takesCash: isTicked(form.deleteBilledCash) || cashTaken > 0,
    takesCoupons: couponsTaken?.length > 0 || asked(form.deleteGrantCoupons),
    returnsCoupons: isTicked(form.returnUsedCoupons) || couponsBack?.length > 0,
    returnsVouchers: isTicked(form.revokeGroupon) || vouchersBack > 0,
  };
}

/** The sales that goods on a bill came from, with those whose goods had been exchanged for them. */
export function salesBehind(bill: number, found = new Set<number>()) {
  for (const sale of originsOf(bill)) {
    if (found.has(sale)) continue;
    found.add(sale);
    salesBehind(sale, found);
  }
  return found;
}

/** Some customer's sale whose promises may have changed. */
interface Promising {
  sale: Bill;
  standing: Standing;
  terms: SaleTerms;
  session: Session;
  /** Nothing where goods came back on another bill: they take along what belongs to them. */
  choiceOf: (bill: number) => Choice | undefined;
}

/** What a sale's promises depend on: as long as it stays so, nothing is to be booked. */
export function stateOf({ price, paid, isLeft, returns }: Standing) {
  const { money, gift, owed } = paid;
  const isWhole = money === price && !gift && !owed && !returns.length;
  const back = returns.map(({ bill }) => bill);
  return isWhole ? '' : [money, gift, owed, ...(isLeft ? [] : ['-']), ...back].join(' ');
}

function promisingSale(standing: Standing, given: Session): Promising {
  const sale = get('sale', standing.id, given) as Bill;
  return {
    sale,
    standing,
    terms: structuredClone(sale.terms ?? {}),
    session: { ...given, shopId: sale.shopId },
    choiceOf: (bill) => choiceOn(bill, given),
  };
}

/** For how much money a sale gives something. Of goods that came back, some bills have left it to the customer. */
function paidFor({ sale, standing }: Promising, isLeft: (bill: number) => boolean): Paid {
  if (!sale.compId) return NOTHING_PAID;
  const left = standing.returns.filter(({ bill }) => isLeft(bill));
  const paid = left.reduce<Paid>((all, one) => plusPaid(all, one), standing.paid);
  // Vouchers were paid to their platform, and are used up as long as he has a part of it.
  const vouchers = standing.isLeft ? (sale.grouponPaid ?? 0) : 0;
  const [money, earning] = [paid.money, paid.earning].map((one) => sum([one, vouchers]));
  return { ...paid, money, earning };
}

/** By a rule for some goods only what was paid for these counts, also where others came for them. */
const termsNow = (rule: CashTerms, { money, owed, earning }: Paid): CashTerms =>
  rule.styles ? { ...rule, covered: divide(rule.covered * earning, sum([money, owed])) } : rule;

/** The cash that a sale brings. */
export function cashDue(own: Promising) {
  const { sale, terms, session, choiceOf } = own;
  const { rule, more = 0 } = terms.cash ?? {};
  const paid = paidFor(own, (bill) => choiceOf(bill)?.takesCash === false);
  const { money, gift } = paid;
  const byRule = rule
    ? cashFor(termsNow(rule, paid), { due: money, giftPaid: gift }, session).money
    : 0;
  const price = ownPrice(sale);
  return toPrice(sum([byRule, price > 0 ? (more * money) / price : 0]), session);
}

/** For how much money a sale brings coupons. */
export function couponsPaidFor(own: Promising) {
  const { standing, choiceOf } = own;
  const choices = standing.returns.map(({ bill }) => choiceOf(bill)?.takesCoupons);
  if (choices.includes(true)) return NOTHING_PAID;
  // As long as others are there, an empty box says only that these may be worth them.
  const isLeft = !standing.isLeft && choices.at(-1) === false;
  const last = isLeft ? standing.returns.at(-1)?.bill : undefined;
  return paidFor(own, (bill) => bill === last);
}

function settleGivenCoupons(own: Promising) {
  const { sale, terms, session } = own;
  const { plan, orderId } = terms.coupons ?? {};
  if (orderId) settleOrderCoupons(get('order', orderId, session) as Bill, session);
  else if (terms.coupons) {
    bringCoupons(sale, couponsPaidFor(own), 'billedCoupsPlan', session, plan);
  }
}

/** Coupons and vouchers are spent as long as their customer has goods that they paid, or another size of these. */
function areFree(
  what: 'returnsCoupons' | 'returnsVouchers',
  { standing: { isLeft, returns }, choiceOf }: Promising,
) {
  const last = returns.at(-1);
  return last !== undefined && !isLeft && (choiceOf(last.bill)?.[what] ?? true);
}

function settleSpentCoupons(own: Promising) {
  const { sale, terms, session } = own;
  const ids = couponsOf(sale);
  const isFree = ids.length > 0 && areFree('returnsCoupons', own);
  if (isFree && !terms.couponsBack) {
    returnUsedCoupons(sale.id, session);
    // Also such as pay another sale by now: this one has none of their money any more.
    terms.couponsBack = ids;
  } else if (!isFree && terms.couponsBack) {
    spendCouponsAgain(terms.couponsBack, sale, session);
    terms.couponsBack = undefined;
  }
}

/** The bill with which vouchers come back says what they had paid: no sale was that much. */
function noteVouchersBack(billId: number | undefined, money: number, session: Session) {
  const back = find('sale', billId, session);
  if (!billId || back?.flag !== 1) return;
  const change = { vouchersBack: sum([amount(back.vouchersBack), money]) };
  noteSold(annotate('sale', billId, change, session) as Bill, session);
}

function settleSpentVouchers(own: Promising, bill: Changed) {
  const { sale, standing, terms, session } = own;
  const { grouponPaid = 0 } = sale;
  const areBack = areVouchersBack(sale);
  const isFree = grouponPaid > 0 && areFree('returnsVouchers', own);
  if (isFree && !areBack) {
    revokeVouchers(sale, session);
    terms.vouchersBackOn = bill.backNum < 0 ? bill.id : standing.returns.at(-1)?.bill;
    noteVouchersBack(terms.vouchersBackOn, grouponPaid, session);
  } else if (!isFree && areBack) {
    spendVouchersAgain(sale, session);
    noteVouchersBack(terms.vouchersBackOn, -grouponPaid, session);
    terms.vouchersBackOn = undefined;
  }
}

function settleReward({ sale, standing: { paid }, terms, session }: Promising) {
  rewardSale(sale, { paid: sum([paid.money, -paid.gift]), rule: terms.reward }, session);
}

/** The bill after which is settled. */
type Changed = Pick<Bill, 'id' | 'compId' | 'backNum'>;

/** It only sells, for money: nobody goes through all of its customer's other bills for it. */
const isAlone = (bill: Bill) =>
  !bill.compId ||
  (bill.ver === 1 &&
    bill.flag === 1 &&
    bill.srcType !== BillRecordType.CollectionBill &&
    bill.srcType !== BillRecordType.OrderBill &&
    !(bill.backNum < 0) &&
    !bill.form.fin?.verifyBillIds &&
    !bill.storedPaid &&
    billBalance(bill) === 0);

/**
 * Books the difference between what a customer's sales bring him by now and what they have brought: cash, coupons,
 * his friend's rewards, and what was let off of debts. Each change of a bill ends with it.
 */
export function settle(bill: Bill, session: Session) {
  const { id, compId, backNum, settledAs } = bill;
  // Who isn't known has each sale alone.
  const origins = !compId && backNum < 0 ? originsOf(id) : [];
  for (const sale of origins) settleAmong(entriesOf(0, [sale]), bill, session);
  const isOnlyOne = isAlone(bill);
  if (isOnlyOne && settledAs === undefined) return;
  settleAmong(isOnlyOne ? entriesOf(0, [id]) : entriesOf(compId), bill, session);
}

/** The same after two customers have turned out to be one: what either has pays what the other one owes. */
export const settleCustomer = (compId: number, session: Session) =>
  settleAmong(entriesOf(compId), { id: 0, compId, backNum: 0 }, session);

/** Those that may bring something else than was booked. */
export const changedSales = (
  entries: readonly Entry[],
  bills: ReadonlyMap<number, Standing>,
  session: Session,
) =>
  entries.flatMap(({ id, settledAs }) => {
    const standing = settledAs === undefined ? undefined : bills.get(id);
    const isOther = standing && settledAs !== stateOf(standing);
    return isOther ? promisingSale(standing, session) : [];
  });

/** Points go with goods that come back: the bill that took them shows how many. */
export function bookPoints(bills: ReadonlyMap<number, Standing>, session: Session) {
  for (const own of bills.values()) {
    const { id, points } = own;
    if (!points?.terms || points.endedBy) continue;
    const now = pointsOn(own);
    const isSame = now.score === points.score && now.usedScore === points.usedScore;
    if (!isSame) postBill(annotate('sale', id, now, session) as Bill, session);
  }
}

function settleAmong(entries: Entry[], bill: Changed, session: Session) {
  const { compId } = bill;
  const { bills } = accountOf(entries);
  const letting = entries.filter(({ letOff = 0 }) => letOff > 0);
  bookLetOff(bills, letting, session);
  if (compId) {
    followLetOff(compId, session);
    bookPoints(bills, session);
  }
  for (const own of changedSales(entries, bills, session)) {
    const { sale, standing, terms } = own;
    if (terms.cash) bookCash(sale, cashDue(own), own.session);
    settleGivenCoupons(own);
    settleSpentCoupons(own);
    settleSpentVouchers(own, bill);
    settleReward(own);
    const settledAs = stateOf(standing);
    const isSame =
      settledAs === sale.settledAs && JSON.stringify(terms) === JSON.stringify(sale.terms ?? {});
    if (!isSame) annotate('sale', sale.id, { terms, settledAs }, session);
  }
}

/**
 * Whoever has spent what a sale gave him, and brings its goods back or has it corrected, owes that cash or has that coupon
 * for nothing, which nobody expects.
 */
export function warnOfSpent(bill: Bill, session: Session, old?: Bill) {
  const isChanged = old && (old.compId !== bill.compId || old.dueAlone !== bill.dueAlone);
  const behind = Array.from(salesBehind(bill.id), (id) => get('sale', id, session) as Bill);
  const warnings = [...(isChanged ? [old] : []), ...behind].flatMap((sale) => {
    const { cash, coupons } = sale.terms ?? {};
    const spent = coupons ? warnOfSpentCoupons(coupons.orderId ?? sale.id, session, true) : [];
    return [...(cash ? warnOfSpentCash(sale) : []), ...spent];
  });
  return [...new Set(warnings)];
}

/** What would pay twice without the bill on which it came back. */
export function warnOfReuse(bill: Bill, session: Session) {
  const sales = originsOf(bill.id).map((id) => get('sale', id, session) as Bill);
  const coupons = sales
    .flatMap(({ terms }): number[] => terms?.couponsBack ?? [])
    .map((id) => get('custCoupon', id, session))
    .filter(({ flag }) => flag === COUPON_STATE.used)
    .map(({ billNo }) => `退回的优惠券已用于单据${billNo}，作废后会抵扣两次。`);
  const vouchers = sales
    .flatMap((sale) => vouchersReused(sale, session))
    .map((title) => `退回的团购券“${title}”已再次使用，作废后会抵扣两次。`);
  return [...coupons, ...vouchers];
}
