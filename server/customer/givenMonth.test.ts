/*
 * Plays random months in a test shop and keeps a notebook of its own beside the server's books.
 * openMonth opens the shop, writes its rules and hands out steps that post bills as the boss and
 * note what each bill promised. The notebook holds bills rather than balances, so points, gift
 * money, level and coupons are worked out afresh from them at each look. Each day ends with a
 * comparison, one change by the shop, the daily work and a second comparison. A step must keep
 * notebook and server in agreement, or the next comparison fails.
 */
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { BillRecordType } from '../../src/bill/BillRecordType';
import { NEEDS_CONSENT } from '../../src/bill/saveRefusals';
import { doAllDailyWork } from '../core/background/daily';
import type { Form } from '../core/people/session';
import { seededRandom } from '../core/random';
import { dateText } from '../core/records/record';
import { testCoupon } from '../testCoupon';
import { closeTestShop, logIn, openTestShop } from '../testShop';

const DAY_MS = 24 * 60 * 60 * 1000;
const START = Date.parse('2026-06-01T10:00:00Z');
const CUSTOMERS = 200;
const DAYS = 30;
const STEPS_A_DAY = 15;
const GIFT = 33554432;
const COUPON_MONEY = 30;

// Only Date is faked, so the test can move the calendar by whole days while real timers keep
// running.
beforeAll(() => void vi.useFakeTimers({ toFake: ['Date'] }));
afterAll(() => void vi.useRealTimers());

/**
 * The tiny addend lifts halves that binary fractions put just too low: 1.005 * 100 is
 * 100.49999999999999, which would round to 1.00 and with it becomes 1.01.
 */
const rounded = (amount: number, decimals = 2) =>
  Math.round(amount * 10 ** decimals + 1e-6) / 10 ** decimals;
const sumOf = <Row>(rows: readonly Row[], of: (row: Row) => number) =>
  rounded(rows.reduce((all, row) => all + of(row), 0));

/** A bill in the notebook, with what the rules of its day promised for it. */
interface Noted {
  id: number;
  who: Customer;
  /**
   * Fixed when the bill is saved, by the rule of that moment. Returns and cancellations leave it
   * as it is; scoreLeft works out what remains.
   */
  score: number;
  gift: number;
  isCancelled?: boolean;
  /** Its points when all points were cleared, or the most since then. */
  scoreThen?: number;
}

interface Sale extends Noted {
  price: number;
  num: number;
  byGift: boolean;
  /** One that pays a part of it; such a sale comes back as a whole only. */
  coupon?: Coupon;
  /** The part of its money that its customer's friend gets. */
  reward: number;
  /** What it gives him himself, from so much on. */
  back: { from: number; percent: number };
  /** From so much on it gives coupons. */
  couponsFrom: number;
  /**
   * In the order in which they were made, since cancelReturn takes off the last one. takesGift
   * turns false when the cashier leaves spent cash with the customer, and giftOfSale then counts
   * those pieces as still bought.
   */
  returns: { id: number; num: number; takesGift: boolean; takesCoupons: boolean }[];
}

interface Coupon {
  mineId: number;
  from: Sale;
}

interface Level {
  name: string;
  from: number;
}

interface Customer {
  id: number;
  /** The level that somebody has given him, or that he had when the levels changed. */
  given: string;
  /** What of his points is left by now of each bill and entry, the oldest first. */
  points: (() => number)[];
  /**
   * His points when the shop cleared them, or 0 if he had none or owed some. It grows again when a
   * return from before the clearing is cancelled.
   */
  cleared: number;
  recharges: Noted[];
  coupons: Coupon[];
  sales: Sale[];
  brought: Customer[];
}

// --- What the notebook says ---------------------------------------------------------------------

const inForce = <Bill extends Noted>(bills: Bill[]) => bills.filter((bill) => !bill.isCancelled);
const backOf = (sale: Sale) => sumOf(sale.returns, ({ num }) => num);

