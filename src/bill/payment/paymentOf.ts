import { minus, plus } from '../../core/numbers/DecimalMath';

/** An account of the shop, by its id, something of the customer's, or one of those below. */
export type Way = number | string;

export const PURSE = 'purse';
export const GIFTS = 'gifts';
const OWN: Way[] = [PURSE, GIFTS];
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
  /** What held before a touch of its empty amount, which holds again once a part of the rest is typed there. */
  before?: readonly Said[];
  /** What held after that touch, for as long as something is typed there. */
  touched?: readonly Said[];
}

export interface PaidBill {
  /** What ways to pay are to bring; her own money pays no older debt. */
  due: number;
  repaid?: number;
  /** Where money goes as long as nobody says otherwise. */
  usual: Way;
  /** Those that are charged by scanning a code: once for each bill, and nothing goes back there. */
  scans?: readonly Way[];
  cash?: readonly Way[];
  /** What each kind of her own money can pay. */
  has?: Partial<Record<Way, number>>;
  /** Her own money that pays before anybody says so. */
  first?: readonly Way[];
  /** So much of the purse pays also what is left open: what she has and what she owes are one balance. */
  reserve?: number;
  isReturn?: boolean;
  /** What is open comes with the goods. */
  isOrder?: boolean;
  /** A supplier's bill: what a saved one costs more is owed. */
  isPurchase?: boolean;
  /** Less is let off than when it was saved: nobody has given that. */
  isLessOff?: boolean;
  /** So much too much was left with the shop when it was saved: that is no difference of now. */
  credit?: number;
  /** What is too much can stay with the shop. */
  isKnown?: boolean;
}

/** What no amount names is given later. */
export const OPEN: Said = { way: LATER, takes: 'rest' };

export const isOwn = ({ way }: Said) => OWN.includes(way);
export const isAccount = ({ way }: Said) => ![...OWN, LATER, WAITING].includes(way);
export const isTypedNow = (one: Said) => isAccount(one) && one.money !== undefined && !one.isSaved;
const isRest = ({ takes }: Said) => takes === 'rest' || takes === 'back';
/** Her own money pays what a saved bill costs more by now, and nothing that was paid. */
const isForMore = ({ isSaved, takes }: Said) => Boolean(isSaved && takes === 'most');
const sumOf = (said: readonly Said[]) => plus(0, ...said.map(({ money = 0 }) => money));
const within = (money: number, most: number) => Math.max(0, Math.min(money, most));

/** What pays before anybody says so, and isn't said otherwise. */
const unsaid = (said: readonly Said[], { first = [] }: PaidBill) =>
  first
    .filter((way) => !said.some((one) => one.way === way))
    .map((way): Said => ({ way, takes: 'most' }));

/** What she owes takes what she gets for goods, as her own money would pay for them. */
export const offDebt = (owes: number) => ({ has: { [PURSE]: owes }, first: [PURSE] });
export const OFF_DEBT: Said = { way: PURSE, takes: 'rest' };

/**
 * So much less is on them: in one piece where that is possible, and from the usual way. What came by scanning stays, since
 * its rest would be charged anew: that goes back on another way, and so does what is on none.
 */
export function lessen(former: readonly Said[], by: number, bill: PaidBill) {
  const { usual, scans = [], cash = [] } = bill;
  const stays = ({ way, isSaved }: Said) => isSaved && scans.includes(way);
  const able = former.filter((one) => (one.money ?? 0) >= by && !stays(one));
  const first = able.find(({ way }) => way === usual) ?? able[0];
  let left = by;
  const kept = former
    .toSorted((one, other) => Number(other === first) - Number(one === first))
    .map((one) => {
      const { way, money: had = 0 } = one;
      const less = stays(one) ? 0 : within(left, had);
      left = minus(left, less);
      return { way, money: minus(had, less) };
    });
  const other = [usual, ...cash].find((way) => isAccount({ way }) && !scans.includes(way));
  return left && other ? [...kept, { way: other, money: -left }] : kept;
}

