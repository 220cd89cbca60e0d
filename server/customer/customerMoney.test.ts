/*
 * Plays random weeks of bills for one customer against a test shop and checks after each step that
 * his money and the shop's cash agree with a tally kept beside them. openWeeks creates the
 * customer and returns the steps, which post to the server, the tally in deeds, and figures, which
 * reads the results back. A step that succeeds adds, changes or removes a deed; a refused one
 * leaves deeds alone and notes its message. The four cases share one shop and cash account, so
 * each sets the shop's parameters and reads the cash before its first step.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { BillRecordType } from '../../src/bill/BillRecordType';
import { NEEDS_CONSENT } from '../../src/bill/saveRefusals';
import { divide, minus, plus, round, times } from '../../src/core/numbers/DecimalMath';
import { saveParam } from '../core/params';
import type { Form } from '../core/people/session';
import { seededRandom } from '../core/random';
import { total } from '../core/records/ledger';
import { dateText, find } from '../core/records/record';
import { customerAccount } from '../standing/standingOf';
import { closeTestShop, logIn, openTestShop } from '../testShop';

beforeAll(() => openTestShop());
afterAll(closeTestShop);

/**
 * For what the test reads or sets directly, beside the requests of the logged-in boss; its unit
 * and shop have to be those that the bills are saved in.
 */
