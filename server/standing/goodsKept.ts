import { roundAmount } from '../../src/bill/editor/roundAmount';
import { type ShopMoney, smallestMoney } from '../core/params';
import { sum } from '../core/records/amounts';

export interface SoldLine {
  id: number;
  num: number;
  money: number;
  /** What activities and coupons took off it. */
  offMoney?: number | null;
  /** Whether it earns cash; 0 where it doesn't. */
  earns?: number | null;
}

/** Pieces of a sold line that came back, and for how much. */
export interface Pieces {
  line: number;
  num: number;
  money: number;
}

const toMoney = (money: number, { decimals, coins }: ShopMoney) =>
  roundAmount(money, coins, decimals);

/** Divides money by weight, in whole units of the shop's money. The heaviest takes the rest. */
function divideMoney(money: number, weights: number[], shop: ShopMoney) {
  const all = sum(weights);
  if (!all) return weights.map(() => 0);
  const parts = weights.map((weight) => toMoney((money * weight) / all, shop));
  const heaviest = weights.indexOf(Math.max(...weights));
  parts[heaviest] = sum([parts[heaviest], money, -sum(parts)]);
  return parts;
}

/**
 * What a customer still has of a sale, and what of its price is in it. Whatever the portions in which goods come
 * back, together they are exactly what was paid.
 */
export class GoodsKept {
  readonly lines = new Map<number, { num: number; money: number; earns: boolean }>();

  constructor(
    sold: readonly SoldLine[],
    price: number,
    private readonly shop: ShopMoney,
  ) {
    // What was taken off some goods doesn't make others cheaper.
    const prices = sold.map(({ money, offMoney }) => Math.max(0, money - (offMoney ?? 0)));
    const parts = divideMoney(price, prices, shop);
    for (const [index, { id, num, earns }] of sold.entries()) {
      this.lines.set(id, { num, money: parts[index], earns: earns !== 0 });
    }
  }

  get worth() {
    return sum(Array.from(this.lines.values(), ({ money }) => money));
  }

  /** What of it is in goods that earn cash. */
  get earning() {
    return sum(Array.from(this.lines.values(), ({ money, earns }) => (earns ? money : 0)));
  }

  get isNothing() {
    return [...this.lines.values()].every(({ num }) => num <= 1e-9);
  }

  /** So much of some money, in whole units of the shop's. */
  partOf(money: number, share: number) {
    return toMoney(money * share, this.shop);
  }

  takeBack({ line, num, money }: Pieces) {
    const own = this.lines.get(line);
    if (!own) return;
    const isAll = num >= own.num - 1e-9;
    const share = isAll ? own.money : toMoney((own.money * num) / own.num, this.shop);
    // Pieces that came back for less don't make the others dearer.
    const isRounding = !isAll && Math.abs(money - share) <= smallestMoney(this.shop) + 1e-9;
    const part = isRounding ? Math.min(money, own.money) : share;
    own.num = sum([own.num, -num]);
    own.money = sum([own.money, -part]);
  }

  /** Makes cheaper what hasn't come back by now. */
  letOff(money: number) {
    const kept = [...this.lines.values()];
    const parts = divideMoney(
      money,
      kept.map((own) => own.money),
      this.shop,
    );
    for (const [index, own] of kept.entries()) {
      own.money = Math.max(0, sum([own.money, -parts[index]]));
    }
  }
}
