import { minus, round } from '../../src/core/numbers/DecimalMath';
import type { ShopMoney } from '../core/params';
import { sum } from '../core/records/amounts';
import { type ScoreTerms, scoreFor } from '../points/scoreTerms';
import { GoodsKept, type Pieces, type Shares, type SoldLine } from './goodsKept';

/** Goods that a bill took back, from the sale that had sold them. */
export interface Returned extends Pieces {
  sale: number;
}

/** The points that a sale has moved so far, and by what it brings them. */
export interface SalePoints {
  score: number;
  usedScore: number;
  /** Older ones say only what it came to. */
  terms?: ScoreTerms;
  /** Of goods that came back on their sale's page, which somebody has chosen to move. */
  takes?: { score: boolean; usedScore: boolean };
  /** The later record with which they ended, whatever becomes of the goods. */
  endedBy?: number;
}

/** What a record in force did for its customer: only what was typed, or has held since its day. */
export interface Entry {
  id: number;
  /** What the goods cost that went out with it. */
  price: number;
  /** Of that, a fee, such as for a delivery: it doesn't come back with the goods. */
  fee?: number;
  /** What was paid and brought back on it, less what was paid out. */
  money: number;
  paidOut?: number;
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
  /** Only where some customer's goods came back, or others for them. */
  points?: SalePoints;
  /** A recharge; one that is all gift money pays nothing out. */
  recharge?: 'money' | 'gift';
  /** What it paid of debts, where it doesn't pay all of them; of a payment, how much of them it let off. */
  paidDebt?: number;
  /** Where recharged money is a purse of its own, what this bill took from it; below 0 what it put there. */
  stored?: number;
  /** How much of recharged money may pay its goods, where it is one purse with credit and debts. */
  mostRecharged?: number;
  /** Of an order's deposit, what pays nothing but its goods. */
  deposit?: number;
  /** The order whose goods it brings. */
  orderId?: number;
}

/** No record has it yet. */
export const NEXT = Number.MAX_SAFE_INTEGER;

/** Of a record that sold nothing. */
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

/** What goods are worth to their customer, by the purchase that promised him something for them. */
interface Part {
  /** 0 where that is unknown. */
  sale: number;
  worth: number;
  /** What the goods had cost that came back for these: up to that, dearer ones are the same purchase. */
  first: number;
  gift: number;
  /** Its purchase's price, as if all of that lay in the goods that earn cash. */
  earning: number;
  /** The points that these goods brought, and those that paid them. */
  score: number;
  usedScore: number;
}

/** What belongs to some worth goes with its share. */
const SHARED = ['first', 'gift', 'earning', 'score', 'usedScore'] as const;

const NO_SHARES = { first: 0, gift: 0, earning: 0, score: 0, usedScore: 0 };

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

interface PointsMove {
  sale: number;
  score: number;
  usedScore: number;
  /** The same with those that had ended, and with which record they did. */
  gone: number;
  goneWith: number;
}

/** What became of a bill: of its goods, of what was to be paid for them, and of its money. */
export interface Standing {
  id: number;
  settledBy: number;
  price: number;
  /** What its goods are worth that the customer still has, the oldest purchase first. */
  parts: readonly Part[];
  worth: number;
  fee: number;
  /** What he owes for them. */
  owed: number;
  /** What gift money and recharged money have paid of them. */
  gift: number;
  recharged: number;
  /** What came back too dear has ended so much debt for the others: nobody has paid that. */
  endedBeyond: number;
  /** Money that paid nothing yet, and how much of it was once recharged. */
  credit: number;
  creditRecharged: number;
  deposit: number;
  /** What it paid out beyond all that was his, and what goods had brought that came back on it. */
  lent: number;
  /** What nobody had paid of the goods that came back on this bill. */
  neverPaid: number;
  goods?: GoodsKept;
  /** What was paid of its purchase, in its own goods or in others that came for them; nothing once none is left. */
  paid: Paid;
  isLeft: boolean;
  /** The bills on which its goods came back, and what had been paid of these. */
  returns: readonly (Paid & { bill: number })[];
  /** Which points of this and other purchases came and went with it, and what is left of its own. */
  moves: readonly PointsMove[];
  score: number;
  usedScore: number;
  isWhole: boolean;
  points?: SalePoints;
  /** The later bills that paid the debt, and with how much money that was no gift. */
  paidBy: ReadonlyMap<number, number>;
  letOff: readonly { bill: number; num: number }[];
}

