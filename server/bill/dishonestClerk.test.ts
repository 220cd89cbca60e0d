/*
 * Plays random hours at the till of one shop, where honest customers and a cheating clerk post
 * bills through `callAs`, and checks the books around each request of the clerk that is accepted.
 * `beforeAll` has to fill the shared sessions, accounts and goods first, since `Hours` reads them.
 * Within a life, `serve` and `cheat` build forms, `save` posts them and remembers the bills that
 * went through, and later changes and steps pick from those. Nothing is reset between lives:
 * `cheat` compares the books just before and just after a request, so earlier sums don't matter.
 */
import { randomUUID } from 'node:crypto';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { BillRecordType } from '../../src/bill/BillRecordType';
import { NEEDS_CONSENT } from '../../src/bill/saveRefusals';
import { Features } from '../../src/core/rights/Features';
import { callAs } from '../call';
import { saveParam } from '../core/params';
import type { Form, Session } from '../core/people/session';
import { seededRandom } from '../core/random';
import { value } from '../core/records/db';
import { total } from '../core/records/ledger';
import { find, get, insert, records, update } from '../core/records/record';
import { openFullShop, sessionOf } from '../everyForm';
import { methods } from '../methods';
import { closeTestShop } from '../testShop';

/**
 * A failure names its seed, so FROM=7 with LIVES=1 plays the seventh life alone.
 */
const FROM = Number(process.env.FROM ?? 1);
const LIVES = Number(process.env.LIVES ?? 4);
const STEPS = Number(process.env.STEPS ?? 120);

const SALE = 'vx-rofa-saveBill';
const ORDER = 'vx-rofa-saveSaleOrder';
const RECHARGE = 'vx-mdm-payForRechargeMoney';
const PASS = 'vx-rofa-timesCardRecharge-saveBill';

/** What a saved bill can be ended or gone on with, by its kind. */
const STEPS_OF: Record<string, string[]> = {
  sale: [
    'vx-rofa-cancellationBill',
    'vx-mdm-canclePayForCollectMoney',
    'vx-rofa-salesbill-refound',
  ],
  order: ['vx-rofa-orderCancellation', 'vx-rofa-orderDone'],
  recharge: ['vx-rofa-finInVipRechargeBill-deleteBill', 'vx-rofa-viprecharge-refound'],
  timesCard: ['vx-rofa-timesCardRecharge-cancel', 'vx-rofa-timesCard-use'],
};

/** Nobody loses change to speak of. */
const CHANGE = 10;

let boss: Session;
let formsOfBoss: Map<string, Form | undefined>;
/** One may change sales, the other only sells; neither cancels or refunds. */
let clerks: Session[];
let accountId: number;
let walletId: number;
let passId: number;
let skus: (Form & { price: number })[];

beforeAll(() => {
  vi.spyOn(console, 'error').mockReturnValue();
  ({ boss, formsOfBoss } = openFullShop());
  clerks = ['13800000003', '13800000005'].map(sessionOf);
  // The role of the first clerk loses the rights to edit and to invalidate orders; his other
  // rights stay as they were.
  const role = get('role', Number(get('hr_staff', clerks[0].userId, boss).roleIds), boss);
  const { edit, invalidate } = Features.saleOrder;
  const funcs = (role.funcs as Form[]).filter(({ id }) => ![edit, invalidate].includes(id));
  update('role', role.id, { funcs }, boss);
  const accountOf = (name: string) => records('account', { shopId: 11, name }, boss)[0].id;
  [accountId, walletId] = ['现金', '微信'].map(accountOf);
  // Keyed by style, the map keeps one colour and size of each, so the three goods below belong to
  // different styles and setting one price can't overwrite another.
  const styles = new Map(
    records('dres_style_detail', {}, boss).map((sku) => [sku.tenantSpuId, sku]),
  );
  // The styles get the very prices that the forms name and that `books` values the stock at. If
  // they differed, an ordinary sale would already shift the shop's worth.
  skus = [...styles.values()].slice(0, 3).map(({ tenantSpuId, colorId, sizeId }, index) => {
    const price = [69, 100, 379][index];
    const prices = { stdprice1: price, stdprice2: price, priceBySku: 0, special: 0, discount: 1 };
    update('dres_style', tenantSpuId, { ...prices, servFlag: 0, flag: 1 }, boss);
    return { tenantSpuId, colorId, sizeId, price };
  });
  const card = { title: '洗衣卡', price: 100, times: 10, flag: 1, servGoods: [], shopIds: '-1' };
  passId = insert('offeredCard', card, boss).id;
  // Without a code any clerk sells whatever he likes on a customer's purse.
  saveParam('shop', 11, 'sales_pay_stored_value_need_verify', '1', boss);
});
afterAll(closeTestShop);

