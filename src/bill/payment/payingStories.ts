import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { minus } from '../../core/numbers/DecimalMath';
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
  /** Its bill stands in bold: the application's stores say something else as yet. */
  isAhead?: boolean;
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
      isAhead: line.startsWith('| **'),
    };
  });
}

type Bill = payment.PaidBill & { price: number; off: number };

const VOUCHER = 20;
const POINTS_FOR_ONE = 100;
/** Deeds that aren't said of a way to pay. */
const OTHERS: Record<string, (said: payment.Said[], bill: Bill, num: number) => payment.Said[]> = {
  back: (said) => said,
  costs(said, bill, price) {
    Object.assign(bill, { price, due: minus(price, bill.off) });
    return said;
  },
  off(said, bill, off) {
    Object.assign(bill, { off, due: minus(bill.price, off) });
    return said;
  },
  saved: payment.savedAs,
  Ben(said, bill) {
    Object.assign(bill, { has: {}, debt: 0 });
    return payment.forAnother(said);
  },
  debt: (said, { debt = 0 }) => payment.type(said, payment.DEBT, debt),
  'no debt': (said) => said.filter(({ way }) => way !== payment.DEBT),
  later: () => [{ way: payment.LATER, takes: 'rest' }],
  voucher: (said) => payment.type(said, 'voucher', VOUCHER),
  points: (said, { has = {} }) => payment.type(said, 'points', has.points ?? 0),
};

function say(said: payment.Said[], { name, num }: Deed, bill: Bill) {
  if (name in OTHERS) return OTHERS[name](said, bill, num ?? 0);
  if (name.endsWith(' stops')) return payment.stop(said, name.replace(' stops', ''), bill);
  return num === undefined ? payment.tap(said, name, bill) : payment.type(said, name, num);
}

/** What each way gets in a story, by the function. */
export function paidIn({ kind, price, has, isStranger, deeds }: PayingStory) {
  const { has: purse = 0, gifts = 0, points = 0, owes: debt } = has;
  const bill: Bill = {
    due: price,
    price,
    off: 0,
    usual: kind === 'purchase order' ? payment.LATER : payment.CASH,
    has: { purse, gifts, points: points / POINTS_FOR_ONE, voucher: VOUCHER },
    debt,
    isReturn: ['return', 'sent back'].includes(kind),
    isOrder: kind.endsWith('order'),
    isPurchase: ['purchase', 'purchase order', 'sent back'].includes(kind),
    isKnown: !isStranger,
  };
  let said: payment.Said[] = [];
  for (const deed of deeds) said = say(said, deed, bill);
  const { gets, open, change, tooMuch } = payment.paymentOf(said, bill);
  const all = { ...Object.fromEntries(gets), open, change, 'too much': tooMuch };
  return Object.fromEntries(Object.entries(all).filter(([, money]) => money));
}