// Most bills have none of these: thousands of empty ones would take their time.
const NOTHING = [] as const;
const NOBODY: ReadonlyMap<number, number> = new Map();

const withoutRest = (money: number) => Math.max(0, sum([money]));

const worthOf = (parts: readonly Part[]) => sum(parts.map(({ worth }) => worth));

/** Above 0 what the customer has to his credit, below 0 what he owes. */
const balanceOf = ({ credit, owed }: Standing) => sum([credit, -owed]);

/** The points that a bill moves, as it shows them: those that its goods bring, less those of others that came back. */
export function pointsOn({ id, moves, points }: Standing) {
  const score = sum(moves.map((move) => move.score));
  const used = sum(moves.map((move) => (move.sale === id ? 0 : move.usedScore)));
  const { takes, usedScore = 0 } = points ?? {};
  return takes
    ? { score: takes.score ? score : 0, usedScore: takes.usedScore ? used : 0 }
    : { score: sum([score, -used]), usedScore };
}

/** What was paid of a bill's goods, by purchase: the oldest are paid first. */
function paidParts({ parts, owed, endedBeyond }: Standing) {
  let open = sum([owed, endedBeyond]);
  return [...parts].reverse().map(({ sale, worth, gift, earning }) => {
    const unpaid = Math.max(0, Math.min(open, worth - gift));
    open = sum([open, -unpaid]);
    const money = sum([worth, -unpaid]);
    return { sale, money, gift, earning, owed: unpaid };
  });
}

const ownPaid = (standing: Standing): Paid =>
  paidParts(standing).find(({ sale }) => sale === standing.id) ?? NOTHING_PAID;

/** A share of the worth of some goods, and what is left without it. */
function split(part: Part, worth: number): [taken: Part, left: Part] {
  const share = part.worth ? worth / part.worth : 0;
  const taken = { ...part, worth };
  const left = { ...part, worth: sum([part.worth, -worth]) };
  for (const name of SHARED) {
    taken[name] = sum([part[name] * share]);
    left[name] = sum([part[name], -taken[name]]);
  }
  return [taken, left];
}

/** Takes so much worth off some goods, the latest purchase first. */
function takeOff(parts: readonly Part[], worth: number) {
  let rest = worth;
  const [taken, left]: [Part[], Part[]] = [[], []];
  for (const part of [...parts].reverse()) {
    const [some, others] = split(part, Math.min(rest, part.worth));
    rest = sum([rest, -some.worth]);
    if (some.worth || !part.worth) taken.unshift(some);
    left.unshift(others);
  }
  return { taken, left };
}

/** What belongs to one purchase is one part, the oldest first. */
function together(parts: readonly Part[]) {
  const bySale = new Map<number, Part>();
  for (const part of parts) {
    const all = { ...part };
    for (const name of ['worth', ...SHARED] as const) {
      all[name] = sum([part[name], bySale.get(part.sale)?.[name] ?? 0]);
    }
    bySale.set(part.sale, all);
  }
  return [...bySale.values()].sort((a, b) => a.sale - b.sale);
}

/** Gift money has paid so much of some goods: what their purchases don't know of yet, it paid of the latest. */
function withGift(parts: readonly Part[], gift: number): Part[] {
  let more = sum([gift, ...parts.map((part) => -part.gift)]);
  return parts
    .toReversed()
    .map((part) => {
      const own = Math.min(part.worth, Math.max(0, part.gift + more));
      more = sum([more, part.gift, -own]);
      return { ...part, gift: own };
    })
    .reverse();
}

/** Money that is at hand on a bill. Some of it are gifts, or was once recharged. */
interface Purse {
  money: number;
  gift: number;
  recharged: number;
}

/**
 * What a customer has and owes, gone through in the order in which it became his. Goods that come back end the debt for
 * themselves, and the rest of their worth is money. Money pays the bill's own goods, then the debts that the bill settles,
 * then the oldest; what is left is credit, and pays what is bought next.
 */
class Account {
  readonly bills = new Map<number, Standing>();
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

  constructor(entries: readonly Entry[]) {
    for (const entry of entries) this.add(entry);
    for (const standing of this.bills.values()) {
      for (const { sale, ...part } of paidParts(standing)) {
        const giving = this.bills.get(sale);
        if (!giving) continue;
        giving.paid = plusPaid(giving.paid, part);
        giving.isLeft = true;
      }
    }
  }

