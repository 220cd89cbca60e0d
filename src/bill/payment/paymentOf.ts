import { minus, plus } from '../../core/numbers/DecimalMath';

/** An account of the shop, something of the customer's, or one of those below. */
export type Way = string;

export const CASH = 'cash';
const SCAN = 'scan';
/** They pay first, and only goods. */
const COVERS = ['voucher', 'points'];
const OWN = ['gifts', 'purse'];
/** An older debt is due, too. */
export const DEBT = 'debt';
/** Nobody gives it now. */
export const LATER = 'later';
/** Its account was stopped. */
export const WAITING = 'waiting';

/** What somebody has said of one way to pay: so much, or what no amount names. */
export interface Said {
  way: Way;
  money?: number;
  /** `most`: her own money as far as it goes; `back`: what a saved bill costs less by now. */
  takes?: 'rest' | 'most' | 'back';
  /** Gives way to what is said later. */
  yields?: boolean;
  isSaved?: boolean;
}

export interface PaidBill {
  due: number;
  /** Where money goes as long as nobody says otherwise. */
  usual: Way;
  has?: Partial<Record<Way, number>>;
  debt?: number;
  isReturn?: boolean;
  /** What is open comes with the goods. */
  isOrder?: boolean;
  /** A supplier's bill: cash beyond it is his, and what a saved one costs more is owed. */
  isPurchase?: boolean;
  /** What is too much can stay with the shop. */
  isKnown?: boolean;
}

const isOwn = ({ way }: Said) => OWN.includes(way);
const isCover = ({ way }: Said) => COVERS.includes(way);
const isAccount = (one: Said) => !isOwn(one) && !isCover(one) && one.way !== DEBT;
const isTypedNow = (one: Said) => isAccount(one) && one.money !== undefined && !one.isSaved;
const isRest = ({ takes }: Said) => takes === 'rest' || takes === 'back';
const sumOf = (said: readonly Said[]) => plus(0, ...said.map(({ money = 0 }) => money));
const within = (money: number, most: number) => Math.max(0, Math.min(money, most));

/** It goes back in one piece where it can, and from the usual way. */
function lessen(former: readonly Said[], by: number, usual: Way) {
  const able = former.filter(({ money = 0 }) => money >= by);
  const first = able.find(({ way }) => way === usual) ?? able[0];
  let left = by;
  return former
    .toSorted((one, other) => Number(other === first) - Number(one === first))
    .map(({ way, money: had = 0 }) => {
      const less = within(left, had);
      left = minus(left, less);
      return { way, money: minus(had, less) };
    });
}

function restWay(said: readonly Said[], bill: PaidBill) {
  const { usual, isReturn, isOrder, isPurchase, isKnown, debt = 0, due } = bill;
  const named = said.find(({ takes }) => takes === 'rest');
  if (named) return named.way;
  if (said.some(isTypedNow)) return LATER;
  const [only, ...others] = said.filter((one) => isAccount(one) && one.isSaved);
  if (only && (isPurchase || (isOrder && isKnown))) return LATER;
  if (only && !others.length && only.way !== SCAN) return only.way;
  return isReturn && debt >= due ? LATER : usual;
}

/** What each way gets, by all that was said. */
export function paymentOf(said: readonly Said[], bill: PaidBill) {
  const { has = {}, isKnown, isReturn, isOrder, isPurchase } = bill;
  const gets = new Map<Way, number>();
  let left = plus(bill.due, sumOf(said.filter(({ way }) => way === DEBT)));
  const pay = (way: Way, money: number) => {
    gets.set(way, plus(gets.get(way) ?? 0, money));
    left = minus(left, money);
  };
  const most = (way: Way) => Math.min(left, minus(has[way] ?? 0, gets.get(way) ?? 0));

  for (const { way, money = 0 } of said.filter(isCover)) pay(way, within(money, most(way)));
  const due = left;
  let goods = due;
  for (const one of said.filter(({ yields }) => !yields)) {
    const { way, money = 0, takes } = one;
    if (takes === 'most') pay(way, within(left, most(way)));
    else if (isAccount(one)) pay(way, money);
    else if (isOwn(one)) {
      const paid = within(money, Math.min(goods, has[way] ?? 0));
      pay(way, paid);
      goods = minus(goods, paid);
    }
  }

  const former = said
    .filter(({ yields }) => yields)
    .map((one) => (isOwn(one) ? { ...one, money: within(one.money ?? 0, due) } : one));
  const had = sumOf(former);
  // It gives way to what was said since, but not to a lower price: that money was given.
  const given = within(Math.max(left, minus(had, minus(due, left))), had);
  const unnamed = minus(left, given);
  const back = said.find(({ takes }) => takes === 'back');
  const isAsked = former.some(({ isSaved }) => isSaved) && (isKnown || back);
  const stays = isAsked ? given : within(left, had);
  const lessened = lessen(former, minus(had, stays), bill.usual);
  for (const { way, money } of lessened) pay(way, money);
  if (back && left < 0) pay(back.way, left);

  const rest = restWay(said, bill);
  if (left > 0 && rest !== LATER) pay(rest, OWN.includes(rest) ? within(left, most(rest)) : left);
  // What somebody has with the shop and what he owes are one balance.
  if (left > 0 && !isReturn && !isOrder) pay('purse', within(left, most('purse')));

  const isHanded = !isReturn && !isPurchase;
  const notes = isHanded ? sumOf(said.filter((one) => one.way === CASH && isTypedNow(one))) : 0;
  if (left < 0 && notes >= -left) pay(CASH, left);
  const kept = gets.get(CASH) ?? 0;
  const change = kept > 0 ? Math.max(0, minus(notes, kept)) : 0;
  return { gets, unnamed, change, open: Math.max(0, left), tooMuch: Math.max(0, -left) };
}

