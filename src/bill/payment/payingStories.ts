import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { minus, plus, times } from '../../core/numbers/DecimalMath';
import * as payment from './paymentOf';

/** A deed of a story: a way to pay with an amount or without, or what else happens. */
export interface Deed {
  name: string;
  num?: number;
}

export interface PayingStory {
  title: string;
  kind: string;
  price: number;
  has: Record<string, number>;
  isStranger: boolean;
  deeds: Deed[];
  right: Record<string, number>;
}

const numberOf = (text: string) => Number(text.replace(',', ''));
const split = (text: string, by: string) => text.split(by).flatMap((part) => part.trim() || []);

/** "card 30" and "2 off", and "card" without a number. */
function deedOf(text: string): Deed {
  const [num] = text.match(/-?[\d,.]+/) ?? [];
  const name = text.replace(num ?? '', '').trim();
  return num ? { name, num: numberOf(num) } : { name };
}

const amountsOf = (texts: string[]) =>
  Object.fromEntries(texts.map(deedOf).map(({ name, num = 0 }) => [name, num]));

/** The table of `paying.md`. */
export function payingStories(): PayingStory[] {
  const text = readFileSync(join(import.meta.dirname, 'paying.md'), 'utf8');
  return text.split('\n').flatMap((line) => {
    const [, first = '', said = '', right = ''] = line.replaceAll('**', '').split('|');
    if (!/\d/.test(first) || !right.trim()) return [];
    const [bill, ...others] = split(first.replace(/(\d),(\d)/g, '$1$2'), ', ');
    const { name, num = 0 } = deedOf(bill);
    return {
      title: [first, said].map((part) => part.trim()).join(': '),
      kind: name || 'sale',
      price: num,
      has: amountsOf(others.filter((one) => one !== 'stranger')),
      isStranger: others.includes('stranger'),
      deeds: split(said, '·').map(deedOf),
      right: amountsOf(split(right, ', ')),
    };
  });
}

const VOUCHER = 20;
const POINTS_FOR_ONE = 100;

/** The bill of a story as it comes to be. */
interface Bill {
  price: number;
  fee: number;
  off: number;
  /** What was put back since, less what came. */
  gone: number;
  /** Both of the saved bill. */
  offThen: number;
  goneThen: number;
  /** What her points and vouchers pay. */
  covers: Record<string, number>;
  has: Record<string, number>;
  owes: number;
  repaid: number;
  /** What was too much when it was saved. */
  credit: number;
}

const offLeft = (off: number, gone: number) => Math.max(0, minus(off, Math.max(0, gone)));

const dueOf = ({ price, fee, off, gone, covers }: Bill) =>
  minus(plus(price, fee), offLeft(off, gone), ...Object.values(covers));

/** What each way gets in a story, by the function. */
export function paidIn({ kind, price, has, isStranger, deeds }: PayingStory) {
  const { first = 0, has: purse = first, gifts = 0, points = 0, owes = 0 } = has;
  const bill: Bill = {
    price,
    fee: 0,
    off: 0,
    gone: 0,
    offThen: 0,
    goneThen: 0,
    covers: {},
    has: { purse, gifts },
    owes,
    repaid: 0,
    credit: 0,
  };
  const isPurchase = ['purchase', 'purchase order', 'sent back'].includes(kind);
  const isReturn = ['return', 'sent back'].includes(kind);
  const isOrder = kind.endsWith('order');
  const now = (): payment.PaidBill => ({
    due: dueOf(bill),
    repaid: bill.repaid,
    usual: 'cash',
    cash: ['cash'],
    scans: ['scan'],
    ...(isReturn ? payment.offDebt(bill.owes) : { has: bill.has }),
    ...(first && { first: [payment.PURSE] }),
    reserve: isReturn || isOrder ? 0 : bill.has.purse,
    isReturn,
    isOrder,
    isPurchase,
    isLessOff: offLeft(bill.off, bill.gone) < offLeft(bill.offThen, bill.goneThen),
    credit: bill.credit,
    isKnown: !isStranger,
  });
  let said: payment.Said[] = [];
  let saved: ((isHis: boolean) => payment.Said[]) | undefined;
  const paid = () => payment.paymentOf(said, now());

  const others: Record<string, (num: number) => unknown> = {
    back: () => undefined,
    costs: (num) => Object.assign(bill, { price: num }),
    waits: () => undefined,
    another: (num) => others.goes(-num),
    goes(num) {
      const [gone, goneThen] = [bill.gone, bill.goneThen].map((money) => plus(money, num));
      Object.assign(bill, { price: minus(bill.price, num), gone, goneThen });
    },
    returns: (num) => others.goes(num),
    'a tenth less': () => others.costs(times(bill.price, 0.9)),
    fee: (num) => Object.assign(bill, { fee: num }),
    off: (num) => Object.assign(bill, { off: num, gone: 0 }),
    to: (num) => others.off(minus(bill.price, num)),
    units: () => others.off(bill.price % 10),
    'the rest goes'() {
      const { open, openRest, fromPurse, besidePurse } = paid();
      others.off(minus(plus(bill.off, open, fromPurse, besidePurse), openRest));
    },
    voucher: () => Object.assign(bill.covers, { voucher: VOUCHER }),
    points: () => Object.assign(bill.covers, { points: points / POINTS_FOR_ONE }),
    debt: () => Object.assign(bill, { repaid: bill.owes }),
    'no debt': () => Object.assign(bill, { repaid: 0 }),
    later() {
      said = [payment.OPEN];
    },
    saved() {
      const { gets, open, tooMuch } = paid();
      const off = offLeft(bill.off, bill.gone);
      Object.assign(bill, { credit: tooMuch, off, gone: 0, offThen: off, goneThen: 0 });
      const isOffDebt = isReturn && gets.delete(payment.PURSE);
      const rest = isOffDebt ? payment.OFF_DEBT : open ? payment.OPEN : undefined;
      saved = (isHis) => payment.savedAs([...gets], rest, isHis);
      said = saved(true);
    },
    Ben() {
      Object.assign(bill, { has: {}, owes: 0, repaid: 0, credit: 0 });
      said = saved?.(false) ?? payment.forAnother(said);
    },
  };
  for (const { name, num } of deeds) {
    const stopped = name.replace(' stops', '');
    if (name in others) others[name](num ?? 0);
    else if (stopped !== name) said = payment.stop(said, stopped, paid().gets.get(stopped) ?? 0);
    else if (num === undefined) said = payment.tap(said, name, now());
    else said = payment.type(said, name, num, now());
  }

  const { gets, openRest, open, tooMuch } = paid();
  const own = plus(gets.get('purse') ?? 0, openRest);
  const cash = gets.get('cash') ?? 0;
  const isNotes = said.some(({ way, money, isSaved }) => way === 'cash' && money && !isSaved);
  const change = isNotes && !isReturn && !isPurchase && cash >= tooMuch ? tooMuch : 0;
  const all = {
    ...Object.fromEntries(gets),
    ...bill.covers,
    // Of what she gets back that goes off her debt.
    purse: isReturn ? 0 : own,
    cash: minus(cash, change),
    open: isReturn ? plus(open, own) : minus(open, openRest),
    change: cash > change ? change : 0,
    'too much': minus(tooMuch, change),
  };
  return Object.fromEntries(Object.entries(all).filter(([, money]) => money));
}
