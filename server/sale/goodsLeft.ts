import { linesOf } from '../bill/billLines';
import { sum } from '../core/records/amounts';
import { rows } from '../core/records/db';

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
