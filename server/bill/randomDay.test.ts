/*
 * Plays a random day at one shop over a connection that loses requests and answers, then checks
 * that the server's books agree with a tally kept beside them. `openShop` prepares tills, goods
 * and customers and returns `deeds`; most of these go through `save`, which repeats a request
 * until it is answered, and then through `remember`, which adds the final form to `books` and to
 * the customer. The test runs the deeds and compares stock, cash, number of bills and purses. All
 * draws come from one seeded generator, so an added or moved draw changes the rest of the day.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { splitRefund } from '../../src/bill/refund/splitRefund';
import type { SaleFormPayWay } from '../../src/bill/saleForm';
import { NEEDS_CONSENT } from '../../src/bill/saveRefusals';
import { ALREADY_SAVED } from '../../src/net/alreadySaved';
import type { Form, Reply } from '../core/people/session';
import { seededRandom } from '../core/random';
import { dateText, roundMoney } from '../core/records/record';
import { closeTestShop, logIn, openTestShop } from '../testShop';

beforeAll(() => openTestShop());
afterAll(closeTestShop);

const SHOP = 11;
/**
 * The payment types that take from a customer's purse: `STORED` uses up his `balance`, `GIFT` his
 * `gift`.
 */
const STORED = 16;
const GIFT = 33554432;
/**
 * The first account is logged in twice, so a repeated request may come from another session of the
 * same person as well as from another person.
 */
const TILLS = ['13800000001', '13800000002', '13800000001'];
const STEPS = 250;

interface Sold {
  id: number;
  form: Form;
  /** Pieces that came back later. */
  returned: number;
}