function restWay(said: readonly Said[], bill: PaidBill) {
  const { usual, scans = [], isOrder, isPurchase, isLessOff, isKnown } = bill;
  const named = said.find(({ takes }) => takes === 'rest');
  const isWaiting = ({ way, money }: Said) => way === WAITING && money !== undefined;
  const isTyped = said.some((one) => isTypedNow(one) || isWaiting(one));
  if (named && !(isOrder && isTyped)) return named.way;
  if (isTyped || (isLessOff && isKnown)) return LATER;
  const [only, ...others] = said.filter((one) => isAccount(one) && one.isSaved && one.yields);
  if (only && (isPurchase || (isOrder && isKnown))) return LATER;
  if (only && !others.length && !scans.includes(only.way)) return only.way;
  return isOrder && isPurchase ? LATER : usual;
}

/** The shop lets her purse pay first, and that can pay all: so it does beside what is typed, though nobody has said so. */
function isPurseFirst(said: readonly Said[], bill: PaidBill) {
  const isTyped = said.some((one) => isTypedNow(one) && one.money);
  const canPayAll = (bill.has?.[PURSE] ?? 0) >= bill.due;
  return isTyped && canPayAll && unsaid(said, bill).some(({ way }) => way === PURSE);
}

/** Who types less of her purse than she has may have typed the price: nobody has said that the rest comes as usual. */
function isPriceTyped(said: readonly Said[], { has }: PaidBill) {
  const isSaid = said.some((one) => one.isSaved || (isRest(one) && !one.yields));
  const typed = said.find(({ way, yields }) => way === PURSE && !yields)?.money;
  return !isSaid && Boolean(typed && typed < (has?.[PURSE] ?? 0));
}

/** What each way gets, by all that was said. */
export function paymentOf(said: readonly Said[], bill: PaidBill) {
  const { due, repaid = 0, credit = 0, has = {}, reserve = 0 } = bill;
  const gets = new Map<Way, number>();
  let left = plus(due, repaid);
  let goods = due;
  const pay = (way: Way, money: number) => {
    gets.set(way, plus(gets.get(way) ?? 0, money));
    left = minus(left, money);
    if (OWN.includes(way)) goods = minus(goods, money);
  };
  /** Her own money pays what she has, and never more than the goods cost. */
  const payOwn = (way: Way, money: number) =>
    pay(way, within(money, Math.min(goods, minus(has[way] ?? 0, gets.get(way) ?? 0))));

  const former = said.filter(({ yields }) => yields);
  const now = said.filter((one) => !one.yields && !isForMore(one));
  for (const one of [...now, ...unsaid(said, bill)]) {
    const { way, money = 0, takes } = one;
    if (isOwn(one) && takes !== 'rest') payOwn(way, takes === 'most' ? left : money);
    else if (!isOwn(one)) pay(way, money);
  }
  for (const { way } of said.filter(isForMore)) payOwn(way, minus(left, sumOf(former)));

  const fromFirst = isPurseFirst(said, bill) ? (gets.get(PURSE) ?? 0) : 0;
  const named = minus(plus(due, repaid), left);
  // It gives way to what was said since, but not to a lower price: that money was given.
  const givenOf = (had: number) => within(Math.max(left, minus(had, named)), had);
  const unnamed = minus(left, givenOf(sumOf(former)));
  const able = former.map((one) =>
    isOwn(one) ? { ...one, money: within(one.money ?? 0, goods) } : one,
  );
  const had = sumOf(able);
  const back = said.find(({ takes }) => takes === 'back');
  const isAsked = former.some(({ isSaved }) => isSaved) && (bill.isKnown || back);
  const stays = isAsked ? givenOf(had) : within(left, had);
  // What can't go back on its way is too much beside what is typed.
  const typed = said.filter(({ money: amount, isSaved }) => amount && !isSaved);
  for (const { way, money } of lessen(able, minus(had, stays), bill)) {
    if (money > 0 || !typed.length) pay(way, money);
  }
  if (back && plus(left, credit) < 0) pay(back.way, Math.max(plus(left, credit), -stays));

  const rest = restWay(said, bill);
  const besidePurse = isAccount({ way: rest }) && isPriceTyped(said, bill) ? Math.max(0, left) : 0;
  if (left > 0 && OWN.includes(rest)) payOwn(rest, left);
  else if (left > 0 && rest !== LATER) pay(rest, left);
  const fromPurse = within(left, minus(reserve, gets.get(PURSE) ?? 0));
  // What somebody types there stays until the bill is saved.
  const isKept = typed.some(({ way }) => way === PURSE);
  if (!isKept) pay(PURSE, fromPurse);
  const openRest = isKept ? fromPurse : 0;
  const tooMuch = Math.max(0, -left);
  const open = Math.max(0, left);
  const all = plus(fromPurse, fromFirst);
  return { gets, unnamed, fromPurse: all, besidePurse, openRest, open, tooMuch };
}

