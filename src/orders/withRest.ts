import { minus, plus, times } from '../core/numbers/DecimalMath';
import type { OrderRecord } from './delivery/OrderDetailsStore';

interface Source {
  readWhole: () => Promise<{ data: OrderRecord }>;
  /** What a bill of so much money comes to. */
  rounded?: (money: number) => number;
}

/**
 * An order with what is still to come of its money and of its deposit. Where the server doesn't say so, it follows
 * from the whole order: its first goods have used up the deposit, and left its favour and its fee to the last ones.
 */
export async function withRest(
  order: OrderRecord,
  { readWhole, rounded = (money) => money }: Source,
): Promise<OrderRecord> {
  if (order.main.prepaid !== undefined) return order;
  const { main, payways = [], details = [] } = (await readWhole()).data;
  const paid = payways.filter(({ payFlag, accountId }) => Number(payFlag) === 1 && accountId);
  const came = details.map(({ deliverNum, realPrice = 0 }) => times(deliverNum, realPrice));
  const used = rounded(plus(0, ...came));
  const left = (money: number) => Math.max(0, minus(money, used));
  const rest = {
    relBillVer: main.ver,
    restMoney: left(main.totalMoney ?? 0),
    prepaid: left(plus(0, ...paid.map(({ money }) => money))),
  };
  return { ...order, main: { ...order.main, ...rest } };
}