/** A day at several tills, kept as the cashiers remember it. */
function openShop(seed: number) {
  const random = seededRandom(seed);
  const tills = TILLS.map((account) => logIn(account));
  const [boss] = tills;
  const skus = boss
    .ask('vx-syncdata', { table: 'dres_style_detail', pageSize: 30 })
    .rows.map(({ tenantSpuId, colorId, sizeId }: Form) => ({
      tenantSpuId,
      colorId,
      sizeId,
    })) as Form[];
  const accounts = boss.ask('vx-fin-acct-list-by-tenantReal', { shopId: SHOP }).rows;
  const cash = accounts.find(({ name }: Form) => name === '现金').id;
  const customers = [1, 2, 3].map((index) => {
    // The seed and the index give each customer a number of his own: seed 1 and index 2 end in
    // 0000012.
    const mobile = `1361${String(seed * 10 + index).padStart(7, '0')}`;
    const id = boss.ask('vx-mdm-saveCustomer', { userName: `客人${mobile}`, mobile }).val;
    // Has exactly the fields of `purses` in the test, which are compared with these objects
    // directly.
    return { id, balance: 0, gift: 0 };
  });
  let keys = 0;
  // A deed takes one key and keeps it for all its presses, so that the server can recognise a
  // repeat.
  const nextKey = () => {
    keys += 1;
    return `day ${seed} ${keys}`;
  };

  const byCash = (money: number) =>
    money ? [{ typeId: 1, accountId: cash, money, payFlag: 1, tallyType: 1 }] : [];

  const ofPurse = (typeId: number, money: number) =>
    money ? [{ typeId, money, payFlag: 1, tallyType: 1 }] : [];

  /** What the form leaves on the customer's account. */
  const creditOf = ({ main, payways }: Form) =>
    roundMoney(
      payways
        .filter(({ typeId }: Form) => typeId !== STORED)
        .reduce((sum: number, { money }: Form) => sum + money, 0) - main.totalMoney,
    );

  function makeForm(hashKey: string): Form {
    const customer = random.chance(0.6) ? random.pick(customers) : undefined;
    const details = Array.from({ length: random.int(1, 4) }, () => {
      const num = random.int(1, 3);
      const price = random.int(20, 400);
      const realPrice = roundMoney((price * random.int(70, 100)) / 100);
      return { ...random.pick(skus), num, price, realPrice, money: roundMoney(realPrice * num) };
    });
    const totalMoney = roundMoney(details.reduce((sum, { money }) => sum + money, 0));
    // A customer who owes has a negative balance and can't pay from it. Purse, gift and cash each
    // take at most what is left: of 300, a balance of 120 leaves 180, a gift of 50 leaves 130, and
    // cash pays that or half of it.
    const stored =
      customer && random.chance(0.4) ? Math.min(Math.max(customer.balance, 0), totalMoney) : 0;
    const open = roundMoney(totalMoney - stored);
    const gift = customer && random.chance(0.4) ? Math.min(customer.gift, open) : 0;
    const rest = roundMoney(open - gift);
    // Without a customer the rest is paid in full, as there is nobody to owe it.
    const paid = customer && random.chance(0.3) ? Math.floor(rest / 2) : rest;
    const payways = [...byCash(paid), ...ofPurse(STORED, stored), ...ofPurse(GIFT, gift)];
    const main = {
      hashKey,
      shopId: SHOP,
      compId: customer?.id ?? 0,
      proDate: dateText(),
      totalMoney,
    };
    return { isPend: 0, main, details, payways, fin: {} };
  }

  /** A connection that now and then loses what is sent, or the answer. */
  function send(method: string, form: Form): Reply | undefined {
    // Below 0.12 the request never arrives; from there to 0.27 it is carried out but the answer is
    // dropped. The caller gets `undefined` both times and can't tell which it was.
    const fate = random.next();
    if (fate < 0.12) return;
    const reply = random.pick(tills).post(method, form);
    return fate < 0.27 ? undefined : reply;
  }

  /** Presses until there is an answer, as cashiers do; gives what is on the bill in the end. */
  function save(method: string, first: Form, change?: () => Form): Form {
    let form = first;
    for (let presses = 0; presses < 50; presses += 1) {
      const reply = send(method, form);
      const { hashKey } = form.main;
      if (reply?.code === 0)
        return { ...form, main: { ...form.main, id: reply.data.val, ver: reply.data.ver } };
      if (reply?.code === ALREADY_SAVED) {
        // The first content was saved unheard: what is on the bill now goes over it.
        form = { ...form, main: { ...form.main, id: reply.data.val, ver: reply.data.ver } };
      } else if (reply?.code === NEEDS_CONSENT) {
        // The question that the server asked goes back as the consent, and the next press sends it
        // along.
        form = { ...form, consent: reply.msg };
      } else if (reply) {
        throw new Error(reply.msg);
      } else if (change && random.chance(0.2)) {
        // The cashier changes the bill without knowing whether it was saved. The key, id and
        // version stay, so that the new content still belongs to the same bill.
        const { id, ver } = form.main;
        const changed = change();
        form = { ...changed, main: { ...changed.main, hashKey, id, ver } };
      } else if (random.chance(0.3)) {
        // The till was killed: after its start it asks what became of the bill.
        const { id, ver } = form.main;
        const found = boss.ask('vx-rofa-findSavedBill', { hashKey, id, ver });
        if (found.val) form = { ...form, main: { ...form.main, id, ver } };
      }
    }
    throw new Error('No answer in fifty tries');
  }

  const books = { cash: 0, pieces: 0, sales: [] as Sold[], others: 0 };
  const customerOf = ({ main }: Form) => customers.find(({ id }) => id === main.compId);
  const pieces = ({ details }: Form) =>
    details.reduce((sum: number, { num }: Form) => sum + num, 0);
  const paidBy = (typeId: number, { payways }: Form) =>
    payways.reduce((sum: number, way: Form) => sum + (way.typeId === typeId ? way.money : 0), 0);
  // Only payways with an account count, since those from the purse bring no money in.
  const cashIn = ({ payways }: Form) =>
    payways.reduce((sum: number, { accountId, money }: Form) => sum + (accountId ? money : 0), 0);

  /** Books a form as the cashier remembers it, or takes it back. */
  function remember(form: Form, sign: 1 | -1) {
    books.cash = roundMoney(books.cash + sign * cashIn(form));
    books.pieces += sign * pieces(form);
    const customer = customerOf(form);
    if (!customer) return;
    // With a total of 100 paid by 30 in cash, 10 as gift and 20 from the balance, `creditOf` gives
    // 40 - 100 = -60: the 20 that were used and the 40 still owed.
    customer.balance = roundMoney(customer.balance + sign * creditOf(form));
    customer.gift = roundMoney(customer.gift - sign * paidBy(GIFT, form));
  }

  const deeds = {
    sell() {
      const key = nextKey();
      const form = save('vx-rofa-saveBill', makeForm(key), () => makeForm(key));
      remember(form, 1);
      books.sales.push({ id: form.main.id, form, returned: 0 });
    },
    putAside() {
      const key = nextKey();
      const form = makeForm(key);
      const aside = save('vx-rofa-saveBill', { ...form, isPend: 1 });
      // The bill put aside isn't remembered; only the sale that is made from it counts. That one
      // starts from the first form again, with the same key and no id.
      const { id: pendId } = aside.main;
      const done = save('vx-rofa-saveBill', { ...form, pendId });
      remember(done, 1);
      books.sales.push({ id: done.main.id, form: done, returned: 0 });
    },
    edit() {
      const sold = books.sales.find(({ returned }) => !returned);
      if (!sold) return;
      // Taken back before the new form is made, because `makeForm` reads the customer's balance
      // and gift, and what the old form used is free again for the new one.
      remember(sold.form, -1);
      const { id, ver } = boss.ask('vx-rofa-getBillFull', { id: sold.id }).main;
      const next = makeForm(nextKey());
      sold.form = save('vx-rofa-saveBill', { ...next, main: { ...next.main, id, ver } });
      remember(sold.form, 1);
    },
    takeBack() {
      // Gives back one piece of the first line at a time, as long as some are left. Once a piece
      // is back, `edit` and `cancel` pass over the sale.
      const sold = books.sales.find(({ form, returned }) => returned < form.details[0].num);
      if (!sold) return;
      const { main, details, waysBack } = boss.ask('vx-rofa-getBillFull', { id: sold.id });
      const [{ id: relBillDetId, tenantSpuId, colorId, sizeId, price, realPrice }] = details;
      const line = { relBillDetId, tenantSpuId, colorId, sizeId, num: -1, price, realPrice };
      const head = { hashKey: nextKey(), shopId: SHOP, compId: main.compId, proDate: dateText() };
      // What is still unpaid is taken off first: for a piece at 80 with 30 open, 50 are paid back
      // and the other 30 lower the debt.
      const paid = Math.max(0, roundMoney(realPrice - main.unpaidMoney));
      const payways = splitRefund(paid, waysBack as SaleFormPayWay[], 2);
      const form = save('vx-rofa-saveBill', {
        isPend: 0,
        main: { ...head, srcType: 9, relBillId: sold.id, totalMoney: -realPrice },
        details: [{ ...line, money: -realPrice }],
        payways: payways.map((way) => ({ ...way, money: -way.money })),
        fin: {},
      });
      // The return's pieces and money are negative already, so it is added like a sale.
      remember(form, 1);
      sold.returned += 1;
      books.others += 1;
    },
    cancel() {
      const index = books.sales.findIndex(({ returned }) => !returned);
      if (index < 0) return;
      const [{ id, form }] = books.sales.splice(index, 1);
      const hashKey = nextKey();
      // Sends the same key until an answer of 0 gets through, so a cancellation that was carried
      // out unheard has to be answered with 0 again.
      while (send('vx-rofa-cancellationBill', { id, hashKey })?.code !== 0);
      remember(form, -1);
    },
    recharge() {
      const customer = random.pick(customers);
      const money = random.int(1, 9) * 100;
      const giftsMoney = random.pick([0, 50, 300]);
      const head = { shopId: SHOP, compId: customer.id, rechargeMoney: money, totalMoney: money };
      const main = { ...head, giftsMoney, hashKey: nextKey(), proDate: dateText() };
      save('vx-mdm-payForRechargeMoney', { main, details: [], payways: byCash(money), fin: {} });
      // Booked by hand, since `remember` would see a total that is fully paid and add nothing to
      // the balance.
      customer.balance = roundMoney(customer.balance + money);
      customer.gift += giftsMoney;
      books.cash += money;
    },
  };
  return { boss, random, deeds, books, customers, cash, skus };
}

