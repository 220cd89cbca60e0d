import { BillCustomPayModelType } from '../BillCustomPayModelType';
import { isOnline } from '../payment/onlineWays';

const CASH = 1;
const STORED: readonly number[] = Object.values(BillCustomPayModelType);

interface Paid {
  typeId: number;
  tallyType: number;
  money: number;
}

const gaveChange = (way: Paid) => !isOnline(way) && !STORED.includes(Number(way.typeId));

/** What stays of the money that was handed over, after change from the drawer: cash goes first. */
export function withoutChange<Way extends Paid>(payways: readonly Way[], change: number): Way[] {
  let left = change;
  const kept = payways.map((way) => ({ ...way, money: Number(way.money) }));
  const isCash = ({ typeId }: Paid) => Number(typeId) === CASH;
  const givers = kept.filter(gaveChange);
  for (const way of [...givers.filter(isCash), ...givers.filter((other) => !isCash(other))]) {
    const taken = Math.min(Math.max(way.money, 0), left);
    left -= taken;
    way.money = Math.round((way.money - taken) * 1e6) / 1e6;
  }
  return kept;
}
