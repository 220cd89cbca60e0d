import { linesOf } from '../bill/billLines';
import { spread } from '../bill/sold';
import type { Bill, Line } from '../core/billKinds';
import { priceScale, toPrice } from '../core/params';
import type { Session } from '../core/people/session';
import { sum } from '../core/records/amounts';
import { rows } from '../core/records/db';
import { roundMoney } from '../core/records/record';
import { letOffOf } from './settledDebts';

/** Pieces of a sold line that came back, or of an ordered one that were sent. */
interface Return {
  line: number;
  bill: number;
  num: number;
  money: number;
}

/** Asked for each row of a list: it must find these lines without reading all others. */
export const RETURNS = `SELECT relId line, bill, abs(num) num, abs(money) money FROM line
  WHERE flag = 1 AND relId > 0 AND relId IN (SELECT id FROM line WHERE bill = ?1)
  UNION ALL
  SELECT used.soldLine, used.bill, used.num, back.money * used.num / back.num
  FROM returnedPiece used JOIN line back ON back.id = used.backLine
  WHERE used.soldLine IN (SELECT id FROM line WHERE bill = ?1)
  ORDER BY bill`;

/** What came back of each line of a bill, whether the bill that took it back names it or not. */
export const returnsOf = (billId: number) => rows<Return>(RETURNS, billId);

/** How many pieces of each line that is. */
export function returnedOf(billId: number, returns = returnsOf(billId)) {
  const nums = new Map<number, number>();
  for (const { line, num } of returns) nums.set(line, sum([nums.get(line) ?? 0, num]));
  return nums;
}

/** Whether the goods of a bill came back: 0 none of them, 1 some, 2 all. */
export function returnFlagOf(billId: number, returned = returnedOf(billId)) {
  if (![...returned.values()].some((num) => num > 0)) return 0;
  return linesOf(billId).some(({ id, num }) => num > (returned.get(id) ?? 0)) ? 1 : 2;
}

/**
 * What the sold goods of a bill cost the customer. Debts of earlier bills were paid along; vouchers are
 * paid by their platform.
 */
function priceOfGoods({ due, verified = 0, grouponPaid = 0 }: Bill, lines: Line[]) {
  const back = sum(lines.filter(({ num }) => num < 0).map(({ money }) => money));
  return Math.max(0, sum([due, verified, -grouponPaid, -back]));
}

/** The same without the debt for them that was let off since. */
export const costOfGoods = (bill: Bill, lines: Line[]) =>
  Math.max(0, sum([priceOfGoods(bill, lines), ...letOffOf(bill.id).map(({ num }) => -num)]));

interface Left {
  num: number;
  money: number;
}

/** The share of each line in what the customer paid; what was taken off some goods doesn't make others cheaper. */
function sharesOf(bill: Bill, lines: Line[], session: Session) {
  const sold = lines.filter(({ num }) => num > 0);
  const prices = sold.map(({ money, offMoney = 0 }) => Math.max(0, money - offMoney));
  const goods = sum(prices);
  const paid = priceOfGoods(bill, lines);
  const shares = sold.map((_line, index) =>
    goods > 0 ? toPrice((prices[index] * paid) / goods, session) : 0,
  );
  // The cents that rounding lost or won stand on the last line.
  const last = shares.findLastIndex(Boolean);
  if (last >= 0) shares[last] = roundMoney(shares[last] + paid - sum(shares));
  return new Map<number, Left>(
    sold.map(({ id, num }, index) => [id, { num, money: shares[index] }]),
  );
}

/**
 * What the customer still has of a sale, and what of his money is in it. Whatever the portions in which
 * goods come back, together they are exactly what was paid. `took` says what went with each bill. It can be
 * asked for how that was before another bill.
 */
export function goodsLeft(
  bill: Bill,
  lines: Line[],
  session: Session,
  before = Number.POSITIVE_INFINITY,
) {
  const left = sharesOf(bill, lines, session);
  const took = new Map<number, number>();
  const unit = 10 ** -priceScale(session);
  const takeBack = ({ line, bill: by, num, money }: Return) => {
    const own = left.get(line);
    if (!own) return;
    const isAll = num >= own.num;
    const share = isAll ? own.money : toPrice((own.money * num) / own.num, session);
    // Pieces that came back for less don't make the others dearer.
    const isRounding = !isAll && Math.abs(money - share) <= unit + 1e-9;
    const part = isRounding ? Math.min(money, own.money) : share;
    left.set(line, { num: sum([own.num, -num]), money: sum([own.money, -part]) });
    took.set(by, sum([took.get(by) ?? 0, part]));
  };
  const letOff = ({ num }: { num: number }) => {
    const open = [...left.values()];
    const parts = spread(
      num,
      open.map(({ money }) => money),
    );
    for (const [index, own] of open.entries())
      own.money = Math.max(0, sum([own.money, -parts[index]]));
  };
  // A debt that was let off lowers only what hadn't come back by then.
  const events = [
    ...returnsOf(bill.id).map((back) => ({ by: back.bill, apply: () => takeBack(back) })),
    ...letOffOf(bill.id).map((off) => ({ by: off.bill, apply: () => letOff(off) })),
  ];
  const former = events.filter(({ by }) => by < before);
  for (const { apply } of former.sort((a, b) => a.by - b.by)) apply();
  return { left, took };
}