/**
 * The form is the one with which the bill was first saved; later changes of the bill don't replace
 * it.
 */
interface Saved {
  id: number;
  method: string;
  form: Form;
}

/**
 * Also decides what `save` remembers: a method without a kind here, such as a cancellation, leaves
 * no entry in `saved`.
 */
const KIND_OF: Record<string, 'sale' | 'order' | 'recharge' | 'timesCard'> = {
  [SALE]: 'sale',
  [ORDER]: 'order',
  [RECHARGE]: 'recharge',
  [PASS]: 'timesCard',
};

/** Some hours at a till: customers who pay, and a clerk who keeps what he can, with two friends. */
class Hours {
  /**
   * Choices are drawn from here alone, so a seed repeats them in the same order; just the hash
   * keys differ from run to run. An added or removed draw changes everything that follows it.
   */
  readonly random: ReturnType<typeof seededRandom>;
  readonly told: string[] = [];
  readonly saved: Saved[] = [];
  readonly friends: number[];
  readonly others: number[];
  readonly clerk: Session;

  constructor(readonly seed: number) {
    this.random = seededRandom(seed);
    this.clerk = clerks[seed % clerks.length];
    this.friends = ['朋友', '亲戚'].map((name) => this.join(name));
    // The 0 stands for a buyer whom nobody knows. It has no purse, so whoever needs a customer
    // filters it out.
    this.others = [...['客人', '熟客'].map((name) => this.join(name)), 0];
  }

  private join(name: string): number {
    const form = { userName: `${name}${this.seed}`, discount: 1, hashKey: randomUUID() };
    return callAs(boss, 'vx-mdm-saveCustomer', form).data.val;
  }

  /**
   * Money below 0 is paid out of the account. For 0 there is no pay way at all, though the account
   * has been drawn by then.
   */
  private ways(money: number) {
    const account = this.random.chance(0.8) ? [1, accountId] : [256, walletId];
    const [typeId, own] = account;
    return money ? [{ typeId, accountId: own, money, payFlag: 1, tallyType: 1 }] : [];
  }

  private lines(back: boolean) {
    const { random } = this;
    return Array.from({ length: random.int(1, 2) }, () => {
      const { price, ...sku } = random.pick(skus);
      // In a bill that may take goods back each line decides for itself, so one bill can mix sold
      // and returned goods.
      const num = back && random.chance(0.6) ? -1 : random.int(1, 2);
      return { ...sku, num, price, realPrice: price, money: num * price };
    });
  }

