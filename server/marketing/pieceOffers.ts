import type { SaleFormLine } from '../../src/bill/saleForm';
import { minus, plus, times } from '../../src/core/numbers/DecimalMath';
import { discountFrom } from '../../src/core/numbers/discount';
import { readRule } from '../../src/marketing/activities/activityRule';
import type { Rec } from '../core/records/record';

/**
 * The whole pieces of a bill, the dearest first. An offer takes in as many of them as it is worth most
 * with: the next piece that somebody takes never makes the others dearer.
 */
class Pieces {
  /** Where the pieces of one price end, and what those up to there cost. */
  private readonly ends = [0];
  private readonly sums = [0];
  private readonly prices: number[] = [];

  constructor(lines: readonly SaleFormLine[]) {
    const counted = lines
      .map(({ num, realPrice }) => ({ price: Number(realPrice), num: Math.floor(Number(num)) }))
      .filter(({ num }) => num > 0)
      .sort((a, b) => b.price - a.price);
    for (const { price, num } of counted) {
      if (price !== this.prices.at(-1)) {
        this.prices.push(price);
        this.ends.push(this.count);
        this.sums.push(this.sums[this.sums.length - 1]);
      }
      const last = this.prices.length;
      this.ends[last] += num;
      this.sums[last] = plus(this.sums[last], times(price, num));
    }
  }

  get count() {
    return this.ends[this.ends.length - 1];
  }

  /** What so many of the dearest cost together, or all of them where there are fewer. */
  priceOf(count: number) {
    if (count >= this.count) return this.sums[this.sums.length - 1];
    let low = 0;
    let high = this.prices.length;
    while (high - low > 1) {
      const middle = (low + high) >> 1;
      if (this.ends[middle] <= count) low = middle;
      else high = middle;
    }
    return plus(this.sums[low], times(this.prices[low], count - this.ends[low]));
  }

  /** How many cost as much as this, or more. */
  countFrom(price: number) {
    const cheaper = this.prices.findIndex((own) => own < price);
    return cheaper < 0 ? this.count : this.ends[cheaper];
  }

  /** The most that is free where of every so many pieces some are: of several sets the cheapest ones. */
  freeInSets(paid: number, all: number) {
    // Between the numbers of sets at which a price ends, each set more is worth the same.
    const often = this.ends.flatMap((end) =>
      [end / all, end / (paid || all)].flatMap((sets) => [Math.floor(sets), Math.ceil(sets)]),
    );
    return Math.max(...often.map((sets) => this.between(sets * paid, sets * all)));
  }

  between(from: number, to: number) {
    return minus(this.priceOf(to), this.priceOf(from));
  }
}

const stepsOf = (act: Rec<'activity'>) => {
  const { isLadder, steps } = readRule(act.actType, act);
  return {
    isLadder,
    steps: steps.map(({ num, value }) => ({ num: Number(num), value: Number(value) })),
  };
};

/** So many pieces for a price, by one step or several: whatever is cheapest. */
export function countPrice(act: Rec<'activity'>, lines: SaleFormLine[]) {
  const pieces = new Pieces(lines);
  const steps = stepsOf(act).steps.filter(({ num }) => num >= 1 && num <= pieces.count);
  if (!steps.length) return 0;
  const best = steps.reduce((a, b) => (b.value * a.num < a.value * b.num ? b : a));
  const sizes = steps.map(({ num }) => num);
  const otherSize = Math.max(0, ...sizes.filter((num) => num !== best.num));

  // So many other steps as the best one has pieces could always be replaced by it. What is left for
  // them is few pieces, however many there are.
  const worthIt = pieces.countFrom(best.value / best.num);
  const often = Math.max(0, Math.floor((worthIt - (best.num - 1) * otherSize) / best.num));
  const first = often * best.num;
  const last = Math.min(pieces.count, worthIt + Math.max(...sizes));

  const off = [minus(pieces.priceOf(first), times(best.value, often))];
  for (let count = 1; first + count <= last; count += 1) {
    off[count] = off[count - 1];
    for (const { num, value } of steps) {
      if (num > count) continue;
      const saved = minus(pieces.between(first + count - num, first + count), value);
      off[count] = Math.max(off[count], plus(off[count - num], saved));
    }
  }
  return off[off.length - 1];
}

/** Of the pieces that count the cheapest are free. Whoever pays for enough may take fewer than he gets. */
export function buyXFreeY(act: Rec<'activity'>, lines: SaleFormLine[]) {
  const pieces = new Pieces(lines);
  const { isLadder, steps } = stepsOf(act);
  if (!isLadder) return pieces.freeInSets(steps[0].num, steps[0].num + steps[0].value);
  return Math.max(0, ...steps.map(({ num, value }) => pieces.between(num, num + value)));
}

/** A piece for less: the second of every two, or for each step one piece of the bill. */
export function nthPiece(act: Rec<'activity'>, lines: SaleFormLine[]) {
  const pieces = new Pieces(lines);
  const { isLadder, steps } = stepsOf(act);
  const offAt = (price: number, tenths: number) =>
    times(price, minus(1, discountFrom('tenths', tenths)));
  if (!isLadder) {
    const [{ num, value }] = steps;
    return offAt(pieces.freeInSets(num - 1, num), value);
  }
  const offs = steps
    .filter(({ num }) => num <= pieces.count)
    .map((highest) => {
      // The lowest rate is for the cheapest piece.
      const rates = steps
        .filter(({ num }) => num <= highest.num)
        .map(({ value }) => value)
        .sort((a, b) => a - b);
      const each = rates.map((rate, index) =>
        offAt(pieces.between(highest.num - index - 1, highest.num - index), rate),
      );
      return plus(0, ...each);
    });
  return Math.max(0, ...offs);
}
