import type { SaleFormPayWay } from '../../../src/bill/saleForm';
import { minus, plus, times } from '../../../src/core/numbers/DecimalMath';
import type { LaterMoney } from '../../bill/accountMoney';
import type { BillKind } from '../../core/billKinds';
import type { Rec } from '../../core/records/record';
import type { PaperBill, Papers } from './papers';
import { moneyWays } from './payments';
import { sumOf } from './sums';

/** Whether money comes to the shop with a kind of bill, or leaves it. */
const DIRECTIONS = {
  sale: 1,
  order: 1,
  recharge: 1,
  timesCard: 1,
  svipBill: 1,
  income: 1,
  purchase: -1,
  purchaseOrder: -1,
  supplierPayment: -1,
  expense: -1,
};
const CASH = 1;
const ONLINE = 2;

/** What came to an account with a record, or left it. */
export interface Moved {
  kind: string;
  record: Rec;
  account: number;
  day: string;
  money: number;
}

/** What stays on each account of what somebody without a name has handed over: the change comes out of the cash. */
function keptOf(bill: PaperBill, hasParty: boolean) {
  const ways = moneyWays(bill.form.payways).map((way) => ({ ...way, money: Number(way.money) }));
  if (bill.compId || bill.due < 0 || !hasParty) return ways;
  const handed = plus(
    sumOf(ways, ({ money }) => money),
    bill.grouponPaid,
  );
  let change = Math.max(0, minus(handed, bill.due));
  const isCash = ({ typeId }: SaleFormPayWay) => Number(typeId) === CASH;
  const inHand = ways.filter(({ tallyType }) => Number(tallyType) !== ONLINE);
  for (const way of [...inHand.filter(isCash), ...inHand.filter((other) => !isCash(other))]) {
    const part = Math.min(change, Math.max(0, way.money));
    way.money = minus(way.money, part);
    change = minus(change, part);
  }
  return ways;
}

/** All that ever moved the money of a business. */
export function moneyMoved(papers: Papers): Moved[] {
  const bills = (Object.keys(DIRECTIONS) as BillKind[]).flatMap((kind) =>
    papers.every(kind).flatMap((bill): Moved[] => {
      const cancelledOn = bill.flag === 1 ? '' : String(bill.updatedDate).slice(0, 10);
      const wroteOn = String(bill.createdDate).slice(0, 10);
      // Money of an earlier day was counted in the evening: it goes back on the day of the cancellation.
      const stays = !cancelledOn || (bill.proDate < cancelledOn && wroteOn < cancelledOn);
      if (!stays) return [];
      const hasParty = kind !== 'income' && kind !== 'expense';
      const ways = keptOf(bill, hasParty).filter(({ accountId }) => accountId);
      // Part of it may have moved on a later day than the bill's own.
      const later = ((bill.laterMoney ?? []) as LaterMoney[]).flatMap(({ accountId, money, day }) =>
        [
          { day: bill.proDate, money: -money },
          { day, money },
        ].map((part) => ({ ...part, kind, record: bill, account: Number(accountId) })),
      );
      const own = ways.flatMap(({ accountId, money }) => {
        const moved = {
          kind,
          record: bill,
          account: Number(accountId),
          money: times(DIRECTIONS[kind], money),
        };
        const back = { ...moved, money: -moved.money, day: cancelledOn };
        return [{ ...moved, day: bill.proDate }, ...(cancelledOn ? [back] : [])];
      });
      return [...own, ...later];
    }),
  );
  const withdrawn = papers
    .every('withdrawal')
    .filter(({ state }) => state !== -1)
    .flatMap((one) => {
      const moved = { kind: 'withdrawal', record: one };
      const left = { ...moved, account: one.accountId, day: one.proDate, money: -one.money };
      if (!one.ownAccountId || !one.arrivedDate) return [left];
      return [
        left,
        { ...moved, account: one.ownAccountId, day: one.arrivedDate, money: one.money },
      ];
    });
  const booked = (['account', 'topUp'] as const).flatMap((kind) =>
    papers
      .every(kind)
      .flatMap((record) =>
        papers
          .booked(record, 'account')
          .map(({ a, num, proDate }) => ({ kind, record, account: a, day: proDate, money: num })),
      ),
  );
  return [...bills, ...withdrawn, ...booked];
}
