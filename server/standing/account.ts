import { moneyOf, sum } from '../core/records/amounts';
import { groupedBy } from '../core/records/groupedBy';
import type { Entry, Returned } from './entry';
import { Money } from './money';
import { bringPoints, movePoints } from './movedPoints';
import { partsOf, takeOff, together, unknownParts, withGift, worthOf } from './parts';
import { plusPaid, Standing } from './standing';

/** What a customer has and owes, gone through in the order in which it became his. */
class Account {
  readonly bills = new Map<number, Standing>();
  readonly money = new Money(this.bills);

  constructor(entries: readonly Entry[]) {
    for (const entry of entries) this.add(entry);
    // A purchase is also in the goods that came for its own.
    for (const standing of this.bills.values()) {
      for (const { sale, isOwn, ...part } of standing.paidParts) {
        const giving = this.bills.get(sale);
        if (!giving) continue;
        giving.paid = plusPaid(giving.paid, part);
        giving.isLeft ||= isOwn;
      }
    }
    // A fee outlasts its goods, and counts as long as others are there for these.
    for (const own of this.bills.values()) {
      const { fee, goods, isLeft, paid, returns } = own;
      const hasOthers = isLeft || paid.money > 0 || paid.owed > 0;
      if (!fee || !goods?.isNothing || !hasOthers) continue;
      own.paid = plusPaid(paid, own.paidFee);
      own.returns = returns.map((one) => ({ ...one, ...plusPaid(one, one.fee, -1) }));
    }
  }

  private add(entry: Entry) {
    const own = new Standing(entry);
    this.bills.set(own.id, own);
    if (entry.recharge) {
      this.money.addRecharge(own, entry);
      return;
    }
    own.parts = partsOf(own, this.takeBack(own, entry));
    own.funds.gift = Math.max(0, own.funds.gift);
    bringPoints(own, this.bills);
    this.money.addBill(own, entry);
    own.parts = withGift(own.parts, own.gift);
  }

  /** Goods come back, and their customer may have others for them: what he can have, by purchase. */
  private takeBack(own: Standing, entry: Entry) {
    const { returned = [], unknownGoods = 0 } = entry;
    if (!returned.length && !unknownGoods) return [];
    const parts = [...groupedBy(returned, ({ sale }) => sale)].flatMap(([sale, pieces]) => {
      const from = this.bills.get(sale);
      return from ? this.takeFrom(from, pieces, own, entry) : unknownParts(moneyOf(pieces));
    });
    return together([...unknownParts(unknownGoods), ...parts]);
  }

  /** Goods of one sale come back, with their points and what had paid them. Says what other goods may have of it. */
  private takeFrom(from: Standing, pieces: readonly Returned[], own: Standing, entry: Entry) {
    const { isRefund, gift = 0 } = entry;
    const { worth: had, ownPaid: before } = from;
    const taken = from.takeBack(pieces);
    const [money, worth] = [moneyOf(pieces), sum([had, -from.worth])];
    // On their own sale's page somebody says how much of it is gift money. Otherwise it pays for other goods.
    const gifts = from.goods?.inCoins(sum(taken.map((part) => part.gift))) ?? 0;
    // What became gift money again stays so, whatever is owed by now.
    const most = Math.max(sum([money, -from.owed]), -own.funds.gift, 0);
    const back = isRefund ? -gift : Math.min(gifts, most);
    this.money.bringBack(own, from, { money, worth, gift: back });
    if (!isRefund) own.funds.gift = sum([own.funds.gift, back]);
    from.parts = withGift(from.parts, from.gift);
    const { returns, ownPaid, paidFee: fee } = from;
    from.returns = [...returns, { bill: own.id, ...plusPaid(before, ownPaid, -1), fee }];
    movePoints(own, taken, -1, this.bills);
    // Worn goods bring less, and what they bring beyond their worth comes from nowhere.
    const worn = Math.max(0, sum([worthOf(taken), -money]));
    const { left } = takeOff(taken, worn);
    // What points, coupons and vouchers had paid of these makes only another size cheaper.
    const isSwapped = pieces.some((one) => one.isSwapped);
    const parts = isSwapped ? left : left.map((one) => ({ ...one, usedScore: 0, isOwn: false }));
    return [...parts, ...unknownParts(sum([money, -worth]))];
  }
}

const accounts = new WeakMap<readonly Entry[], Account>();

export function accountOf(entries: readonly Entry[]) {
  const account = accounts.get(entries) ?? new Account(entries);
  accounts.set(entries, account);
  return account;
}

/** The bill that settles this one, or the one that settles that, to the last of them. */
export function settlingOf(standing: Standing, bills: ReadonlyMap<number, Standing>): Standing {
  const settling = bills.get(standing.settledBy);
  return settling ? settlingOf(settling, bills) : standing;
}

/** What is owed on a bill by now, with the debts that it settles. */
export function owedWith({ id, owed }: Standing, bills: ReadonlyMap<number, Standing>): number {
  const settled = [...bills.values()].filter(({ settledBy }) => settledBy === id);
  return sum([owed, ...settled.map((one) => owedWith(one, bills))]);
}

/** What later bills have ended of what one had left open, with the debts that it settles; below 0 what is owed again. */
export function endedSince(standing: Standing, bills: ReadonlyMap<number, Standing>) {
  const ended = new Map<number, number>();
  const add = (one: Standing) => {
    for (const [bill, money] of one.endedBy) {
      if (bill > standing.id) ended.set(bill, sum([ended.get(bill) ?? 0, money]));
    }
    for (const other of bills.values()) if (other.settledBy === one.id) add(other);
  };
  add(standing);
  return ended;
}

/** What each bill leaves open, above 0 as credit. What another one has settled stands with that one. */
export function openBalances({ bills }: Pick<Account, 'bills'>) {
  const open = new Map<number, number>();
  for (const standing of bills.values()) {
    const balance = sum([standing.credit, -standing.owed]);
    if (!balance) continue;
    const { id } = settlingOf(standing, bills);
    open.set(id, sum([open.get(id) ?? 0, balance]));
  }
  return open;
}