  get credit() {
    return sum([...this.credits].map(({ credit }) => credit));
  }

  private add(entry: Entry) {
    const { id, price, fee = 0, sold, shop, settledBy } = entry;
    const own: Standing = {
      id,
      settledBy,
      price,
      parts: NOTHING,
      worth: price,
      fee,
      owed: 0,
      gift: 0,
      recharged: 0,
      endedBeyond: 0,
      credit: 0,
      creditRecharged: 0,
      deposit: entry.deposit ?? 0,
      lent: 0,
      neverPaid: 0,
      goods: sold && shop && new GoodsKept(sold, sum([price, -fee]), shop),
      paid: NOTHING_PAID,
      isLeft: false,
      returns: NOTHING,
      moves: NOTHING,
      score: 0,
      usedScore: 0,
      isWhole: false,
      points: entry.points,
      paidBy: NOBODY,
      letOff: NOTHING,
    };
    this.bills.set(id, own);
    if (settledBy) this.settled.set(settledBy, [...(this.settled.get(settledBy) ?? []), own]);
    if (entry.recharge) return this.addRecharge(own, entry);
    const purse = { money: entry.money, gift: Math.max(0, entry.gift), recharged: 0 };
    own.parts = this.partsOf(own, this.takeBack(own, entry, purse));
    if (own.points) this.bringPoints(own, own.points);
    const named = this.settledWith(id);
    const beyond = this.letOff(entry, named);
    this.moveStored(own, entry, purse);
    const lacking = this.payOutOf(purse, entry.paidOut ?? 0);
    this.owe(own, price);
    for (const debts of [[own], named, this.debts]) this.pay(debts, purse, id);
    own.parts = withGift(own.parts, own.gift);
    this.keep(own, purse, entry.stored !== undefined);
    own.credit = sum([own.credit, beyond]);
    this.noteCredit(own);
    if (lacking) this.payOut(lacking, own, entry);
    if (own.owed) this.payFromPurse(own, entry, named);
    for (const one of named) {
      const owed = sum(named.map((debt) => debt.owed));
      if (owed && one.credit) this.pay(named, { ...this.spendCredit(one, owed), gift: 0 }, id);
    }
    return undefined;
  }

  // --- Goods -----------------------------------------------------------------------------------

  /** Goods come back, and their customer may have others for them: what he can have, by purchase. */
  private takeBack(
    own: Standing,
    { id, gift, isRefund, returned, unknownGoods }: Entry,
    purse: Purse,
  ) {
    const unknownParts = (worth: number): Part[] =>
      worth > 0 ? [{ sale: 0, worth, ...NO_SHARES, first: worth }] : [];
    const parts = unknownParts(sum([unknownGoods]));
    for (const sale of new Set(returned.map((pieces) => pieces.sale))) {
      const pieces = returned.filter((one) => one.sale === sale);
      const money = sum(pieces.map((one) => one.money));
      const from = this.bills.get(sale);
      if (!from) {
        parts.push(...unknownParts(money));
        continue;
      }
      const { worth, goods } = from;
      const before = ownPaid(from);
      const ownMoney = sum([worth, -from.owed, -from.gift, -from.recharged]);
      const had = goods?.shares;
      for (const one of pieces) goods?.takeBack(one);
      from.worth = sum([goods?.worth ?? 0, from.fee]);
      const taken = sum([worth, -from.worth]);
      const gone = goods?.isNothing
        ? { taken: from.parts, left: NOTHING }
        : takeOff(from.parts, taken);
      const ended = Math.min(money, from.owed);
      this.owe(from, -ended);
      from.endedBeyond = sum([from.endedBeyond, withoutRest(ended - taken)]);
      own.neverPaid = sum([own.neverPaid, ended]);

      // On their own sale's page somebody says how much of it is gift money. Otherwise it pays for other goods.
      const byGifts = goods?.partOf(sum(gone.taken.map((part) => part.gift)), 1) ?? 0;
      const giftBack = isRefund ? -gift : Math.min(byGifts, sum([money, -ended]));
      const paid = withoutRest(from.worth - from.owed);
      from.gift = Math.min(withoutRest(from.gift - giftBack), paid);
      const rechargedBack = Math.min(
        from.recharged,
        withoutRest(money - ended - giftBack - Math.max(0, ownMoney)),
      );
      from.recharged = Math.min(
        sum([from.recharged, -rechargedBack]),
        withoutRest(paid - from.gift),
      );
      purse.money = sum([purse.money, -ended]);
      purse.recharged = sum([purse.recharged, rechargedBack]);
      if (!isRefund) purse.gift = sum([purse.gift, giftBack]);

      from.parts = withGift(gone.left, from.gift);
      if (goods && had) this.noteShares(from, had, goods.shares, gone.taken);
      this.movePoints(own, gone.taken, -1);
      from.returns = [...from.returns, { bill: id, ...plusPaid(before, ownPaid(from), -1) }];
      // Worn goods bring less, and what they bring beyond their worth comes from nowhere.
      parts.push(
        ...takeOff(gone.taken, withoutRest(worthOf(gone.taken) - money)).left,
        ...unknownParts(sum([money, -taken])),
      );
    }
    return together(parts);
  }