/**
 * What is typed after a touch takes that back, unless it pays all that was to come there. Whoever comes back to where the
 * money was has touched nothing.
 */
function untouched(said: readonly Said[], way: Way, money: number, bill: PaidBill) {
  const { before, takes } = said.find((one) => one.way === way) ?? {};
  const paysAll = takes && money >= (paymentOf(said, bill).gets.get(way) ?? 0);
  if (!before || paysAll) return said;
  let first = before;
  for (let last = said; last !== first; ) {
    last = first;
    first = first.find((one) => one.before)?.before ?? first;
  }
  return paymentOf(first, bill).gets.get(way) ? first : before;
}

/** Something else was said since. */
export const settled = ({ before: _before, touched: _touched, ...one }: Said): Said => one;

/** So much is typed there, in place of what was said of that way. */
export function type(said: readonly Said[], way: Way, money: number, bill: PaidBill): Said[] {
  const { scans = [] } = bill;
  const isReplaced = (one: Said) =>
    one.way === way ||
    one.takes === 'back' ||
    (one.way === WAITING && !OWN.includes(way)) ||
    (scans.includes(way) && scans.includes(one.way));
  const here = said.find((one) => one.way === way);
  const touched = here?.before ? said : here?.touched;
  const kept = untouched(touched ?? said, way, money, bill).filter((one) => !isReplaced(one));
  return [...kept.map(settled), { way, money, touched }];
}

/** A tap brings there what no amount names, or all of it where that is nothing. */
export function tap(said: readonly Said[], way: Way, bill: PaidBill): Said[] {
  const { first = [], isReturn } = bill;
  const off = paymentOf(said, bill).gets.get(PURSE) ?? 0;
  // What went off a debt isn't open, nor what her own money pays.
  const before = said.map(
    (one): Said =>
      isForMore(one) || (isReturn && isOwn(one) && isRest(one))
        ? { way: one.way, money: off, isSaved: true, yields: true }
        : one,
  );
  const beside = { ...bill, first: [], reserve: 0 };
  const amounts = before.filter((one) => !isRest(one));
  const most = unsaid(before, bill);
  // What pays all that no amount names moves like after a tap.
  const isAll = !paymentOf([...amounts, ...most, OPEN], beside).open;
  const own = isAll ? most.map((one): Said => ({ ...one, takes: 'rest' })) : most;
  const now = tapBeside([...before, ...own], way, beside);
  const isMoved = (one: Way) => !now.some((other) => other.way === one);
  return [
    ...now.filter((one) => !own.includes(one) || one.way === way),
    ...first.filter(isMoved).map((one) => ({ way: one, money: 0 })),
  ];
}

