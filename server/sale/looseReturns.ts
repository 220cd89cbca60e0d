import { shareBack } from '../../src/bill/refund/refundShares';
import type { SaleForm } from '../../src/bill/saleForm';
import { linesOf } from '../bill/billLines';
import type { Bill } from '../core/billKinds';
import { type Form, refuse, type Session } from '../core/people/session';
import { amount } from '../core/records/amounts';
import { askFirst } from '../core/records/consent';
import { total } from '../core/records/ledger';
import { annotate, find, get } from '../core/records/record';
import {
  COUPON_STATE,
  giveCouponsAgain,
  returnUsedCoupons,
  spendCouponsAgain,
  voidGivenCoupons,
} from '../marketing/promotions';
import { isRefund } from '../points/points';
import { cashWithGoods } from './cashForPaid';
import { giveCashAgain, takeBackCash, warnOfSpentCash } from './givenCash';
import { returnedOf, returnsOf } from './goodsLeft';
import { originsOf, stillHeld, takeLatest } from './lastBought';
import { moneyLeft } from './moneyBack';
import { warnOfReuse } from './refundEffects';

/**
 * Goods may come back on a bill that names no sale. What gift money had paid for can't be had in cash that
 * way: the sale itself gives it back as it came.
 */
export function checkLooseReturns({ main, details = [] }: SaleForm, session: Session) {
  const { id, compId } = main;
  if (!Number(compId) || amount(main.totalMoney) >= 0 || isRefund(main as unknown as Bill)) return;
  // What the edited bill took back before stays.
  const known = new Map(linesOf(Number(id) || 0).map((line) => [line.id, line.num]));
  for (const line of details) {
    if (amount(line.num) >= Math.min(0, known.get(Number(line.id)) ?? 0)) continue;
    for (const { bill } of takeLatest(stillHeld(line, { id, compId }, session), -line.num)) {
      const sale = get('sale', bill, session) as Bill;
      // Only the shop that sold it can open the sale.
      if (sale.shopId !== session.shopId || !moneyLeft(sale, session).gift) continue;
      refuse(`货品由单据${sale.billNo}的赠送金支付，请打开该单据退货`);
    }
  }
}

/**
 * What a sale had given its customer for goods that came back on a bill of their own, and the coupons that
 * he had spent on it.
 */
interface TakenBack {
  sale: number;
  cash: number;
  cashFrom: number;
  coupons: number[];
  /** Bills of former versions have none. */
  spent?: number[];
}

const inShopOf = ({ shopId }: Bill, session: Session) => ({ ...session, shopId });

function takeBackOf(sale: Bill, by: Bill, session: Session): TakenBack {
  const lines = linesOf(sale.id);
  const returns = returnsOf(sale.id);
  const shareOf = (some: typeof returns) => {
    const nums = returnedOf(sale.id, some);
    return shareBack(lines, ({ id }) => nums.get(id) ?? 0);
  };
  const before = shareOf(returns.filter(({ bill }) => bill !== by.id));
  const after = shareOf(returns);
  const part = cashWithGoods(sale, [before, after], session);
  const cash = part > 0 ? takeBackCash(sale.id, inShopOf(sale, session), part) : undefined;
  // What is left of the sale may still be worth them.
  const coupons = after === 1 ? voidGivenCoupons(sale.id, session) : [];
  const spent = after === 1 ? returnUsedCoupons(sale.id, session) : [];
  return { sale: sale.id, cash: cash?.money ?? 0, cashFrom: cash?.compId ?? 0, coupons, spent };
}

/** Cash and coupons that sales gave go back with their goods, on whichever bill these come. */
export function takeBackRewards(bill: Bill, session: Session) {
  if (!bill.compId || isRefund(bill)) return;
  const sales = new Set(originsOf(bill.id).map(({ sale }) => sale));
  const taken = Array.from(sales, (id) =>
    takeBackOf(get('sale', id, session) as Bill, bill, session),
  );
  const takenBack = taken.filter(
    ({ cash, coupons, spent }) => cash || coupons.length || spent?.length,
  );
  if (takenBack.length) annotate('sale', bill.id, { takenBack }, session);
}

const takenBackBy = (bill: Pick<Bill, 'id'>, session: Session): TakenBack[] =>
  find('sale', bill.id, session)?.takenBack ?? [];

/** The goods stay with the customer after all, and so does what came with them. */
export function giveRewardsAgain(bill: Bill, session: Session) {
  const taken = takenBackBy(bill, session);
  if (!taken.length) return;
  for (const { sale: id, cash, cashFrom, coupons, spent = [] } of taken) {
    const sale = get('sale', id, session) as Bill;
    if (cash) giveCashAgain(sale, cashFrom, cash, inShopOf(sale, session));
    giveCouponsAgain(coupons, session);
    spendCouponsAgain(spent, sale, session);
  }
  annotate('sale', bill.id, { takenBack: [] }, session);
}

/** What would pay twice without the bill on which it came back. */
export const warnOfReusedCoupons = (bill: Pick<Bill, 'id'>, session: Session) =>
  takenBackBy(bill, session)
    .flatMap(({ spent = [] }) => spent)
    .map((id) => get('custCoupon', id, session))
    .filter(({ flag }) => flag === COUPON_STATE.used)
    .map(({ billNo }) => warnOfReuse(billNo));

/** Whoever has spent the cash meanwhile owes it, which nobody expects of a return. */
export function askToTakeBack(bill: Bill, form: Form, session: Session) {
  const taken = takenBackBy(bill, session).filter(({ cash }) => cash);
  const warnings = taken.flatMap(({ cash: money, cashFrom: compId }) =>
    warnOfSpentCash({ compId, money, left: total('gift', compId) }),
  );
  askFirst([...new Set(warnings)], form);
}