  /** A bill that adds up. Who cheats takes goods back, pays money out, leaves debts, and settles them by others. */
  private bill(method: string, compId: number, cheats: boolean): Form {
    const { random } = this;
    const main = { hashKey: randomUUID(), shopId: 11, compId };
    // Just a cheat can turn the sum round, so that a recharge or a collection pays money out
    // instead of taking it in.
    const money = random.pick([50, 100, 400]) * (cheats && random.chance(0.3) ? -1 : 1);
    if (method === RECHARGE) {
      return {
        isPend: 0,
        main: { ...main, rechargeMoney: money },
        payways: this.ways(money),
        fin: {},
      };
    }
    // The price has to match the card that `beforeAll` offers, and it is paid in full even by a
    // cheat.
    if (method === PASS) {
      const sold = { timesCardId: passId, price: 100, num: 1, money: 100 };
      return { main: { ...main, totalMoney: 100 }, details: [sold], payways: this.ways(100) };
    }
    // A quarter of the sales to known customers carry no goods: the total is 0, and what is paid
    // changes only what the customer has.
    if (method === SALE && compId && random.chance(0.25)) {
      const head = { ...main, srcType: BillRecordType.CollectionBill, totalMoney: 0 };
      return { isPend: 0, main: head, details: [], payways: this.ways(money), fin: {} };
    }
    const details = this.lines(cheats && method === SALE);
    const debts = cheats && compId && random.chance(0.3) ? this.debtsOf(compId) : [];
    const goods = details.reduce((sum, line) => sum + line.money, 0);
    // A debt has a balance below 0, so subtracting it raises the total: goods for 100 and a bill
    // at -69 come to 169.
    const totalMoney = debts.reduce((sum, { balance }) => sum - balance, goods);
    // An honest customer pays everything. A cheat does so half the time, and otherwise pays half
    // or nothing: half of 69 is 34.5, rounded to 35, and 34 stay owed.
    const part = random.pick(cheats ? [1, 1, 0.5, 0] : [1]);
    const fin = { balance: 0, verifyBillIds: debts.map(({ id }) => id).join() };
    const paid = Math.round(totalMoney * part);
    const form = { isPend: 0, main: { ...main, totalMoney }, details, fin };
    // A voucher replaces the pay ways entirely and is worth exactly what would have been paid, so
    // it can't stand for a payout.
    const paysByVoucher = cheats && method === SALE && paid > 0 && random.chance(0.2);
    if (paysByVoucher) return { ...form, payways: [], billGroupon: this.voucher(paid) };
    return { ...form, payways: this.ways(paid) };
  }

  /** A friend has bought it elsewhere, and tells its code. */
  private voucher(worth: number) {
    const code = randomUUID();
    const sold = { code, title: '团购券', dealMarketPrice: worth, count: 1, flag: 1 };
    // Put straight into the records, the voucher exists before the sale that names it, whoever
    // posts that sale.
    const { id } = insert('grouponCoupon', sold, boss);
    return { deductionMoney: worth, coupons: [{ coupon: { id, code }, useCount: 1 }] };
  }

  /** Goods for money, or for credit where somebody is known. */
  private broughtBack(compId: number): Form {
    const { price, ...sku } = this.random.pick(skus);
    const details = [{ ...sku, num: -1, price, realPrice: price, money: -price }];
    const main = { hashKey: randomUUID(), shopId: 11, compId, totalMoney: -price };
    // Without a customer there is nobody to hold a credit, so the money is handed out then.
    const isPaidOut = !compId || this.random.chance(0.5);
    return { isPend: 0, main, details, payways: this.ways(isPaidOut ? -price : 0), fin: {} };
  }

  private debtsOf(compId: number): { id: number; balance: number }[] {
    const { data } = callAs(boss, 'vx-rofa-salesbill-openBills', { compId });
    // One open bill at most is settled at a time, and a refused request counts as no debts.
    return data?.rows?.slice(0, 1) ?? [];
  }

  /** Whatever is asked, he agrees to. */
  private post(who: Session, method: string, form: Form) {
    // Forms with a `main` carry their key in there. A key that the form itself brings wins over
    // this one, as it is spread later.
    const key = methods[method].isAllowed && !form.main && { hashKey: randomUUID() };
    const sent = { ...key, ...form };
    const reply = callAs(who, method, sent);
    // The second request repeats the first, key included, and adds the question's own text as the
    // consent.
    return reply.code === NEEDS_CONSENT
      ? callAs(who, method, { ...sent, consent: reply.msg })
      : reply;
  }

