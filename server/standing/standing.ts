import { sum } from '../core/records/amounts';
import type { Entry, Returned, SalePoints } from './entry';
import { Funds } from './funds';
import { GoodsKept } from './goodsKept';
import type { PointsMove } from './movedPoints';
import { type Part, split, takeOff, withGift } from './parts';

/** What was really paid of some goods, how much of that with gifts, and what is still owed; and what of them earns cash. */
export interface Paid {
  money: number;
  gift: number;
  earning: number;
  owed: number;
}

export const NOTHING_PAID: Paid = { money: 0, gift: 0, earning: 0, owed: 0 };

export const plusPaid = (some: Paid, other: Paid, sign = 1): Paid => ({
  money: sum([some.money, sign * other.money]),
  gift: sum([some.gift, sign * other.gift]),
  earning: sum([some.earning, sign * other.earning]),
  owed: sum([some.owed, sign * other.owed]),
});

// Most bills have none of these: thousands of empty ones would take their time.
const NOTHING = [] as const;
const SHARES = ['earning', 'score', 'usedScore'] as const;
const NOBODY: ReadonlyMap<number, number> = new Map();

/** What became of a bill: of its goods, of what was to be paid for them, and of its money. */
export class Standing {
  readonly id: number;
  readonly settledBy: number;
  readonly price: number;
  readonly goods?: GoodsKept;
  /** What its goods are worth that the customer still has, the oldest purchase first. */
  parts: readonly Part[] = NOTHING;
  worth: number;
  fee: number;
  /** What he owes for them. */
  owed = 0;
  /** What gift money and recharged money have paid of them. */
  gift = 0;
  recharged = 0;
  /** What came back too dear has ended so much debt for the others: nobody has paid that. */
  endedBeyond = 0;
  /** What it has to pay with: what pays nothing yet is credit. */
  funds: Funds;
  /** What pays nothing but its goods; only orders have it. */
  readonly deposit?: Funds;
  /** What it paid out beyond all that was his, and what goods had brought that came back on it. */
  lent = 0;
  /** What nobody had paid of the goods that came back on this bill. */
  neverPaid = 0;
  /** Gift money that had paid them, and pays nothing else: it would be had as money. */
  giftOut = 0;
  /** What was paid of its purchase, in its own goods or in others that came for them; nothing once none is left. */
  paid = NOTHING_PAID;
  /** Whether there are still some of its own, or another size of them. */
  isLeft = false;
  /** The bills on which its goods came back, and what had been paid of these; with the last of them, of the fee too. */
  returns: readonly (Paid & { bill: number; fee: Paid })[] = NOTHING;
  readonly points?: SalePoints;
  /** Which points of this and other purchases came and went with it, and what is left of its own. */
  moves: readonly PointsMove[] = NOTHING;
  score = 0;
  usedScore = 0;
  /** The later bills that paid the debt, and with how much money that was no gift. */
  paidBy = NOBODY;
  /** How much of the debt each later bill ended, by money, by goods that came back, or by letting it off; below 0 what is owed again. */
  endedBy = NOBODY;
  letOff: readonly { bill: number; num: number }[] = NOTHING;

  constructor(entry: Entry) {
    const { id, settledBy = 0, price = 0, fee = 0, sold, shop, points } = entry;
    const { money, paidOut = 0, gift = 0, isRefund, recharge, deposit } = entry;
    this.id = id;
    this.settledBy = settledBy;
    this.price = price;
    this.goods = sold && shop && new GoodsKept(sold, sum([price, -fee]), shop);
    this.worth = price;
    this.fee = fee;
    // What becomes gift money again pays for no other goods.
    const gifts = isRefund ? 0 : gift;
    this.funds = new Funds(recharge ? 0 : sum([money, paidOut]), gifts);
    this.deposit = deposit === undefined ? undefined : new Funds(deposit);
    this.points = points;
  }

  get credit() {
    return this.funds.money;
  }

  /** What was paid of its goods, by purchase: the oldest are paid first. */
  get paidParts() {
    let open = sum([this.owed, this.endedBeyond]);
    return this.parts.toReversed().map(({ sale, worth, gift, earning, isOwn }) => {
      const owed = Math.max(0, Math.min(open, worth - gift));
      open = sum([open, -owed]);
      return { sale, money: sum([worth, -owed]), gift, earning, owed, isOwn };
    });
  }

  get ownPaid(): Paid {
    return this.paidParts.find(({ sale }) => sale === this.id) ?? NOTHING_PAID;
  }

  /** Its goods alone: the fee stays with the shop, but its points go with them. */
  private get withoutFee() {
    return takeOff(this.parts, this.fee).left.map(({ worth, first }, place) => ({
      ...this.parts[place],
      worth,
      first,
    }));
  }

  /** What was paid of its fee, once all its goods came back. */
  get paidFee(): Paid {
    const { fee, goods, worth, gift } = this;
    if (!fee || !goods?.isNothing) return NOTHING_PAID;
    const owed = Math.min(this.owed, worth);
    return { money: sum([worth, -owed]), gift, earning: 0, owed };
  }

  /** Pieces of it come back. Says what they were worth: the latest purchase leaves first. */
  takeBack(pieces: readonly Returned[]): readonly Part[] {
    const { goods, worth } = this;
    if (!goods) return [];
    const had = goods.shares;
    for (const one of pieces) goods.takeBack(one);
    this.worth = sum([goods.worth, this.fee]);
    const { taken, left } = goods.isNothing
      ? { taken: this.withoutFee, left: [] }
      : takeOff(this.parts, sum([worth, -this.worth]));
    this.parts = left;
    const ownIn = (parts: readonly Part[]) => parts.find(({ sale }) => sale === this.id);
    const own = ownIn(left);
    // What cost no money, beside a fee, takes its points along all the same.
    if (own && !ownIn(taken)) taken.push(split(own, 0)[0]);
    const back = ownIn(taken);
    if (!own || !back) return taken;
    // It is known which of its goods earn cash and points, and which of them came back; the points that paid lie in each piece.
    for (const name of SHARES) {
      // Goods that others came back for have brought the points of these.
      if (name === 'score' && own !== left[0]) continue;
      const whole = sum([own[name], back[name]]);
      own[name] = had[name] && sum([(whole * goods.shares[name]) / had[name]]);
      back[name] = sum([whole, -own[name]]);
    }
    return taken;
  }

  /** A later bill makes its goods so much cheaper. They brought their points on their own day. */
  lower(num: number, bill: number) {
    this.worth = Math.max(0, sum([this.worth, -num]));
    this.goods?.letOff(num);
    this.fee = Math.min(this.fee, this.worth);
    const parts = takeOff(this.parts, num).left.map((part, place) => {
      const { score, usedScore } = this.parts[place];
      return { ...part, score, usedScore };
    });
    this.parts = withGift(parts, this.gift);
    this.letOff = [...this.letOff, { bill, num }];
  }

  /** Gifts and recharged money have paid no more of its goods than was paid at all. */
  limitPaid() {
    const paid = Math.max(0, sum([this.worth, -this.owed]));
    this.gift = Math.min(this.gift, paid);
    this.recharged = Math.min(this.recharged, sum([paid, -this.gift]));
  }
}
