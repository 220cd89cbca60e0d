import { divide, round } from '../../src/core/numbers/DecimalMath';
import { OWN_TRANSFER } from '../../src/finance/inExp/InExpType';
import { param } from '../core/params';
import { sum } from '../core/records/amounts';
import { rows } from '../core/records/db';
import { roundMoney } from '../core/records/record';
import { bound, boundDays, SALES_IN_SCOPE, type Scope } from '../core/records/reportScope';
import { moneyTaken } from './moneyTaken';

const INCOME = ['netSales', 'svipMoney', 'finInMoney'] as const;
const EXPENSES = ['costMoney', 'purchaseFees', 'finExpMoney', 'giftMoney'] as const;

/** Carriage and the like; with goods that go back it comes back, too. */
const PURCHASE_FEES = "data ->> 'otherCost' * sign(data ->> 'totalMoney')";

const share = (part: number, whole: number) => round(divide(part, whole), 6);

/** What came in or went out beside goods, and not just from one own account to another. */
export const cashOf = (
  kind: 'income' | 'expense' | 'svipBill' | 'purchase',
  scope: Scope,
  money = "data ->> 'totalMoney'",
) =>
  rows<{ money: number | null }>(
    `SELECT sum(${money}) money FROM rec INDEXED BY rec_heads
     WHERE kind = ? AND flag = 1 AND unitId = ? AND json_extract(data, '$.proDate') BETWEEN ? AND ?
     AND shopId IN (SELECT value FROM json_each(?)) AND json_extract(data, '$.catId') IS NOT ?`,
    kind,
    ...boundDays(scope),
    OWN_TRANSFER,
  )[0].money ?? 0;

/**
 * Gift money is an expense when it pays for goods. Where all that customers pay in becomes gift money, nobody can tell it
 * from theirs by then: what they got on top of it is one when they get it.
 */
function giftExpense(spent: number, scope: Scope) {
  const isOneSum = param('unit', scope.session.unitId, 'recharge_allin_give_account') === '1';
  if (!isOneSum) return spent;
  return sum(
    moneyTaken({}, scope.session, scope).flatMap((taken) => [
      taken.giftsMoney,
      taken.cashBackMoney,
    ]),
  );
}

/** What the business kept of all that came in, trade and otherwise. */
function resultOf(scope: Scope) {
  const [sold] = rows<{ money: number; cost: number; gift: number }>(
    `SELECT ifnull(sum(money), 0) money, ifnull(sum(cost), 0) cost, ifnull(sum(giftPaid), 0) gift
     FROM soldDay WHERE ${SALES_IN_SCOPE}`,
    ...bound(scope),
  );
  const parts = {
    netSales: roundMoney(sold.money),
    svipMoney: roundMoney(cashOf('svipBill', scope, "data ->> 'payMoney'")),
    finInMoney: roundMoney(cashOf('income', scope)),
    costMoney: roundMoney(sold.cost),
    purchaseFees: roundMoney(cashOf('purchase', scope, PURCHASE_FEES)),
    finExpMoney: roundMoney(cashOf('expense', scope)),
    giftMoney: roundMoney(giftExpense(sold.gift, scope)),
  };
  const sumOf = (names: readonly (keyof typeof parts)[]) => sum(names.map((name) => parts[name]));
  const [income, expenses] = [sumOf(INCOME), sumOf(EXPENSES)];
  const profit = roundMoney(income - expenses);
  return { parts, income, expenses, profit, grossProfitMargin: share(profit, Math.max(0, income)) };
}

const change = (current: number, last: number) => share(current - last, Math.abs(last));

/** The result of a period with its parts, beside that of the whole period before, if there is one. */
export function operatingProfit(scope: Scope, before?: Scope) {
  const { parts, income, expenses, profit, grossProfitMargin } = resultOf(scope);
  const last = before && resultOf(before);
  const shares = (names: readonly (keyof typeof parts)[], whole: number) =>
    names.map((name) => [`${name}Rate`, share(parts[name], whole)]);
  return {
    ...parts,
    ...Object.fromEntries([...shares(INCOME, income), ...shares(EXPENSES, expenses)]),
    profit,
    grossProfitMargin,
    showGiftPay: parts.giftMoney !== 0,
    ...(last && {
      momRate: change(profit, last.profit),
      momGrossProfitMarginRate: change(grossProfitMargin, last.grossProfitMargin),
    }),
  };
}
