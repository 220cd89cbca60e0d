import { randomUUID } from 'node:crypto';
import { NEEDS_CONSENT } from '../../../src/bill/saveRefusals';
import { minus, plus } from '../../../src/core/numbers/DecimalMath';
import { isUnsold } from '../../bill/unsold';
import type { Bill } from '../../core/billKinds';
import type { Form } from '../../core/people/session';
import { seededRandom } from '../../core/random';
import { total } from '../../core/records/ledger';
import { dateText, find, insert } from '../../core/records/record';
import { HERE, SESSION, type StoryShop, type Ways } from '../stories/storyShop';

/** What a voucher is worth that somebody has bought elsewhere. */
export const VOUCHER_MONEY = 50;
export const VOUCHERS = 99;

/** In the question whether gifts of a recharge stay although its money goes. */
const GIFTS_STAY = '没有收回';

/** How bills are cancelled, by what they do. */
const CANCEL = {
  sale: 'vx-rofa-cancellationBill',
  refund: 'vx-rofa-cancellationBill',
  payment: 'vx-mdm-canclePayForCollectMoney',
  recharge: 'vx-rofa-finInVipRechargeBill-deleteBill',
  order: 'vx-rofa-orderCancellation',
  pass: 'vx-rofa-timesCardRecharge-cancel',
  use: 'vx-rofa-cancellationBill',
  rank: 'vx-rofa-svipBill-cancel',
} as const;

export type SavedKind = keyof typeof CANCEL;

/** A bill in force, as it was typed last. */
export interface Saved {
  id: number;
  kind: SavedKind;
  form: Form;
  /** The order, or the sale to nobody, whose goods are on this bill by now. */
  of?: Saved;
  /** What its customer gave away: he took less for his goods than these had cost. */
  lost?: number;
}

/** What a cashier ticks who wants nothing to stay that belongs to a bill. */
const ALL_BOXES = {
  returnUsedCoupons: true,
  deleteGrantCoupons: true,
  deleteBilledCash: true,
  reclaimBenefits: true,
  revokeGroupon: true,
};

/** Some customers at a till: what they do there, and what they should have by it. */
export class Life {
  random = seededRandom(1);
  bills: Saved[] = [];
  /** What happened, as a person would tell it. */
  readonly told: string[] = [];
  /** To what the cashier has agreed, and what wasn't possible. */
  readonly questions: string[] = [];
  readonly refusals: string[] = [];
  /** Who brought the first customer, he himself, and somebody for whom he may be taken. */
  readonly friend: number;
  readonly first: number;
  readonly other: number;

  /** Bought from a platform, which pays the shop for it. */
  readonly voucher: Form;
  private readonly moneyBefore: number;

  constructor(
    readonly shop: StoryShop,
    readonly ways: Ways,
  ) {
    shop.setWays(ways);
    const join = (userName: string, referrerId = 0): number =>
      this.ask('vx-mdm-saveCustomer', { userName, referrerId }).val;
    this.friend = join('介绍人');
    this.first = join('客人', this.friend);
    this.other = join('另一位客人');
    const worth = { dealMarketPrice: VOUCHER_MONEY, count: VOUCHERS };
    this.voucher = insert('grouponCoupon', { code: `V${this.first}`, ...worth }, SESSION);
    this.moneyBefore = this.inAccounts;
  }

  private get inAccounts() {
    const { cashIn, walletIn } = this.shop;
    return plus(total('account', cashIn(HERE)), total('account', walletIn(HERE)));
  }

  /** What the shop has got from them so far. */
  get received() {
    return minus(this.inAccounts, this.moneyBefore);
  }

  get people() {
    return [this.friend, this.first, this.other];
  }

  nameOf = (compId: number) =>
    ({ 0: 'somebody', [this.first]: 'Anna', [this.other]: 'Bea', [this.friend]: 'the friend' })[
      compId
    ];

  ask(method: string, form?: object): Form {
    return this.shop.tills[HERE].ask(method, form);
  }

  page = ({ id }: Saved) => this.ask('vx-rofa-getBillFull', { id });

  purse = (traderId: number) =>
    this.ask('vx-acct-get-balanceAndScore', { traderKind: 2, traderId });

  coupons(compId: number): Form[] {
    const asked = { main: { compId }, details: [] };
    return this.ask('vx-rofa-salesbill-usableCoups', asked).usableCoups;
  }

  /** A refused save leaves everything as it was; who is asked goes on, but gives nothing away. */
  attempt(method: string, form: Form): number | undefined {
    const { code, msg, data } = this.shop.tills[HERE].post(method, form);
    if (code === NEEDS_CONSENT && !msg.includes(GIFTS_STAY)) {
      this.questions.push(msg);
      return this.attempt(method, { ...form, consent: msg });
    }
    if (code !== 0) this.refusals.push(`${method} ${msg}`);
    return code === 0 ? data.val : undefined;
  }

  get givenAway() {
    return plus(0, ...this.bills.map(({ lost = 0 }) => lost));
  }

  save(
    method: string,
    kind: SavedKind,
    form: Form,
    { of, lost }: Pick<Saved, 'of' | 'lost'> = {},
  ): Saved | undefined {
    const main = { hashKey: randomUUID(), shopId: HERE, proDate: dateText(), ...form.main };
    const typed = { isPend: 0, payways: [], details: [], fin: {}, ...form, main };
    const id = this.attempt(method, typed);
    if (!id) return undefined;
    const saved = { id, kind, form: typed, of, lost };
    this.bills = [...this.bills.filter((bill) => bill.id !== id && bill !== of), saved];
    return saved;
  }

  ofKind = (...kinds: SavedKind[]) => this.bills.filter(({ kind }) => kinds.includes(kind));

  pick = (...kinds: SavedKind[]): Saved | undefined => this.random.pick(this.ofKind(...kinds));

  cancel(bill: Saved) {
    const { securityCode } = this.shop;
    if (!this.attempt(CANCEL[bill.kind], { id: bill.id, securityCode, ...ALL_BOXES })) return false;
    this.bills = this.bills.filter((one) => one !== bill);
    if (bill.of) this.bills.push(bill.of);
    this.tell(`cancels ${this.titleOf(bill)}`);
    return true;
  }

  /** Whether a sale lies there until a phone pays it. */
  waits({ id }: Saved) {
    const sale = find('sale', id, SESSION) as Bill | undefined;
    return sale?.flag === 1 && isUnsold(sale);
  }

  private places = new Map<number, number>();

  /** Bills have short numbers in what is told. */
  titleOf({ id, kind }: Saved) {
    const place = this.places.get(id) ?? this.places.size + 1;
    this.places.set(id, place);
    return `${kind} ${place}`;
  }

  tell(what: string) {
    this.told.push(what);
  }
}
