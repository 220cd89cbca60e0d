import { sum } from '../core/records/amounts';
import type { Entry } from './entry';
import { Funds } from './funds';
import type { Standing } from './standing';

/** Whether recharged money is a purse of its own, between which and debts only what somebody types is moved. */
const isApart = ({ stored }: Entry) => stored !== undefined;

/**
 * What a customer owes, and what he has at the shop. Money pays its bill's own goods, then the debts that the bill settles,
 * then the oldest; what is left is credit, and pays what is bought next.
 */
export class Money {
  /** What of his recharges he hasn't had back; beside them other money that he has put into that purse. */
  readonly recharges = new Map<number, number>();
  /** The same as it came in, but for the debts that it has paid. */
  readonly paidIn = new Map<number, number>();
  /** Recharged money that pays nothing yet. */
  recharged = 0;
  /** Those with a debt, and those with credit, the oldest first. */
  private debts = new Set<Standing>();
  private readonly credits = new Set<Standing>();
  private readonly settled = new Map<number, Standing[]>();

  constructor(private readonly bills: ReadonlyMap<number, Standing>) {}

  get credit() {
    return sum([...this.credits].map(({ credit }) => credit));
  }

  /** What a bill lets off comes first, then it pays. For what is left open its customer's other money is there. */
  addBill(own: Standing, entry: Entry) {
    const { id, settledBy, funds } = own;
    if (settledBy) this.settled.set(settledBy, [...(this.settled.get(settledBy) ?? []), own]);
    const named = this.settledWith(id);
    const beyond = this.letOff(entry, named);
    this.moveStored(own, entry);
    const lacking = this.payOutOf(funds, entry.paidOut ?? 0);
    this.owe(own, own.price, id);
    for (const debts of [[own], named, this.debts]) this.pay(debts, funds, id);
    this.keep(own, beyond, entry);
    if (lacking) this.payOut(lacking, own, entry);
    if (own.owed) this.payFromPurse(own, entry, named);
    this.payWithCredit(named, named, id);
  }

  /** A recharge pays debts first, and one that pays out takes from all that he has. */
  addRecharge(own: Standing, entry: Entry) {
    const { id, money, recharge, paidDebt = money } = entry;
    const isGift = recharge === 'gift';
    if (money < 0 && !isApart(entry) && !isGift) {
      this.payOut(-money, own, entry);
      return;
    }
    const paying = Math.max(0, Math.min(money, paidDebt));
    const funds = new Funds(paying);
    this.pay(this.debts, funds, id);
    const left = sum([money, funds.money, -paying]);
    if (left < 0) this.endRecharges(-left);
    else if (money > 0) {
      this.recharges.set(id, left);
      this.paidIn.set(id, left);
    }
    // Of gift money only what had paid a debt that has ended since is his own.
    this.recharged = sum([this.recharged, isGift ? funds.money : left]);
    if (isApart(entry) || this.recharged <= 0) return;
    // What else is owed by now it pays like goods that are bought later.
    const purse = new Funds(this.recharged, 0, this.recharged);
    this.pay(this.debts, purse, id);
    this.recharged = purse.money;
  }

  /**
   * Goods come back: what is owed for them ends. What had paid them is at hand on the bill that takes them, gifts first, and
   * what was recharged last.
   */
  bringBack(own: Standing, from: Standing, back: Record<'money' | 'worth' | 'gift', number>) {
    const { money, worth, gift } = back;
    const { funds } = own;
    const ownMoney = sum([from.worth, worth, -from.owed, -from.gift, -from.recharged]);
    const ended = Math.min(money, from.owed);
    this.owe(from, -ended, own.id);
    from.endedBeyond = sum([from.endedBeyond, Math.max(0, ended - worth)]);
    own.neverPaid = sum([own.neverPaid, ended]);
    const recharged = Math.min(
      from.recharged,
      Math.max(0, sum([money, -ended, -gift, -Math.max(0, ownMoney)])),
    );
    from.gift = Math.max(0, sum([from.gift, -gift]));
    from.recharged = sum([from.recharged, -recharged]);
    from.limitPaid();
    funds.money = sum([funds.money, -ended]);
    funds.recharged = sum([funds.recharged, recharged]);
  }

  private owe(standing: Standing, money: number, bill: number) {
    if (!money) return;
    standing.owed = sum([standing.owed, money]);
    if (bill !== standing.id) {
      const known = standing.endedBy.get(bill) ?? 0;
      standing.endedBy = new Map([...standing.endedBy, [bill, sum([known, -money])]]);
    }
    if (standing.owed > 0) this.debts.add(standing);
    else this.debts.delete(standing);
  }

  /** What is open of the bills that one settles, and of those that these had settled. */
  private settledWith(id: number, open: Standing[] = []) {
    for (const one of this.settled.get(id) ?? []) {
      this.settledWith(one.id, open);
      if (one.owed || one.credit) open.push(one);
    }
    return open;
  }

  private pay(debts: Iterable<Standing>, funds: Funds, bill: number) {
    for (const debt of debts) {
      if (funds.money <= 0) return;
      if (debt.owed <= 0) continue;
      const { money, gift, recharged } = funds.take(debt.owed);
      debt.gift = sum([debt.gift, gift]);
      debt.recharged = sum([debt.recharged, recharged]);
      if (debt.id !== bill) {
        const known = debt.paidBy.get(bill) ?? 0;
        debt.paidBy = new Map([...debt.paidBy, [bill, sum([known, money, -gift])]]);
      }
      this.owe(debt, -money, bill);
    }
  }

