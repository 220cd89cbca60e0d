import type { ShopMoney } from '../core/params';
import { sum } from '../core/records/amounts';
import { GoodsKept, type Pieces, type SoldLine } from './goodsKept';

/** Goods that a bill took back, from the sale that had sold them. */
export interface Returned extends Pieces {
  sale: number;
}

/** What a bill in force did, as far as it matters for the customer's others. */
export interface BillFacts {
  id: number;
  /** What the goods cost that went out with it. */
  price: number;
  /** What was paid and brought back on it; below 0 what was paid out. */
  money: number;
  /** Of what was paid, gift money; below 0 what went back of it. */
  gift: number;
  /** What was let off of debts. */
  letOff: number;
  /** The later bill that settles what this one has left open. */
  settledBy: number;
  /** How its sale stood when what it promises was booked last; nothing where it promises nothing. */
  settledAs: string | null;
  /** Whether its goods came back on their own sale's page. */
  isRefund: boolean;
  returned: readonly Returned[];
  /** Goods that came back though no sale of the customer had them. */
  unknownGoods: number;
  /** What it sold; only where goods came back, or where somebody asks. */
  sold?: readonly SoldLine[];
  /** With them, the money of the shop that sold them. */
  shop?: ShopMoney;
}

/** Of a bill that sold nothing. */
export const NO_GOODS = {
  price: 0,
  gift: 0,
  letOff: 0,
  settledBy: 0,
  settledAs: null,
  isRefund: false,
  returned: [],
  unknownGoods: 0,
} as const;

interface LetOff {
  bill: number;
  num: number;
}

/** What was really paid of some goods, how much of that with gifts, and what is still owed. */
export interface Paid {
  money: number;
  gift: number;
  owed: number;
}

/** What became of a bill: of its goods, of what was to be paid for them, and of its money. */
export interface Standing {
  id: number;
  settledBy: number;
  price: number;
  /** What of the price is in the goods that the customer still has. */
  worth: number;
  /** What he owes for them. */
  owed: number;
  /** What gift money has paid of them. */
  gift: number;
  /** How much of them he got for goods of other sales, 0 for unknown ones. */
  exchanged: ReadonlyMap<number, number>;
  /** What gifts had paid of those. */
  exchangedGift: number;
  /** What he has really paid for goods that he still has: its own, or what he got for them. It gives as much as that brings. */
  paid: Paid;
  /** What came back too dear has ended so much debt for the others: nobody has paid that. */
  endedBeyond: number;
  /** Money that paid nothing yet. */
  credit: number;
  /** What nobody had paid of the goods that came back on this bill. */
  neverPaid: number;
  goods?: GoodsKept;
  /** The bills on which its goods came back, and what had been paid of these. */
  returns: readonly (Paid & { bill: number })[];
  /** The later bills that paid the debt, and with how much money that was no gift. */
  paidBy: ReadonlyMap<number, number>;
  /** What it paid of each of the bills that it settles; below 0 what it used of their credit. */
  settles: ReadonlyMap<number, number>;
  letOff: readonly LetOff[];
}

// Most bills have none of these: thousands of empty ones would take their time.
const NOTHING = [] as const;
const NOBODY: ReadonlyMap<number, number> = new Map();

const withoutRest = (money: number) => Math.max(0, sum([money]));

const allOf = (parts: ReadonlyMap<number, number>) => sum([...parts.values()]);

/** Above 0 what the customer has to his credit, below 0 what he owes. */
const balanceOf = ({ credit, owed }: Standing) => sum([credit, -owed]);

const partsOf = (parts: ReadonlyMap<number, number>, share: number) =>
  new Map(Array.from(parts, ([sale, money]) => [sale, sum([money * share])]));

export const NOTHING_PAID: Paid = { money: 0, gift: 0, owed: 0 };

export const plusPaid = (some: Paid, other: Paid, sign = 1): Paid => ({
  money: sum([some.money, sign * other.money]),
  gift: sum([some.gift, sign * other.gift]),
  owed: sum([some.owed, sign * other.owed]),
});

/**
 * What was paid of a bill's goods, by the sale that gives something for it, the bill's own part last. What he gave goods
 * for is paid first, and keeps the gifts that had paid it.
 */
