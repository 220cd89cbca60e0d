import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { splitRefund } from '../../src/bill/refund/splitRefund';
import { NEEDS_CONSENT } from '../../src/bill/saveRefusals';
import { divide, minus, plus, round, times } from '../../src/core/numbers/DecimalMath';
import type { Form } from '../core/people/session';
import { seededRandom } from '../core/random';
import { total } from '../core/records/ledger';
import { dateText, find } from '../core/records/record';
import { customerAccount } from '../standing/standingOf';
import { testCoupon } from '../testCoupon';
import { closeTestShop, logIn, openTestShop } from '../testShop';
import { originsOf } from './lastBought';

const DAY_MS = 24 * 60 * 60 * 1000;
const START = Date.parse('2026-06-01T10:00:00Z');
const STEPS = Number(process.env.STEPS ?? 14);
const SAVE = 'vx-rofa-saveBill';
const PRINCIPAL = 16;
const GIFT = 33554432;
const SESSION = { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' };

let coupon: number;

beforeAll(() => {
  vi.useFakeTimers({ toFake: ['Date'], now: START });
  openTestShop();
  const { ask } = logIn();
  coupon = ask(
    'vx-rofa-saveCoup',
    testCoupon(15, { groupValueLimit: 100, receiveEffectPeriod: 365 }),
  ).val;
  const days = Array.from({ length: 15 }, (_, index) => 2 * index + 1);
  const doubled = { kind: 'memberDay', scoreTimes: 2, type: 'monthly', days, flag: 1 };
  ask('vx-score-autoMultiPoints-save', doubled);
});
afterAll(() => {
  closeTestShop();
  vi.useRealTimers();
});

const sumOf = (rows: Form[], field: string) => plus(0, ...rows.map((row) => Number(row[field])));

const isOwn = ({ typeId }: Form) => [PRINCIPAL, GIFT].includes(typeId);
const own = (typeId: number, money: number) =>
  money ? [{ typeId, money, payFlag: 1, tallyType: 1 }] : [];

interface Customer {
  id: number;
  /** Money that he gave to the shop, and gift money that paid for goods. */
  paid: number;
  /** What the goods were to cost that he has. */
  worth: number;
  /** What is left of the gifts that came with his recharges. */
  gift: number;
  /** How many coupons he has ever got. */
  coupons: number;
}

/** Two customers for some weeks, by what stood on the pages. */
function openLife(seed: number) {
  const random = seededRandom(seed);
  const boss = logIn();
  const { ask } = boss;
  const skus: Form[] = ask('vx-syncdata', { table: 'dres_style_detail', pageSize: 60 }).rows.filter(
    ({ tenantSpuId }: Form, index: number, all: Form[]) =>
      all.findIndex((other) => other.tenantSpuId === tenantSpuId) === index,
  );
  const shop = { shopId: 11 };
  // Shops keep what was given to a customer apart from what he paid in, or show him one purse.
  const isApart = random.chance(0.6);
  ask('vx-fin-acct-finAcctComp-saveRechargePayMode', { payMode: isApart ? 2 : 0 });
  const accounts = ask('vx-fin-acct-list-by-tenantReal', shop).rows as Form[];
  const accountId = accounts.find(({ name }) => name === '现金')?.id;
  let key = 0;
  const customers = [1, 2].map((index): Customer => {
    const { val: id } = ask('vx-mdm-saveCustomer', { userName: `客人${seed}-${index}` });
    return { id, paid: 0, worth: 0, gift: 0, coupons: 0 };
  });
  const customerOf = (id: number) => customers.find((one) => one.id === id) ?? customers[0];
  const sales: number[] = [];
  const collections: Form[] = [];
  const recharges: Form[] = [];
  const refunds: number[] = [];
  /** Bills on which goods came back without their sale. */
  const looseReturns: number[] = [];
  const refusals: string[] = [];

  const head = (main: Form): Form => {
    key += 1;
    return { hashKey: `life ${seed} ${key}`, ...shop, proDate: dateText(), ...main };
  };
  const cash = (money: number) =>
    money ? [{ typeId: 1, accountId, money, payFlag: 1, tallyType: 1 }] : [];
  const load = (id: number) => ask('vx-rofa-getBillFull', { id });
  const purse = ({ id: traderId }: Customer) =>
    ask('vx-acct-get-balanceAndScore', { traderKind: 2, traderId });
  const owes = (customer: Customer) => Math.max(0, -purse(customer).balance);
  /** Without those that the shop gives by itself. */
  const couponsOf = ({ id: compId }: Customer, more: Form = {}): Form[] =>
    ask('vx-rofa-salesbill-usableCoups', {
      main: { compId },
      details: [],
      ...more,
    }).usableCoups.filter(({ coupId }: Form) => coupId === coupon);

  const line = (sku: Form, num: number, realPrice: number): Form => ({
    tenantSpuId: sku.tenantSpuId,
    colorId: sku.colorId,
    sizeId: sku.sizeId,
    num,
    // What is cheaper than its own price may have the money of a coupon, which is spent then.
    price: realPrice,
    realPrice,
    money: round(times(num, realPrice), 2),
  });

  /** What activities take off as the page asks for it; a changed sale of the same goods keeps its own. */
  function offers(main: Form, details: Form[], own?: Form[]) {
    const { rows } = ask('vx-config-loadFullReductionResult', { main, details });
    const known = new Set(own?.map(({ actId }) => actId));
    const reached = rows.filter(
      ({ id, reachedAct }: Form) => reachedAct && (!own || known.has(id)),
    );
    return { actIds: reached.length ? reached.map(({ id }: Form) => id) : [-1], rows: reached };
  }

  /** A refused save leaves everything as it was; who is asked goes on. */
  function attempt(method: string, form: Form): Form | undefined {
    const { code, msg, data } = boss.post(method, form);
    if (code === NEEDS_CONSENT) return attempt(method, { ...form, consent: msg });
    if (code !== 0) refusals.push(msg);
    return code === 0 ? data : undefined;
  }

  /** What the sale comes to, with what activities and its coupon take off. */
  function priced(main: Form, details: Form[], coupons: Form[], acts?: Form[]): Form {
    const { actIds, rows } = offers(main, details, acts);
    const parts = { details, actIds, couponKeys: coupons };
    const { code, data } = boss.post('vx-rofa-salesbill-calculate', { main, ...parts });
    // The cashier takes a coupon out that this sale is too small for by now.
    if (code !== 0) return priced(main, details, [], acts);
    const { coupMoney } = data;
    const totalMoney = minus(sumOf(details, 'money'), sumOf(rows, 'actMoney'), coupMoney);
    return { ...parts, main: { ...main, totalMoney }, totalMoney };
  }

  const pick = () => (sales.length ? load(random.pick(sales)) : undefined);

  /** Takes a bill into the books as its page shows it, or out of them again. */
  function book({ main, payways, fin }: Form, sign: 1 | -1) {
    const customer = customerOf(main.compId);
    const { giftPayMoney } = fin;
    const byHand = payways.filter((way: Form) => !isOwn(way));
    const typed = payways.filter(({ typeId }: Form) => typeId === GIFT);
    if (isApart) expect(giftPayMoney).toBe(sumOf(typed, 'money'));
    customer.worth = plus(customer.worth, times(sign, main.totalMoney));
    customer.paid = plus(customer.paid, times(sign, plus(sumOf(byHand, 'money'), giftPayMoney)));
    customer.gift = minus(customer.gift, times(sign, giftPayMoney));
  }

  /** Saves the sale again with something changed; gives what it comes to. */
  function change(full: Form, main: Form, details: Form[], acts?: Form[]) {
    const seen = { id: full.main.id, ver: full.main.ver, compId: full.main.compId };
    const now = head({ proDate: full.main.proDate, ...seen, ...main });
    const isSame = now.compId === full.main.compId;
    const { totalMoney, ...form } = priced(now, details, isSame ? full.coups : [], acts);
    // Nobody's own money pays for somebody else, nor more than the goods.
    let due = isSame ? Math.max(0, totalMoney) : 0;
    const payways = full.payways.flatMap(({ vxCaption: _caption, id: _id, ...way }: Form) => {
      if (!isOwn(way)) return way;
      const money = Math.min(way.money, due);
      due = minus(due, money);
      return own(way.typeId, money);
    });
    if (!attempt(SAVE, { isPend: 0, ...form, payways, fin: {} })) return full.main.totalMoney;
    book(full, -1);
    book(load(full.main.id), 1);
    return totalMoney;
  }

  function giveBack(full: Form, nums: number[]) {
    const details = full.details.flatMap((sold: Form, index: number) => {
      const left = minus(sold.num, sold.returnNum);
      const num = Math.min(nums[index], left);
      if (!(num > 0)) return [];
      const realPrice = divide(sold.moneyForReturn, left);
      return { ...line(sold, -num, realPrice), relBillDetId: sold.id };
    });
    if (!details.length) return;
    const totalMoney = sumOf(details, 'money');
    const { compId, id, unpaidMoney } = full.main;
    // The page proposes all that was paid, as it came; it may also go to the customer's own money.
    const payable = Math.max(0, minus(-totalMoney, unpaidMoney));
    const isCredit = random.chance(0.2);
    const payways = splitRefund(payable, full.waysBack, 2).flatMap(({ typeId, money }: Form) => {
      if (typeId === GIFT && isApart) return own(GIFT, -money);
      return isOwn({ typeId }) || isCredit ? own(PRINCIPAL, -money) : cash(-money);
    });
    const isLast = full.details.every(({ num, returnNum }: Form, index: number) =>
      num > 0 ? nums[index] >= minus(num, returnNum) : true,
    );
    const returnUsedCoupons = full.hasRefundableCoupons && isLast;
    const form = {
      isPend: 0,
      main: head({ compId, srcType: 9, relBillId: id, totalMoney }),
      details,
      payways,
      fin: {},
      returnUsedCoupons,
      // The page asks for it where there is some.
      deleteBilledCash: full.billedCash && true,
    };
    const saved = attempt(SAVE, form);
    if (!saved) throw new Error(refusals.at(-1));
    book(load(saved.val), 1);
    refunds.push(saved.val);
  }

  /** For a piece that he has: others bring what somebody else has paid. */
  function returnPrice({ id: compId }: Customer, sku: Form) {
    const details = [{ ...sku, compId, num: -1 }];
    const [{ overFlag }] = ask('vx-rofa-checkAllGoodSalesNum', { details }).rows;
    return overFlag
      ? undefined
      : ask('vx-config-loadReturnPrice', { ...sku, id: undefined, compId }).val;
  }

  const steps = {
    sell() {
      const customer = random.pick(customers);
      const chosen = skus.slice(0, 4).filter(() => random.chance(0.5));
      const details = (chosen.length ? chosen : [skus[0]]).map((sku) =>
        line(sku, random.int(1, 3), random.int(30, 200) + random.pick([0, 0.5, 0.99])),
      );
      const main = head({ compId: customer.id });
      // Whoever gets something exchanged brings one piece that he has.
      const val = random.chance(0.3) ? returnPrice(customer, skus[0]) : undefined;
      if (val) details.push(line(skus[0], -1, val));
      const [ticked] = random.chance(0.5)
        ? couponsOf(customer, { main, details }).filter(({ usableFlag }) => usableFlag)
        : [];
      const coupons = ticked ? [{ coupId: ticked.coupId, mineId: ticked.mineId }] : [];
      const { totalMoney, ...form } = priced(main, details, coupons);
      const { balance, giftBalance } = purse(customer);
      // His own money pays as much as he likes of what is due.
      const share = (most: number) =>
        random.chance(0.5) ? round(times(Math.max(0, most), random.pick([1, 0.4])), 2) : 0;
      const gift = isApart ? share(Math.min(totalMoney, giftBalance)) : 0;
      const held = isApart || balance < 0 ? balance : plus(balance, Math.max(0, giftBalance));
      const principal = share(Math.min(minus(totalMoney, gift), held));
      const open = minus(totalMoney, gift, principal);
      const part = random.pick([1, 1, 0.5, 0]);
      const rest = owes(customer) ? 0 : totalMoney;
      const money = totalMoney > 0 ? round(times(open, part), 2) : rest;
      const payways = [...cash(money), ...own(PRINCIPAL, principal), ...own(GIFT, gift)];
      const sale = { isPend: 0, ...form, payways, fin: {}, giveBilledCash: 1 };
      const saved = attempt(SAVE, sale);
      if (!saved) return;
      sales.push(saved.val);
      const full = load(saved.val);
      // What he paid in goes first.
      const fromGift = isApart ? gift : Math.max(0, minus(principal, Math.max(0, balance)));
      expect([full.main.totalMoney, full.fin.giftPayMoney]).toEqual([totalMoney, fromGift]);
      book(full, 1);
    },
    recharge(customer = random.pick(customers)) {
      const [money, giftsMoney] = [random.int(50, 400), random.pick([0, 88.8, 250])];
      const main = head({ compId: customer.id, rechargeMoney: money, giftsMoney });
      const form = { main, details: [], payways: cash(money), fin: {} };
      const { val: id } = ask('vx-mdm-payForRechargeMoney', form);
      recharges.push({ id, customer, money, giftsMoney });
      customer.paid = plus(customer.paid, money);
      customer.gift = plus(customer.gift, giftsMoney);
    },
    cancelRecharge() {
      const one = random.pick(recharges);
      if (!one || !attempt('vx-rofa-finInVipRechargeBill-deleteBill', { id: one.id })) return;
      one.customer.paid = minus(one.customer.paid, one.money);
      one.customer.gift = minus(one.customer.gift, one.giftsMoney);
      recharges.splice(recharges.indexOf(one), 1);
    },
    giveCoupon(customer = random.pick(customers)) {
      const given = [{ custId: customer.id, couponId: coupon, num: 1 }];
      const { hashKey } = head({});
      const give = (consent?: string) =>
        boss.post('vx-rofa-grantCoupsV2', given, { hashKey, consent });
      const { code, msg } = give();
      // He may have got one today.
      if (code !== 0) expect(give(msg).code).toBe(0);
      customer.coupons += 1;
    },
    collect() {
      const customer = random.pick(customers);
      const owed = owes(customer);
      if (!owed) return;
      const money = random.pick([owed, round(owed * 0.6, 2)]);
      const rest = minus(owed, money);
      const favorMoney = random.pick([0, Math.min(7.5, rest), rest]);
      const main = head({ compId: customer.id, srcType: 8, totalMoney: 0, favorMoney });
      const { val } = ask(SAVE, { isPend: 0, main, details: [], payways: cash(money), fin: {} });
      customer.paid = plus(customer.paid, money);
      // Less is due for what he has.
      customer.worth = minus(customer.worth, favorMoney);
      collections.push({ id: val, customer, money, favorMoney });
    },
    cancelCollection() {
      const one = random.pick(collections);
      if (!one || !attempt('vx-mdm-canclePayForCollectMoney', { id: one.id })) return;
      one.customer.paid = minus(one.customer.paid, one.money);
      one.customer.worth = plus(one.customer.worth, one.favorMoney);
      collections.splice(collections.indexOf(one), 1);
    },
    correct() {
      const full = pick();
      if (!full) return;
      const proDate = dateText(new Date(Date.now() - random.int(0, 9) * DAY_MS));
      const main = random.pick([{ rem: '改备注' }, { proDate }]);
      expect(change(full, main, full.details, full.acts)).toBe(full.main.totalMoney);
    },
    moveToOther() {
      const full = pick();
      const other = customers.find(({ id }) => id !== full?.main.compId);
      // Nobody brings back what somebody else has bought.
      if (full?.details.every(({ num }: Form) => num > 0))
        change(full, { compId: other?.id }, full.details, full.acts);
    },
    takeLess() {
      const full = pick();
      if (!full) return;
      const [first, ...others] = full.details;
      const less = { ...first, ...line(first, 1, first.realPrice), id: first.id };
      if (first.num > 1) change(full, {}, [less, ...others]);
    },
    takeBack() {
      const full = pick();
      if (full)
        giveBack(
          full,
          full.details.map(() => random.int(0, 2)),
        );
    },
    bringBack() {
      const customer = random.pick(customers);
      const sku = random.pick(skus.slice(0, 4));
      const val = returnPrice(customer, sku);
      if (!val) return;
      const main = head({ compId: customer.id, totalMoney: -val });
      // Nobody pays out what the customer owes.
      const back = owes(customer) ? 0 : random.pick([val, 0]);
      const details = [line(sku, -1, val)];
      const form = { isPend: 0, main, details, payways: cash(-back), fin: {} };
      const saved = attempt(SAVE, form);
      if (!saved) return;
      looseReturns.push(saved.val);
      // What gift money had paid of it is gift money again.
      const { giftPayMoney } = load(saved.val).fin;
      customer.worth = minus(customer.worth, val);
      customer.paid = plus(customer.paid, -back, giftPayMoney);
      customer.gift = minus(customer.gift, giftPayMoney);
    },
    cancel() {
      const full = pick();
      if (!full || !attempt('vx-rofa-cancellationBill', { id: full.main.id })) return;
      book(full, -1);
      sales.splice(sales.indexOf(full.main.id), 1);
    },
    cancelRefund() {
      const id = random.pick(refunds);
      const full = id && load(id);
      if (!full || !attempt('vx-rofa-cancellationBill', { id })) return;
      book(full, -1);
      refunds.splice(refunds.indexOf(id), 1);
    },
    changeOffer() {
      const { rows } = ask('vx-act-list', { groupFlag: 1 });
      if (rows.length && random.chance(0.4)) return ask('vx-act-disable', { id: rows[0].id });
      const value = String(random.pick([5, 20, 41]));
      return ask('vx-act-saveFull', {
        ...(rows[0] && { id: rows[0].id, ver: rows[0].ver }),
        actName: '满减',
        shopIds: '-1',
        spuRange: 3,
        spuList: skus.slice(0, 2).map(({ tenantSpuId: spuId }) => ({ spuId })),
        ruleType: 2,
        execVal: { execType: 22, execOther: [{ num: String(random.pick([100, 250])), value }] },
        startDate: rows[0]?.startDate ?? `${dateText()} 00:00:00`,
        endDate: `${dateText(new Date(Date.now() + 30 * DAY_MS))} 23:59:59`,
      });
    },
  };

  for (const customer of customers) {
    steps.recharge(customer);
    steps.giveCoupon(customer);
  }

  /** What his goods were to cost. What was let off of such as are gone since is nobody's. */
  const worthOf = (customer: Customer) => {
    const own = collections.filter((one) => one.customer === customer);
    const lapsed = own.map(({ id }) => Number(find('sale', id, SESSION)?.lapsed) || 0);
    return plus(customer.worth, ...lapsed);
  };
  /** Whether goods of a style came back for others of it. */
  const isSwapped = ({ details }: Form) =>
    details.some(
      ({ num, tenantSpuId }: Form) =>
        num < 0 && details.some((one: Form) => one.num > 0 && one.tenantSpuId === tenantSpuId),
    );
  /** Those that he has spent on goods which he still has, at least in part, or has others of their style for. */
  const spentBy = ({ id }: Customer, pages: Form[]) => {
    const left = pages.filter(
      ({ main, details }) =>
        main.compId === id && main.returnFlag !== 2 && details.some(({ num }: Form) => num > 0),
    );
    const kept = new Set(left.map(({ main }) => main.id));
    const swapped = new Set(pages.filter(isSwapped).map(({ main }) => main.id));
    // Those that are added are gone through, too.
    for (const bill of kept)
      if (swapped.has(bill)) for (const sale of originsOf(bill)) kept.add(sale);
    const paid = pages.filter(({ main }) => kept.has(main.id));
    return new Set(paid.flatMap(({ coups }) => coups.map(({ mineId }: Form) => mineId))).size;
  };
  const shown = () => {
    const purses = customers.map(purse);
    return {
      balances: purses.map(({ balance }) => balance),
      gifts: sumOf(purses, 'giftBalance'),
      coupons: customers.map((customer) => couponsOf(customer).length),
    };
  };
  const expected = (pages: Form[]) => {
    const rebates = pages.flatMap(({ billedCash }) => billedCash ?? []);
    return {
      balances: customers.map((customer) => minus(customer.paid, worthOf(customer))),
      gifts: plus(sumOf(customers, 'gift'), sumOf(rebates, 'giftsMoney')),
      coupons: customers.map((customer) => customer.coupons - spentBy(customer, pages)),
    };
  };
  /** What no page calls unpaid would be paid out with the goods, though their customer still owes it. */
  const hiddenDebts = (pages: Form[]) =>
    customers.map((customer) => {
      const heads = pages.map(({ main }) => main).filter(({ compId }) => compId === customer.id);
      const unpaid = sumOf(heads, 'unpaidMoney');
      // Who has spent a recharge that was cancelled owes that too.
      const spent = Math.max(0, -total('stored', customer.id));
      return Math.max(0, minus(owes(customer), unpaid, spent));
    });
  /** What the books say that they have, and what all that they did comes to. */
  const standings = () =>
    customers.map(({ id }) => {
      const { bills, money } = customerAccount(id);
      const owed = [...bills.values()].map((bill) => -bill.owed);
      return {
        books: plus(total('balance', id), total('stored', id)),
        account: plus(money.credit, money.recharged, ...owed),
      };
    });
  /** Whole ones: of the rest a cancelled return can leave a hundredth to later ones. */
  const points = () => customers.map((customer) => Math.abs(Math.round(purse(customer).score)));
  const pieces = () =>
    sumOf(
      Object.values(
        ask('vx-dres-fetchGoodsInventory', {
          tenantSpuIds: skus
            .slice(0, 4)
            .map(({ tenantSpuId }) => tenantSpuId)
            .join(),
          ...shop,
        }),
      ),
      'stockNum',
    );
  /** What customers have without any goods: their cash, and what came with it. */
  const withoutGoods = () => ({
    balances: customers.map(({ paid }) => paid),
    gifts: sumOf(recharges, 'giftsMoney'),
    coupons: customers.map(({ coupons }) => coupons),
  });
  const bringAllBack = () => {
    for (const id of sales) {
      const full = load(id);
      giveBack(
        full,
        full.details.map(({ num }: Form) => num),
      );
    }
  };
  return {
    random,
    steps,
    customers,
    shown,
    expected,
    worthOf,
    withoutGoods,
    salePages: () => sales.map(load),
    refundPages: () => [...refunds, ...looseReturns].map(load),
    hiddenDebts,
    standings,
    points,
    pieces,
    bringAllBack,
    refusals,
  };
}

const EXPECTED = /已有退货或发货|退回，不能|优惠|核销|已使用，不能撤回|由赠送金支付/;
const count = Number(process.env.LIVES ?? 6);
const first = Number(process.env.FROM ?? 1);

// Others are tried with FROM=1000 LIVES=2000 STEPS=45 npx vitest run server/sale/lives
test('whoever brings back all that he bought has the money that he paid, whatever became of it meanwhile', () => {
  for (let seed = first; seed < first + count; seed += 1) {
    const life = openLife(seed);
    const {
      random,
      steps,
      customers,
      shown,
      expected,
      worthOf,
      withoutGoods,
      salePages,
      refundPages,
      hiddenDebts,
      standings,
      points,
      pieces,
      bringAllBack,
      refusals,
    } = life;
    const stock = pieces();
    const done: string[] = [];
    for (let step = 0; step < STEPS; step += 1) {
      const name = random.pick(['sell', 'sell', ...Object.keys(steps)]) as keyof typeof steps;
      done.push(name);
      steps[name]();
      const pages = salePages();
      expect({ seed, done, purses: shown() }).toEqual({ seed, done, purses: expected(pages) });
      // Money that a refund paid out may never have come.
      const hidden = hiddenDebts([...pages, ...refundPages()]);
      expect({ seed, done, hidden }).toEqual({ seed, done, hidden: [0, 0] });
      for (const { books, account } of standings()) {
        expect({ seed, done, account }).toEqual({ seed, done, account: books });
      }
      if (random.chance(0.5)) vi.setSystemTime(Date.now() + random.int(1, 6) * DAY_MS);
    }
    bringAllBack();
    expect({ seed, done, worth: customers.map(worthOf), stock: pieces() }).toEqual({
      seed,
      done,
      worth: [0, 0],
      stock,
    });
    expect({ seed, done, purses: shown() }).toEqual({ seed, done, purses: withoutGoods() });
    expect({ seed, done, points: points() }).toEqual({ seed, done, points: [0, 0] });
    expect(refusals.filter((msg) => !EXPECTED.test(msg))).toEqual([]);
  }
});