/** So much is typed there, in place of what was said of that way. */
export const type = (said: readonly Said[], way: Way, money: number): Said[] => [
  ...said.filter((one) => one.way !== way && one.way !== WAITING),
  { way, money },
];

/** A tap brings there what no amount names, or all of it where that is nothing. */
export function tap(before: readonly Said[], way: Way, bill: PaidBill): Said[] {
  // Her own money that was to pay all, and can't any more, stays beside what comes now.
  const isShort = paymentOf(before, bill).open > 0;
  const said = before.flatMap((one): Said[] =>
    isShort && isOwn(one) && isRest(one)
      ? [
          { ...one, takes: 'most' },
          { way: LATER, takes: 'rest' },
        ]
      : [one],
  );
  const here = said.find((one) => one.way === way && !one.isSaved);
  const waiting = said.find((one) => one.way === WAITING);
  if (waiting) {
    const others = said.filter((one) => one !== here && one !== waiting);
    const money = waiting.takes ? undefined : sumOf([waiting, ...(here ? [here] : [])]);
    return [...others, { ...waiting, way, money }];
  }
  if (here?.takes || here?.money) return [...said];
  const amounts = said.filter((one) => !isRest(one) && one !== here);
  const rest: Said = { way, takes: 'rest' };
  const { unnamed, gets } = paymentOf([...amounts, { way: LATER, takes: 'rest' }], bill);
  const has = (one: Said) => Boolean((one.money || one.takes) && gets.get(one.way));
  if (unnamed < 0 && amounts.some((one) => one.isSaved && has(one))) {
    return isOwn(rest) ? [...said] : [...amounts, { way, takes: 'back' }];
  }

  const holds = (one: Said) => one.way !== way && has(one);
  const yielding = amounts.filter((one) => one.yields && holds(one));
  const typed = amounts.filter((one) => isTypedNow(one) && holds(one));
  // Only the deposit moves: the rest comes with the goods.
  if (bill.isOrder && unnamed > 0 && amounts.some(has)) {
    const deposit = [...yielding, ...typed];
    if (!deposit.length || (typed.length && deposit.length > 1)) return [...said];
    return [...amounts.filter((one) => !deposit.includes(one)), { way, money: sumOf(deposit) }];
  }
  // Who has dealt it out himself has said where it comes from.
  const isDealtOut = unnamed <= 0 && !yielding.length && typed.length > 1;
  if (isDealtOut && !isOwn(rest)) return [...amounts, rest];
  const all = [yielding, typed, amounts.filter((one) => isOwn(one) && holds(one))];
  const found = unnamed > 0 ? [] : (all.find(({ length }) => length) ?? []);
  // Her own money stays beside what moves from one account to another.
  const isOnAccounts = [...found, ...amounts.filter((one) => one.way === way && has(one))].some(
    isAccount,
  );
  const moved = isOnAccounts ? found.filter(isAccount) : found;
  if (unnamed <= 0 && !moved.length) return [...said];
  const comes = plus(Math.max(0, unnamed), ...moved.map((one) => gets.get(one.way) ?? 0));
  const own = minus(bill.has?.[way] ?? 0, sumOf(amounts.filter((one) => one.way === way)));
  if (!isOwn(rest) || own >= comes) {
    const isGone = (one: Said) => moved.includes(one) || (unnamed <= 0 && one.way === way);
    return [...amounts.filter((one) => !isGone(one)), rest];
  }
  const kept = said.filter((one) => one.way !== way);
  const yields = kept.map((one) => (moved.includes(one) ? { ...one, yields: true } : one));
  return [...yields, { way, takes: 'most' }];
}

/** The shop stops an account: what it was to get waits for another one. */
export function stop(said: readonly Said[], way: Way, bill: PaidBill): Said[] {
  const moved = said.map((one) =>
    one.way === way && !one.isSaved ? { ...one, way: WAITING } : one,
  );
  const isProposed = restWay(said, bill) === way && !said.some(({ takes }) => takes);
  return isProposed ? [...moved, { way: WAITING, takes: 'rest' }] : moved;
}

/** Another customer has neither the money nor the debts of the former one: what that paid is open again. */
export function forAnother(said: readonly Said[]): Said[] {
  const kept = said.filter(isAccount);
  const isOpen =
    said.some((one) => one.isSaved && !isAccount(one)) && !kept.some((one) => one.takes);
  return isOpen ? [...kept, { way: LATER, takes: 'rest' }] : kept;
}

/** What a saved bill begins with. */
export function savedAs(said: readonly Said[], bill: PaidBill): Said[] {
  const { gets } = paymentOf(said, bill);
  const paid = plus(0, ...gets.values());
  const amounts = [...gets].map(([way, money]) => ({ way, money, isSaved: true }));
  return [
    { way: DEBT, money: within(minus(paid, bill.due), bill.debt ?? 0) },
    ...amounts.filter(({ money }) => money).map((one) => ({ ...one, yields: !isCover(one) })),
    ...(paid < bill.due ? [{ way: LATER, takes: 'rest' } as const] : []),
  ];
}