function paidParts({ id, worth, owed, endedBeyond, gift, exchanged, exchangedGift }: Standing) {
  let open = withoutRest(worth - owed - endedBeyond);
  const before = allOf(exchanged);
  let gifts = Math.min(gift, Math.max(exchangedGift, gift - withoutRest(open - before)));
  const others = Array.from(exchanged, ([sale, price]) => {
    const money = Math.min(open, price);
    const byGifts = Math.min(gifts, money);
    open = sum([open, -money]);
    gifts = sum([gifts, -byGifts]);
    return { sale, money, gift: byGifts, owed: sum([price, -money]) };
  });
  const ownGift = sum([gift, ...others.map((part) => -part.gift)]);
  return [...others, { sale: id, money: open, gift: ownGift, owed: sum([worth, -before, -open]) }];
}

const ownPart = (standing: Standing): Paid => paidParts(standing).at(-1) ?? NOTHING_PAID;

interface Purse {
  money: number;
  gift: number;
}

/**
 * What a customer's bills are to one another, gone through in their order. Goods that come back end the debt for
 * themselves, and the rest of their worth is money. Money pays the debts that its bill settles, then the bill's own
 * goods, then the oldest debts; what is left is credit.
 */
class Standings {
  readonly all = new Map<number, Standing>();
  /** Those with a debt, the oldest first. */
  private debts = new Set<Standing>();
  private readonly settled = new Map<number, number[]>();
  /** Bills that settle newer ones, while these are still to come. */
  private readonly unfinished = new Map<number, { own: Standing; bill: BillFacts; purse: Purse }>();

  constructor(bills: readonly BillFacts[]) {
    for (const { id, settledBy } of bills) {
      if (settledBy) this.settled.set(settledBy, [...(this.settled.get(settledBy) ?? []), id]);
    }
    for (const bill of bills) this.add(bill);
    for (const standing of this.all.values()) {
      for (const { sale, ...part } of paidParts(standing)) {
        const giving = this.all.get(sale);
        if (giving) giving.paid = plusPaid(giving.paid, part);
      }
    }
  }

  private add(bill: BillFacts) {
    const { id, price, sold, shop, settledBy } = bill;
    const own: Standing = {
      id,
      settledBy,
      price,
      worth: price,
      owed: 0,
      gift: 0,
      exchanged: NOBODY,
      exchangedGift: 0,
      paid: NOTHING_PAID,
      endedBeyond: 0,
      credit: 0,
      neverPaid: 0,
      goods: sold && shop && new GoodsKept(sold, price, shop),
      returns: NOTHING,
      paidBy: NOBODY,
      settles: NOBODY,
      letOff: NOTHING,
    };
    this.all.set(id, own);
    const purse: Purse = { money: bill.money, gift: Math.max(0, bill.gift) };
    if (bill.returned.length || bill.unknownGoods > 0) this.exchange(own, bill, purse);
    this.payWith(purse, own, bill);
    let waiting = this.unfinished.get(settledBy);
    while (waiting && !this.isUnfinished(waiting.own.id)) {
      const { own: settling } = waiting;
      this.unfinished.delete(settling.id);
      if (settling.owed) this.debts.add(settling);
      this.payWith(waiting.purse, settling, { ...waiting.bill, price: 0 });
      waiting = this.unfinished.get(settling.settledBy);
    }
  }

  /** Bills that it settles, or that these do, are still to come. */
  private isUnfinished(id: number) {
    return this.settled.get(id)?.some((one) => !this.all.has(one) || this.unfinished.has(one));
  }

  /** Where a bill settles newer ones, what its own goods leave of its money, or lack, waits for the last of these. */
  private payWith(purse: Purse, own: Standing, bill: BillFacts) {
    const { id } = bill;
    const isUnfinished = this.isUnfinished(id);
    const named = this.settledWith(id);
    const before = named.map(balanceOf);
    for (const one of named) {
      purse.money = sum([purse.money, one.credit]);
      one.credit = 0;
    }
    const beyond = isUnfinished ? 0 : this.letOff(bill, named);
    const price = sum([bill.price, own.owed]);
    this.owe(own, -own.owed);
    if (purse.money < 0 && !isUnfinished) {
      this.payOut(-purse.money, own, bill);
      purse.money = 0;
    }
    const money = Math.max(0, purse.money);
    // Gift money pays the goods of its own bill first, then what came back on it.
    const giftForGoods = Math.min(purse.gift, price, money);
    const forNamed = Math.min(sum([money, -giftForGoods]), sum(named.map(({ owed }) => owed)));
    const forGoods = Math.min(price, sum([money, -forNamed]));
    own.gift = sum([own.gift, giftForGoods]);
    const giftLeft = this.pay(named, forNamed, sum([purse.gift, -giftForGoods]), id).gift;
    const left = { money: sum([purse.money, -forNamed, -forGoods]), gift: giftLeft };
    this.owe(own, sum([price, -forGoods]));
    if (isUnfinished) {
      this.debts.delete(own);
      this.unfinished.set(id, { own, bill, purse: left });
    } else {
      // An older bill that settles this one has its money.
      const debts = this.unfinished.has(own.settledBy) ? NOTHING : this.debts;
      const { money: credit } = this.pay(debts, left.money, left.gift, id);
      own.credit = sum([credit, beyond]);
    }
    if (!named.length) return;
    own.settles = new Map([
      ...own.settles,
      ...named.map((one, index): [number, number] => [
        one.id,
        sum([own.settles.get(one.id) ?? 0, balanceOf(one), -before[index]]),
      ]),
    ]);
  }