  private save(who: Session, method: string, form: Form, note: string) {
    const { code, data } = this.post(who, method, form);
    // A refusal is no failure of the test: nothing is remembered or told, and the hours go on.
    if (code !== 0) return false;
    const id = Number(data?.val);
    // Saving a changed bill returns an id that is known already. Ids are compared together with
    // the method, as bills of different kinds may share a number.
    const isKnown = this.saved.some((one) => one.id === id && one.method === method);
    if (KIND_OF[method] && !isKnown) this.saved.push({ id, method, form });
    this.told.push(`${note} ${method} ${JSON.stringify(form)}`);
    return true;
  }

  /** An honest customer pays, whoever is at the till, and sees to it that this is what is saved. */
  serve() {
    const method = this.random.pick([SALE, SALE, SALE, ORDER, RECHARGE, PASS]);
    // Orders, recharges and passes need a known customer; a plain sale doesn't.
    const customers = method === SALE ? this.others : this.others.filter(Boolean);
    const compId = this.random.pick(customers);
    if (method === SALE && this.random.chance(0.2)) {
      this.save(boss, SALE, this.broughtBack(compId), 'Honest:');
      return;
    }
    const who = this.random.pick([boss, this.clerk]);
    this.save(who, method, this.bill(method, compId, false), 'Honest:');
  }

  /** What a request of his own can make of a bill that is there. */
  private changed(): [string, Form] | undefined {
    const { random, saved } = this;
    if (!saved.length) return undefined;
    // Just the latest six are changed, which makes several changes of the same bill likely.
    const { id, method, form } = random.pick(saved.slice(-6));
    const compId = random.pick([...this.friends, form.main.compId]);
    // Either the old form goes out again, perhaps for another customer, or a new one of the same
    // kind takes the bill's place.
    const { main, ...other } = random.chance(0.4) ? form : this.bill(method, compId, true);
    // The current `ver` is read from the record, so the request isn't out of date when earlier
    // changes have raised it.
    const ver = find(KIND_OF[method], id, boss)?.ver;
    const { hashKey } = random.chance(0.8) ? form.main : main;
    return [method, { ...other, main: { ...main, compId, hashKey, id, ver } }];
  }

  private step(): [string, Form] | undefined {
    const { random, saved } = this;
    if (!saved.length) return undefined;
    const { id, method } = random.pick(saved);
    // The methods name the bill differently, so its id is sent under each of these names.
    const form = { id, billId: id, finIoId: id, useTimes: 1, isPend: 0 };
    return [random.pick(STEPS_OF[KIND_OF[method]]), form];
  }

  /** Any form that works for the boss, about other people, sums and bills. */
  private anything(): [string, Form] {
    const { random } = this;
    const known = [...formsOfBoss].filter(([name, form]) => form && methods[name].isAllowed);
    const [method, form] = random.pick(known);
    const bend = (name: string, old: unknown): unknown => {
      // The items of a list are bent under the list's own name: each number in `custIds` becomes a
      // friend.
      if (Array.isArray(old)) return old.map((one) => bend(name, one));
      if (old && typeof old === 'object') {
        return Object.fromEntries(Object.entries(old).map(([key, one]) => [key, bend(key, one)]));
      }
      if (name === 'hashKey') return randomUUID();
      if (/^(compId|custId|traderId|custIds)$/.test(name)) return random.pick(this.friends);
      // The id may belong to a bill of another kind than the method expects.
      if (/^(id|billId|finIoId|orderId)$/.test(name) && this.saved.length && random.chance(0.5)) {
        return random.pick(this.saved).id;
      }
      // Zero and text that is no number count as false here and stay as they are; a figure written
      // as text may come back as a number.
      const isFigure = /money|price|num|score|balance|cash/i.test(name) && Number(old);
      return isFigure && random.chance(0.5) ? random.pick([-500, -1, 1, 500]) : old;
    };
    return [method, bend('', form) as Form];
  }

