import { BOSS } from './books';
import type { Party, Sku } from './dayInShop';
import { lineName, type ShownBill } from './shownBill';

export interface Line {
  sku: Sku;
  num: number;
  price: number;
  /** Somebody has said so: no name and no discount changes it. */
  isTyped?: boolean;
}

/** A bill as somebody has it in his head. */
export interface Bill {
  lines: Line[];
  /** What somebody leaves of the usual prices: 0.9 after 10 % off. Its customer may have less to pay. */
  rate: number;
  party?: Party;
  staff: string;
  remark: string;
  /** Some are another customer's. */
  hasKeptPrices?: boolean;
  /** What a coupon takes off. */
  coupon?: number;
  /** It was put aside, or saved, under this number. */
  billNo?: string;
  /** How it stood on the screen when the application ended. */
  draft?: Work;
}

/** A bill with what is half done around it. */
interface Work {
  bill: Bill;
  /** Ticked or typed beside the bill, and not on it yet. */
  beside: { sku: Sku; num: number; price?: number }[];
  /** Changed in the open editor of a line, which covers the bill. */
  changed?: { sku: Sku; num: number; price?: number };
}

export const cents = (amount: number) => Math.round(amount * 100 + 1e-6) / 100;

export const copyOf = (bill: Bill): Bill => ({
  ...bill,
  lines: bill.lines.map((line) => ({ ...line })),
  draft: undefined,
});

/** How it must look. */
export const asShown = ({ lines, party, staff, remark, coupon = 0 }: Bill): ShownBill => ({
  lines: Object.fromEntries(
    lines.map(({ sku, num, price }) => [lineName(sku.name, num), `${num} × ${cents(price)}`]),
  ),
  due: cents(lines.reduce((sum, { num, price }) => sum + cents(num * cents(price)), -coupon)),
  party: party?.name ?? '',
  staff,
  remark,
});

/** What somebody does in a shop, as he remembers it. */
export class Desk implements Work {
  bill: Bill = this.newBill();
  beside: Work['beside'] = [];
  changed: Work['changed'];
  /** The bills that were put aside, as the server has them. */
  readonly suspended: Bill[] = [];
  /** Those that were saved today. */
  readonly saved: Bill[] = [];

  constructor(
    readonly shop: { id: number; name: string },
    private readonly usualPrice: (sku: Sku) => number,
  ) {}

  get isElsewhere() {
    return this.shop.id !== BOSS.shopId;
  }

  /** Nothing is on the bill, nor on its way there. */
  get isEmpty() {
    return !this.bill.lines.length && !this.beside.length;
  }

  /** The better of both discounts counts. */
  get rate() {
    const { party, rate } = this.bill;
    return Math.min(rate, party?.rate ?? 1);
  }

  priceOf(sku: Sku) {
    return this.usualPrice(sku) * (sku.isSpecial ? 1 : this.rate);
  }

  /** One more piece of the same goods costs what was agreed. */
  add(sku: Sku, num: number, price?: number) {
    const { lines } = this.bill;
    const present = lines.find((one) => one.sku === sku && one.num < 0 === num < 0);
    const isTyped = price !== undefined;
    const line = present ?? { sku, num: 0, price: price ?? this.priceOf(sku), isTyped };
    if (!present) lines.push(line);
    line.num += num;
    return line;
  }

  /** What lies beside the bill comes onto it. */
  takeBeside() {
    for (const { sku, num, price } of this.beside) this.add(sku, num, price);
    this.beside = [];
  }

  get changedLine() {
    const { changed, bill } = this;
    return changed && bill.lines.find(({ sku, num }) => sku === changed.sku && num > 0);
  }

  takeChanges() {
    const { changed, changedLine: line } = this;
    if (!line || !changed) return;
    line.num += changed.num;
    line.price = changed.price ?? line.price;
    line.isTyped ||= changed.price !== undefined;
    this.changed = undefined;
  }

  /** The open bill as the server has it. */
  get stored() {
    const { billNo } = this.bill;
    return billNo
      ? [...this.suspended, ...this.saved].find((one) => one.billNo === billNo)
      : undefined;
  }

  /** The open bill is put aside. */
  suspend(billNo: string) {
    this.forget(this.suspended);
    this.suspended.push({ ...copyOf(this.bill), billNo });
    this.bill = this.newBill();
  }

  /** The open bill is saved. */
  save(billNo: string) {
    this.forget(this.suspended);
    this.forget(this.saved);
    this.saved.push({ ...copyOf(this.bill), billNo });
    this.bill = this.newBill();
  }

  private forget(bills: Bill[]) {
    const place = bills.findIndex(({ billNo }) => billNo === this.bill.billNo);
    if (this.bill.billNo && place >= 0) bills.splice(place, 1);
  }

  newBill(): Bill {
    return { lines: [], rate: 1, staff: '李木子', remark: '' };
  }

  giveUp() {
    if (this.stored) this.stored.draft = undefined;
    Object.assign(this, { bill: this.newBill(), beside: [], changed: undefined });
  }

  /** A bill that the server has isn't opened by itself after a start: its changes wait with it. */
  leaveAside() {
    const { bill, beside, changed, stored } = this;
    if (!stored) return;
    stored.draft = { bill, beside, changed };
    Object.assign(this, { bill: this.newBill(), beside: [], changed: undefined });
  }

  takeUp(stored: Bill) {
    Object.assign(this, stored.draft ?? { bill: copyOf(stored) });
  }
}