  /** Of a sale's own goods it is known which earn cash and points, and which of these came back. */
  private noteShares(from: Standing, had: Shares, has: Shares, [back]: readonly Part[]) {
    const [own] = from.parts;
    if (!own || !back || own.sale !== from.id) return;
    for (const name of ['earning', 'score', 'usedScore'] as const) {
      const whole = sum([own[name], back[name]]);
      own[name] = had[name] && sum([(whole * has[name]) / had[name]]);
      back[name] = sum([whole, -own[name]]);
    }
  }

  /** What new goods are worth is of the purchases that came back for them, and beyond what these had cost, of their own. */
  private partsOf({ id, price, goods }: Standing, back: readonly Part[]): readonly Part[] {
    let rest = price;
    const parts = (price || goods?.isNothing === false ? back : NOTHING).map((part) => {
      const [used] = split(part, Math.min(rest, part.worth));
      rest = sum([rest, -used.worth]);
      return { ...used, first: part.first };
    });
    for (const part of parts) {
      const worth = sum([part.worth, Math.min(rest, withoutRest(part.first - part.worth))]);
      rest = sum([rest, part.worth, -worth]);
      const growth = part.worth && worth / part.worth;
      part.earning = growth ? part.earning * growth : worth;
      part.score *= growth;
      part.worth = worth;
    }
    return [...parts, { ...NO_SHARES, sale: id, worth: rest, first: rest, earning: rest }];
  }

  // --- Points ----------------------------------------------------------------------------------

  /** Goods that others came back for have the points of these, and by their own terms those for what is dearer. */
  private bringPoints(own: Standing, { score, usedScore, terms }: SalePoints) {
    this.movePoints(own, own.parts, 1);
    const part = own.parts.at(-1) as Part;
    part.usedScore = Math.max(0, usedScore);
    const scored = (price: number) =>
      terms ? scoreFor(price, terms) : score - pointsOn(own).score;
    own.isWhole = Number.isInteger(scored(own.price));
    part.score = own.isWhole ? Math.round(scored(part.worth)) : scored(part.worth);
    this.movePoints(own, [part], 1);
  }

  /** Points go with the goods that brought them, and those that paid come back with theirs, in whole ones if they were such. */
  private movePoints(own: Standing, parts: readonly Part[], sign: 1 | -1) {
    for (const part of parts) {
      const from = this.bills.get(part.sale);
      if (!from || !(part.score || part.usedScore)) continue;
      const moved = (name: 'score' | 'usedScore') => {
        const isWhole = name === 'score' ? from.isWhole : Number.isInteger(from.points?.usedScore);
        const decimals = isWhole ? 0 : 2;
        const before = from[name];
        from[name] = sum([before, sign * part[name]]);
        return minus(round(from[name], decimals), round(before, decimals));
      };
      const [score, usedScore] = [moved('score'), moved('usedScore')];
      // Points that have ended aren't taken once more.
      const goneWith = Math.min(from.points?.endedBy ?? own.id, own.id);
      const move = { sale: from.id, score: goneWith < own.id ? 0 : score, usedScore };
      own.moves = [...own.moves, { ...move, gone: score, goneWith }];
    }
  }

  // --- Money -----------------------------------------------------------------------------------

  private owe(standing: Standing, money: number) {
    if (!money) return;
    standing.owed = sum([standing.owed, money]);
    if (standing.owed > 0) this.debts.add(standing);
    else this.debts.delete(standing);
  }