  private payWithCredit(credits: Iterable<Standing>, debts: readonly Standing[], bill: number) {
    for (const one of credits) {
      if (one.id !== bill) this.pay(debts, one.funds, bill);
      if (!one.credit) this.credits.delete(one);
    }
  }

  /** What pays nothing yet is credit, or was recharged and is so again. */
  private keep(own: Standing, beyond: number, entry: Entry) {
    const { money, gift } = own.funds;
    own.giftOut = gift;
    const recharged = Math.min(money, own.funds.recharged);
    const again = isApart(entry) ? 0 : recharged;
    this.recharged = sum([this.recharged, again]);
    own.funds = new Funds(sum([money, beyond, -again]), 0, sum([recharged, -again]));
    if (own.credit) this.credits.add(own);
  }

  /** What is left open takes the order's deposit, his credit and his recharged money, and is a debt only beyond these. */
  private payFromPurse(own: Standing, entry: Entry, named: readonly Standing[]) {
    const { orderId = 0, mostRecharged = own.owed } = entry;
    const { deposit } = this.bills.get(orderId) ?? {};
    if (deposit) this.pay([own], deposit, own.id);
    // Where debts are written off by hand, credit waits until somebody names it, which nobody can do with an order.
    const others = [...this.credits].filter((one) => !isApart(entry) || one.deposit);
    this.payWithCredit([...named, ...others], [own], own.id);
    if (isApart(entry)) return;
    const money = Math.min(own.owed, this.recharged, mostRecharged);
    this.recharged = sum([this.recharged, -money]);
    own.recharged = sum([own.recharged, money]);
    this.owe(own, -money, own.id);
  }

  /** What is paid out on a bill is its own money first. Says what is paid out beyond that. */
  private payOutOf(funds: Funds, paidOut: number) {
    const part = Math.max(0, Math.min(funds.money, paidOut));
    const recharged = part && Math.max(0, sum([part, funds.gift, funds.recharged, -funds.money]));
    this.endRecharges(recharged);
    funds.recharged = sum([funds.recharged, -recharged]);
    const left = sum([funds.money, -paidOut]);
    funds.money = Math.max(0, left);
    return Math.max(0, -left);
  }

  /** What is paid out is his credit, then recharged money; beyond that he owes it again for his goods, the latest first. */
  private payOut(money: number, own: Standing, entry: Entry) {
    let rest = money;
    for (const one of this.credits) {
      const used = one.funds.take(rest);
      if (!one.credit) this.credits.delete(one);
      this.endRecharges(used.recharged);
      rest = sum([rest, -used.money]);
      if (!rest) return;
    }
    const recharged = isApart(entry) ? 0 : Math.min(rest, this.recharged);
    this.recharged = sum([this.recharged, -recharged]);
    this.endRecharges(recharged);
    rest = sum([rest, -recharged]);
    for (const one of rest ? [...this.bills.values()].reverse() : []) {
      const part = Math.min(rest, Math.max(0, sum([one.worth, -one.owed, -one.gift])));
      if (!part) continue;
      this.owe(one, part, own.id);
      one.limitPaid();
      rest = sum([rest, -part]);
      if (!entry.returned?.some(({ sale }) => sale === one.id)) own.lent = sum([own.lent, part]);
    }
    own.lent = sum([own.lent, rest]);
    this.owe(own, rest, own.id);
    this.debts = new Set([...this.debts].sort((a, b) => a.id - b.id));
  }

  /** Money that was recharged last leaves first. */
  private endRecharges(money: number) {
    let rest = money;
    for (const [id, left] of rest > 0 ? [...this.recharges].reverse() : []) {
      const part = Math.min(rest, left);
      this.recharges.set(id, sum([left, -part]));
      rest = sum([rest, -part]);
    }
  }

  /** What somebody has typed moves between the two purses. */
  private moveStored({ id, funds }: Standing, { stored = 0 }: Entry) {
    if (!stored) return;
    this.recharged = sum([this.recharged, -stored]);
    // What was recharged goes back there, and other money beside it.
    const moved = Math.max(stored, -funds.recharged);
    funds.recharged = sum([funds.recharged, moved]);
    if (moved > stored) this.recharges.set(id, sum([moved, -stored]));
  }

  /**
   * What is let off makes goods cheaper: those whose debt the bill settles, others that are owed, then the newest of the
   * rest. The largest purchase comes first, so that a month's discount doesn't make a small one free, and a debt without
   * goods last: reports wouldn't see the discount. Says what of it was paid before: that is credit. Of debts that are gone
   * with their sale it is nobody's.
   */
  private letOff({ id, letOff = 0, paidDebt = 0 }: Entry, named: readonly Standing[]) {
    if (letOff <= 0) return 0;
    let rest = letOff;
    const lower = (one: Standing, most: number) => {
      const num = Math.max(0, Math.min(rest, most));
      if (num) one.lower(num, id);
      rest = sum([rest, -num]);
      return num;
    };
    const ofGoods = ({ owed, worth }: Standing) => Math.min(owed, worth);
    const bySize = (debts: Iterable<Standing>) =>
      [...debts].sort((a, b) => ofGoods(b) - ofGoods(a) || b.id - a.id);
    for (const debt of [...bySize(named), ...bySize(this.debts)]) {
      this.owe(debt, -lower(debt, debt.owed), id);
    }
    const paid = Math.min(rest, sum([letOff, -paidDebt]));
    rest = paid;
    // Gift money comes back whole.
    for (const one of rest > 0 ? [...this.bills.values()].reverse() : []) {
      lower(one, sum([one.worth, -one.gift]));
    }
    return sum([paid, -rest]);
  }
}
