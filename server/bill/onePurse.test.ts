/*
 * Plays random sequences of sales, recharges, changes, returns and cancellations for a customer,
 * and checks his balance and open bills after each step. Everything goes through the till's own
 * requests, and a refused request is no fault. Each sequence comes from a seed, so a failing one
 * can be replayed on a new customer and shortened to the steps that matter. The tests at the end
 * follow single cases with fixed amounts.
 */
import { randomUUID } from 'node:crypto';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { BillCustomPayModelType } from '../../src/bill/BillCustomPayModelType';
import { BillRecordType } from '../../src/bill/BillRecordType';
import { NEEDS_CONSENT } from '../../src/bill/saveRefusals';
import { minus, plus } from '../../src/core/numbers/DecimalMath';
import { saveParam } from '../core/params';
import type { Form } from '../core/people/session';
import { seededRandom } from '../core/random';
import { find } from '../core/records/record';
import { closeTestShop, logIn, openTestShop } from '../testShop';

/**
 * Sequences to try, beginning with seed `FROM`: by default the seeds 1 to 40.
 */
const LIVES = Number(process.env.LIVES ?? 40);
const FROM = Number(process.env.FROM ?? 1);
const STEPS = 9;
const SESSION = { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' };

let till: ReturnType<typeof logIn>;
let goods: Form;
let accountId: number;

beforeAll(() => {
  openTestShop();
  till = logIn();
  [goods] = till.ask('vx-syncdata', { table: 'dres_style_detail', pageSize: 1 }).rows;
  const accounts: Form[] = till.ask('vx-fin-acct-list-by-tenantReal', { shopId: 11 }).rows;
  accountId = accounts.find(({ name }) => name === '现金')?.id;
  saveParam('shop', 11, 'rofa_enable_verification', '0', SESSION);
});
afterAll(closeTestShop);

/**
 * An amount of 0 gives no payment at all rather than one of 0.
 */
const way = (typeId: number, money: number) =>
  money ? [{ typeId, money, payFlag: 1, tallyType: 1 }] : [];
const cash = (money: number) => way(1, money).map((one) => ({ ...one, accountId }));
const stored = (money: number) => way(BillCustomPayModelType.balancePay, money);

/** A customer, and what is done for him with numbers that look random. */
function openCustomer() {
  const compId: number = till.ask('vx-mdm-saveCustomer', { userName: '顾客' }).val;
  // Bills that later steps may change, take back or cancel.
  const bills = { sale: [] as number[], recharge: [] as number[] };
  const told: string[] = [];

  function send(method: string, form: Form): number | undefined {
    const { code, data, msg } = till.post(method, form);
    // A question for consent is answered by sending the form again with the question's text. This
    // repeats until the answer is something else.
    if (code === NEEDS_CONSENT) return send(method, { ...form, consent: msg });
    // Random steps may well ask for what isn't allowed. The refusal is only noted, and the caller
    // gets undefined.
    if (code !== 0) told.push(msg);
    return code === 0 ? data.val : undefined;
  }

  function save(kind: keyof typeof bills, head: Form, parts: Form) {
    const method = kind === 'sale' ? 'vx-rofa-saveBill' : 'vx-mdm-payForRechargeMoney';
    // The version is read just before each change, because steps in between may have altered the
    // bill.
    const known = head.id && { ver: find(kind, head.id, SESSION)?.ver };
    const main = { hashKey: randomUUID(), shopId: 11, compId, ...head, ...known };
    const id = send(method, { isPend: 0, details: [], fin: {}, ...parts, main });
    // Only new, ordinary bills are remembered. Collections and returns carry a `srcType` and are
    // left alone afterwards.
    if (id && !head.id && !head.srcType) bills[kind].push(id);
    return id;
  }

  const purse = () => till.ask('vx-acct-get-balanceAndScore', { traderKind: 2, traderId: compId });
  const openBills = (id?: number): Form[] =>
    till.ask('vx-rofa-salesbill-openBills', { compId, verifyBillId: id }).rows;
  type Random = ReturnType<typeof seededRandom>;

  function sell({ int, pick }: Random, id?: number, settled: Form[] = []) {
    const money = int(1, 9) * 100;
    const { tenantSpuId, colorId, sizeId } = goods;
    const details = [
      { tenantSpuId, colorId, sizeId, num: 1, price: money, realPrice: money, money },
    ];
    // Balances of open bills are negative. With a debt of -300 and new goods for 200 the total is
    // 200 - (-300) = 500.
    const verifyMoney = plus(0, ...settled.map(({ balance }) => balance));
    const totalMoney = minus(money, verifyMoney);
    const fin = { verifyMoney, verifyBillIds: settled.map((bill) => bill.id).join() };
    // No more than the goods cost and never below 0, even if he is in debt.
    const own = Math.max(0, Math.min(money, purse().balance));
    // Nothing, all, just 100, or from his balance. While debts are being settled the last choice
    // becomes nothing, too.
    const payways = pick([[], cash(totalMoney), cash(100), settled.length ? [] : stored(own)]);
    save('sale', { id, totalMoney }, { details, payways, fin });
  }

  function recharge({ int }: Random, id?: number) {
    const rechargeMoney = int(1, 9) * 100;
    save('recharge', { id, rechargeMoney, giftsMoney: 0 }, { payways: cash(rechargeMoney) });
  }

  const deeds: Record<string, (random: Random) => void> = {
    sell,
    recharge,
    // Does nothing as long as there is no sale to change.
    changeSale: (random) => bills.sale.length && sell(random, random.pick(bills.sale)),
    changeRecharge: (random) =>
      bills.recharge.length && recharge(random, random.pick(bills.recharge)),
    settle: (random) => sell(random, undefined, openBills()),
    collect: ({ int }) =>
      save('sale', { srcType: BillRecordType.CollectionBill }, { payways: cash(int(1, 9) * 100) }),
    takeBack({ pick, chance }) {
      const relBillId = pick(bills.sale);
      if (!relBillId) return;
      const { details, waysBack = [] } = till.ask('vx-rofa-getBillFull', { id: relBillId });
      const [{ id, moneyForReturn: money, returnNum, ...line }] = details;
      // Each sale has one piece, so one that was returned has nothing left to give back.
      if (returnNum) return;
      const back = { ...line, num: -1, realPrice: money, money: -money, relBillDetId: id };
      const payways = waysBack.map((one: Form) => ({ ...one, money: -one.money }));
      const head = { srcType: BillRecordType.SaleReturnBill, relBillId, totalMoney: -money };
      // Half of the returns hand the money back the way it came; the others leave it to his
      // balance.
      save('sale', head, { details: [back], payways: chance(0.5) ? payways : [] });
    },
    cancel({ pick }) {
      const kind = pick(['sale', 'recharge'] as const);
      const id = pick(bills[kind]);
      const method = { sale: 'cancellationBill', recharge: 'finInVipRechargeBill-deleteBill' }[
        kind
      ];
      // A refused cancellation leaves the bill on the list, so a later step can pick it again.
      if (id && send(`vx-rofa-${method}`, { id }))
        bills[kind] = bills[kind].filter((one) => one !== id);
    },
  };
  return { deeds, send, save, bills, purse, openBills, told };
}

/**
 * Picked by chance, so a deed that stands here twice comes up twice as often.
 */
const DEEDS =
  'sell sell recharge changeSale changeSale changeRecharge settle collect takeBack cancel';

/**
 * Each step has a seed of its own. Leaving one out therefore doesn't change the numbers drawn by
 * the others, which `shorten` depends on.
 */
type Step = [deed: string, seed: number];

/** What is wrong after some steps, with all that led to it. */
function faultAfter(steps: Step[]) {
  // A new customer for every replay, so that nothing is left over from the run before.
  const { deeds, purse, openBills, told } = openCustomer();
  for (const [deed, seed] of steps) {
    told.push(deed);
    deeds[deed](seededRandom(seed));
    const { balance, storedBalance } = purse();
    const open = openBills();
    // Debts are negative: a balance of -500 with open bills of -300 is a fault, as 200 would be
    // owed on no bill. A balance of 200 with no open bills is fine.
    const onBills = plus(0, ...open.map((bill) => bill.balance));
    told.push(
      `${balance} (${storedBalance}): ${open.map((bill) => [bill.id, bill.balance]).join('; ')}`,
    );
    if (storedBalance < 0) return { fault: 'he has less than nothing', told };
    // The rest of the balance is stored money.
    if (onBills > balance) return { fault: 'he owes more than his open bills say', told };
  }
  return undefined;
}

function shorten(steps: Step[]): Step[] {
  // Tries to do without one step at a time, from the last to the first, and starts over with the
  // first shorter run that still fails. It ends when no single step can be spared.
  for (const place of [...steps.keys()].reverse()) {
    const fewer = steps.toSpliced(place, 1);
    if (faultAfter(fewer)) return shorten(fewer);
  }
  return steps;
}

// Others are tried with FROM=1000 LIVES=500 npx vitest run server/bill/onePurse
test('whatever is changed or cancelled, nobody has less than nothing, and what he owes is an open bill', () => {
  const faults = Array.from({ length: LIVES }, (_, place) => {
    const { pick, int } = seededRandom(FROM + place);
    const steps = Array.from({ length: STEPS }, (): Step => [pick(DEEDS.split(' ')), int(1, 1e9)]);
    // A run without a fault gives undefined, which is filtered out below. Only a failing one is
    // shortened and told with its seed.
    return faultAfter(steps) && { seed: FROM + place, ...faultAfter(shorten(steps)) };
  });
  // Shows four faults at most, to keep the message readable.
  expect(faults.filter(Boolean).slice(0, 4)).toEqual([]);
});

test('a sale that is changed takes what its customer has, and nothing that has paid it already', () => {
  const { save, purse, openBills, bills } = openCustomer();
  const goodsFor = (money: number) => [{ ...goods, num: 1, price: money, realPrice: money, money }];
  const sell = (totalMoney: number, id?: number) =>
    save('sale', { id, totalMoney }, { details: goodsFor(totalMoney) });
  const recharge = (rechargeMoney: number, id?: number) =>
    save('recharge', { id, rechargeMoney, giftsMoney: 0 }, { payways: cash(rechargeMoney) });
  // The balance, the stored part of it, then what each open bill lacks.
  const now = () => {
    const { balance, storedBalance } = purse();
    return [balance, storedBalance, ...openBills().map((bill) => bill.balance)];
  };
  sell(300);
  const [sale] = bills.sale;
  recharge(500);
  // The 500 pay the debt of 300 first, which leaves 200.
  expect(now()).toEqual([200, 200]);
  // At 200 the sale leaves 300 of the 500; at 600 it takes all 500 and 100 stay owed.
  sell(200, sale);
  sell(600, sale);
  expect(now()).toEqual([-100, 0, -100]);
  // It had been 900.
  recharge(900, bills.recharge[0]);
  // 900 less the 600 of the sale.
  expect(now()[0]).toBe(300);
  sell(600, sale);
  // Saving the sale again at the same price settles it from the recharge, and no bill stays open.
  expect(now()).toEqual([300, 300]);
});

// `rest` is what remains of the payment of 300, and `left` what the recharge of 500 has after
// covering the gap: 500 - 300 = 200, or 500 - 200 = 300.
test.each([
  ['is cancelled', 0, 200],
  ['was less', 100, 300],
])(
  'a debt whose payment %s is paid by what was recharged since, as long as that is there',
  (_, rest, left) => {
    const { send, save, purse, openBills, bills } = openCustomer();
    const details = [{ ...goods, num: 1, price: 300, realPrice: 300, money: 300 }];
    save('sale', { totalMoney: 300 }, { details });
    const collect = (money: number, id?: number) =>
      save('sale', { id, srcType: BillRecordType.CollectionBill }, { payways: cash(money) });
    const collection = collect(300);
    save('recharge', { rechargeMoney: 500, giftsMoney: 0 }, { payways: cash(500) });
    if (rest) collect(rest, collection);
    else send('vx-rofa-cancellationBill', { id: collection });
    const [id] = bills.sale;
    const unpaid = () => till.ask('vx-rofa-getBillFull', { id }).main.unpaidMoney;
    expect([purse().balance, openBills(), unpaid()]).toEqual([left, [], 0]);

    // Without the recharge nothing covers the gap, so the sale is open again for 300, or for 200
    // where 100 had been kept.
    send('vx-rofa-finInVipRechargeBill-deleteBill', { id: bills.recharge[0] });
    const owed = 300 - rest;
    expect([purse().balance, openBills(), unpaid()]).toMatchObject([
      -owed,
      [{ id, balance: -owed }],
      owed,
    ]);
  },
);

test('a debt beside credit that was spent is paid by a later recharge, too', () => {
  const { send, save, purse, openBills } = openCustomer();
  const collect = (money: number) =>
    save('sale', { srcType: BillRecordType.CollectionBill }, { payways: cash(money) });
  // He owes nothing yet, so these 300 become credit.
  collect(300);
  const details = [{ ...goods, num: 1, price: 500, realPrice: 500, money: 500 }];
  // 300 from his credit and 100 in cash leave 100 of the 500 owed, which the next collection pays.
  save('sale', { totalMoney: 500 }, { details, payways: [...stored(300), ...cash(100)] });
  const collection = collect(100);
  save('recharge', { rechargeMoney: 100, giftsMoney: 0 }, { payways: cash(100) });
  // Opens the debt of 100 again, and the recharge of 100 covers it exactly: nothing is left and no
  // bill is open.
  send('vx-rofa-cancellationBill', { id: collection });
  expect([purse().balance, openBills()]).toEqual([0, []]);
});