function tapBeside(before: readonly Said[], way: Way, bill: PaidBill): Said[] {
  // Her own money that was to pay all, and can't any more, stays beside what comes now.
  const isShort = paymentOf(before, bill).open > 0;
  const said = before.flatMap((one): Said[] =>
    isShort && isOwn(one) && isRest(one) ? [{ ...one, takes: 'most' }, OPEN] : [one],
  );
  const here = said.find((one) => one.way === way && !one.isSaved);
  const waiting = said.find((one) => one.way === WAITING);
  if (waiting) {
    const others = said.filter((one) => one !== here && one !== waiting);
    const money = waiting.takes ? undefined : sumOf([waiting, ...(here ? [here] : [])]);
    return [...others, { ...waiting, way, money }];
  }
  const amounts = said.filter((one) => !isRest(one) && one !== here);
  const rest: Said = { way, takes: 'rest' };
  const { unnamed, gets } = paymentOf([...amounts, OPEN], bill);
  const now = paymentOf(said, bill).gets.get(way) ?? 0;
  // Of her own money a tap takes more than was typed, where there is more to pay.
  const mayTakeMore = here && isOwn(here) && here.money && (unnamed <= 0 || now < unnamed);
  if (here && now && !mayTakeMore) return [...said];
  const has = (one: Said) => Boolean((one.money || one.takes) && gets.get(one.way));
  const canGoBack = !bill.scans?.includes(way) && amounts.some((one) => one.isSaved && has(one));
  const { credit = 0 } = bill;
  if (plus(unnamed, credit) < 0 && canGoBack) {
    return isOwn(rest) ? [...said] : [...amounts, { way, takes: 'back' }];
  }

  const holds = (one: Said) => one.way !== way && has(one);
  const yielding = amounts.filter((one) => one.yields && holds(one));
  const typed = amounts.filter((one) => isTypedNow(one) && !one.yields && holds(one));
  // Only the deposit moves: the rest comes with the goods.
  if (bill.isOrder && unnamed > 0 && amounts.some(has)) {
    const deposit = [...yielding, ...typed];
    if (!deposit.length || (typed.length && deposit.length > 1)) return [...said];
    return [
      ...amounts.filter((one) => !deposit.includes(one)),
      { way, money: sumOf(deposit), yields: true },
    ];
  }
  // Who has dealt it out himself has said where it comes from.
  const isDealtOut = unnamed <= 0 && typed.length > 1;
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
  // What she had left with the shop moves along.
  if (credit && unnamed < 0 && !isOwn(rest)) {
    const others = amounts.filter((one) => !moved.includes(one) && one.way !== way);
    const money = sumOf(amounts.filter((one) => one.isSaved && !others.includes(one)));
    return [...others, { way, money, isSaved: true, yields: true }];
  }
  const own = minus(bill.has?.[way] ?? 0, sumOf(amounts.filter((one) => one.way === way)));
  if (!isOwn(rest) || own >= comes) {
    // What had given way to it doesn't come back.
    const isGone = (one: Said) =>
      moved.includes(one) || (unnamed <= 0 && (one.way === way || (one.yields && !has(one))));
    const stays = amounts.filter((one) => !isGone(one));
    // The rest of an order comes with its goods: beside what was typed, only that moves which was paid.
    const isPart = bill.isOrder && stays.some(isTypedNow);
    return [...stays, isPart ? { way, money: comes, yields: true } : rest];
  }
  const kept = said.filter((one) => one.way !== way);
  // Notes stay in the drawer, and change goes back.
  const isInHand = ({ way: on, money = 0 }: Said) => bill.cash?.includes(on) && money >= own;
  const notes = moved.find(isInHand);
  const most: Said = { way, takes: 'most' };
  if (notes) return [...kept.filter((one) => one !== notes), most, notes];
  return [...kept.map((one) => (moved.includes(one) ? { ...one, yields: true } : one)), most];
}

/** The shop stops an account: `money` that it was to get waits for another one. */
export function stop(said: readonly Said[], way: Way, money: number): Said[] {
  const others = said.filter((one) => one.way !== way && one.way !== WAITING);
  const waiting = said.find((one) => one.way === WAITING);
  const isNamed = said.some((one) => one.way === way && one.money !== undefined);
  if (!money) return [...others, ...(waiting ? [waiting] : [])];
  if (!isNamed || waiting?.takes) return [...others, { way: WAITING, takes: 'rest' }];
  return [...others, { way: WAITING, money: plus(money, waiting?.money ?? 0) }];
}

/** Another customer hasn't got the money of the former one. */
export const forAnother = (said: readonly Said[]) => said.filter((one) => !isOwn(one));

/**
 * What a saved bill begins with: so much is on each way, and the rest is still open, if there is any. Nobody has given what
 * another customer's own money had paid.
 */
export function savedAs(amounts: readonly [Way, number][], rest?: Said, isHis = true): Said[] {
  const isLost = ([way, money]: [Way, number]) => !isHis && OWN.includes(way) && money > 0;
  const had = amounts.filter((one) => !isLost(one));
  const unpaid = OWN.filter((way) => !had.some(([paid]) => paid === way));
  const paid = [...had, ...unpaid.map((way): [Way, number] => [way, 0])];
  const open = amounts.some(isLost) ? OPEN : rest;
  return [
    // What went back once isn't given back again.
    ...paid
      .filter(([way]) => way !== rest?.way)
      .map(([way, money]) => ({ way, money, isSaved: true, yields: money > 0 })),
    ...(open ? [open] : []),
  ];
}