// Another day is tried with DAY=7 npx vitest run server/randomDay
test.each([process.env.DAY ?? 1].map(Number))(
  'after day %i of lost answers and killed tills the books say what the cashiers remember',
  (seed) => {
    const { boss, random, deeds, books, customers, cash, skus } = openShop(seed);
    const stockOf = () => {
      const ids = [...new Set(skus.map(({ tenantSpuId }: Form) => tenantSpuId))].join();
      const found = boss.ask('vx-dres-fetchGoodsInventory', { tenantSpuIds: ids, shopId: SHOP });
      return Object.values(found).reduce((sum: number, { stockNum }) => sum + stockNum, 0);
    };
    const cashOf = () => boss.ask('vx-fin-acct-list-by-tenantReal', { id: cash }).rows[0].balMoney;
    const todays = () => boss.ask('vx-rofa-sales-bill-list', { shopId: SHOP, flag: 1 });
    const before = { stock: stockOf(), cash: cashOf(), bills: todays() };

    const names = Object.keys(deeds) as (keyof typeof deeds)[];
    // Selling is four of nine choices, because editing, returning and cancelling do nothing
    // without a sale to work on.
    const order = ['sell', 'sell', 'sell', ...names] as const;
    for (let step = 0; step < STEPS; step += 1) deeds[random.pick([...order])]();

    const now = todays();
    const purses = customers.map(({ id }) => {
      const party = { traderKind: 2, traderId: id };
      const { balance, giftBalance: gift } = boss.ask('vx-acct-get-balanceAndScore', party);
      return { id, balance, gift };
    });
    // Cash and bills are compared by their change, as the shop may have had some before; purses
    // are compared whole, since the customers are new. The seed is there to show in a failure
    // which day it was.
    expect({
      seed,
      stock: stockOf(),
      cash: roundMoney(cashOf() - before.cash),
      bills: now.total - before.bills.total,
      purses,
    }).toEqual({
      seed,
      stock: before.stock - books.pieces,
      cash: books.cash,
      bills: books.sales.length + books.others,
      purses: customers,
    });
    // Keeps the comparison from passing on a day when hardly anything was sold.
    expect(books.sales.length).toBeGreaterThan(20);
  },
);