const session = { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' };
const STORED = 16;
const STEPS = 70;
const sumOf = (rows: Form[], field: string) => plus(0, ...rows.map((row) => Number(row[field])));

/** A bill, and what it changed: the shop's cash, and what the customer has with the shop. */
interface Deed {
  id: number;
  /**
   * Returns, collections and deliveries are sales too: they are saved and cancelled by the same
   * methods.
   */
  kind: 'sale' | 'recharge' | 'order';
  /**
   * Below 0 when money was handed back.
   */
  cash: number;
  /**
   * What the deed adds to the customer's credit; below 0 it adds to his debt.
   */
  credit: number;
  /** Goods that were neither ordered before nor taken back. */
  isPlain?: boolean;
}

/**
 * For each kind the method that saves a bill, then the one that cancels it.
 */
const METHODS = {
  sale: ['vx-rofa-saveBill', 'vx-rofa-cancellationBill'],
  recharge: ['vx-mdm-payForRechargeMoney', 'vx-rofa-finInVipRechargeBill-deleteBill'],
  order: ['vx-rofa-saveSaleOrder', 'vx-rofa-orderCancellation'],
} as const;

/** Weeks of a wholesale customer, as he remembers them. */
function openWeeks(seed: number, scale: number, isApart: boolean) {
  // All choices are drawn from this one generator, so a seed replays the same choices; one more
  // draw anywhere shifts those that follow.
  const random = seededRandom(seed);
  const boss = logIn();
  const [sku] = boss.ask('vx-syncdata', { table: 'dres_style_detail', pageSize: 1 }).rows;
  const { tenantSpuId, colorId, sizeId } = sku;
  const accounts = boss.ask('vx-fin-acct-list-by-tenantReal', { shopId: 11 }).rows as Form[];
  const accId = accounts.find(({ name }) => name === '现金')?.id;
  // Below 0 he starts with a debt. No cash belongs to it, so it enters the expected credit but not
  // the expected cash.
  const opening = random.int(-300, 300);
  const compId = boss.ask('vx-mdm-saveCustomer', { userName: `批发${seed}`, balance: opening }).val;
  const deeds: Deed[] = [];
  const refusals: string[] = [];
  let key = 0;

  // No money means no payment at all, not one of 0. Only type 1 names the cash account, so stored
  // money never counts as cash.
  const way = (money: number, typeId = 1) =>
    money
      ? [{ typeId, money, payFlag: 1, tallyType: 1, ...(typeId === 1 && { accountId: accId }) }]
      : [];
  const price = () => round(random.int(100, 9999) / 100, scale);
  // Rounded like the price, so that the sums expected here have the shop's decimals.
  const line = (num: number, realPrice: number): Form => ({
    tenantSpuId,
    colorId,
    sizeId,
    num,
    price: realPrice,
    realPrice,
    money: round(times(num, realPrice), scale),
  });
  const page = () => boss.ask('vx-acct-get-balanceAndScore', { traderKind: 2, traderId: compId });

  /** Whatever the server asks first, the answer is yes. */
  function agreeing(method: string, form: Form): Form {
    // Sends the same form again with the question as its consent, hash key included, until the
    // answer is something else; a second question replaces the first consent.
    const answer = boss.post(method, form);
    return answer.code === NEEDS_CONSENT
      ? agreeing(method, { ...form, consent: answer.msg })
      : answer;
  }

  /** Saves a bill, or leaves everything as it was. */
  function save(deed: Omit<Deed, 'id'>, main: Form, parts: Form, old?: Deed) {
    // A new key for each bill, refused ones too, so that no two bills of these weeks share one;
    // only the repeats within agreeing do.
    key += 1;
    const head = { hashKey: `weeks ${seed} ${key}`, shopId: 11, compId, proDate: dateText() };
    // The later spreads win: parts replaces the empty details and fin, and main can add to the
    // head or replace what it says.
    const form = { isPend: 0, details: [], fin: {}, ...parts, main: { ...head, ...main } };
    const { code, data, msg } = agreeing(METHODS[deed.kind][0], form);
    // A refused edit must leave the old deed as it was. An accepted one overwrites it in place and
    // keeps its id, so it still counts once.
    if (code !== 0) refusals.push(msg);
    else if (old) Object.assign(old, deed);
    else deeds.push({ ...deed, id: data.val });
  }

  /** Goods for now or brought back, often with debts and credits of earlier bills, paid in any way. */
  function sell(old?: Deed) {
    const details = Array.from({ length: random.int(1, 2) }, () =>
      line(random.pick([1, 2, 3, 5, -1]), price()),
    );
    const goods = sumOf(details, 'money');
    const open = boss.ask('vx-rofa-salesbill-openBills', { compId, verifyBillId: old?.id }).rows;
    // Half of the sales settle nothing; the others take each open bill with an even chance, which
    // may still leave none.
    const settled = random.chance(0.5) ? open.filter(() => random.chance(0.5)) : [];
    const verifyMoney = sumOf(settled, 'balance');
    // Settled credits lower what is to be paid and settled debts raise it: goods for 100 with a
    // credit of 30 leave 70, with a debt of 30 they leave 130.
    const totalMoney = minus(goods, verifyMoney);
    const { balance, storedBalance, orderRestMoney } = page();
    // In one purse, credit that this sale settles and deposits of open orders are already spoken
    // for. With a balance of 100, a settled credit of 30 and deposits of 20, 50 can be spent as
    // stored money.
    const bound = plus(Math.max(0, verifyMoney), orderRestMoney);
    const purse = isApart ? storedBalance : minus(balance, bound);
    // Between 0 and what is to be paid: a purse of 80 gives 50 for a bill of 50, and nothing for
    // one of -20.
    const own = Math.max(0, Math.min(purse, totalMoney));
    const stored = random.chance(0.4) && !old ? own : 0;
    const rest = minus(totalMoney, stored);
    // Paid in full, by half or not at all; whatever is missing becomes debt. With more brought
    // back than bought the rest is below 0 and cash goes out.
    const cash = random.pick([rest, round(rest / 2, scale), 0]);
    const fin = { verifyBillIds: settled.map(({ id }: Form) => id).join(), verifyMoney };
    const ver = old && boss.ask('vx-rofa-getBillFull', { id: old.id }).main.ver;
    const payways = [...way(cash), ...way(stored, STORED)];
    // Counted against the goods, not totalMoney, since settling earlier bills only moves money he
    // already had or owed. Goods for 100, a settled credit of 30 and 70 in cash make -30. Stored
    // money is left out for the same reason.
    const deed = { kind: 'sale', cash, credit: minus(cash, goods), isPlain: true } as const;
    save(deed, { totalMoney, ...(old && { id: old.id, ver }) }, { details, payways, fin }, old);
  }

  function recharge(old?: Deed) {
    const cash = price();
    // An edit names the bill and the version it has now, which earlier edits may have changed.
    const known = old && { id: old.id, ver: find('recharge', old.id, session)?.ver };
    const main = { rechargeMoney: cash, giftsMoney: random.pick([0, 10]), ...known };
    // Only the cash is expected as credit: a gift of 10 must not move the balance.
    save({ kind: 'recharge', cash, credit: cash }, main, { payways: way(cash) }, old);
  }

  const pickOf = (kind: Deed['kind']) => random.pick(deeds.filter((deed) => deed.kind === kind));

  const steps: Record<string, () => void> = {
    sell: () => sell(),
    // A second name for the same step, so that sales come up twice as often and the other steps
    // find bills to work on.
    sellAgain: () => sell(),
    edit() {
      const old = pickOf('sale');
      // Returns, collections and deliveries are passed over, as sell would turn them into ordinary
      // sales.
      if (old?.isPlain) sell(old);
    },
    takeBack() {
      const sale = pickOf('sale');
      if (!sale) return;
      const full = boss.ask('vx-rofa-getBillFull', { id: sale.id });
      const details = full.details.flatMap((sold: Form) => {
        // Only what earlier returns left can come back. With 3 sold, 1 returned and 50 still to
        // refund, 2 are left at 25 each; a num of 0 skips the line and the division.
        const left = sold.num - sold.returnNum;
        const num = left > 0 ? random.int(0, left) : 0;
        const realPrice = num && divide(sold.moneyForReturn, left);
        return num ? { ...line(-num, realPrice), relBillDetId: sold.id } : [];
      });
      if (!details.length) return;
      const totalMoney = sumOf(details, 'money');
      // No more than was paid goes back; the rest leaves the customer's debt.
      const back = random.pick([-Math.min(-totalMoney, sumOf(full.waysBack, 'money')), 0]);
      const isStored = random.chance(0.5);
      const main = { srcType: BillRecordType.SaleReturnBill, relBillId: sale.id, totalMoney };
      // Money put back into his purse isn't cash. Goods of 50 with 20 handed out give a cash of
      // -20 and a credit of 30; with the 20 stored instead, cash is 0 and the credit 50.
      const cash = isStored ? 0 : back;
      const payways = isStored ? way(back, STORED) : way(back);
      save({ kind: 'sale', cash, credit: minus(cash, totalMoney) }, main, { details, payways });
    },
    collect() {
      const [cash, favorMoney] = [price(), random.pick([0, 3])];
      const main = { srcType: BillRecordType.CollectionBill, totalMoney: 0, favorMoney };
      // What the shop lets off lowers his debt like money paid, but never reaches the cash.
      save({ kind: 'sale', cash, credit: plus(cash, favorMoney) }, main, { payways: way(cash) });
    },
    recharge: () => recharge(),
    editRecharge() {
      const old = pickOf('recharge');
      if (old) recharge(old);
    },
    order() {
      const details = [line(random.int(2, 9), price())];
      const cash = price();
      const main = { totalMoney: sumOf(details, 'money') };
      // Ordered goods are no debt yet, so the deposit counts as credit in full; deliver takes off
      // the goods, share by share.
      save({ kind: 'order', cash, credit: cash }, main, { details, payways: way(cash) });
    },
    deliver() {
      const order = pickOf('order');
      const open = order && boss.ask('vx-rofa-loadUnDeliveryData', { id: order.id }).details[0];
      if (!open) return;
      const share = line(random.int(1, open.unDeliveryNum), open.realPrice);
      const details = [{ ...share, relBillDetId: open.relBillDetId }];
      const cash = random.pick([share.money, 0, round(share.money / 3, scale)]);
      const main = { srcType: BillRecordType.OrderBill, totalMoney: share.money };
      const deed = { kind: 'sale', cash, credit: minus(cash, share.money) } as const;
      save(deed, main, { details, payways: way(cash) });
    },
    cancel() {
      const deed = random.pick(deeds);
      if (!deed) return;
      const { code, msg } = agreeing(METHODS[deed.kind][1], { id: deed.id });
      // Once cancelled, a deed drops out of the sums, as if it had never been.
      if (code === 0) deeds.splice(deeds.indexOf(deed), 1);
      else refusals.push(msg);
    },
  };

  /** The customer's money wherever the shop reads it, and its cash. */
  function figures() {
    const { balance, storedBalance, orderRestMoney } = page();
    const { rows, sum } = boss.ask('vx-mdm-user-cust-list', { id: compId });
    const note = boss.ask('vx-mdm-searchCustomerBalanceNoteList', { compId });
    const { rechargeMoney = 0, payMoney, prepaid, totalMoney } = note.sum;
    // The note's own sums have to lead from its opening to its closing balance.
    const changes = plus(rechargeMoney, payMoney, prepaid, -totalMoney);
    const [{ balMoney }] = boss.ask('vx-fin-acct-list-by-tenantReal', { id: accId }).rows;
    const book = boss.ask('vx-fin-acct-flow-list-report', { accId, pageSize: 1 }).sum;
    const open = boss.ask('vx-rofa-salesbill-openBills', { compId }).rows;
    const credits = plus(0, ...open.map((bill: Form) => Math.max(0, bill.balance)));
    // What he owed from before is settled first.
    const account = customerAccount(compId);
    // What he owed at the opening stands in the account under his own id instead of a bill's.
    const brought = account.bills.get(compId)?.owed ?? 0;
    // Credits less the sum of the open balances are the debts among them: 30 and -50 give 30 + 20
    // = 50, to which the opening debt is added.
    const owed = minus(plus(brought, credits), sumOf(open, 'balance'));
    // Credits and deposits count for him and debts against him; with what he recharged they must
    // come to the ledger's totals.
    const parts = [...account.bills.values()].flatMap((one) => [
      one.credit,
      one.deposit?.money ?? 0,
      -one.owed,
    ]);
    return {
      credit: isApart ? plus(balance, storedBalance) : balance,
      balances: [
        rows[0].balance,
        plus(sum.balance, -sum.arrears, orderRestMoney),
        plus(note.endMoney, orderRestMoney),
        plus(note.rows[0]?.balance ?? note.endMoney, orderRestMoney),
      ],
      isExplained: plus(note.beginMoney, changes) === note.endMoney,
      // Only in one purse with his debts can he have less than nothing.
      isThere: !isApart || storedBalance >= 0,
      isWorkedOut:
        plus(account.money.recharged, ...parts) ===
        plus(total('balance', compId), total('stored', compId)),
      // What he has spent of his credit as stored money settles nothing any more.
      isLeft: credits <= Math.max(0, plus(balance, -orderRestMoney, owed)),
      balance,
      cash: [balMoney, book.closing],
    };
  }
  /** What was let off of goods that are gone since is nobody's credit. */
  const lapsed = () =>
    plus(0, ...deeds.map(({ id }) => Number(find('sale', id, session)?.lapsed) || 0));
  return { random, steps, figures, deeds, refusals, opening, lapsed };
}

// Other weeks are tried with WEEKS=7 npx vitest run server/customerMoney
test.each([
  [2, 'one purse', false],
  [2, 'debts kept apart', true],
  [0, 'one purse', false],
  [0, 'debts kept apart', true],
])(
  'with %i decimals and %s, weeks of bills in any order come to one balance',
  (scale, _, isApart) => {
    saveParam('shop', 11, 'price_scale', String(scale), session);
    saveParam('shop', 11, 'rofa_enable_verification', isApart ? '1' : '0', session);
    // Each case gets a seed of its own: 12, 13, 10 and 11 for WEEKS=1, and 72, 73, 70 and 71 for
    // WEEKS=7.
    const seed = Number(process.env.WEEKS ?? 1) * 10 + scale + Number(isApart);
    const { random, steps, figures, deeds, refusals, opening, lapsed } = openWeeks(
      seed,
      scale,
      isApart,
    );
    // Earlier cases have left money in the same account, so only the difference is checked.
    const [cashBefore] = figures().cash;
    for (let count = 0; count < STEPS; count += 1) {
      const step = random.pick(Object.keys(steps));
      steps[step]();
      // The page's balance is the measure for the four other readings, while the credit is checked
      // against the deeds.
      const { balance, cash, ...found } = figures();
      const now = plus(cashBefore, sumOf(deeds, 'cash'));
      // Seed, count and step are compared only so that a failure shows where to look.
      expect({ seed, count, step, ...found, cash }).toEqual({
        seed,
        count,
        step,
        cash: [now, now],
        isExplained: true,
        isThere: true,
        isWorkedOut: true,
        isLeft: true,
        credit: minus(plus(opening, sumOf(deeds, 'credit')), lapsed()),
        balances: Array(4).fill(balance),
      });
    }
    // Without this, weeks in which nearly everything was refused would pass as well.
    expect(deeds.length).toBeGreaterThan(20);
    // Random steps may run into these rules of the shop; a refusal for another reason fails the
    // test.
    expect(
      refusals.filter(
        (msg) => !/核销|已有退货或发货|不能修改|不能作废|储值已使用|优惠|请另开新单退回/.test(msg),
      ),
    ).toEqual([]);
  },
);