  private noteCredit(standing: Standing) {
    if (standing.credit > 0) this.credits.add(standing);
    else this.credits.delete(standing);
  }

  /** What is open of the bills that one settles, and of those that these had settled. */
  private settledWith(id: number, open: Standing[] = []) {
    for (const one of this.settled.get(id) ?? NOTHING) {
      this.settledWith(one.id, open);
      if (one.owed || one.credit) open.push(one);
    }
    return open;
  }

  /** Gifts pay first, and recharged money last. */
  private pay(debts: Iterable<Standing>, purse: Purse, bill: number) {
    for (const debt of debts) {
      if (purse.money <= 0) return;
      const part = Math.min(purse.money, debt.owed);
      if (part <= 0) continue;
      const gift = Math.min(purse.gift, part);
      const own = sum([purse.money, -purse.gift, -purse.recharged]);
      const recharged = withoutRest(part - gift - own);
      debt.gift = sum([debt.gift, gift]);
      debt.recharged = sum([debt.recharged, recharged]);
      if (debt.id !== bill) {
        const known = debt.paidBy.get(bill) ?? 0;
        debt.paidBy = new Map([...debt.paidBy, [bill, sum([known, part, -gift])]]);
      }
      this.owe(debt, -part);
      purse.money = sum([purse.money, -part]);
      purse.gift = sum([purse.gift, -gift]);
      purse.recharged = sum([purse.recharged, -recharged]);
    }
  }

  /** What pays nothing yet is credit, or was recharged and is so again. */
  private keep(own: Standing, { money, recharged }: Purse, isApart: boolean) {
    const again = isApart ? 0 : Math.min(money, recharged);
    this.recharged = sum([this.recharged, again]);
    own.credit = sum([own.credit, money, -again]);
    own.creditRecharged = isApart ? Math.min(money, recharged) : 0;
  }

  /** Takes credit, what was once recharged of it last. */
  private spendCredit(one: Standing, most: number) {
    const money = Math.min(most, one.credit);
    const recharged = withoutRest(money - (one.credit - one.creditRecharged));
    one.credit = sum([one.credit, -money]);
    one.creditRecharged = sum([one.creditRecharged, -recharged]);
    this.noteCredit(one);
    return { money, recharged };
  }

  /** What is left open takes the order's deposit, his credit and his recharged money, and is a debt only beyond these. */
  private payFromPurse(
    own: Standing,
    { orderId, stored, mostRecharged }: Entry,
    named: Standing[],
  ) {
    const payWith = (money: number, ofRecharges = 0) => {
      own.recharged = sum([own.recharged, ofRecharges]);
      this.owe(own, -money);
    };
    const order = this.bills.get(orderId ?? 0);
    if (order) {
      const deposit = Math.min(own.owed, order.deposit);
      order.deposit = sum([order.deposit, -deposit]);
      payWith(deposit);
    }
    // Where debts are written off by hand, other credit waits until somebody names it.
    const others = stored === undefined ? this.credits : NOTHING;
    for (const one of new Set([...named, ...others])) {
      if (!own.owed) return;
      if (one === own || !one.credit) continue;
      const spent = this.spendCredit(one, own.owed);
      payWith(spent.money, spent.recharged);
    }
    if (stored !== undefined) return;
    const recharged = Math.min(own.owed, this.recharged, mostRecharged ?? own.owed);
    this.recharged = sum([this.recharged, -recharged]);
    payWith(recharged, recharged);
  }

  /** Goods that came back for money bring their own first. Says what is paid out beyond that. */
  private payOutOf(purse: Purse, paidOut: number) {
    const money = sum([purse.money, paidOut]);
    const part = Math.max(0, Math.min(money, paidOut));
    const recharged = part && withoutRest(part - (money - purse.gift - purse.recharged));
    this.endRecharges(recharged);
    purse.recharged = sum([purse.recharged, -recharged]);
    const lacking = Math.max(0, -purse.money);
    purse.money = Math.max(0, purse.money);
    return lacking;
  }

