import { isGivenBack } from '../../src/bill/payment/onlineWays';
import type { SaleFormPayWay } from '../../src/bill/saleForm';
import type { Bill, BillKind } from '../core/billKinds';
import { priceScale, toPrice } from '../core/params';
import { refuse, type Session } from '../core/people/session';
import { amount, moneyOf } from '../core/records/amounts';
import { daysAgo, find } from '../core/records/record';
import { EXACT } from './billLines';
import { isStored } from './billMoney';

/** Money that is dated ahead would be on an account and in none of its records. */
export function checkDay(day: string) {
  const time = Date.parse(`${day}T00:00:00Z`);
  const isReal = time && new Date(time).toISOString().startsWith(day);
  if (!isReal) refuse('单据日期不正确');
  // Clocks and time zones differ: a till may be in tomorrow already.
  if (day > daysAgo(-1)) refuse('单据日期不能晚于今天');
}

/** What a customer can pay with money that he has with the shop. */
const PAID_FROM_PURSE: BillKind[] = ['sale', 'order'];

/**
 * Whoever pays says from where, and not finer than the shop counts; a saved payment stays as it is. An
 * account that was stopped gives back what it got, and takes nothing more.
 */
export function checkPayments(
  kind: BillKind,
  payways: SaleFormPayWay[],
  saved: Bill | undefined,
  session: Session,
) {
  const known = saved?.form.payways ?? [];
  const isSaved = ({ accountId, money }: SaleFormPayWay) =>
    known.some((old) => old.accountId === accountId && amount(old.money) === amount(money));
  const added = payways.filter((way) => amount(way.money) && !isSaved(way));
  const before = ({ accountId, typeId }: SaleFormPayWay) =>
    amount(known.find((old) => old.accountId === accountId && old.typeId === typeId)?.money);
  const comes = added.some((way) => amount(way.money) > Math.max(0, before(way)));
  const goes = added.some((way) => amount(way.money) < 0);
  // Money of the one way would be had on the other.
  if (comes && goes) refuse('支付方式有误');
  for (const way of added) {
    const { accountId } = way;
    const money = amount(way.money);
    if (isStored(way) && !PAID_FROM_PURSE.includes(kind)) refuse('支付方式有误');
    if (!isStored(way) && !accountId) refuse('请选择资金账户');
    // What goes back had come under another rule.
    if (money < 0) continue;
    const account = find('account', accountId, session);
    const wasUsed = known.some((old) => Number(old.accountId) === Number(accountId));
    if (account && account.flag !== 1 && !wasUsed) {
      refuse(`资金账户“${account.name}”已停用，请选择其他账户`);
    }
    if (Math.abs(toPrice(money, session) - money) > EXACT) {
      refuse(`金额最多${priceScale(session)}位小数`);
    }
  }
}

const paidOn = (payways: SaleFormPayWay[] = []) =>
  moneyOf(payways.filter((way) => !isGivenBack(way)));

/** Where something is due, nothing is paid out; what went out while goods came back on the bill has gone. */
export function checkDirection(payways: SaleFormPayWay[], due: number, saved: Bill | undefined) {
  if (due >= 0 && paidOn(payways) < Math.min(0, paidOn(saved?.form.payways)))
    refuse('支付方式有误');
}
