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
  /** Whether it brought points. */
  scores?: boolean;
}

/** What is left of some goods by which cash, points and those that paid go back. */
export type Shares = Record<'earning' | 'score' | 'usedScore', number>;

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
  readonly lines = new Map<
    number,
    { num: number; money: number; price: number; earns: boolean; scores: boolean }
  >();

  constructor(
    sold: readonly SoldLine[],
    price: number,
    private readonly shop: ShopMoney,
  ) {
    // What was taken off some goods doesn't make others cheaper.
    const prices = sold.map(({ money, offMoney }) => Math.max(0, money - (offMoney ?? 0)));
    const parts = divideMoney(price, prices, shop);
    for (const [index, { id, num, earns, scores = true }] of sold.entries()) {
      const [money, own] = [parts[index], prices[index]];
      this.lines.set(id, { num, money, price: own, earns: earns !== 0, scores });
    }
  }

  get worth() {
    return sum(Array.from(this.lines.values(), ({ money }) => money));
  }

  get shares(): Shares {
    const all = { earning: 0, score: 0, usedScore: 0 };
    for (const { money, price, earns, scores } of this.lines.values()) {
      all.earning += earns ? money : 0;
      all.score += scores ? price : 0;
      all.usedScore += price;
    }
    return all;
  }

  get isNothing() {
    return [...this.lines.values()].every(({ num }) => num <= 1e-9);
  }

  /** Some money in whole units of the shop's. */
  inCoins(money: number) {
    return toMoney(money, this.shop);
  }

  takeBack({ line, num, money }: Pieces) {
    const own = this.lines.get(line);
    if (!own) return;
    const isAll = num >= own.num - 1e-9;
    const share = isAll ? own.money : toMoney((own.money * num) / own.num, this.shop);
    // Pieces that came back for less don't make the others dearer.
    const isRounding = !isAll && Math.abs(money - share) <= smallestMoney(this.shop) + 1e-9;
    const part = isRounding ? Math.min(money, own.money) : share;
    own.price = isAll ? 0 : own.price * (1 - num / own.num);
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
