import { BillRecordType } from '../../src/bill/BillRecordType';
import { RechargeBillSrcType } from '../../src/bill/RechargeBillSrcType';
import { billBalance } from '../bill/billMoney';
import { followLetOff } from '../bill/sold';
import type { Bill } from '../core/billKinds';
import { priceScale, toPrice } from '../core/params';
import type { Session } from '../core/people/session';
import { sum } from '../core/records/amounts';
import { rows, value } from '../core/records/db';
import { total } from '../core/records/ledger';
import { annotate, find, get } from '../core/records/record';
import { cashFor } from '../marketing/cashBack';
import { bringsSame, giveCoupons } from '../marketing/couponPlans';
import {
  COUPON_STATE,
  couponsOf,
  giveCouponsAgain,
  returnUsedCoupons,
  spendCouponsAgain,
  voidGivenCoupons,
} from '../marketing/promotions';
import { rewardSale } from '../marketing/referralRewards';
import { isRefund } from '../points/points';
import { originsOf } from '../sale/lastBought';
import { isCouponPassedOn } from '../sale/passedOn';
import { factsFor } from './facts';
import { bookCash, cashBackBill, cashHolder, warnOfSpentCash } from './givenCash';
import { bookLetOff } from './letOff';
import {
  bringsCoupons,
  type Choice,
  hasCouponsBack,
  promisedCash,
  reallyPaid,
  stateOf,
  TAKES_ALL,
  takenShare,
} from './promises';
import { takeBackSpentBenefits } from './spentBenefits';
import { type BillFacts, type Standing, standingsOf } from './standing';
import type { SaleTerms } from './terms';

const isTicked = (choice: unknown) => String(choice) === 'true';

/** What somebody chose on a return. Older ones say it by what they took. */
function choiceOn(billId: number, session: Session): Choice {
  const refund = get('sale', billId, session) as Bill;
  if (!isRefund(refund)) return TAKES_ALL;
  const { form, cashTaken, couponsTaken, couponsBack } = refund;
  return {
    takesCash: isTicked(form.deleteBilledCash) || cashTaken > 0,
    takesCoupons: isTicked(form.deleteGrantCoupons) || couponsTaken?.length > 0,
    returnsCoupons: isTicked(form.returnUsedCoupons) || couponsBack?.length > 0,
  };
}

/** What a sale was to cost without what else was settled or brought back with it: as the till promises for it. */
export const ownPrice = ({ dueAlone, due }: Bill) => dueAlone ?? due;