  /** What is paid out is his credit, then recharged money; beyond that he owes it again for his goods, the latest first. */
  private payOut(money: number, own: Standing, { stored, returned }: Entry) {
    let rest = money;
    for (const one of this.credits) {
      const used = this.spendCredit(one, rest);
      rest = sum([rest, -used.money]);
      this.endRecharges(used.recharged);
      if (!rest) return;
    }
    const recharged = stored === undefined ? Math.min(rest, this.recharged) : 0;
    this.recharged = sum([this.recharged, -recharged]);
    this.endRecharges(recharged);
    rest = sum([rest, -recharged]);
    for (const one of rest ? [...this.bills.values()].reverse() : NOTHING) {
      const part = Math.min(rest, withoutRest(one.worth - one.owed - one.gift));
      if (!part) continue;
      this.owe(one, part);
      one.recharged = Math.min(one.recharged, withoutRest(one.worth - one.owed - one.gift));
      rest = sum([rest, -part]);
      if (!returned.some(({ sale }) => sale === one.id)) own.lent = sum([own.lent, part]);
      if (!rest) break;
    }
    own.lent = sum([own.lent, rest]);
    this.owe(own, rest);
    this.debts = new Set([...this.debts].sort((a, b) => a.id - b.id));
  }

  /** Money that was recharged last leaves first. */
  private endRecharges(money: number) {
    let rest = money;
    for (const [id, left] of rest > 0 ? [...this.recharges].reverse() : NOTHING) {
      const part = Math.min(rest, left);
      this.recharges.set(id, sum([left, -part]));
      rest = sum([rest, -part]);
    }
  }

  private addRecharge(own: Standing, entry: Entry) {
    const { id, money, recharge, stored, paidDebt = money } = entry;
    const isGift = recharge === 'gift';
    if (money < 0 && stored === undefined && !isGift) return this.payOut(-money, own, entry);
    const purse = { money: Math.max(0, Math.min(money, paidDebt)), gift: 0, recharged: 0 };
    this.pay(this.debts, purse, id);
    const left = sum([money, -Math.max(0, Math.min(money, paidDebt)), purse.money]);
    if (left < 0) this.endRecharges(-left);
    else if (money > 0) {
      this.recharges.set(id, left);
      this.paidIn.set(id, left);
    }
    if (!isGift) this.recharged = sum([this.recharged, left]);
    return undefined;
  }

  /** Between two purses only what somebody types is moved. */
  private moveStored(own: Standing, { stored = 0 }: Entry, purse: Purse) {
    if (!stored) return;
    this.recharged = sum([this.recharged, -stored]);
    if (stored > 0) {
      purse.recharged = sum([purse.recharged, stored]);
      return;
    }
    const again = Math.min(-stored, purse.recharged);
    purse.recharged = sum([purse.recharged, -again]);
    const others = sum([-stored, -again]);
    if (others) this.recharges.set(own.id, others);
  }

  /**
   * What is let off makes the newest goods cheaper: those whose debt the bill settles, others that are owed, then the
   * rest. Says what of it was paid before: that is credit. Of debts that are gone with their sale it is nobody's.
   */
  private letOff({ id, letOff, paidDebt = 0 }: Entry, named: readonly Standing[]) {
    let rest = letOff;
    if (rest <= 0) return 0;
    const lower = (standing: Standing, num: number, isNoDebt: boolean) => {
      if (num <= 0) return;
      rest = sum([rest, -num]);
      standing.worth = withoutRest(standing.worth - num);
      standing.goods?.letOff(num);
      standing.fee = Math.min(standing.fee, standing.worth);
      // It brought its points on its own day.
      standing.parts = takeOff(standing.parts, num).left.map((part, place) => {
        const { score, usedScore } = standing.parts[place];
        return { ...part, score, usedScore };
      });
      standing.letOff = [...standing.letOff, { bill: id, num }];
      if (!isNoDebt) this.owe(standing, -num);
    };
    for (const debt of [...this.debts, ...named].reverse())
      lower(debt, Math.min(rest, debt.owed), false);
    rest = Math.min(rest, sum([letOff, -paidDebt]));
    const open = rest;
    for (const one of rest > 0 ? [...this.bills.values()].reverse() : NOTHING) {
      // Gift money comes back whole.
      lower(one, Math.min(rest, sum([one.worth, -one.gift])), true);
    }
    return sum([open, -rest]);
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

/** What each bill leaves open, above 0 as credit. What another one has settled stands with that one. */
export function openBalances({ bills }: Pick<Account, 'bills'>) {
  const open = new Map<number, number>();
  for (const standing of bills.values()) {
    const balance = balanceOf(standing);
    if (!balance) continue;
    const { id } = settlingOf(standing, bills);
    open.set(id, sum([open.get(id) ?? 0, balance]));
  }
  return open;
}