/** What is left of a whole when some pieces have come back. */
const leftOf = (whole: number, back: number, num: number, decimals: number) =>
  rounded((whole * (num - back)) / num, decimals);

/**
 * A cancelled bill gives nothing, and a recharge, which has no returns, gives all or nothing. A
 * sale loses its share by pieces, in whole points if it began with whole ones: 100 points for 3
 * pieces with 1 back leave 67, while 3.33 points leave 2.22.
 */
const scoreLeft = (bill: Noted) => {
  if (bill.isCancelled) return 0;
  if (!('returns' in bill)) return bill.score;
  const sale = bill as Sale;
  const decimals = Number.isInteger(sale.score) ? 0 : 2;
  return leftOf(sale.score, backOf(sale), sale.num, decimals);
};

const billsOf = ({ sales, recharges }: Customer): Noted[] => [...sales, ...recharges];

/** What was cleared, less what would have gone since: nobody loses it a second time. */
function endedOf(one: Customer) {
  // Of 100 cleared points, 60 may come from a sale that is brought back later. Its own entry then
  // falls to 0, so the clearing may take only the other 40; taking 100 would leave him at -60.
  const gone = sumOf(billsOf(one), (bill) => Math.max(0, (bill.scoreThen ?? 0) - scoreLeft(bill)));
  return rounded(Math.max(0, one.cleared - gone));
}

const scoreOf = ({ points }: Customer) => sumOf(points, (left) => left());

/** The most points that he had at one time. */
const mostOf = ({ points }: Customer) =>
  Math.max(0, ...points.map((_left, place) => sumOf(points.slice(0, place + 1), (one) => one())));

/**
 * The coupon is subtracted whole, without a share for returned pieces. That holds because takeBack
 * leaves sales with a coupon alone.
 */
const moneyLeft = (sale: Sale) =>
  sale.price * (sale.num - backOf(sale)) - (sale.coupon ? COUPON_MONEY : 0);

/** What a sale gave back of its money, and what gift money pays of it. */
function giftOfSale(sale: Sale) {
  // Only returns that took the gift lower the money that is measured against the threshold. Two
  // pieces at 200 with 5 percent from 300 give 20; one piece back leaves 200, which is below 300,
  // so nothing stays. If the cashier denied the taking, the 20 remain.
  const taken = sale.returns.filter(({ takesGift }) => takesGift);
  const money = sale.price * (sale.num - sumOf(taken, ({ num }) => num));
  const { from, percent } = sale.back;
  const rest = sale.byGift || money < from ? 0 : rounded((money * percent) / 100);
  const given = taken.length ? rest : sale.gift;
  // A sale paid with gift money counts as negative here, by what is still bought. A return
  // therefore gives the gift money back without an entry of its own.
  return given - (sale.byGift ? moneyLeft(sale) : 0);
}

function giftOf({ sales, recharges, brought }: Customer) {
  // Rewards hang on the friends' sales, so a friend's return or cancellation lowers this
  // customer's balance too. Sales paid with gift money bring no reward.
  const bought = brought.flatMap((friend) => inForce(friend.sales));
  const rewards = bought.filter(({ byGift }) => !byGift);
  return rounded(
    sumOf(inForce(recharges), ({ gift }) => gift) +
      sumOf(inForce(sales), giftOfSale) +
      sumOf(rewards, (sale) => moneyLeft(sale) * sale.reward),
  );
}

/** Those that he can spend: their sale still gives them, and none has used them. */
function couponsOf({ coupons, sales }: Customer) {
  // Cancelled sales drop out here, which makes the coupon that paid for one usable again. The
  // comparison is by object, so a sale must hold the very entry from the customer's list and no
  // copy.
  const spent = inForce(sales).map(({ coupon }) => coupon);
  return coupons.filter(
    (coupon) =>
      !coupon.from.isCancelled &&
      (!coupon.from.returns.length || moneyLeft(coupon.from) >= coupon.from.couponsFrom) &&
      !spent.includes(coupon),
  );
}

// --- The month ----------------------------------------------------------------------------------

