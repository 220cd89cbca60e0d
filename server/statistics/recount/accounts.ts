import type { Asked } from './asked';
import { grouped, sumOf, type Told, told } from './sums';

interface Account {
  id: number;
  name: string;
  balMoney: number;
}

/** What each account of a shop holds, and what came and went on the day. */
export function accounts({ at, shops: [shopId], papers, money }: Asked): Told {
  const { day } = papers;
  const list: Account[] = at.ask('vx-fin-acct-list-by-tenantReal', { shopId }).rows;
  const found = list.flatMap(({ id, name, balMoney }) => {
    const form = { accId: id, proDateGte: day, proDateLte: day };
    const { sum } = at.ask('vx-fin-acct-flow-list-report', undefined, form);
    const own = money.filter(({ account }) => account === id);
    const today = grouped(
      // What an account began with neither came in nor went out.
      own.filter((moved) => moved.day === day && moved.record.id !== id),
      ({ record }) => record.id,
    );
    // Of a bill that is paid and paid back in part the rest counts.
    const sums = [...today.values()].map((all) => sumOf(all, (moved) => moved.money));
    const figures = {
      balMoney: sumOf(own, (moved) => moved.money),
      closing: sumOf(
        own.filter((moved) => moved.day <= day),
        (moved) => moved.money,
      ),
      in: sumOf(sums, (num) => Math.max(0, num)),
      out: -sumOf(sums, (num) => Math.min(0, num)),
    };
    return Object.entries(told({ balMoney, ...sum }, figures)).map(([figure, pair]) => [
      `${figure} of ${name}`,
      pair,
    ]);
  });
  return Object.fromEntries(found);
}