  private owe(standing: Standing, money: number) {
    if (!money) return;
    standing.owed = sum([standing.owed, money]);
    if (standing.owed > 0) this.debts.add(standing);
    else this.debts.delete(standing);
  }

  /** What is open of the bills that one settles, as far as they have come, and of those that these had settled. */
  private settledWith(id: number, open: Standing[] = []) {
    for (const one of this.settled.get(id) ?? NOTHING) {
      const standing = this.all.get(one);
      if (!standing) continue;
      this.settledWith(one, open);
      if (standing.owed || standing.credit) open.push(standing);
    }
    return open;
  }

  /** Goods come back, and their customer may have others for them. */
  private exchange(
    own: Standing,
    { id, price, gift, isRefund, returned, unknownGoods }: BillFacts,
    purse: Purse,
  ) {
    /** What he can have for them, by the sales that had sold them. */
    const back = new Map([[0, withoutRest(unknownGoods)]]);
    const note = (sale: number, money: number) => back.set(sale, sum([back.get(sale) ?? 0, money]));
    for (const sale of new Set(returned.map((pieces) => pieces.sale))) {
      const pieces = returned.filter((one) => one.sale === sale);
      const money = sum(pieces.map((one) => one.money));
      const from = this.all.get(sale);
      if (!from) {
        note(0, money);
        continue;
      }
      const { worth } = from;
      const before = ownPart(from);
      for (const one of pieces) from.goods?.takeBack(one);
      from.worth = from.goods?.worth ?? 0;
      const ended = Math.min(money, from.owed);
      this.owe(from, -ended);
      const taken = sum([worth, -from.worth]);
      const beyond = withoutRest(ended - taken);
      from.endedBeyond = sum([from.endedBeyond, beyond]);
      own.neverPaid = sum([own.neverPaid, ended]);
      purse.money = sum([purse.money, -ended]);

      // On their own sale's page somebody says how much of it is gift money. Otherwise it pays for other goods.
      const byGifts = from.goods?.partOf(from.gift, worth && taken / worth) ?? 0;
      const giftBack = isRefund ? -gift : Math.min(byGifts, sum([money, -ended]));
      if (!isRefund) {
        purse.gift = sum([purse.gift, giftBack]);
        own.exchangedGift = sum([own.exchangedGift, giftBack]);
      }
      if (from.gift) from.exchangedGift *= 1 - giftBack / from.gift;
      from.gift = Math.min(withoutRest(from.gift - giftBack), withoutRest(from.worth - from.owed));

      // Beyond what they were worth, what he gets for them comes from nowhere.
      const gone = Math.min(money, taken);
      const all = new Map([...from.exchanged, [sale, withoutRest(worth - allOf(from.exchanged))]]);
      for (const [origin, part] of partsOf(all, worth && gone / worth)) note(origin, part);
      note(0, sum([money, -gone]));
      from.exchanged = partsOf(from.exchanged, worth && from.worth / worth);
      from.returns = [...from.returns, { bill: id, ...plusPaid(before, ownPart(from), -1) }];
    }
    const all = allOf(back);
    if (all) own.exchanged = partsOf(back, Math.min(1, price / all));
  }