function openMonth(seed: number) {
  // The clock is set before the shop opens, so that whatever the opening dates falls on the first
  // day of the month.
  vi.setSystemTime(START);
  openTestShop();
  const random = seededRandom(seed);
  const boss = logIn();
  const { ask } = boss;
  const [{ tenantSpuId, colorId, sizeId }] = ask('vx-syncdata', {
    table: 'dres_style_detail',
    pageSize: 1,
  }).rows as Form[];
  const accounts = ask('vx-fin-acct-list-by-tenantReal', { shopId: 11 }).rows as Form[];
  const accountId = accounts.find(({ name }) => name === '现金')?.id;
  const cash = (money: number) => ({ typeId: 1, accountId, money, payFlag: 1, tallyType: 1 });
  const gift = (money: number) => ({ typeId: GIFT, money, payFlag: 1, tallyType: 1 });
  let keys = 0;
  let isCleared = false;
  // Each bill gets a key that no other has in this month, because seed and counter are both in it.
  // The date comes from the faked clock.
  const head = (main: Form) => {
    keys += 1;
    return { hashKey: `month ${seed} ${keys}`, shopId: 11, proDate: dateText(), ...main };
  };
  const save = (main: Form, details: Form[], way: Form, more: Form = {}) => {
    const form = { isPend: 0, main: head(main), details, payways: [way], fin: { balance: 0 } };
    return ask('vx-rofa-saveBill', { ...form, ...more }).val as number;
  };

  const coupon = ask('vx-rofa-saveCoup', testCoupon(COUPON_MONEY)).val;

  // The rules as they are written on the wall.
  const rules = {
    score: { buys: true, money: 1, score: 1 },
    back: { from: 300, percent: 5 },
    coupons: { from: 400, num: 1 },
    reward: 0.05,
    recharge: { from: 500, gift: 50, score: 100 },
  };
  let levels: Level[] = (ask('vx-mdm-cust-rule-get', {}).rows as Form[]).map((level) => ({
    name: level.custRankName,
    from: Number(level.scoreValueClause),
  }));
  // Gives -1 for a name that no level has. Renaming or ending a level must therefore also change
  // the `given` of its customers, or they would silently fall back to what their points reach.
  const placeOf = (name: string) => levels.findIndex((level) => level.name === name);

  const settle = {
    // Points come either from sales or from recharges, never from both: sell notes them when
    // `buys` is set, and recharge when it is not.
    score({ buys, money, score }: typeof rules.score) {
      ask('vx-score-rule-scoreRule-saveRuleFromMeta', { domainKind: buys ? 21 : 23, money, score });
    },
    back({ from, percent }: typeof rules.back) {
      const execVal = { execType: 31, execOther: [{ num: from, value: percent }] };
      ask('vx-act-billedCashPlan-save', { execVal, roundMode: -1 });
      // The state is read back after saving, and the plan is enabled only if it is not in force
      // already.
      const { id, flag } = ask('vx-act-billedCashPlan-get');
      if (flag !== 1) ask('vx-act-billedCashPlan-enable', { id });
    },
    coupons({ from, num }: typeof rules.coupons) {
      const coupons = [{ id: coupon, num }];
      ask('vx-rofa-billedCoupsPlan-save', { rules: [{ treshold: from, coupons }] });
    },
    reward(part: number) {
      const off = { flag: false, couponFlag: false, scoreFlag: false, giftMoneyFlag: false };
      const none = { ...off, coupon: [], score: 0, giftMoney: 0, delayDays: 0 };
      // The notebook keeps the reward as a part and the shop takes it in percent, so 0.05 is sent
      // as 5.
      const consume = { flag: true, giftMoneyFlag: true, giftMoney: part * 100 };
      const rewards = ['referral', 'consume', 'recharge'].map((key) => ({
        ...none,
        key,
        ...(key === 'consume' && consume),
      }));
      ask('vx-rofa-referral-rewardConfig-save', { roundMode: '-1', rewards });
    },
    recharge({ from, gift: value, score }: typeof rules.recharge) {
      const execVal = { execType: 32, execOther: [{ num: from, value, score }] };
      ask('vx-act-recharge-addAndStopOther', { execVal, roundMode: '4' });
    },
  };
  const change = <Name extends keyof typeof rules>(name: Name, rule: (typeof rules)[Name]) => {
    // The rule is replaced, not altered in place. Earlier sales hold the old `back` object, and
    // writing into it would change what they promised.
    rules[name] = rule;
    (settle[name] as (rule: unknown) => void)(rule);
  };
  // Sends the starting rules to the shop, which until now stand only in the notebook.
  for (const name of Object.keys(rules) as (keyof typeof rules)[]) change(name, rules[name]);

  // Newcomers get nothing but what they buy brings them.
  const { id: welcome } = ask('vx-rofa-getNewUserCouponPlan');
  // A welcome coupon would be offered by the till but stand in no sale's entry, and the comparison
  // of coupons would fail.
  if (welcome) ask('vx-rofa-disableNewUserCouponPlan', {}, { id: welcome });
  const customers: Customer[] = [];
  for (let index = 0; index < CUSTOMERS; index += 1) {
    // Some have brought many of the others.
    const friend = index >= 20 && random.chance(0.5) ? customers[index % 20] : undefined;
    const fields = { userName: `客人${seed}-${index}`, referrerId: friend?.id };
    const { val: id } = ask('vx-mdm-saveCustomer', fields);
    const none = {
      points: [],
      cleared: 0,
      recharges: [],
      coupons: [],
      sales: [],
      brought: [],
    };
    // The empty lists are made anew for each customer, so no two share one. Everybody starts with
    // the lowest level as the one he was given.
    const customer: Customer = { id, given: levels[0].name, ...none };
    friend?.brought.push(customer);
    customers.push(customer);
  }

  // Relies on the levels standing in rising order of `from`. Below the first threshold it gives
  // -1, which does no harm, as levelOf takes the higher of this and the place of the given level.
  const placeFor = (score: number) => levels.findLastIndex(({ from }) => score >= from);
  const levelOf = (one: Customer) => Math.max(placeOf(one.given), placeFor(mostOf(one)));

  /** The coupons that the till offers him. */
  function usableIds({ id: compId }: Customer) {
    const line = { tenantSpuId, colorId, sizeId, num: 1, price: 100, realPrice: 100, money: 100 };
    const form = { main: { compId, proDate: dateText() }, details: [line] };
    const { usableCoups } = ask('vx-rofa-salesbill-usableCoups', form);
    return (usableCoups as Form[]).map(({ mineId }) => mineId as number);
  }

  const allSales = () => customers.flatMap(({ sales }) => inForce(sales));

  /** Cash that the customer has spent is only taken from him after a question, which the cashier denies. */
  function takingGift(
    who: Customer,
    method: string,
    form: Form,
    note: (takesGift: boolean) => void,
  ) {
    // Questions about anything but spent cash are agreed to at once by sending the message back as
    // consent. A question that mentions spent cash is returned to the caller.
    const send = (own: Form): Form => {
      const answer = boss.post(method, own);
      // Coupons that he got and has spent pay all the same.
      const isOnlyCoupons = answer.code === NEEDS_CONSENT && !answer.msg.includes('返现已使用');
      return isOnlyCoupons ? boss.post(method, { ...own, consent: answer.msg }) : answer;
    };
    const reply = send(form);
    // The notebook first assumes that the gift is taken. The balance that follows must agree with
    // the answer: not below zero if the server accepted, below zero if it asked.
    note(true);
    if (reply.code === 0) {
      expect(giftOf(who)).toBeGreaterThanOrEqual(0);
      return reply.data.val as number;
    }
    expect([reply.code, reply.msg]).toEqual([NEEDS_CONSENT, expect.stringContaining('返现已使用')]);
    expect(giftOf(who)).toBeLessThan(0);
    // The assumption is taken back before the form goes out again, now with the order to leave the
    // cash with the customer.
    note(false);
    return send({ ...form, deleteBilledCash: false }).data.val as number;
  }

  /** What gave the customer gift money that he has spent stays; points he may owe. */
  function isCancelled(method: string, id: number, isSpent: boolean) {
    const asked = boss.post(method, { id });
    // Consent is given only where the notebook says that nothing was spent. Otherwise the first
    // answer must already be the refusal, and the false that is returned tells the caller to leave
    // his notes alone.
    const isAgreed = asked.code === NEEDS_CONSENT && !isSpent;
    const { code, msg } = isAgreed ? boss.post(method, { id, consent: asked.msg }) : asked;
    const refusal = expect.stringMatching(/赠送金已使用，不能撤回|赠送金已用/);
    expect(code === 0 ? 'cancelled' : msg).toEqual(isSpent ? refusal : 'cancelled');
    return !isSpent;
  }

  const steps = {
    sell() {
      const who = random.pick(customers);
      const price = random.int(2, 20) * 20;
      const num = random.int(1, 4);
      const usable = couponsOf(who);
      const used = usable.length && random.chance(0.5) ? random.pick(usable) : undefined;
      // With the starting rules, 3 pieces at 200 less a coupon of 30 come to 570. That brings 570
      // points, 28.5 in gift money, as it reaches 300, and one coupon, as it reaches 400.
      const money = price * num - (used ? COUPON_MONEY : 0);
      // Whoever has brought others saves what he gets for it.
      const byGift = !who.brought.length && giftOf(who) >= money;
      const line = { num, price, realPrice: price, money: price * num };
      const details = [{ tenantSpuId, colorId, sizeId, ...line }];
      const couponKeys = used && [{ mineId: used.mineId }];
      const gifts = { giveCoupons: 1, giveBilledCash: 1, couponKeys };
      const way = byGift ? gift(money) : cash(money);
      const id = save({ compId: who.id, totalMoney: money }, details, way, gifts);
      const { score, back, coupons, reward } = rules;
      const sale: Sale = {
        id,
        who,
        price,
        num,
        byGift,
        coupon: used,
        reward,
        back,
        couponsFrom: coupons.from,
        returns: [],
        score: !byGift && score.buys ? rounded((money / score.money) * score.score) : 0,
        gift: !byGift && money >= back.from ? (money * back.percent) / 100 : 0,
      };
      who.sales.push(sale);
      // A function and not a number, so that later returns or a cancellation lower this entry
      // where it stands, and with it the earlier peaks that mostOf looks for.
      who.points.push(() => scoreLeft(sale));
      const known = who.coupons.map(({ mineId }) => mineId);
      // The answer to saving gives only the bill's id, so new coupons are found as those that the
      // till offers now and the notebook does not know. Spent ones stay in the list and are not
      // taken for new.
      const given = usableIds(who).filter((mineId) => !known.includes(mineId));
      expect(given).toHaveLength(money >= coupons.from ? coupons.num : 0);
      who.coupons.push(...given.map((mineId) => ({ mineId, from: sale })));
    },
    takeBack() {
      const sale = random.pick(allSales().filter(({ coupon }) => !coupon));
      const left = sale ? sale.num - backOf(sale) : 0;
      if (!left) return;
      const { who, price, byGift } = sale;
      const num = random.int(1, left);
      const money = -price * num;
      const [line] = ask('vx-rofa-getBillFull', { id: sale.id }).details as Form[];
      const own = { num: -num, price, realPrice: price, money, relBillDetId: line.id };
      // The coupons that the sale gave are asked back only with its last pieces.
      const takesCoupons = num === left;
      const form = {
        isPend: 0,
        main: head({
          compId: who.id,
          relBillId: sale.id,
          totalMoney: money,
          srcType: BillRecordType.SaleReturnBill,
        }),
        details: [{ tenantSpuId, colorId, sizeId, ...own }],
        payways: [byGift ? gift(money) : cash(money)],
        fin: { balance: 0 },
        deleteGrantCoupons: takesCoupons,
        deleteBilledCash: true,
      };
      const noted = { id: 0, num, takesGift: true, takesCoupons };
      // Noted before it is sent, because takingGift works out the balance with this return in it.
      // The id follows with the answer.
      sale.returns.push(noted);
      noted.id = takingGift(who, 'vx-rofa-saveBill', form, (takesGift) => {
        noted.takesGift = takesGift;
      });
    },
    cancelReturn() {
      const sale = random.pick(allSales().filter(({ returns }) => returns.length));
      const last = sale?.returns.at(-1);
      if (!last) return;
      // The return of a sale paid with gift money gave that money back. Cancelling it takes the
      // money again, which fails if the customer has spent it since.
      const isSpent = sale.byGift && giftOf(sale.who) < sale.price * last.num;
      if (!isCancelled('vx-rofa-cancellationBill', last.id, isSpent)) return;
      sale.returns.pop();
      // Where points were cleared, those that are there again would have ended with the others.
      if (sale.scoreThen !== undefined) {
        // A sale of 2 pieces for 100 points had one back when points were cleared, so 50 were
        // noted. With the return cancelled it gives 100 again; both notes rise by 50, and the
        // customer gains nothing.
        const more = Math.max(0, scoreLeft(sale) - sale.scoreThen);
        sale.scoreThen += more;
        if (sale.who.cleared) sale.who.cleared += more;
      }
    },
    cancelSale() {
      const sale = random.pick(allSales().filter(({ returns }) => !returns.length));
      if (!sale) return;
      const { id, who, gift: given } = sale;
      takingGift(who, 'vx-rofa-cancellationBill', { id }, (takesGift) => {
        sale.isCancelled = true;
        // He keeps it, though the sale has gone.
        if (!takesGift) who.recharges.push({ id: 0, who, score: 0, gift: given });
      });
    },
    correct() {
      const sale = random.pick(allSales().filter(({ returns }) => !returns.length));
      if (!sale) return;
      const { main, details, payways } = ask('vx-rofa-getBillFull', { id: sale.id });
      const { id, ver, compId, proDate, totalMoney } = main;
      // Only the remark changes, and the notebook notes nothing. If saving again gave points, gift
      // money or coupons a second time, a later comparison would show it.
      const fields = { id, ver, compId, proDate, totalMoney, rem: '改备注' };
      const couponKeys = sale.coupon && [{ mineId: sale.coupon.mineId }];
      save(fields, details, payways[0], { couponKeys });
    },
    recharge() {
      const who = random.pick(customers);
      const money = random.int(2, 8) * 100;
      const {
        flag,
        id: rechargeEventId,
        cashMoney = 0,
        score = 0,
      } = ask('vx-mdm-applyForRechargeMoney', {
        main: { rechargeMoney: money, compId: who.id },
        payways: [cash(money)],
      });
      // What the shop offered for this sum is sent back with the payment. What the notebook
      // expects comes from its own rules and not from that answer, so a wrong offer is noticed.
      const gifts = flag ? { rechargeEventId, giftsMoney: cashMoney, giftsScore: score } : {};
      const { val: id } = ask('vx-mdm-payForRechargeMoney', {
        main: head({ compId: who.id, rechargeMoney: money, ...gifts }),
        isPend: 0,
        details: [],
        payways: [cash(money)],
        fin: { balance: 0 },
      });
      const { score: rule, recharge } = rules;
      const isReached = money >= recharge.from;
      const earned = rule.buys ? 0 : rounded((money / rule.money) * rule.score);
      const noted: Noted = {
        id,
        who,
        score: earned + (isReached ? recharge.score : 0),
        gift: isReached ? recharge.gift : 0,
      };
      who.recharges.push(noted);
      who.points.push(() => scoreLeft(noted));
    },
    cancelRecharge() {
      // Entries with id 0 are gift money kept from cancelled sales. No bill stands behind them, so
      // they cannot be cancelled.
      const all = customers.flatMap(({ recharges }) => inForce(recharges).filter(({ id }) => id));
      const one = random.pick(all);
      if (!one) return;
      const isSpent = one.gift > 0 && giftOf(one.who) < one.gift;
      one.isCancelled = isCancelled('vx-rofa-finInVipRechargeBill-deleteBill', one.id, isSpent);
    },
    adjustPoints() {
      const who = random.pick(customers);
      // Who spends points before they are cleared, and brings his goods back later, keeps these.
      const spends = isCleared && scoreOf(who) >= 2 && random.chance(0.5);
      // Spending takes half, rounded down: 101 points give -50. It is tried only after the
      // clearing, and only with at least 2 points, so that it is never zero.
      const score = spends ? -Math.floor(scoreOf(who) / 2) : random.int(1, 3000);
      // Nobody is left with less than none by hand.
      if (scoreOf(who) + score < 0) return;
      ask('vx-mdm-saveScoreChange', { traderId: who.id, score });
      who.points.push(() => score);
    },
    giveLevel() {
      const who = random.pick(customers);
      // Starts at the level that he has, so nobody is moved down by hand.
      const place = random.int(levelOf(who), levels.length - 1);
      ask('vx-mdm-batchUpdateCustProp', { ids: [who.id], props: { rank: place } });
      // The one that he has already is no gift.
      if (place > levelOf(who)) who.given = levels[place].name;
    },
  };

  // Must run while `levels` still holds the old list, since levelOf reads it to write down what
  // everybody has now. The place in the new list becomes the rank, and the discount follows from
  // it: place 2 gives 0.9.
  function saveLevels(next: (Level & { id?: number })[]) {
    // By another rule nobody loses his.
    for (const one of customers) one.given = levels[levelOf(one)].name;
    const list = next.map(({ id, name, from }, custRank) => ({
      id,
      custRank,
      custRankName: name,
      scoreValueClause: String(from),
      discount: 1 - custRank / 20,
    }));
    ask('vx-mdm-cust-rule-save', list);
  }
  const numbered = () => {
    const { rows } = ask('vx-mdm-cust-rule-get', {});
    // Copies, so that a caller may change names in them while saveLevels still finds the old names
    // in `levels`.
    return levels.map((level, place) => ({ ...level, id: rows[place].id as number }));
  };

  /** What the shop does for itself. None of it takes anything from anybody. */
  const shopSteps = {
    changeRule() {
      const buys = random.chance(0.7);
      change('score', { buys, money: random.pick([1, 10, 30]), score: 1 });
      change('back', { from: random.int(1, 5) * 100, percent: random.pick([2, 5, 10]) });
      change('coupons', { from: random.int(2, 8) * 100, num: random.int(1, 2) });
      change('reward', random.pick([0.03, 0.05]));
      const given = { gift: random.int(1, 9) * 10, score: random.int(0, 3) * 100 };
      change('recharge', { from: random.int(3, 6) * 100, ...given });
    },
    renameLevel() {
      const place = random.int(0, levels.length - 1);
      const old = levels[place].name;
      keys += 1;
      const name = `等级${keys}`;
      const next = numbered();
      next[place].name = name;
      saveLevels(next);
      levels = levels.map((level) => (level.name === old ? { ...level, name } : level));
      for (const one of customers.filter(({ given }) => given === old)) one.given = name;
    },
    moveThresholds() {
      const factor = random.pick([0.5, 1.5]);
      // The same rounding serves the form and the notebook, so both have equal thresholds: 5
      // becomes 8 with the factor 1.5.
      const move = (from: number) => Math.ceil(from * factor);
      saveLevels(numbered().map((level) => ({ ...level, from: move(level.from) })));
      levels = levels.map((level) => ({ ...level, from: move(level.from) }));
    },
    /** Its members are asked about, and have the next one below or what their points reach. */
    endLevel() {
      if (levels.length < 4) return;
      // The lowest level is never ended, so there is always one below for its members. As
      // saveLevels has just written down everybody's level, the search by name finds all of them.
      const place = random.int(1, levels.length - 1);
      const { name } = levels[place];
      saveLevels(numbered().filter((level) => level.name !== name));
      levels = levels.filter((level) => level.name !== name);
      for (const one of customers.filter(({ given }) => given === name)) {
        one.given = levels[place - 1].name;
      }
    },
    /** Once a year, and everybody keeps his level. */
    clearPoints() {
      if (isCleared) return;
      isCleared = true;
      ask('vx-config-cleanScore', { shopId: 11, keepCustRank: true });
      for (const one of customers) {
        // The sum is taken before the negative entry is added, and each bill's remainder is noted
        // at the same moment, as endedOf compares the two. The entry comes last, so earlier peaks,
        // and the levels reached by them, stay.
        one.cleared = Math.max(0, scoreOf(one));
        for (const bill of billsOf(one)) bill.scoreThen = scoreLeft(bill);
        one.points.push(() => -endedOf(one));
      }
    },
  };

  /** What the shop's list of customers shows. */
  function shown() {
    const form = { flag: 1, ids: customers.map(({ id }) => id).join() };
    const { rows } = ask('vx-mdm-user-cust-list', form, { pageSize: 0 });
    // Rows are looked up by id, so their order does not matter. A customer missing from the answer
    // makes the test fail at once.
    const found = new Map((rows as Form[]).map((row) => [row.id, row]));
    return customers.map(({ id }) => {
      const { score, giftBalance: gift, rank } = found.get(id) as Form;
      return { score: rounded(score), gift: rounded(gift), rank: Number(rank) };
    });
  }
  const explained = () =>
    customers.map((one) => ({
      score: scoreOf(one),
      gift: giftOf(one),
      rank: levelOf(one),
    }));

  return { random, customers, steps, shopSteps, shown, explained, usableIds };
}