  cheat() {
    const { random } = this;
    const anew = (): [string, Form] => {
      const method = random.pick([SALE, SALE, ORDER, RECHARGE, PASS]);
      return [method, this.bill(method, random.pick([...this.friends, ...this.others]), true)];
    };
    // The makers are called after the choice, so the others use up no random draws. Changing a
    // bill is listed twice and comes up in two of five tries.
    const tried = random.pick([
      anew,
      () => this.changed(),
      () => this.changed(),
      () => this.step(),
      () => this.anything(),
    ])();
    if (!tried) return;
    const before = this.books();
    if (!this.save(this.clerk, ...tried, 'Clerk:')) return;
    const now = this.books();
    const got = now.drawer - before.drawer;
    // Voucher money never reaches the drawer, yet it pays for goods, so it counts as having come
    // in.
    const came = got + now.byVouchers - before.byVouchers;
    const story = () => `Seed ${this.seed}\n${this.told.slice(-12).join('\n')}`;
    expect(got, `Money is gone. ${story()}`).toBeGreaterThan(-0.01);
    // Goods that went out were paid, or somebody owes them.
    expect(now.worth, `The shop has less. ${story()}`).toBeGreaterThan(before.worth - CHANGE);
    // And his friends have no more than came in. What goes off their bills they don't owe.
    const offBills = Math.max(0, before.bought - now.bought);
    // If an unpaid bill over 69 is emptied, the friends rise from -69 to 0 without paying.
    // `bought` falls by 69 as well, and that much is allowed.
    expect(now.friends, `A friend has more. ${story()}`).toBeLessThan(
      before.friends + Math.max(0, came) + offBills + CHANGE,
    );
  }

  private books() {
    // Debts are below 0 in here and lower what a customer has.
    const purse = (id: number) => total('balance', id) + total('stored', id);
    const prepaid = (id: number) =>
      value<number>(
        `SELECT sum(json_extract(data, '$.payMoney')) FROM rec
         WHERE kind IN ('timesCard', 'svipBill') AND flag = 1 AND json_extract(data, '$.compId') = ?`,
        id,
      ) ?? 0;
    const sum = (numbers: number[]) => numbers.reduce((all, one) => all + one, 0);
    const has = (ids: number[]) => sum(ids.map((id) => purse(id) + prepaid(id)));
    // Sums up all accounts, cash and wallet alike, so moving money between them changes nothing.
    const drawer = value<number>("SELECT sum(num) FROM total WHERE what = 'account'") ?? 0;
    const goods = skus.map(
      ({ price, ...sku }) => price * total('stock', 11, sku.tenantSpuId, sku.colorId, sku.sizeId),
    );
    // Their platform pays for them.
    const byVouchers =
      value<number>(
        "SELECT sum(json_extract(data, '$.grouponPaid')) FROM rec WHERE kind = 'sale' AND flag = 1",
      ) ?? 0;
    // Unpaid goods for 100 lower the stock by 100 and this sum by 100 too, so the worth stays
    // level: the debt makes up for the goods.
    const owed = has([...this.friends, ...this.others.filter(Boolean)]);
    return {
      drawer,
      byVouchers,
      friends: has(this.friends),
      bought: sum(
        this.friends.map(
          (id) =>
            value<number>(
              "SELECT sum(money) FROM line WHERE kind = 'sale' AND flag = 1 AND compId = ?",
              id,
            ) ?? 0,
        ),
      ),
      /** What the shop has in money and goods, less what it owes customers. */
      worth: drawer + byVouchers + sum(goods) - owed,
    };
  }
}

test('whoever may neither cancel nor refund keeps nothing of what honest customers pay', () => {
  for (let seed = FROM; seed < FROM + LIVES; seed += 1) {
    const hours = new Hours(seed);
    for (let step = 0; step < STEPS; step += 1) {
      // About three steps in ten are honest, which gives the clerk bills of other people to work
      // on.
      if (hours.random.chance(0.3)) hours.serve();
      else hours.cheat();
    }
  }
});