  /**
   * What is let off makes the newest goods cheaper: those whose debt the bill settles, others that are owed, then the
   * rest. Says what was no debt.
   */
  private letOff({ id, letOff }: BillFacts, named: readonly Standing[]) {
    let rest = letOff;
    if (rest <= 0) return 0;
    const lower = (standing: Standing, num: number, isNoDebt: boolean) => {
      if (num <= 0) return;
      rest = sum([rest, -num]);
      standing.worth = withoutRest(standing.worth - num);
      standing.goods?.letOff(num);
      const exchanged = allOf(standing.exchanged);
      if (exchanged > standing.worth) {
        standing.exchanged = partsOf(standing.exchanged, standing.worth / exchanged);
      }
      standing.letOff = [...standing.letOff, { bill: id, num }];
      if (!isNoDebt) this.owe(standing, -num);
    };
    for (const debt of [...this.debts, ...named].reverse())
      lower(debt, Math.min(rest, debt.owed), false);
    const beyond = rest;
    for (const one of rest > 0 ? [...this.all.values()].reverse() : NOTHING) {
      // Gift money comes back whole.
      lower(one, Math.min(rest, sum([one.worth, -one.gift])), true);
    }
    return beyond;
  }

  /** What is paid out beyond what came in is of his credit, or he owes it again for the goods that he still has. */
  private payOut(money: number, own: Standing, { returned }: BillFacts) {
    let rest = money;
    for (const one of this.all.values()) {
      if (rest <= 0) return;
      const part = Math.min(rest, one.credit);
      one.credit = sum([one.credit, -part]);
      rest = sum([rest, -part]);
    }
    for (const sale of new Set(returned.map((pieces) => pieces.sale))) {
      const from = this.all.get(sale);
      const part = from ? Math.min(rest, withoutRest(from.worth - from.owed - from.gift)) : 0;
      if (from) this.owe(from, part);
      rest = sum([rest, -part]);
    }
    if (rest > 0) this.owe(own, rest);
    this.debts = new Set([...this.debts].sort((a, b) => a.id - b.id));
  }

  private pay(debts: Iterable<Standing>, money: number, gift: number, bill: number) {
    const rest = { money, gift };
    for (const debt of debts) {
      if (rest.money <= 0) break;
      const part = Math.min(rest.money, debt.owed);
      if (part <= 0) continue;
      const ofGift = Math.min(rest.gift, part);
      debt.gift = sum([debt.gift, ofGift]);
      const known = debt.paidBy.get(bill) ?? 0;
      debt.paidBy = new Map([...debt.paidBy, [bill, sum([known, part, -ofGift])]]);
      this.owe(debt, -part);
      rest.money = sum([rest.money, -part]);
      rest.gift = sum([rest.gift, -ofGift]);
    }
    return rest;
  }
}

export const standingsOf = (bills: readonly BillFacts[]): ReadonlyMap<number, Standing> =>
  new Standings(bills).all;

/** The bill that settles this one, or the one that settles that, to the last of them. */
export function settlingOf(standing: Standing, standings: ReadonlyMap<number, Standing>): Standing {
  const settling = standings.get(standing.settledBy);
  return settling ? settlingOf(settling, standings) : standing;
}

/** What is owed on a bill by now, with the debts that it settles. */
export function owedWith({ id, owed }: Standing, standings: ReadonlyMap<number, Standing>): number {
  const settled = [...standings.values()].filter(({ settledBy }) => settledBy === id);
  return sum([owed, ...settled.map((one) => owedWith(one, standings))]);
}

/** What each bill leaves open, above 0 as credit. What another one has settled stands with that one. */
export function openBalances(standings: ReadonlyMap<number, Standing>) {
  const open = new Map<number, number>();
  for (const standing of standings.values()) {
    const balance = balanceOf(standing);
    if (!balance) continue;
    const { id } = settlingOf(standing, standings);
    open.set(id, sum([open.get(id) ?? 0, balance]));
  }
  return open;
}

/**
 * The same as if one of the bills had never been. What others have paid since of the debts that it settles stays paid,
 * and what they have paid of its own is credit.
 */
export function openBalancesWithout(id: number, bills: readonly BillFacts[]) {
  const settles = standingsOf(bills).get(id)?.settles ?? NOBODY;
  // Later money would otherwise go to the debts that this one has paid.
  const others = bills.flatMap((bill) => {
    if (bill.id !== id) return bill;
    const { settledBy } = bill;
    return settles.size ? { ...NO_GOODS, id, settledBy, money: allOf(settles) } : [];
  });
  const standings = new Map(standingsOf(others));
  standings.delete(id);
  for (const standing of standings.values()) {
    standing.credit = sum([standing.credit, -(settles.get(standing.id) ?? 0)]);
  }
  return openBalances(standings);
}
