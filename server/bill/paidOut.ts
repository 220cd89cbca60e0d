import { Features } from '../../src/core/rights/Features';
import type { Bill } from '../core/billKinds';
import { may } from '../core/people/rights';
import { refuse, type Session } from '../core/people/session';
import { CENT, sum } from '../core/records/amounts';
import { total } from '../core/records/ledger';
import { openDeposits, openDepositsOf } from '../orders/orderDeliveries';
import { isRefund } from '../points/points';
import { lendsMoney } from '../standing/question';
import {
  balancesOf,
  hadBefore,
  keepsDebtApart,
  lackedBefore,
  mayOwe,
  ownPrice,
  principalOf,
} from './billMoney';

/**
 * What a customer can be paid out of his purse: the deposits of his orders lie in there, too, until their goods come, and
 * would pay twice.
 */
export const freePrincipal = (compId: number, session: Session) =>
  principalOf(compId, session) - (keepsDebtApart(session) ? 0 : openDeposits(compId));

/** Whoever pays a balance out leaves the deposits in it. What was paid out before stays. */
export function keepDeposits({ id, compId, payMoney }: Bill, session: Session, old?: Bill) {
  const isKept = old?.compId === compId && payMoney >= old.payMoney - CENT;
  if (payMoney >= 0 || !compId || isKept) return;
  const deposits = openDepositsOf(compId);
  const held = sum(deposits.map(({ money }) => money));
  const free = (exceptBill?: number) => balancesOf(compId, session, exceptBill).balance - held;
  if (!held || free() >= Math.min(0, free(id)) - CENT) return;
  const orders = deposits.map(({ billNo }) => billNo).join();
  refuse(`余额中有${held}元是订单${orders}的定金，请先作废或完成该订单`);
}

/** What goods that come back bring their customer beside the money that he is paid: a number below 0. */
const creditBack = ({ backNum, payMoney, ...sale }: Bill) =>
  backNum < 0 ? Math.min(0, sum([ownPrice(sale), Math.max(0, -payMoney)])) : 0;

/**
 * Money goes out by who may refund, also what a customer has to his credit. So does what becomes credit for goods that come
 * back: a bill that names no sale proves neither what they had cost nor whose they were. By an exchange nobody gets any.
 * What a changed bill had paid out has gone, whoever it names now, and its credit stays credit of the same customer.
 */
export function checkMayRefund(sale: Bill, session: Session, old?: Bill) {
  if (isRefund(sale) || may(Features.sale.refund, session)) return;
  const agreed = old?.compId === sale.compId ? creditBack(old) : 0;
  const isPaidOut = sale.payMoney < Math.min(0, old?.payMoney ?? 0) - CENT;
  if (isPaidOut || creditBack(sale) < agreed - CENT) refuse('退款需要有“退款”权限的同事办理');
}

/**
 * Money that goes out is the customer's: his credit, or what he had paid for goods that come back. More would be a loan
 * out of the drawer, which is for those to give who may cancel sales. What was paid out before stays.
 */
export function checkPaidOut(bill: Bill, session: Session, old?: Bill) {
  keepDeposits(bill, session, old);
  const { payMoney, compId, due } = bill;
  if (payMoney >= 0 || !compId || may(Features.sale.invalidate, session)) return;
  const isKept = old?.compId === compId && payMoney >= old.payMoney - CENT && due <= old.due + CENT;
  // Some credit is of no sale: what is left of an order's deposit.
  const credit = Math.min(total('balance', compId), balancesOf(compId, session).balance);
  if (isKept || credit >= -CENT) return;
  if (lendsMoney(compId, bill.id)) refuse('退款金额超过可退金额');
}

/** Runs a change of a bill and refuses it when it takes money from its customer's purse that he has spent. */
export function keepingPurse<T>(
  // What sales give back follows them, and he may owe it: only one that had filled his purse can empty it.
  { id = 0, compId: custId, giftPaid = -1 }: Pick<Partial<Bill>, 'id' | 'compId' | 'giftPaid'>,
  session: Session,
  change: () => T,
  /** Somebody has agreed that gift money is spent. */
  mayOweGifts = false,
): T {
  if (!custId) return change();
  const isApart = keepsDebtApart(session);
  // In one purse with his debts he may owe it, where anybody may.
  const principal = () => (isApart || !mayOwe(session) ? freePrincipal(custId, session) : 0);
  const before = { gift: total('gift', custId), principal: principal() };
  const result = change();
  const isSpent = (left: number, former: number) => left < 0 && left < former;
  const isGiftKept = giftPaid < 0 && !mayOweGifts;
  if (isGiftKept && isSpent(total('gift', custId), before.gift)) refuse('赠送金已使用，不能撤回');
  const lacked = () => (isApart ? 0 : lackedBefore(id, custId, 'stored', 'balance'));
  if (isSpent(principal(), before.principal) && principal() < lacked() - CENT) {
    refuse('储值已使用，不能撤回');
  }
  return result;
}

/** What a customer owes of the money that the shop had of him, where he may owe it. */
const owedOfPurse = (compId: number, session: Session) =>
  keepsDebtApart(session) || !mayOwe(session)
    ? 0
    : Math.max(0, sum([-freePrincipal(compId, session)]));

/**
 * Says after a change of a bill whether its customer has spent some of what he had to his credit with it, and what he owes
 * then. Debts that it had ended are only open again.
 */
export function noteSpentMoney({ id, compId }: Pick<Bill, 'id' | 'compId'>, session: Session) {
  const deposits = openDeposits(compId, 0, 0, id + 1);
  const credit = sum([hadBefore(id + 1, compId, 'stored', 'balance'), -deposits]);
  const hasSpent = credit > CENT && freePrincipal(compId, session) < credit - CENT;
  const before = owedOfPurse(compId, session);
  return () => {
    const now = owedOfPurse(compId, session);
    return hasSpent && now > before + CENT ? [`余额已使用，客户将欠款${now}元。`] : [];
  };
}