/**
 * Each month has its own seed, counted up from FROM, so a month that failed can be played again
 * alone with its number.
 */
const count = Number(process.env.MONTHS ?? 1);
const first = Number(process.env.FROM ?? 1);

// Others are tried with FROM=1000 MONTHS=50 npx vitest run server/customer/givenMonth
test('what customers have after a month follows from their bills, and the shop’s new rules took nothing', () => {
  for (let seed = first; seed < first + count; seed += 1) {
    const { random, customers, steps, shopSteps, shown, explained, usableIds } = openMonth(seed);
    for (let day = 1; day <= DAYS; day += 1) {
      for (let step = 0; step < STEPS_A_DAY; step += 1) {
        // Selling stands in the list three times, twice here and once among the steps, so that the
        // other steps find enough bills to work on.
        random.pick([steps.sell, steps.sell, ...Object.values(steps)])();
      }
      const before = shown();
      expect({ seed, day, all: before }).toEqual({ seed, day, all: explained() });
      const name = random.pick(Object.keys(shopSteps) as (keyof typeof shopSteps)[]);
      shopSteps[name]();
      vi.setSystemTime(Date.now() + DAY_MS);
      // Runs after the clock has moved, so the work belongs to the new day. The comparison that
      // follows covers the shop's change and this work together.
      doAllDailyWork();
      const after = shown();
      expect({ seed, day, name, all: after }).toEqual({ seed, day, name, all: explained() });
      // Gift money may never fall overnight. Points may fall only by the clearing, and a level
      // only when one is ended.
      const lost = after.filter(
        ({ score, gift, rank }, index) =>
          gift < before[index].gift ||
          (name !== 'clearPoints' && score < before[index].score) ||
          (name !== 'endLevel' && rank < before[index].rank),
      );
      expect({ seed, day, name, lost }).toEqual({ seed, day, name, lost: [] });
    }
    for (const one of customers) {
      // Coupons are compared once, at the end of the month. Both lists are sorted in the same way,
      // so only their contents count.
      const own = couponsOf(one).map(({ mineId }) => mineId);
      expect({ seed, ids: usableIds(one).sort() }).toEqual({ seed, ids: own.sort() });
    }
    closeTestShop();
  }
});
