import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { divide, minus, plus, round, times } from '../../src/core/DecimalMath';
import { seededRandom } from '../core/random';
import { dateText } from '../core/record';
import type { Form } from '../core/session';
import { closeTestShop, logIn, openTestShop } from '../testShop';

const DAY_MS = 24 * 60 * 60 * 1000;
const START = Date.parse('2026-06-01T10:00:00Z');
const STEPS = 14;
const SAVE = 'vx-rofa-saveBill';

beforeAll(() => {
  vi.useFakeTimers({ toFake: ['Date'], now: START });
  openTestShop();
});
afterAll(() => {
  closeTestShop();
  vi.useRealTimers();
});

const sumOf = (rows: Form[], field: string) => plus(0, ...rows.map((row) => Number(row[field])));

/**
 * Two customers for some weeks. What stood on the pages is written down: money that changed hands, and
 * what the goods were to cost that somebody has.
 */
function openLife(seed: number) {
  const random = seededRandom(seed);
  const boss = logIn();
  const { ask } = boss;
  const skus: Form[] = ask('vx-syncdata', { table: 'dres_style_detail', pageSize: 60 }).rows.filter(
    ({ tenantSpuId }: Form, index: number, all: Form[]) =>
      all.findIndex((other) => other.tenantSpuId === tenantSpuId) === index,
  );
  const shop = { shopId: 11 };
  const accounts = ask('vx-fin-acct-list-by-tenantReal', shop).rows as Form[];
  const accountId = accounts.find(({ name }) => name === '现金')?.id;
  let key = 0;
  const customers = [1, 2].map((index) => ({
    id: ask('vx-mdm-saveCustomer', { userName: `客人${seed}-${index}` }).val as number,
    paid: 0,
    worth: 0,
  }));
  const customerOf = (id: number) => customers.find((one) => one.id === id) ?? customers[0];
  const sales: number[] = [];
  const collections: Form[] = [];
  const refusals: string[] = [];

  const head = (main: Form): Form => {
    key += 1;
    return { hashKey: `life ${seed} ${key}`, ...shop, proDate: dateText(), ...main };
  };
  const cash = (money: number) =>
    money ? [{ typeId: 1, accountId, money, payFlag: 1, tallyType: 1 }] : [];
  const load = (id: number) => ask('vx-rofa-getBillFull', { id });
  const owes = ({ id }: { id: number }) =>
    Math.max(0, -ask('vx-acct-get-balanceAndScore', { traderKind: 2, traderId: id }).balance);

  const line = (sku: Form, num: number, realPrice: number): Form => ({
    tenantSpuId: sku.tenantSpuId,
    colorId: sku.colorId,
    sizeId: sku.sizeId,
    num,
    price: 300,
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

  /** A refused save leaves everything as it was. */
  function attempt(method: string, form: Form) {
    const { code, msg, data } = boss.post(method, form);
    if (code !== 0) refusals.push(msg);
    return code === 0 ? data : undefined;
  }

  const pick = () => (sales.length ? load(random.pick(sales)) : undefined);

  /** Saves the sale again with something changed; gives what it comes to. */
  function change(full: Form, main: Form, details: Form[], own?: Form[]) {
    const seen = { id: full.main.id, ver: full.main.ver, compId: full.main.compId };
    const now = head({ proDate: full.main.proDate, ...seen, ...main });
    const { actIds, rows } = offers(now, details, own);
    const totalMoney = minus(sumOf(details, 'money'), sumOf(rows, 'actMoney'));
    const payways = full.payways.map(({ vxCaption: _caption, ...way }: Form) => way);
    const form = { isPend: 0, main: { ...now, totalMoney }, details, payways, actIds, fin: {} };
    if (!attempt(SAVE, form)) return full.main.totalMoney;
    const [from, to] = [customerOf(full.main.compId), customerOf(now.compId)];
    const money = sumOf(payways, 'money');
    from.worth = minus(from.worth, full.main.totalMoney);
    from.paid = minus(from.paid, money);
    to.worth = plus(to.worth, totalMoney);
    to.paid = plus(to.paid, money);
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
    // The page proposes all that was paid; it may also stay to his credit.
    const payable = Math.max(0, minus(-totalMoney, unpaidMoney));
    const back = random.chance(0.8) ? payable : 0;
    const main = head({ compId, srcType: 9, relBillId: id, totalMoney });
    ask(SAVE, { isPend: 0, main, details, payways: cash(-back), fin: {} });
    const customer = customerOf(compId);
    customer.worth = plus(customer.worth, totalMoney);
    customer.paid = minus(customer.paid, back);
  }

  const steps: Record<string, () => void> = {
    sell() {
      const customer = random.pick(customers);
      const chosen = skus.slice(0, 4).filter(() => random.chance(0.5));
      const details = (chosen.length ? chosen : [skus[0]]).map((sku) =>
        line(sku, random.int(1, 3), random.int(30, 200) + random.pick([0, 0.5, 0.99])),
      );
      const main = head({ compId: customer.id });
      // Whoever gets something exchanged brings one piece that he has.
      const val = random.chance(0.3)
        ? ask('vx-config-loadReturnPrice', { ...skus[0], compId: customer.id }).val
        : undefined;
      if (val) details.push(line(skus[0], -1, val));
      const { actIds, rows } = offers(main, details);
      const totalMoney = minus(sumOf(details, 'money'), sumOf(rows, 'actMoney'));
      const part = random.pick([1, 1, 0.5, 0]);
      const rest = owes(customer) ? 0 : totalMoney;
      const money = totalMoney > 0 ? round(times(totalMoney, part), 2) : rest;
      const payways = cash(money);
      const form = { isPend: 0, main: { ...main, totalMoney }, details, payways, actIds, fin: {} };
      const saved = attempt(SAVE, form);
      if (!saved) return;
      sales.push(saved.val);
      customer.worth = plus(customer.worth, totalMoney);
      customer.paid = plus(customer.paid, money);
    },
    collect() {
      const customer = random.pick(customers);
      const owed = owes(customer);
      if (!owed) return;
      const money = random.pick([owed, round(owed * 0.6, 2)]);
      const favorMoney = random.pick([0, Math.min(7.5, minus(owed, money)), minus(owed, money)]);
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
      const { val } = ask('vx-config-loadReturnPrice', { ...sku, compId: customer.id });
      if (!val) return;
      const main = head({ compId: customer.id, totalMoney: -val });
      // Nobody pays out what the customer owes.
      const back = owes(customer) ? 0 : random.pick([val, 0]);
      const details = [line(sku, -1, val)];
      ask(SAVE, { isPend: 0, main, details, payways: cash(-back), fin: {} });
      customer.worth = minus(customer.worth, val);
      customer.paid = minus(customer.paid, back);
    },
    cancel() {
      const full = pick();
      if (!full || !attempt('vx-rofa-cancellationBill', { id: full.main.id })) return;
      const customer = customerOf(full.main.compId);
      customer.worth = minus(customer.worth, full.main.totalMoney);
      customer.paid = minus(customer.paid, sumOf(full.payways, 'money'));
      sales.splice(sales.indexOf(full.main.id), 1);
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

  const balances = () =>
    customers.map(
      ({ id }) => ask('vx-acct-get-balanceAndScore', { traderKind: 2, traderId: id }).balance,
    );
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
  const bringAllBack = () => {
    for (const id of sales) {
      const full = load(id);
      giveBack(
        full,
        full.details.map(({ num }: Form) => num),
      );
    }
  };
  return { random, steps, customers, balances, pieces, bringAllBack, refusals };
}

const EXPECTED = /已有退货或发货|退回，不能|优惠|核销/;
const count = Number(process.env.LIVES ?? 4);
const first = Number(process.env.FROM ?? 1);

// Others are tried with FROM=1000 LIVES=2000 npx vitest run server/sale/lives
test('whoever brings back all that he bought has the money that he paid, whatever became of it meanwhile', () => {
  for (let seed = first; seed < first + count; seed += 1) {
    const { random, steps, customers, balances, pieces, bringAllBack, refusals } = openLife(seed);
    const stock = pieces();
    const done: string[] = [];
    for (let step = 0; step < STEPS; step += 1) {
      const name = random.pick(['sell', 'sell', ...Object.keys(steps)]);
      done.push(name);
      steps[name]();
      const shown = customers.map(({ paid, worth }) => minus(paid, worth));
      expect({ seed, done, balances: balances() }).toEqual({ seed, done, balances: shown });
      if (random.chance(0.5)) vi.setSystemTime(Date.now() + random.int(1, 6) * DAY_MS);
    }
    bringAllBack();
    expect({ seed, done, worth: customers.map(({ worth }) => worth), stock: pieces() }).toEqual({
      seed,
      done,
      worth: [0, 0],
      stock,
    });
    expect(balances()).toEqual(customers.map(({ paid }) => paid));
    expect(refusals.filter((msg) => !EXPECTED.test(msg))).toEqual([]);
  }
});