/** The sales that goods on a bill came from, with those whose goods had been exchanged for them. */
function salesBehind(bill: number, found = new Set<number>()) {
  for (const { sale } of originsOf(bill)) {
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
  choiceOf(bill: number): Choice;
}

type OwnTerms = Pick<Promising, 'sale' | 'terms' | 'session'>;

function promisingSale(standing: Standing, given: Session): Promising {
  const sale = get('sale', standing.id, given) as Bill;
  const choices = new Map<number, Choice>();
  return {
    sale,
    standing,
    terms: structuredClone(sale.terms ?? {}),
    session: { ...given, shopId: sale.shopId },
    choiceOf(bill) {
      const choice = choices.get(bill) ?? choiceOn(bill, given);
      choices.set(bill, choice);
      return choice;
    },
  };
}

/** By which a sale brings cash, whoever is on it by now. */
const cashTermsOf = ({ cash }: SaleTerms) => cash?.aside ?? cash;

function cashByRule({ sale, terms, session }: OwnTerms, due = ownPrice(sale)) {
  const rule = cashTermsOf(terms)?.rule;
  return rule ? cashFor(rule, { due, giftPaid: sale.giftPaid }, session).money : 0;
}

/** What a sale brings in cash when so much of it isn't paid. */
const cashOf = (own: OwnTerms) => (unpaid: number) => {
  const { more = 0 } = cashTermsOf(own.terms) ?? {};
  const price = ownPrice(own.sale);
  const due = sum([price, -unpaid]);
  const beyond = price > 0 ? (more * due) / price : more;
  return toPrice(Math.max(0, cashByRule(own, due) + beyond), own.session);
};

/**
 * From which a page works out how much cash goes back with goods: what the sale brings once all of it is paid, and which
 * shares of it returns have taken and the goods that are left can take.
 */
export function cashPromised(standing: Standing, session: Session) {
  const own = promisingSale(standing, session);
  const whole = cashOf(own)(0);
  return { whole, taken: takenShare(standing, own.choiceOf), kept: standing.kept };
}

/** Books what is missing or too much. What the customer has spent already goes against what he gets next. */
function settleCash({ sale, session }: OwnTerms, change: number, isAsked: boolean) {
  if (!change) return true;
  const held = Math.max(0, total('gift', cashHolder(sale)));
  const part = isAsked ? change : Math.max(change, -held);
  if (part) bookCash(sale, sum([cashBackBill(sale.id)?.giftsMoney ?? 0, part]), session);
  return part === change;
}

/** What was paid on a bill itself, and not with what its customer has. */
const paidOn = (bill: Bill) => sum([billBalance(bill), bill.due, -bill.storedPaid, -bill.giftPaid]);

/**
 * Whoever is taken off a sale keeps what it brings by what was paid on it and stays there. Stored money, credit and
 * payments of debts stay his own, and go with him. Says which coupons the sale promises from then on.
 */
export function settleFormer(old: Bill, now: Bill, given: Session): SaleTerms['coupons'] {
  const session = { ...given, shopId: old.shopId };
  const terms: SaleTerms = old.terms ?? {};
  const price = ownPrice(old);
  const paid = Math.min(paidOn(old), paidOn(now));
  const cash = terms.cash && cashBackBill(old.id)?.giftsMoney;
  if (cash) {
    const own = { sale: { ...old, giftPaid: 0 }, terms, session };
    const earned = cashOf(own)(Math.max(0, sum([price, -paid])));
    settleCash(own, Math.min(0, sum([earned, -cash])), false);
  }
  const { coupons } = terms;
  const { plan, isGiven } = coupons ?? {};
  if (!isGiven || !plan || bringsSame(plan, paid, price, session)) return coupons;
  const taken = coupons?.taken ?? voidGivenCoupons(old.id, session);
  return taken.length ? { plan } : coupons;
}

function settleGivenCoupons({ sale, standing, terms, session, choiceOf }: Promising) {
  const { coupons } = terms;
  if (!coupons || !(sale.compId || coupons.isGiven)) return;
  const { plan, isGiven, taken } = coupons;
  const price = ownPrice(sale);
  // What is paid of a sale is worth the same coupons as all of it.
  const isEarned = (unpaid: number) =>
    !plan || bringsSame(plan, sum([price, -unpaid]), price, session);
  if (!bringsCoupons(standing, isEarned, choiceOf)) {
    if (isGiven && !taken) coupons.taken = voidGivenCoupons(sale.id, session);
  } else if (taken) {
    giveCouponsAgain(taken, session);
    coupons.taken = undefined;
  } else if (!isGiven) {
    // A later change of the sale says nothing of them.
    const wanted: Bill = { ...sale, form: { ...sale.form, giveCoupons: 1 } };
    giveCoupons(wanted, price, 'billedCoupsPlan', session, plan);
    coupons.isGiven = true;
  }
}

/** Whether a coupon whose goods are back is free depends on what became of another size: each later bill asks. */
const ASKS = '>';

/** Says whether later bills have to ask again. */
function settleSpentCoupons(
  { sale, standing, terms, session, choiceOf }: Promising,
  isNewBill: boolean,
) {
  const areGoodsBack = hasCouponsBack(standing, choiceOf);
  const ids = couponsOf(sale);
  const asks = areGoodsBack && ids.length > 0;
  // A coupon that is free by now goes only with a change of what had freed it.
  const mayBeSpent = asks && !(isNewBill && terms.couponsBack);
  const isBack = areGoodsBack && !(mayBeSpent && isCouponPassedOn(sale.id, session));
  if (isBack && !terms.couponsBack) {
    returnUsedCoupons(sale.id, session);
    // Also such as pay another sale by now: this one has none of their money any more.
    if (ids.length) terms.couponsBack = ids;
  } else if (!isBack && terms.couponsBack) {
    spendCouponsAgain(terms.couponsBack, sale, session);
    terms.couponsBack = undefined;
  }
  return asks;
}

function settleReward({ sale, standing, terms, session }: Promising, isAnew: boolean) {
  const paid = reallyPaid(standing);
  const bought = { paid, whole: standing.price, isAnew, rule: terms.reward };
  return rewardSale(sale, bought, session);
}

/** Something is still to be taken of what its customer has spent. */
export const OPEN = '!';

/** Sales from which somebody was taken off who had spent their cash already. */
const salesWithSpentCash = (compId: number, session: Session) =>
  rows<{ id: number }>(
    `SELECT sale.id FROM rec gift JOIN rec sale ON sale.id = json_extract(gift.data, '$.relBillId')
     WHERE gift.kind = 'recharge' AND json_extract(gift.data, '$.compId') = ? AND gift.flag = 1
     AND json_extract(gift.data, '$.srcType') = ? AND sale.kind = 'sale' AND sale.flag = 1
     AND json_extract(sale.data, '$.settledAs') = '${OPEN}'
     AND json_extract(sale.data, '$.compId') <> json_extract(gift.data, '$.compId')`,
    compId,
    RechargeBillSrcType.billedCash,
  ).map(({ id }) => get('sale', id, session) as Bill);

/** A new sale that is no matter of the customer's others: nobody goes through all of these for it. */
function isAlone(bill: Bill) {
  const { compId, ver, flag, srcType, backNum, form } = bill;
  if (!compId) return true;
  const isPlain = ver === 1 && flag === 1 && !(backNum < 0) && !form.fin?.verifyBillIds;
  if (!isPlain || srcType === BillRecordType.CollectionBill || billBalance(bill) > 0) return false;
  const open = `SELECT count(*) FROM rec INDEXED BY rec_of_standing WHERE kind = 'sale'
    AND json_extract(data, '$.compId') > 0 AND json_extract(data, '$.compId') = ? AND flag = 1
    AND json_extract(data, '$.settledAs') = '${OPEN}'`;
  return !value(open, compId);
}

interface Change {
  isAnew?: boolean;
  /** The sale as it was before its goods were corrected. */
  corrected?: Bill;
}

/**
 * Books the difference between what a customer's sales bring him by now and what they have brought: cash, coupons,
 * his friend's rewards, and what was let off of debts. Each change of a bill ends with it.
 */
export function settle(bill: Bill, session: Session, change: Change = {}) {
  settleOwn(bill, session, change);
  if (!bill.compId) return;
  for (const sale of salesWithSpentCash(bill.compId, session)) {
    settleAmong(factsFor(sale.compId, [sale.id]), sale, session);
  }
}

function settleOwn(bill: Bill, session: Session, change: Change) {
  const { id, compId, backNum, settledAs } = bill;
  // Somebody may have been taken off the sale of goods that come back: he has what it gave.
  const origins = !compId && backNum < 0 ? originsOf(id).map(({ sale }) => sale) : [];
  for (const sale of new Set(origins)) settleAmong(factsFor(0, [sale]), bill, session);
  const isOnlyOne = isAlone(bill);
  if (isOnlyOne && settledAs === undefined) return;
  settleAmong(factsFor(isOnlyOne ? 0 : compId, [id]), bill, session, change);
  if (compId && !isOnlyOne) takeBackSpentBenefits(compId, session);
}

/** By how much the cash of a sale is missing or too much. `corrected` is that sale as it was with other goods. */
function cashToBook(own: Promising, corrected?: Bill) {
  const { sale, terms, standing, choiceOf, session } = own;
  const given = cashBackBill(sale.id)?.giftsMoney ?? 0;
  // What a correction of the goods leaves over, the shop corrects by hand: all of it still brings the same.
  const promised = cashTermsOf(terms);
  if (promised && corrected) {
    const former = cashOf({ ...own, sale: corrected })(0);
    promised.more = sum([former, -cashByRule(own)]);
  }
  const { cash } = terms;
  if (!cash || !cashHolder(sale)) return 0;
  // What somebody else pays brings no more to who was taken off the sale.
  const most = cash.aside ? (cash.more ?? 0) : Number.POSITIVE_INFINITY;
  const due = promisedCash(standing, cashOf(own), choiceOf, priceScale(session));
  return sum([Math.min(most, due), -given]);
}

function settleAmong(
  facts: BillFacts[],
  bill: Bill,
  session: Session,
  { isAnew = false, corrected }: Change = {},
) {
  const { id, compId } = bill;
  const standings = standingsOf(facts);
  const letting = facts.filter(({ letOff }) => letOff > 0).map((fact) => fact.id);
  const isLetOff = bookLetOff(standings, letting, session);
  // What a collection had let off before it was changed or cancelled stands nowhere any more.
  const isCollection = bill.srcType === BillRecordType.CollectionBill;
  if (compId && (isLetOff || isCollection)) followLetOff(compId);
  const origins = bill.flag === 1 ? salesBehind(id) : new Set();
  const changed = facts.flatMap(({ id: own, settledAs }) => {
    const standing = standings.get(own);
    const isOther =
      standing && settledAs !== null && (own === id || settledAs !== stateOf(standing));
    return isOther ? promisingSale(standing, session) : [];
  });
  const promises = changed.map((own) => ({
    own,
    change: cashToBook(own, own.sale.id === id ? corrected : undefined),
  }));
  // What he gets can make up for what he has to give.
  promises.sort((a, b) => b.change - a.change);
  for (const { own, change } of promises) {
    const { sale, standing, terms } = own;
    const hasAll = settleCash(own, change, origins.has(sale.id));
    settleGivenCoupons(own);
    const asks = settleSpentCoupons(own, bill.ver === 1 && bill.flag === 1);
    const isRewarded = settleReward(own, isAnew && sale.id === id);
    const state = asks ? ASKS : stateOf(standing);
    const settledAs = hasAll && isRewarded ? state : OPEN;
    const isSame =
      settledAs === sale.settledAs && JSON.stringify(terms) === JSON.stringify(sale.terms ?? {});
    if (!isSame) annotate('sale', sale.id, { terms, settledAs }, session);
  }
}

/** Whoever has spent the cash of goods that he brings back owes it, which nobody expects. */
export function warnOfCashBack(bill: Bill, session: Session) {
  const warnings = Array.from(salesBehind(bill.id), (id) => get('sale', id, session) as Bill)
    .filter(({ terms }) => terms?.cash)
    .flatMap(warnOfSpentCash);
  return [...new Set(warnings)];
}

const warnOfReuse = (billNo: string) => `退回的优惠券已用于单据${billNo}，作废后会抵扣两次。`;

/** What would pay twice without the bill on which it came back. */
export function warnOfReusedCoupons(bill: Bill, session: Session) {
  const sales = new Set(originsOf(bill.id).map(({ sale }) => sale));
  return [...sales]
    .flatMap((id): number[] => find('sale', id, session)?.terms?.couponsBack ?? [])
    .map((id) => get('custCoupon', id, session))
    .filter(({ flag }) => flag === COUPON_STATE.used)
    .map(({ billNo }) => warnOfReuse(billNo));
}
