/*
 * Sells goods, takes them back in many ways, and checks that money, stock, points, coupons,
 * vouchers and the figures of reports end where they should. A test builds its past with `sell`,
 * `collect` and `customerWith`, has `refund` make the form of a return from the sale as it stands,
 * and compares what `load` and `books` read before and after. The tests share one shop, so they
 * measure differences or use customers of their own, and put back the settings they change.
 * `boss.ask` gives the data of a reply; `boss.post` gives the reply itself, whose `code` and `msg`
 * tell of a refusal.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { BillRecordType } from '../../src/bill/BillRecordType';
import { NEEDS_CONSENT } from '../../src/bill/saveRefusals';
import { divide, minus, round, times } from '../../src/core/numbers/DecimalMath';
import { Features } from '../../src/core/rights/Features';
import { saveParam } from '../core/params';
import type { Form } from '../core/people/session';
import { seededRandom } from '../core/random';
import { run } from '../core/records/db';
import { addFlows, total } from '../core/records/ledger';
import { annotate, dateText, find, get, insert, records, update } from '../core/records/record';
import { payByScan } from '../demo/payByScan';
import { demoLogins } from '../demo/seed';
import { demoSecurityCode } from '../demo/seedUnit';
import { SCORE_RULES, scoreRule } from '../points/points';
import { noteFormerStandings } from '../standing/formerStandings';
import { closeTestShop, logIn, openTestShop } from '../testShop';
import { noteFormerReturns } from './formerReturns';

let boss: ReturnType<typeof logIn>;
let skus: Form[];
let accounts: Record<string, Form>;
/**
 * Counted up for form keys as well as for new customers, so neither a key nor a mobile number
 * built from it comes twice.
 */
let key = 0;

beforeAll(() => {
  openTestShop();
  boss = logIn();
  skus = boss.ask('vx-syncdata', { table: 'dres_style_detail', pageSize: 8 }).rows;
  const own = boss.ask('vx-fin-acct-list-by-tenantReal', { shopId: 11 }).rows as Form[];
  accounts = Object.fromEntries(own.map((account) => [account.name, account]));
  // The first style costs 100 in whatever colour and size, since priceBySku is off. `shirt` relies
  // on this: at its default price it is sold at list price, without a discount.
  update('dres_style', skus[0].tenantSpuId, { stdprice1: 100, priceBySku: 0 }, ownSession());
});
afterAll(closeTestShop);

const load = (id: number) => boss.ask('vx-rofa-getBillFull', { id, isPend: 0 });
const hashKey = () => {
  key += 1;
  return `refund ${key}`;
};

function ownSession() {
  // Reads `boss` when it is called, so it works only after the login in the setup.
  const { unitId, userId } = boss.record;
  return { unitId, userId, shopId: 11, id: '', isBoss: true, origin: '' };
}

/**
 * Adding decimals can leave a tail such as 0.30000000000000004; rounding the sum to cents keeps it
 * out of the totals that are sent and compared.
 */
const moneyOf = (lines: Form[]) =>
  round(
    lines.reduce((sum, { money }) => sum + money, 0),
    2,
  );

function sell(compId: number, details: Form[], payways: Form[], more: Form = {}) {
  // `main` is taken out of `more` so that its fields are laid over the usual head one by one. The
  // remaining parts, such as `fin` or `couponKeys`, replace theirs whole. An `id` and `ver` in
  // `main` turn the sale into an edit of a saved one.
  const { main, ...parts } = more;
  // The total follows from the lines. A test that takes something off, or pays older debts along,
  // has to give its own `totalMoney`. What the ways don't cover stays open on the sale.
  const totalMoney = moneyOf(details);
  const form = {
    isPend: 0,
    main: { hashKey: hashKey(), shopId: 11, compId, proDate: dateText(), totalMoney, ...main },
    details,
    payways,
    fin: { balance: 0 },
    ...parts,
  };
  return boss.ask('vx-rofa-saveBill', form).val as number;
}

const cash = (money: number) => ({
  typeId: 1,
  accountId: accounts.现金.id,
  money,
  payFlag: 1,
  tallyType: 1,
});

/**
 * A negative number makes it a piece that comes back: shirt(-1) has money -100, and beside other
 * goods it makes the bill an exchange.
 */
const shirt = (num: number, price = 100) => ({
  tenantSpuId: skus[0].tenantSpuId,
  colorId: skus[0].colorId,
  sizeId: skus[0].sizeId,
  num,
  price,
  realPrice: price,
  money: times(num, price),
});

/** The form of a refund of some pieces by line, paid back on these ways. */
function refund(saleId: number, nums: number[], payways?: Form[], more: Form = {}) {
  // The sale is read anew for each refund, because what a line can still bring shrinks with each
  // earlier return.
  const sale = load(saleId);
  const details = (sale.details as Form[]).flatMap((line, index) => {
    const num = nums[index];
    // Lines for which no number or 0 is given stay out of the form, so `[0, 1]` takes back one
    // piece of the second line alone.
    if (!num) return [];
    // The price is what the line still brings, divided by the pieces still out: of 3 pieces for
    // 200 with one returned and 133.34 left, each of the other two counts 66.67. It stays
    // unrounded, and only the money of the line is cut to cents.
    const realPrice = divide(line.moneyForReturn, minus(line.num, line.returnNum));
    const { tenantSpuId, colorId, sizeId, price } = line;
    const money = -round(times(realPrice, num), 2);
    return {
      relBillDetId: line.id,
      tenantSpuId,
      colorId,
      sizeId,
      num: -num,
      price,
      realPrice,
      money,
    };
  });
  // Negative, as the lines are. Unless a test names other ways, the whole of it is paid out in
  // cash.
  const totalMoney = moneyOf(details);
  const { main, ...parts } = more;
  return {
    main: {
      hashKey: hashKey(),
      shopId: 11,
      compId: sale.main.compId,
      proDate: dateText(),
      srcType: 9,
      relBillId: saleId,
      totalMoney,
      ...main,
    },
    details,
    payways: payways ?? [cash(totalMoney)],
    fin: { balance: 0 },
    ...parts,
  };
}

/**
 * A snapshot to compare with `toEqual`: the shop's accounts and stock, and what the customer has.
 * Accounts and stock belong to the whole shop, so between two snapshots nothing else may be sold
 * that isn't taken back too.
 */
function books(compId: number) {
  const own = boss.ask('vx-fin-acct-list-by-tenantReal', { shopId: 11 }).rows as Form[];
  const stock = boss.ask('vx-dres-fetchGoodsInventory', {
    tenantSpuIds: [...new Set(skus.map(({ tenantSpuId }) => tenantSpuId))].join(),
    shopId: 11,
  }) as Form;
  const party = { traderKind: 2, traderId: compId };
  const { balance, giftBalance, score } = boss.ask('vx-acct-get-balanceAndScore', party);
  return {
    accounts: own.map(({ balMoney }) => round(balMoney, 2)),
    stock: Object.values(stock).flatMap(({ stockNum }) => stockNum || []),
    balance,
    giftBalance,
    score,
  };
}

const STORED = 16;
const GIFT = 33554432;

const stored = (typeId: number, money: number) => ({ typeId, money, payFlag: 1, tallyType: 1 });

/** A customer who paid in so much, and got as much as a gift. */
function customerWith(money: number, giftsMoney = money) {
  // The counter goes up here and again in `hashKey` below, so numbers are skipped, but none is
  // used twice. Without a payment (money 0) the recharge brings gift money alone.
  key += 1;
  const mobile = `1390099${String(key).padStart(4, '0')}`;
  const compId = boss.ask('vx-mdm-saveCustomer', { userName: `储值客户${key}`, mobile }).val;
  const recharge = { rechargeMoney: money, giftsMoney, totalMoney: money };
  boss.ask('vx-mdm-payForRechargeMoney', {
    main: { hashKey: hashKey(), shopId: 11, compId, proDate: dateText(), ...recharge },
    details: [],
    payways: money ? [cash(money)] : [],
    fin: { balance: 0 },
  });
  return compId as number;
}

/** Whether the shop keeps gift money apart from what customers paid in. */
const keepGiftApart = (isApart: boolean) =>
  boss.ask('vx-fin-acct-finAcctComp-saveRechargePayMode', { payMode: isApart ? 2 : 0 });

test.each([
  ['one purse', false],
  ['gift money apart', true],
])('with %s, sales that come back in portions, however cut, leave nothing behind', (_, isApart) => {
  keepGiftApart(isApart);
  // With a fixed seed each run draws the same sales and returns, so a failure can be repeated.
  const random = seededRandom(5);
  const compId = customerWith(90_000);
  const before = books(compId);
  // Remembers that points were earned at some time. Had no sale brought any, their being gone at
  // the end would prove nothing.
  let mostPoints = 0;
  for (let round_ = 0; round_ < 125; round_ += 1) {
    const isKnown = random.chance(0.7);
    const details = Array.from({ length: random.int(1, 4) }, () => {
      const { tenantSpuId, colorId, sizeId } = random.pick(skus);
      const num = random.int(1, 5);
      const realPrice = random.int(100, 30_000) / 100;
      const money = round(times(num, realPrice), 2);
      return { tenantSpuId, colorId, sizeId, num, price: 300, realPrice, money };
    });
    const goods = moneyOf(details);
    // Half the sales have 7% taken off the whole: goods of 100 leave 93 to pay, which the returns
    // must then share among the pieces.
    const favorMoney = random.chance(0.5) ? round(goods * 0.07, 2) : 0;
    const due = round(goods - favorMoney, 2);
    const share = (money: number) =>
      isKnown && random.chance(0.5) ? round(money * random.next(), 2) : 0;
    // What is due is split in three: a random part from the balance, a random part of the rest
    // from gift money, and `open` for the till. Somebody unknown has no purse, so all of his is
    // open.
    const fromStored = share(due);
    const fromGift = share(due - fromStored);
    const open = round(due - fromStored - fromGift, 2);
    // A known customer pays only half of the open part now and then. Somebody unknown sometimes
    // hands over 7.5 too much; that is his change, so it isn't counted in `paid` and mustn't come
    // back with the goods.
    const paid = isKnown && random.chance(0.2) ? round(open / 2, 2) : open;
    const handed = isKnown ? paid : paid + random.pick([0, 0, 7.5]);
    const ways = [
      cash(round(handed, 2)),
      stored(STORED, fromStored),
      stored(GIFT, fromGift),
    ].filter(({ money }) => money);
    const id = sell(isKnown ? compId : 0, details, ways, { main: { totalMoney: due, favorMoney } });
    const left = details.map(({ num }) => num);
    if (isKnown) mostPoints = Math.max(mostPoints, books(compId).score);
    // What stays open takes what he has.
    const fromPurse = isKnown ? round(fromStored + open - paid, 2) : 0;
    // What each way may still give back. Each return below draws it down, and all three must reach
    // exactly 0 with the last piece.
    const wayLeft = { cash: paid, stored: fromPurse, gift: fromGift };
    while (left.some((num) => num > 0)) {
      const nums = left.map((num) => random.int(0, num));
      // A draw in which no line gives anything back would be an empty refund, so it is drawn
      // again.
      if (!nums.some(Boolean)) continue;
      const form = refund(id, nums);
      let rest = -form.main.totalMoney;
      // Takes from one way as much as it still has, at most what is left to pay back. It changes
      // `rest`, so the order of the calls counts: cash first, then balance, then gift money. With
      // 80 to give back and 50 in cash, 30 go on to the next way.
      const back = (way: keyof typeof wayLeft) => {
        const money = Math.min(rest, wayLeft[way]);
        rest = round(rest - money, 2);
        wayLeft[way] = round(wayLeft[way] - money, 2);
        return -money;
      };
      const [byCash, byStored, byGift] = [back('cash'), back('stored'), back('gift')];
      // With one purse the two kinds go back as a single payment, and the shop has to part them
      // again by itself.
      const purse = isApart
        ? [stored(STORED, byStored), stored(GIFT, byGift)]
        : [stored(STORED, round(byStored + byGift, 2))];
      form.payways = [cash(byCash), ...purse].filter(({ money }) => money);
      boss.ask('vx-rofa-saveBill', form);
      for (const [index, num] of nums.entries()) left[index] -= num;
    }
    // The id stands in both objects only so that a failure shows which sale it was.
    expect({ id, ...wayLeft }).toEqual({ id, cash: 0, stored: 0, gift: 0 });
    expect(load(id).details.map(({ moneyForReturn }: Form) => moneyForReturn)).toEqual(
      details.map(() => 0),
    );
  }
  // Compared once after all 125 sales, so that even a cent lost in one of them would show here.
  expect(books(compId)).toEqual(before);
  expect(mostPoints).toBeGreaterThan(0);
  // The setting is the shop's and outlasts the test, so it goes back to one purse for those that
  // follow.
  keepGiftApart(false);
});

const ONLY_GIFT = '只能退回赠送金';

/** Amounts as cash, as principal and as gift money. */
type Ways = [cash: number, principal: number, gift: number];

const waysOf = ([money, principal, gift]: Ways) =>
  [cash(money), stored(STORED, principal), stored(GIFT, gift)].filter((way) => way.money);

// Each row has what paid for two shirts of 200, what is asked back for them, and a piece of the
// refusal, which is empty where the refund must pass.
test.each<[string, Ways, Ways, string]>([
  ['gift money as cash', [0, 0, 200], [-200, 0, 0], ONLY_GIFT],
  ['gift money as principal', [0, 0, 200], [0, -200, 0], ONLY_GIFT],
  ['gift money as credit', [0, 0, 200], [0, 0, 0], ONLY_GIFT],
  ['more cash than came', [50, 0, 150], [-51, 0, -149], ONLY_GIFT],
  ['cash for a debt', [50, 0, 0], [-200, 0, 0], '退款金额超过可退金额'],
  ['each as it came', [50, 0, 150], [-50, 0, -150], ''],
  ['principal as cash', [0, 200, 0], [-200, 0, 0], '充值时赠送的赠送金还有200元没有收回'],
])('what paid for goods comes back for them: %s', (_name, paid, back, refusal) => {
  keepGiftApart(true);
  // He pays in just as much principal as the row spends, and has 200 as a gift besides. In the
  // debt row only 50 of the 200 are paid, so 200 in cash would be more than ever came.
  const compId = customerWith(paid[1], 200);
  const id = sell(compId, [shirt(2)], waysOf(paid));
  const reply = boss.post('vx-rofa-saveBill', refund(id, [2], waysOf(back)));
  // An empty text is contained in any other, so for the row that passes the message proves nothing
  // and the code decides.
  expect([reply.code === 0, reply.msg ?? '']).toEqual([!refusal, expect.stringContaining(refusal)]);
  keepGiftApart(false);
});

test.each<[string, string, Form]>([
  ['an order', 'vx-rofa-saveSaleOrder', {}],
  ['a debt to come', 'vx-rofa-saveBill', { srcType: 8, totalMoney: 0 }],
  ['more than the goods', 'vx-rofa-saveBill', { totalMoney: 100 }],
])('gift money doesn’t become credit: it can’t pay %s', (_name, method, main) => {
  // With 200 in gift money he could well pay the 150, so the refusal isn't for want of money. It
  // is for the 50 beyond the goods, or for there being no goods at all.
  const compId = customerWith(200);
  const isCollection = main.srcType === 8;
  const head = { hashKey: hashKey(), shopId: 11, compId, proDate: dateText(), totalMoney: 100 };
  const details = isCollection ? [] : [shirt(1)];
  const form = { isPend: 0, main: { ...head, ...main }, details, payways: [stored(GIFT, 150)] };
  expect(boss.post(method, { ...form, fin: {} }).msg).toContain('只能支付本单货款');
});

test('what gift money paid for stays gift money when it is exchanged on a new bill', () => {
  const compId = customerWith(200);
  sell(compId, [shirt(1)], [stored(GIFT, 100)]);
  const { tenantSpuId, colorId, sizeId } = skus[7];
  const coat = { ...shirt(1, 120), tenantSpuId, colorId, sizeId };
  // The shirt brings its 100 of gift money into the coat of 120, and 20 in cash are added. Of the
  // coat, then, 20 can come back as cash and 100 must be gift money again.
  const id = sell(compId, [coat, shirt(-1)], [cash(20)]);
  const back = (ways: Form[]) => boss.post('vx-rofa-saveBill', refund(id, [1], ways));
  expect(back([cash(-120)]).msg).toContain('最多可退20元');
  expect(back([cash(-20), stored(GIFT, -100)]).code).toBe(0);
});

test('what is left of gift money in an exchange is gift money again, also once that bill is saved anew or cancelled', () => {
  const compId = customerWith(100);
  const before = books(compId);
  const id = sell(compId, [shirt(1)], [stored(GIFT, 100)]);
  const { tenantSpuId, colorId, sizeId } = skus[7];
  const scarf = { ...shirt(1, 70), tenantSpuId, colorId, sizeId };
  const main = { hashKey: hashKey(), shopId: 11, compId, totalMoney: -30 };
  const form = { main, details: [shirt(-1), scarf], payways: [cash(-30)], fin: {} };
  // The scarf uses 70 of the shirt's 100. The 30 left over came from gift money, so they can't be
  // paid out.
  expect(boss.post('vx-rofa-saveBill', form).msg).toContain('请少退30元');
  const { val: exchange } = boss.ask('vx-rofa-saveBill', { ...form, payways: [] });
  const gift = () => total('gift', compId);
  expect([gift(), total('balance', compId)]).toEqual([30, 0]);
  const saved = load(exchange);
  // The saved bill goes back as it was read, with a new key and no ways. The 30 must be found as
  // gift money once more, and not be added to the first 30.
  const again = { ...saved, main: { ...saved.main, hashKey: hashKey() }, payways: [], fin: {} };
  boss.ask('vx-rofa-saveBill', again);
  expect([gift(), total('balance', compId)]).toEqual([30, 0]);
  // The exchange goes first: a sale can't be cancelled as long as another bill holds goods that
  // came back from it.
  boss.ask('vx-rofa-cancellationBill', { id: exchange });
  boss.ask('vx-rofa-cancellationBill', { id });
  expect(books(compId)).toEqual(before);
});

test('gift money stays to the cent with the goods that it paid for, also on credit', () => {
  const compId = customerWith(50, 100);
  keepGiftApart(true);
  // Gift money paid a third of the 300, so each shirt carries 33.33 of it. The one that is
  // exchanged takes 33.33 to the coat, and the two others keep 66.67, which together is 100 again.
  const id = sell(compId, [shirt(3)], [stored(GIFT, 100), cash(200)]);
  const { tenantSpuId, colorId, sizeId } = skus[7];
  const coat = { ...shirt(1), tenantSpuId, colorId, sizeId };
  const later = sell(compId, [coat, shirt(-1)], []);
  const giftIn = (sale: number) =>
    load(sale).waysBack.find(({ typeId }: Form) => typeId === GIFT)?.money;
  expect([giftIn(id), giftIn(later)]).toEqual([66.67, 33.33]);
  const ways = [stored(GIFT, -66.67), cash(-133.33)];
  expect(boss.post('vx-rofa-saveBill', refund(id, [2], ways)).code).toBe(0);

  // On credit the goods that come back end their own debt, and what he has got for them is owed.
  const debtor = customerWith(0, 100);
  // Of the 300 gift money paid 100 and 200 are owed. The shirt that comes back ends 100 of that
  // debt and brings no gift money along, so the old sale keeps all its 100, and the coat is owed
  // in full.
  const owed = sell(debtor, [shirt(3)], [stored(GIFT, 100)]);
  const exchanged = sell(debtor, [coat, shirt(-1)], []);
  expect([owed, exchanged].map((sale) => [giftIn(sale), load(sale).main.unpaidMoney])).toEqual([
    [100, 100],
    [undefined, 100],
  ]);
  keepGiftApart(false);
});

test('of one purse no more becomes gift money again than was, on however many ways it comes', () => {
  const compId = customerWith(100);
  const before = books(compId);
  // The purse holds 100 paid in and 100 given, and the sale takes both.
  const id = sell(compId, [shirt(2)], [stored(STORED, 200)]);
  // The 200 come back as two payments of 100. Were the limit for gift money applied to each
  // payment by itself, both could become gift money, and he would have 200 of it instead of 100.
  boss.ask('vx-rofa-saveBill', refund(id, [2], [stored(STORED, -100), stored(STORED, -100)]));
  expect(books(compId)).toEqual(before);
});

test('goods that come back without their sale bring no cash for gift money', () => {
  const compId = customerWith(200);
  const id = sell(compId, [shirt(1)], [stored(GIFT, 100)]);
  // Three forms that don't say they are refunds of a sale: a plain bill, one whose line names the
  // line sold, and an edit that adds the shirt to a saved sale of a scarf. In the last, 20 for the
  // scarf less 100 for the shirt make the -80.
  const form = { main: { hashKey: hashKey(), shopId: 11, compId, totalMoney: -100 }, fin: {} };
  const back = { ...form, details: [shirt(-1)], payways: [cash(-100)] };
  const [sold] = load(id).details;
  const named = { ...back, details: [{ ...shirt(-1), relBillDetId: sold.id }] };
  const { tenantSpuId, colorId, sizeId } = skus[7];
  const scarf = { ...shirt(1, 20), tenantSpuId, colorId, sizeId };
  const { main, details } = load(sell(compId, [scarf], [cash(20)]));
  const edited = {
    ...back,
    main: { ...main, hashKey: hashKey(), totalMoney: -80 },
    payways: [cash(-80)],
    details: [...details, shirt(-1)],
  };
  for (const form of [back, named, edited]) {
    expect(boss.post('vx-rofa-saveBill', form).msg).toContain('赠送金支付');
  }
  // Nor without the customer's name, by who may not refund. Other goods may be had for such a piece: nobody knows whose it is.
  const clerk = logIn('13800000003');
  // The same return without a customer. The clerk is refused for want of the right to refund, but
  // an exchange that pays nothing out gets through, since there is no money in it.
  const unnamed = { ...back, main: { ...back.main, compId: 0 } };
  const exchange = {
    ...unnamed,
    main: { ...unnamed.main, hashKey: hashKey(), totalMoney: 0 },
    details: [shirt(-1), { ...scarf, price: 100, realPrice: 100, money: 100 }],
    payways: [],
  };
  expect(clerk.post('vx-rofa-saveBill', unnamed).msg).toContain('“退款”权限');
  const { val: exchanged } = clerk.ask('vx-rofa-saveBill', exchange);
  boss.ask('vx-rofa-cancellationBill', { id: exchanged });
  boss.ask('vx-rofa-cancellationBill', { id: main.id });
  // After this he has no shirt left that gift money paid for. The one he buys next is paid in
  // cash.
  boss.ask('vx-rofa-saveBill', refund(id, [1], [stored(GIFT, -100)]));
  const later = sell(compId, [shirt(1)], [cash(100)]);
  // The very form that was refused above: now the shirt it stands for was paid in cash, so 100 may
  // go back in cash.
  expect(boss.post('vx-rofa-saveBill', back).code).toBe(0);
  // That was the piece which the customer still had.
  expect(load(later).canRefund).toBe(false);
});

test('gift money that paid a former debt comes back as gift money too', () => {
  const compId = customerWith(0, 200);
  keepGiftApart(true);
  const debt = sell(compId, [shirt(1)], []);
  // `verifyBillIds` names the older sale that is paid along, and `verifyMoney` is negative for a
  // debt. The total of 200 is then 100 for the new shirt and 100 for the old one.
  const fin = { balance: 0, verifyBillIds: String(debt), verifyMoney: -100 };
  const ways = [stored(GIFT, 150), cash(50)];
  const later = sell(compId, [shirt(1)], ways, { fin, main: { totalMoney: 200 } });
  const waysBack = (id: number) =>
    load(id).waysBack.map(({ typeId, money }: Form) => [typeId, money]);
  // Gift money covers the bill's own goods first: 100 of the 150 pay the new shirt, and the other
  // 50 go to the debt together with the 50 in cash.
  expect([waysBack(later), waysBack(debt)]).toEqual([
    [[GIFT, 100]],
    [
      [1, 50],
      [GIFT, 50],
    ],
  ]);
  expect(boss.post('vx-rofa-saveBill', refund(debt, [1])).msg).toContain(ONLY_GIFT);
  boss.ask('vx-rofa-saveBill', refund(debt, [1], [cash(-50), stored(GIFT, -50)]));
  keepGiftApart(false);
});

test('gift money that pays a debt after its goods were exchanged comes back as gift money', () => {
  const compId = customerWith(0, 200);
  keepGiftApart(true);
  sell(compId, [shirt(1)], []);
  const { tenantSpuId, colorId, sizeId } = skus[7];
  const coat = { ...shirt(1), tenantSpuId, colorId, sizeId };
  const id = sell(compId, [coat, shirt(-1)], []);
  // The debt has gone over to the coat.
  const { rows } = boss.ask('vx-rofa-salesbill-openBills', { compId });
  // Debts have a negative balance in this list. The shirt's sale is no longer in it, since its
  // goods came back, and the coat's bill stands there instead.
  expect(rows).toMatchObject([{ id, balance: -100 }]);
  const fin = { balance: 0, verifyBillIds: String(id), verifyMoney: -100 };
  sell(compId, [shirt(1)], [stored(GIFT, 200)], { fin, main: { totalMoney: 200 } });
  expect(load(id).waysBack).toMatchObject([{ typeId: GIFT, money: 100 }]);
  keepGiftApart(false);
});

test('goods that come back on the very bill that settles their debt can be exchanged again', () => {
  const compId = customerWith(0, 50);
  keepGiftApart(true);
  const debt = sell(compId, [shirt(1)], [stored(GIFT, 50)]);
  const { tenantSpuId, colorId, sizeId } = skus[7];
  const coat = { ...shirt(1, 120), tenantSpuId, colorId, sizeId };
  const fin = { balance: 0, verifyBillIds: String(debt), verifyMoney: -50 };
  // The coat costs 120 and the shirt brings back 100, which leaves 20; with the shirt's open debt
  // of 50 that makes 70 in cash.
  const id = sell(compId, [coat, shirt(-1)], [cash(70)], { fin, main: { totalMoney: 70 } });
  const ways = load(id).waysBack.map(({ typeId, money }: Form) => [typeId, money]);
  // Together they are the coat's whole price: the 70 paid now, and the 50 of gift money that had
  // paid for half the shirt.
  expect(ways).toEqual([
    [1, 70],
    [GIFT, 50],
  ]);
  keepGiftApart(false);
});

test('who exchanges many goods again and again keeps nobody waiting', () => {
  const compId = customerWith(200);
  // Four different pieces out of the eight, from the given place on. The two halves of the list
  // are swapped against each other below.
  const pieces = (num: number, from: number) =>
    skus.slice(from, from + 4).map(({ tenantSpuId, colorId, sizeId }) => ({
      ...shirt(num),
      tenantSpuId,
      colorId,
      sizeId,
    }));
  // The first bill is half gift money, half cash. Each of the seven exchanges hands that on
  // without a payment, so the ways back of the last bill have to be found through all the earlier
  // ones.
  let id = sell(compId, pieces(1, 0), [stored(GIFT, 200), cash(200)]);
  for (let turn = 0; turn < 7; turn += 1) {
    const [given, back] = turn % 2 ? [0, 4] : [4, 0];
    id = sell(compId, [...pieces(1, given), ...pieces(-1, back)], []);
  }
  // Following each of four lines anew through seven exchanges would be 4 to the 7th, or 16384
  // paths. The limit is two seconds, and it counts computing time, in microseconds, so a busy
  // machine that makes the test wait doesn't fail it.
  const began = process.cpuUsage();
  expect(load(id).waysBack).toMatchObject([{ money: 200 }, { typeId: GIFT, money: 200 }]);
  expect(process.cpuUsage(began).user).toBeLessThan(2_000_000);
});

test('of a sale paid by scan no more goes back online than came, and only with the code', () => {
  const online = accounts.扫码收款;
  const way = (money: number) => ({
    typeId: 16384,
    accountId: online.id,
    money,
    payFlag: 1,
    tallyType: 2,
  });
  const id = payByScan(boss.ask, sell(0, [shirt(3)], [way(100), cash(200)]));
  const securityCode = demoSecurityCode;
  const post = (money: number, more: Form) => {
    // What doesn't go back online is paid in cash, so that the ways add up to the 300 of the
    // goods: 100 online leave -200 in cash.
    const rest = money < 300 ? [cash(money - 300)] : [];
    return boss.post('vx-rofa-saveBill', refund(id, [3], [way(-money), ...rest], more));
  };
  // The two refusals come first, while the sale is still whole. Only the last call takes the goods
  // back and uses up the 100 that came online.
  expect(post(150, { securityCode }).msg).toBe('在线退款金额超过可退金额');
  expect(post(100, { securityCode: 'x' }).msg).toBe('安全码错误');
  expect(post(100, { securityCode }).code).toBe(0);
  expect(load(id)).toMatchObject({ canRefund: false, main: { onlinePayMoneyRemain: 0 } });
});

test.each<[string, (id: number) => Form, string]>([
  ['more pieces than were sold', (id) => refund(id, [4]), '退货数量超过可退数量'],
  [
    'more money than was paid for them',
    (id) => {
      // The price is raised in the line, in the total and in the payment alike. The form agrees
      // with itself, and only the sale shows that a piece had cost 100.
      const form = refund(id, [1]);
      const details = form.details.map((line) => ({ ...line, realPrice: 150, money: -150 }));
      return { ...form, main: { ...form.main, totalMoney: -150 }, details, payways: [cash(-150)] };
    },
    '退款金额超过可退金额',
  ],
  [
    'more cash than the bill says, to somebody unknown',
    (id) => refund(id, [1], [cash(-150)]),
    '退款金额超过可退金额',
  ],
])('a refund can’t be %s', (_name, formOf, message) => {
  const id = sell(0, [shirt(3)], [cash(300)]);
  expect(boss.post('vx-rofa-saveBill', formOf(id)).msg).toBe(message);
});

test('who brings goods back on a new bill gets what he paid for a piece that he still has', () => {
  const mobile = '13800990095';
  const compId = boss.ask('vx-mdm-saveCustomer', { userName: '换货客户', mobile }).val;
  sell(compId, [shirt(1, 80)], [cash(80)]);
  const later = sell(compId, [shirt(1)], [cash(100)]);
  // Asks what one shirt brings on a bill that names no sale. The newest purchase that he still has
  // counts, so first it is 100, and once that one is back it is 80. The shirt given to him in
  // between doesn't make it 0.
  const price = () => boss.ask('vx-config-loadReturnPrice', { ...shirt(1), compId }).val;
  expect(price()).toBe(100);
  boss.ask('vx-rofa-saveBill', refund(later, [1]));
  sell(compId, [{ ...shirt(1, 0), price: 100, typeId: 2 }], []);
  expect(price()).toBe(80);
});

/**
 * A bill without goods, by which a customer pays what he owes. `money` is what he pays, and
 * `favorMoney` is what the shop lets him off besides.
 */
const collect = (compId: number, money: number, favorMoney: number) =>
  boss.ask('vx-rofa-saveBill', {
    main: { hashKey: hashKey(), shopId: 11, compId, srcType: 8, totalMoney: 0, favorMoney },
    details: [],
    payways: [cash(money)],
    fin: {},
  }).val as number;

const newCustomer = () => boss.ask('vx-mdm-saveCustomer', { userName: '客户' }).val as number;

const billNoOf = (id: number) => load(id).main.billNo;

test('a debt that was paid later comes back in cash, and what was let off of it doesn’t', () => {
  const compId = newCustomer();
  const older = sell(compId, [shirt(1, 60)], []);
  const id = sell(compId, [shirt(2, 70)], []);
  // 150 paid and 50 let off end debts of 60 and 140. The money goes to the older sale first, so
  // that one is paid in full; the later one gets 90 and has the 50 let off. Its two shirts
  // therefore bring 45 each, not 70.
  const paid = collect(compId, 150, 50);
  const left = (sale: number) => {
    const { details, main, waysBack } = load(sale);
    return [details[0].moneyForReturn, main.unpaidMoney, waysBack[0]?.money];
  };
  expect([left(older), left(id)]).toEqual([
    [60, 0, 60],
    [90, 0, 90],
  ]);
  const cancel = (bill: number) => boss.post('vx-rofa-cancellationBill', { id: bill }).msg;
  const back = boss.ask('vx-rofa-saveBill', refund(id, [1])).val;
  expect([load(back).main.totalMoney, left(id), books(compId).balance]).toEqual([
    -45,
    [45, 0, 45],
    0,
  ]);
  // Without the payment the price of what came back would be another one.
  expect(cancel(paid)).toContain(billNoOf(back));
  // The refund has to go first; then the payment can be cancelled, and then the sale. What remains
  // is the older sale, which is owed again: -60.
  boss.ask('vx-rofa-cancellationBill', { id: back });
  expect([cancel(paid), cancel(id), books(compId).balance]).toEqual(['', '', -60]);
});

type Money = Record<string, number>;

// Each step is the price of the piece taken and what was paid on each account; the piece of the
// step before comes back with it. In the second row 80 and 50 are joined by 70, and 110 go back,
// which leaves 80 and 50 + 70 - 110 = 10.
test.each<[string, [price: number, paid: Money][], Money]>([
  [
    'the first exchange',
    [
      [200, { 微信: 200 }],
      [130, { 微信: -70 }],
      [160, { 现金: 30 }],
    ],
    { 现金: 30, 微信: 130 },
  ],
  [
    'the second one',
    [
      [130, { 现金: 80, 微信: 50 }],
      [200, { 微信: 70 }],
      [90, { 微信: -110 }],
    ],
    { 现金: 80, 微信: 10 },
  ],
])('goods bring back what each account still has of them: %s gave some back', (...row) => {
  const [, steps, kept] = row;
  const compId = newCustomer();
  const typeIds: Money = { 现金: 1, 微信: 256 };
  const pieces = [skus[0], skus[7]].map(({ tenantSpuId, colorId, sizeId }) => {
    return { tenantSpuId, colorId, sizeId };
  });
  const ids = steps.map(([price, paid], index) => {
    // Two pieces take turns: step 1 gives the second and takes back the first, step 2 the other
    // way round. What comes back has the price at which the step before sold it.
    const former = index ? [{ ...shirt(-1, steps[index - 1][0]), ...pieces[(index + 1) % 2] }] : [];
    const payways = Object.entries(paid).map(([name, money]) => {
      return { ...cash(money), typeId: typeIds[name], accountId: accounts[name].id };
    });
    return sell(compId, [{ ...shirt(1, price), ...pieces[index % 2] }, ...former], payways);
  });
  const { waysBack } = load(ids[2]);
  // Looks only among the accounts that the row expects. Money on another one gets the name
  // undefined, and the comparison fails.
  const nameOf = (id: number) => Object.keys(kept).find((name) => accounts[name].id === id);
  const back = (waysBack as Form[]).map(({ accountId, money }) => [nameOf(accountId), money]);
  expect(Object.fromEntries(back)).toEqual(kept);
});

test('a debt that was paid in another shop comes back from an account of the shop that sold', () => {
  const compId = newCustomer();
  const id = sell(compId, [shirt(1)], [cash(60)]);
  const manager = logIn('13800000002');
  // From here on the manager works in the other shop, whose accounts have ids of their own though
  // they bear the same names.
  manager.ask('vx-mdm-rofa-change-unit', { unitId: 1, shopId: 12 });
  const there = manager.ask('vx-fin-acct-list-by-tenantReal', { shopId: 12 }).rows as Form[];
  const accountId = there.find(({ name }) => name === '现金')?.id;
  manager.ask('vx-rofa-saveBill', {
    isPend: 0,
    main: { hashKey: hashKey(), shopId: 12, compId, srcType: 8, totalMoney: 0 },
    details: [],
    payways: [{ ...cash(40), accountId }],
    fin: {},
  });
  const { waysBack } = load(id);
  // 60 were paid here and 40 there, but the way back is a single one of 100 from this shop's cash
  // account. The refund below pays it out just as it was proposed.
  expect(waysBack).toMatchObject([cash(100)]);
  const payways = (waysBack as Form[]).map((way) => ({ ...way, money: -way.money }));
  expect(boss.post('vx-rofa-saveBill', refund(id, [1], payways)).code).toBe(0);
});

test('what is owed for goods is owed for those that they are exchanged for', () => {
  const compId = newCustomer();
  const older = sell(compId, [shirt(1)], []);
  sell(compId, [shirt(1)], []);
  const { tenantSpuId, colorId, sizeId } = skus[7];
  const coat = { ...shirt(2), tenantSpuId, colorId, sizeId };
  // Two coats for 200 are paid with 100 in cash and with a shirt that was still owed. That shirt
  // brings its debt rather than money, so the coats are half paid and half owed.
  const id = sell(compId, [coat, shirt(-1)], [cash(100)]);
  const left = (sale: number) => {
    const { main, waysBack } = load(sale);
    return [main.unpaidMoney, moneyOf(waysBack)];
  };
  expect(left(id)).toEqual([100, 100]);
  // Both coats would bring 200, but only 100 was ever paid for them.
  expect(boss.post(SAVE, refund(id, [2])).msg).toBe('退款金额超过可退金额');
  boss.ask(SAVE, refund(id, [1], []));
  // The goods that came back have ended their own debt, not the oldest.
  expect([left(id), left(older), books(compId).balance]).toEqual([[0, 100], [100, 0], -100]);
});

test('who takes a payment back owes for what he has, and not for what he brought back', () => {
  const compId = newCustomer();
  const shirts = sell(compId, [shirt(2)], []);
  const { tenantSpuId, colorId, sizeId } = skus[7];
  const coat = sell(compId, [{ ...shirt(1), tenantSpuId, colorId, sizeId }], []);
  const paid = collect(compId, 150, 0);
  sell(compId, [shirt(-1)], []);
  const unpaid = () => [shirts, coat].map((id) => load(id).main.unpaidMoney);
  // The two shirts had got the whole 150. With one of them back, the other needs only 100, and the
  // 50 set free go to the coat, of which 50 stay open.
  expect(unpaid()).toEqual([0, 50]);
  boss.ask(CANCEL, { id: paid });
  expect(unpaid()).toEqual([100, 100]);
});

/** A sale with which older debts of 150 are paid. */
const sellWithDebts = (compId: number, debts: number[]) =>
  sell(compId, [shirt(1)], [cash(250)], {
    main: { totalMoney: 250 },
    fin: { verifyBillIds: debts.join(), verifyMoney: -150 },
  });

// Each row settles the two debts in some way, or not at all, and returns what undoes this. The
// test calls that only after a later payment has come in, so the payment has to find the debts
// that open again.
test.each<[string, (compId: number, debts: number[]) => () => void]>([
  ['were never settled', () => () => undefined],
  [
    'are owed again without the sale that settled them',
    (compId, debts) => {
      const id = sellWithDebts(compId, debts);
      return () => boss.ask(CANCEL, { id });
    },
  ],
  [
    'are owed again without the payment that settled them',
    (compId) => {
      const id = collect(compId, 150, 0);
      return () => boss.ask(CANCEL, { id });
    },
  ],
  [
    'are owed again since another sale pays for itself only',
    (compId, debts) => {
      const id = sellWithDebts(compId, debts);
      return () => {
        const { main, details } = load(id);
        const line = { ...shirt(1), id: details[0].id };
        // With id and version the saved sale is written over. It now has a total of 100 and names
        // no older bills, so the 150 for the debts are no longer paid by it.
        sell(compId, [line], [cash(100)], { main: { id, ver: main.ver } });
      };
    },
  ],
  [
    'are owed again since the sale that settled them was somebody else’s',
    (compId, debts) => {
      const id = sellWithDebts(compId, debts);
      return () => {
        const { main, details } = load(id);
        const line = { ...shirt(1), id: details[0].id };
        sell(newCustomer(), [line], [cash(100)], { main: { id, ver: main.ver } });
      };
    },
  ],
])('what is collected later pays the oldest debts, also where they %s', (_what, settle) => {
  const compId = newCustomer();
  const [older, newer] = [100, 50].map((price) => sell(compId, [shirt(1, price)], []));
  const reopen = settle(compId, [older, newer]);
  collect(compId, 120, 0);
  reopen();
  const { rows } = boss.ask('vx-rofa-salesbill-openBills', { compId });
  // The debts are 100 and 50. The later 120 pay the older one and 20 of the newer, which leaves
  // -30, whatever happened in between.
  expect(rows).toMatchObject([{ id: newer, balance: -30 }]);
});

test('what is let off beyond the customer’s debts is in the list of open bills, whatever is changed before', () => {
  const compId = newCustomer();
  const first = sell(compId, [shirt(1)], [cash(100)]);
  const debt = sell(compId, [shirt(1)], []);
  collect(compId, 100, 0);
  // Nothing is owed by now, so the 15 paid and the 3 let off both stand as credit: 18, with a
  // positive balance.
  const id = collect(compId, 15, 3);
  const open = () => boss.ask('vx-rofa-salesbill-openBills', { compId }).rows;
  const credit = [{ id, balance: 18 }];
  expect(open()).toMatchObject(credit);
  const { main, details } = load(first);
  // Saves the first sale again with the same contents. That works out the customer's bills anew,
  // and must leave the credit as it is.
  sell(compId, [{ ...shirt(1), id: details[0].id }], [cash(100)], {
    main: { id: first, ver: main.ver },
  });
  expect(open()).toMatchObject(credit);
  // Older programs took it for a part of the debt.
  run("DELETE FROM flow WHERE bill = ? AND what = 'letOff'", id);
  // Puts the 3 on the debt, as the old entries had it, and `noteFormerStandings` then has to bring
  // the credit back to 18.
  addFlows(id, dateText(), [{ what: 'letOff', a: debt, num: 3 }]);
  noteFormerStandings();
  expect(open()).toMatchObject(credit);
});

test('gift money that paid goods comes back as gift money, though what paid the rest was taken back', () => {
  const compId = customerWith(100);
  keepGiftApart(true);
  const id = sell(compId, [shirt(2)], [stored(GIFT, 100)]);
  const paid = collect(compId, 100, 0);
  const asCash = refund(id, [1], [cash(-100)]);
  // The first attempt does nothing but bring a question in `msg`. The same form with that text as
  // `consent` is then carried out.
  const { msg: consent } = boss.post('vx-rofa-saveBill', asCash);
  boss.ask('vx-rofa-saveBill', { ...asCash, consent });
  boss.ask(CANCEL, { id: paid });
  expect(load(id).main.unpaidMoney).toBe(0);
  // Without any way the 100 would become plain credit, which gift money may not turn into. Named
  // as gift money they go through.
  expect(boss.post('vx-rofa-saveBill', refund(id, [1], [])).msg).toContain(ONLY_GIFT);
  boss.ask('vx-rofa-saveBill', refund(id, [1], [stored(GIFT, -100)]));
  // He has the cash of the first piece, which he had never paid.
  expect(books(compId)).toMatchObject({ balance: 0, giftBalance: 100 });
  keepGiftApart(false);
});

test('who changes a sale finds older debts as if it had never paid any', () => {
  const compId = newCustomer();
  const debt = sell(compId, [shirt(1)], []);
  const id = sell(compId, [shirt(1)], [cash(140)]);
  const open = (more?: Form) =>
    boss
      .ask('vx-rofa-salesbill-openBills', { compId, ...more })
      .rows.map((row: Form) => [row.id, row.balance]);
  // Reads the sale anew each time, as each save needs the version that the last one left.
  const change = (paid: number, totalMoney: number, fin?: Form) => {
    const { main, details } = load(id);
    const line = { ...shirt(1), id: details[0].id };
    sell(compId, [line], [cash(paid)], { main: { id, ver: main.ver, totalMoney }, fin });
    return open();
  };
  // 40 of the 140 are more than the sale costs and pay a part of the debt, which leaves -60. Asked
  // on behalf of that sale, the list shows the whole -100, since its own payment is about to be
  // replaced.
  expect([open(), open({ verifyBillId: id })]).toEqual([[[debt, -60]], [[debt, -100]]]);
  expect(change(200, 200, { verifyBillIds: String(debt), verifyMoney: -100 })).toEqual([]);
  expect(change(140, 100)).toEqual([[debt, -60]]);
});

// Each row returns the sale and the money that the customer has really brought. In the first the
// cancelled recharge no longer counts, which leaves 100 in cash; in the second it is the recharge
// of 100 and another 100 in cash.
test.each<[string, (compId: number) => [id: number, paid: number]]>([
  [
    'bought with a recharge that was cancelled since',
    (compId) => {
      const id = sell(compId, [shirt(2)], [stored(STORED, 100), cash(100)]);
      const [recharge] = records('recharge', { compId }, ownSession());
      const cancelRecharge = 'vx-rofa-finInVipRechargeBill-deleteBill';
      const { msg: consent } = boss.post(cancelRecharge, { id: recharge.id });
      boss.ask(cancelRecharge, { id: recharge.id, consent });
      return [id, 100];
    },
  ],
  [
    'got in exchange for goods on credit',
    (compId) => {
      sell(compId, [shirt(1)], []);
      const { tenantSpuId, colorId, sizeId } = skus[7];
      const coat = { ...shirt(2), tenantSpuId, colorId, sizeId };
      return [sell(compId, [coat, shirt(-1)], [cash(100)]), 200];
    },
  ],
])('what was let off isn’t paid out with goods that the customer %s', (_goods, buy) => {
  const compId = customerWith(100, 0);
  keepGiftApart(true);
  const [id, paid] = buy(compId);
  // Nothing is paid here and 100 are let off. The two pieces cost 200, so from now on they bring
  // 100 together, and saving the sale anew with another remark must not change this.
  collect(compId, 0, 100);
  expect(load(id).details[0].moneyForReturn).toBe(100);
  const { main, details, payways } = load(id);
  const same = { main: { ...main, hashKey: hashKey(), rem: '改' }, details, payways, fin: {} };
  expect(boss.post(SAVE, same).msg).toBe('');
  boss.ask(SAVE, refund(id, [2], []));
  // The refund pays nothing out, so its worth goes to his balance. Were the 100 that he was let
  // off in it, this would be 100 more than he brought.
  expect(books(compId).balance).toBe(paid);
  keepGiftApart(false);
});

test('in an older shop’s file sales learn what was paid and let off later, and what came back elsewhere', () => {
  const compId = newCustomer();
  const debt = sell(compId, [shirt(2, 70)], []);
  collect(compId, 90, 50);
  const paid = sell(compId, [shirt(2)], [cash(200)]);
  sell(compId, [shirt(-1)], [cash(-100)]);
  // For each of the two sales: how many pieces are back, what the others bring, what is owed, and
  // the ways back. 140 owed, of which 50 were let off, bring 90; one of two shirts back leaves
  // 100.
  const state = () =>
    [debt, paid].map((id) => {
      const { details, main, waysBack } = load(id);
      return [details[0].returnNum, details[0].moneyForReturn, main.unpaidMoney, waysBack];
    });
  const known = state();
  expect(known.map(([num, money]) => [num, money])).toEqual([
    [0, 90],
    [1, 100],
  ]);
  run("DELETE FROM flow WHERE what IN ('returned', 'repaid', 'letOff')");
  // Shows that these entries mattered. If the state were the same without them, finding it
  // restored below would prove nothing.
  expect(state()).not.toEqual(known);
  noteFormerReturns();
  noteFormerStandings();
  expect(state()).toEqual(known);
});

test('where prices have no decimals, several pieces still bring together what they cost', () => {
  const scale = (decimals: string) => saveParam('shop', 11, 'price_scale', decimals, ownSession());
  scale('0');
  const compId = newCustomer();
  sell(compId, [shirt(10, 94.5)], [cash(945)]);
  // Asked for ten pieces at once. Rounded to whole numbers a piece would count 94 or 95, and ten
  // would bring 940 or 950 instead of the 945 that were paid.
  const { val: price } = boss.ask('vx-config-loadReturnPrice', { ...shirt(10), num: 10, compId });
  const back = shirt(-10, price);
  sell(compId, [back], [cash(-945)]);
  // Set back before the comparison, so that the setting is right for later tests even when this
  // one fails.
  scale('2');
  expect([back.money, books(compId).balance]).toEqual([-945, 0]);
});

test('a piece that came back on a new bill can’t come back with its own sale too', () => {
  const compId = newCustomer();
  const first = sell(compId, [shirt(1, 80)], [cash(80)]);
  const later = sell(compId, [shirt(2)], [cash(200)]);
  const priceOf = (num: number) =>
    boss.ask('vx-config-loadReturnPrice', { ...shirt(1), num, compId }).val;
  // One or two pieces come from the newer sale at 100. A third can only be the one for 80, so
  // three bring (200 + 80) / 3 = 93.33 each.
  expect([1, 2, 3].map(priceOf)).toEqual([100, 100, 93.33]);
  const back = sell(compId, [shirt(-2)], [cash(-200)]);
  expect([priceOf(1), load(later).canRefund, load(first).canRefund]).toEqual([80, false, true]);
  const { main, details, payways } = load(later);
  const form = { main: { ...main, hashKey: hashKey(), rem: '改' }, details, payways, fin: {} };
  const tries = () => [
    boss.post('vx-rofa-cancellationBill', { id: later }).msg,
    boss.post('vx-rofa-saveBill', form).msg,
  ];
  // The newer sale can be neither cancelled nor saved anew while its shirts are back on the other
  // bill, and both refusals give that bill's number.
  expect(tries()).toEqual(Array(2).fill(expect.stringContaining(billNoOf(back))));
  boss.ask('vx-rofa-cancellationBill', { id: back });
  // `canRefund` is read before the sale is cancelled by `tries`. Its second attempt then meets a
  // cancelled bill, so only the first answer is looked at.
  expect([load(later).canRefund, ...tries().slice(0, 1)]).toEqual([true, '']);
});

test.each([
  ['a customer', newCustomer],
  ['somebody unknown', () => 0],
])('a bill on which %s brought his last piece back still knows what it brings', (_who, whose) => {
  const compId = whose();
  sell(compId, [shirt(1, 80)], [cash(80)]);
  const id = sell(compId, [shirt(-1, 80)], [cash(-80)]);
  // The bill's own id goes along. Otherwise the shirt would count as given back already, by this
  // very bill, and there would be no purchase left to take the 80 from.
  expect(boss.ask('vx-config-loadReturnPrice', { ...shirt(1), compId, id }).val).toBe(80);
});

test('who paid a part only owes nothing for what he brought back', () => {
  const mobile = '13800990098';
  const compId = boss.ask('vx-mdm-saveCustomer', { userName: '欠款客户', mobile }).val;
  // No till can say that somebody else has paid the rest.
  const id = sell(compId, [shirt(1)], [cash(60)], { main: { verifiedBy: 1 } });
  expect(load(id).main.unpaidMoney).toBe(40);
  // The shirt is worth 100: 40 of that end what was still open, and the 60 that were paid go back
  // in cash.
  boss.ask('vx-rofa-saveBill', refund(id, [1], [cash(-60)]));
  expect(books(compId).balance).toBe(0);
  expect(load(id).main.unpaidMoney).toBe(0);
});

test('goods that come back end the debt of their sale, so that they pay for no others as well', () => {
  const mobile = '13800990096';
  const compId = boss.ask('vx-mdm-saveCustomer', { userName: '退款抵货', mobile }).val;
  const id = sell(compId, [shirt(2)], [cash(130)]);
  // The shirt that comes back is worth 100. 70 of that end the open debt and 30 are paid out, so
  // nothing is left over that could pay for something else.
  boss.ask('vx-rofa-saveBill', refund(id, [1], [cash(-30)]));
  expect(load(id).main.unpaidMoney).toBe(0);
  const open = () => boss.ask('vx-rofa-salesbill-openBills', { compId }).rows;
  expect([open(), books(compId).balance]).toEqual([[], 0]);
  // The second shirt comes back without a payment, so its 100 stand as credit on the refund
  // itself, under that bill's id.
  const credit = boss.ask('vx-rofa-saveBill', refund(id, [1], [])).val;
  expect(open()).toMatchObject([{ id: credit, balance: 100 }]);
  const fin = { balance: 0, verifyBillIds: String(credit), verifyMoney: 100 };
  const later = sell(compId, [shirt(2)], [cash(100)], { fin, main: { totalMoney: 100 } });
  // Points are counted on the 200 that the goods cost, although half of it is paid with the
  // credit.
  expect(load(later).scoreDigest).toEqual(['消费200元，积200分']);
  expect([open(), load(later).main.unpaidMoney]).toEqual([[], 0]);
});

test('who changed what of a bill can be read, and who took it out of force', () => {
  const id = sell(0, [shirt(2)], [cash(200)]);
  const { main, details } = load(id);
  const [line] = details as Form[];
  const { tenantSpuId, sizeId } = shirt(2);
  const other = skus.find((sku) => sku.tenantSpuId === tenantSpuId && sku.sizeId !== sizeId);
  const cheaper = { ...shirt(2, 80), id: line.id, sizeId: other?.sizeId };
  sell(0, [cheaper], [cash(160)], { main: { id, ver: main.ver, totalMoney: 160 } });
  boss.ask('vx-rofa-cancellationBill', { id });
  const { rows } = boss.ask('vx-rofa-getBillModifyRecord', { modelId: id, model: 'sales_bill' });
  // The newest change comes first: the cancellation, and then the edit. In each field `ov` is the
  // value before and `nv` the one after.
  const [last, first] = rows as Form[];
  expect(last).toMatchObject({ typeId: 3, vxCaption: { createdBy: expect.any(String) } });
  expect(first.main.totalMoney).toMatchObject({ ov: { caption: '200' }, nv: { caption: '160' } });
  expect(first.details.updates).toMatchObject([
    {
      sizeId: { ov: { val: sizeId }, nv: { val: other?.sizeId } },
      realPrice: { ov: { val: 100 }, nv: { val: 80 } },
    },
  ]);
  expect(first.payways.updates[0].money).toMatchObject({ ov: { val: 200 }, nv: { val: 160 } });
});

test('a cancelled refund takes its coupons and its cash back along', () => {
  const mobile = '13800990097';
  const compId = boss.ask('vx-mdm-saveCustomer', { userName: '优惠客户', mobile }).val;
  const own = ownSession();
  const coupId = insert('coupon', { execDto: { execType: 2, execNum: 15 }, spuRange: 1 }, own).id;
  const day = { effectiveDate: '2020-01-01' };
  const { id: mineId } = insert('custCoupon', { custId: compId, coupId, flag: 1, ...day }, own);
  const offers = { couponKeys: [{ coupId, mineId }], giveBilledCash: 1 };
  // Five shirts for 500 less the coupon's 15 make 485, so a piece comes back for 97.
  const more = { ...offers, main: { totalMoney: 485 } };
  const id = sell(compId, [shirt(5)], [cash(485)], more);
  const state = () => {
    const { hasRefundableCoupons, billedCash } = load(id);
    return { hasRefundableCoupons, billedCash, ...books(compId) };
  };
  const sold = state();
  expect(sold).toMatchObject({ hasRefundableCoupons: true, billedCash: { flag: 1 } });
  const ticks = { returnUsedCoupons: true, deleteBilledCash: true };
  // With two of five back the coupon stays with the sale, though the form asks for it. It returns
  // only with all five, and then the gift balance is 0 as well.
  const part = boss.ask('vx-rofa-saveBill', refund(id, [2], undefined, ticks)).val;
  expect(state()).toMatchObject({ hasRefundableCoupons: true });
  boss.ask('vx-rofa-cancellationBill', { id: part });
  const refunded = boss.ask('vx-rofa-saveBill', refund(id, [5], undefined, ticks)).val;
  expect(state()).toMatchObject({ hasRefundableCoupons: false, giftBalance: 0 });
  boss.ask('vx-rofa-cancellationBill', { id: refunded });
  expect(state()).toEqual(sold);
});

const giftOf = (traderId: number) =>
  boss.ask('vx-acct-get-balanceAndScore', { traderKind: 2, traderId }).giftBalance as number;

const takingCash = (id: number, num: number, payways?: Form[]) =>
  refund(id, [num], payways, { deleteBilledCash: true });

/** A customer whose sale of five shirts brought cash back. */
function soldWithCash() {
  const compId = boss.ask('vx-mdm-saveCustomer', { userName: '返现客户' }).val as number;
  const id = sell(compId, [shirt(5)], [cash(500)], { giveBilledCash: 1 });
  return { compId, id, whole: giftOf(compId) };
}

/** Sends a form to whose question somebody agrees. */
function agree(method: string, form: Form) {
  // The reply's text is the question, and sending the same text back as `consent` is the answer.
  // The question is returned so that a test can look at the sum or the bill it names.
  const { code, msg = '' } = boss.post(method, form);
  expect(code).toBe(NEEDS_CONSENT);
  return { question: msg, id: boss.ask(method, { ...form, consent: msg }).val as number };
}

/**
 * Tests further up use these two names as well. That works because their bodies run only after the
 * whole module has been read.
 */
const SAVE = 'vx-rofa-saveBill';
const CANCEL = 'vx-rofa-cancellationBill';

test('pieces that come back take the cash along that the others don’t bring', () => {
  const { compId, id, whole } = soldWithCash();
  const after = [1, 2, 2].map((num) => {
    const { val } = boss.ask(SAVE, refund(id, [num], undefined, { deleteBilledCash: true }));
    return { val, gift: giftOf(compId) };
  });
  // Four shirts left of five keep four fifths of the cash. Two left, for 200, bring none at all,
  // so the second return takes everything and the third finds nothing more to take.
  expect(after.map(({ gift }) => gift)).toEqual([whole * 0.8, 0, 0]);
  for (const { val } of after) boss.ask(CANCEL, { id: val });
  expect([whole > 0, giftOf(compId)]).toEqual([true, whole]);
});

test('when a return is cancelled, the others still come to what the sale was', () => {
  const compId = newCustomer();
  // Brings the 100 points that the next sale spends.
  sell(compId, [shirt(1)], [cash(100)]);
  const day = { proDateGte: dateText(), proDateLte: dateText() };
  const figures = () => {
    const { faverMoney, scoreMoney } = boss.ask('vx-rofa-diary-findProfitSum', day);
    return { faverMoney, scoreMoney, score: books(compId).score };
  };
  const before = figures();
  const specials = [{ matId: 0, matCode: '66666', num: -1, price: 1, money: -1 }];
  // Three shirts for 300, less 10 let off and less 1 for the 100 points, make 289.
  const main = { totalMoney: 289, favorMoney: 10, usedScore: 100 };
  const id = sell(compId, [shirt(3)], [cash(289)], { main, specials });
  const giveBack = (num: number) => boss.ask(SAVE, refund(id, [num])).val;
  const first = giveBack(1);
  const alone = figures();
  giveBack(1);
  // The second return stays and the first is undone. One piece is back either way, so the figures
  // must be those from after the first return alone.
  boss.ask(CANCEL, { id: first });
  const { faverMoney, scoreMoney } = alone;
  expect(figures()).toMatchObject({ faverMoney, scoreMoney });
  giveBack(2);
  expect(figures()).toEqual(before);
});

test('after a cancelled return the others take the points of their own goods', () => {
  const compId = newCustomer();
  const coat = { ...shirt(1, 2.19), colorId: 0 };
  const button = { ...shirt(1, 0.01), colorId: 0 };
  // 7.80 for the shirts, 2.19 and 0.01 make 10. After the cancelled return one shirt and the two
  // small pieces are still out: 4.80 in goods, which keep 5 points.
  const id = sell(compId, [shirt(3, 2.6), coat, button], [cash(10)]);
  const giveBack = (...nums: number[]) => {
    const { val } = boss.ask(SAVE, refund(id, nums));
    return [val, books(compId).score];
  };
  giveBack(1);
  const [second] = giveBack(1);
  giveBack(1);
  boss.ask(CANCEL, { id: second });
  expect(books(compId).score).toBe(5);
  // Without the button 4.79 are left, which is still worth 5 points, so it takes none along. The
  // shirt and the coat then take all five.
  expect(giveBack(0, 0, 1)[1]).toBe(5);
  expect(giveBack(1, 1)[1]).toBe(0);
});

test.each([
  ['cancelled', false],
  ['somebody else’s', true],
])('the cash for a debt goes back when the sale that paid it is %s', (_what, isMoved) => {
  const compId = newCustomer();
  const debt = sell(compId, [shirt(5)], [], { giveBilledCash: 1 });
  // 500 of the 600 pay the older sale. Only with that does its cash fall due, so it hangs on this
  // bill and has to go when the bill is cancelled or becomes somebody else's.
  const id = sell(compId, [shirt(1)], [cash(600)], {
    main: { totalMoney: 600 },
    fin: { verifyBillIds: String(debt), verifyMoney: -500 },
  });
  const paid = giftOf(compId);
  const { main, details } = load(id);
  const line = { ...shirt(1), id: details[0].id };
  if (isMoved) sell(newCustomer(), [line], [cash(100)], { main: { id, ver: main.ver } });
  else boss.ask(CANCEL, { id });
  expect([paid > 0, giftOf(compId)]).toEqual([true, 0]);
});

test('a spent coupon comes back with the last of its goods, on whichever bill that is', () => {
  const compId = boss.ask('vx-mdm-saveCustomer', { userName: '用券客户' }).val;
  const own = ownSession();
  const coupId = insert('coupon', { execDto: { execType: 2, execNum: 15 }, spuRange: 1 }, own).id;
  const held = { custId: compId, coupId, flag: 1, effectiveDate: '2020-01-01' };
  const { id: mineId } = insert('custCoupon', held, own);
  const more = { couponKeys: [{ coupId, mineId }], main: { totalMoney: 185 } };
  const isUsable = () => find('custCoupon', mineId, own)?.flag === 1;
  const id = sell(compId, [shirt(2)], [cash(185)], more);
  boss.ask(SAVE, refund(id, [1]));
  expect(isUsable()).toBe(false);
  // The last shirt comes back on a plain bill, at the half of 185 that it had cost. That this
  // empties the sale has to be noticed without its being named.
  const last = sell(compId, [shirt(-1, 92.5)], [cash(-92.5)]);
  expect(isUsable()).toBe(true);
  boss.ask(CANCEL, { id: last });
  expect(isUsable()).toBe(false);

  const again = sell(compId, [shirt(-1, 92.5)], [cash(-92.5)]);
  sell(compId, [shirt(1)], [cash(85)], { ...more, main: { totalMoney: 85 } });
  // The coupon has paid for another sale since it came back. Undoing the return would let it count
  // for both, so the question comes first.
  expect(agree(CANCEL, { id: again }).question).toContain('会抵扣两次');
});

test('goods that come back without naming their sale take its cash along as well', () => {
  const { compId, id, whole } = soldWithCash();
  const back = [1, 4].map((num) => {
    const val = sell(compId, [shirt(-num)], [cash(-100 * num)]);
    return { val, gift: giftOf(compId) };
  });
  expect(back.map(({ gift }) => gift)).toEqual([whole * 0.8, 0]);
  for (const { val } of back) boss.ask(CANCEL, { id: val });
  expect([giftOf(compId), load(id).canRefund]).toEqual([whole, true]);

  // What has been got for them since is still paid with their money.
  const { tenantSpuId, colorId, sizeId } = skus[7];
  const coats = (num: number) => ({ ...shirt(num), tenantSpuId, colorId, sizeId });
  sell(compId, [coats(1)], [stored(GIFT, whole), cash(100 - whole)]);
  // Five coats for the five shirts, with nothing paid. The cash stays although the shirts are
  // back, because the coats are now paid with their money.
  const exchange = sell(compId, [coats(5), shirt(-5)], []);
  expect(giftOf(compId)).toBe(0);
  // Only the coats, the first line, come back here. The cash must go along with them, but it has
  // been spent, so the question names a balance below zero.
  expect(agree(SAVE, refund(exchange, [5])).question).toContain(`为${-whole}元`);
});

test.each([
  ['their sale', (_compId: number, id: number) => boss.ask(SAVE, takingCash(id, 2, []))],
  ['a new bill', (compId: number) => sell(compId, [shirt(-2)], [])],
])(
  'a sale on credit brings cash for what is paid of the goods that stay; others came back on %s',
  (_bill, bringBack) => {
    const compId = newCustomer();
    const id = sell(compId, [shirt(8)], [cash(400)], { giveBilledCash: 1 });
    const half = giftOf(compId);
    // These only end a part of the debt.
    bringBack(compId, id);
    // Two of eight come back without money. They were not paid yet, so the cash given for the 400
    // that came in stays as it is.
    expect([half > 0, giftOf(compId)]).toEqual([true, half]);
    collect(compId, 200, 0);
    // After the 200 all six shirts left are paid. The cash follows what was paid: 600 bring one
    // and a half times as much as 400.
    expect(giftOf(compId)).toBe(half * 1.5);
    const left = [3, 3].map((num) => {
      boss.ask(SAVE, takingCash(id, num));
      return giftOf(compId);
    });
    // Three shirts for 300 still bring three quarters of what 400 did; with the last three the
    // rest goes too.
    expect(left).toEqual([half * 0.75, 0]);
  },
);

test('cash that was spent is taken back only after a question', () => {
  const { compId, id, whole } = soldWithCash();
  sell(compId, [shirt(1)], [stored(GIFT, whole), cash(100 - whole)]);
  // A fifth of the shirts takes a fifth of the cash. It is spent already, so the gift balance goes
  // below zero by just that much.
  const refunded = agree(SAVE, refund(id, [1], undefined, { deleteBilledCash: true }));
  expect([refunded.question, giftOf(compId)]).toEqual([
    expect.stringContaining(`为${-whole / 5}元`),
    -whole / 5,
  ]);
  boss.ask(CANCEL, { id: refunded.id });
  expect(giftOf(compId)).toBe(0);
  expect(agree(CANCEL, { id }).question).toContain(`为${-whole}元`);
});

test('a cancelled refund gives the cash again to whose sale it is by now', () => {
  const { compId, id, whole } = soldWithCash();
  const other = boss.ask('vx-mdm-saveCustomer', { userName: '后来的客户' }).val;
  const { main, details } = load(id);
  // The lines keep their ids, so the edit hands the same goods to the other customer instead of
  // replacing them.
  const lines = details.map(({ id: lineId }: Form) => ({ ...shirt(5), id: lineId }));
  sell(other, lines, [cash(500)], { main: { id, ver: main.ver } });
  const { val } = boss.ask(SAVE, refund(id, [5], undefined, { deleteBilledCash: true }));
  expect([giftOf(compId), giftOf(other)]).toEqual([0, 0]);
  boss.ask(CANCEL, { id: val });
  // The cash comes to him who has the sale now, although the first customer had got it when it was
  // sold.
  expect([giftOf(compId), giftOf(other)]).toEqual([0, whole]);
});

test('a coupon that came back and was spent again pays twice only after a question', () => {
  const compId = boss.ask('vx-mdm-saveCustomer', { userName: '优惠客户' }).val;
  const own = ownSession();
  const coupId = insert('coupon', { execDto: { execType: 2, execNum: 15 }, spuRange: 1 }, own).id;
  const day = { effectiveDate: '2020-01-01' };
  const { id: mineId } = insert('custCoupon', { custId: compId, coupId, flag: 1, ...day }, own);
  const buy = () => {
    const more = { couponKeys: [{ coupId, mineId }], main: { totalMoney: 85 } };
    return sell(compId, [shirt(1)], [cash(85)], more);
  };
  const id = buy();
  const { val } = boss.ask(SAVE, refund(id, [1], undefined, { returnUsedCoupons: true }));
  // `buy` spends the same coupon once more before the refund is cancelled, and the question has to
  // name that second sale.
  const { billNo } = load(buy()).main;
  expect(agree(CANCEL, { id: val }).question).toContain(billNo);
});

test('vouchers come back with the last of the goods, and pay again with them', () => {
  const voucher = insert(
    'grouponCoupon',
    { code: 'V9', dealMarketPrice: 50, count: 1 },
    ownSession(),
  );
  const count = () => find('grouponCoupon', voucher.id, ownSession())?.count;
  const coupons = [{ coupon: voucher, useCount: 1 }];
  const soldMoney = () => {
    const day = { proDateGte: dateText(), proDateLte: dateText(), pageSize: 0 };
    return moneyOf(boss.ask('vx-rofa-fetchProfitBySku', day).rows);
  };
  const before = soldMoney();
  // The voucher pays 50 of the 200, so each shirt comes back for 75. The voucher itself stays used
  // until the second one is back.
  const id = sell(0, [shirt(2)], [cash(150)], { billGroupon: { deductionMoney: 50, coupons } });
  const [first, second] = [1, 1].map((num) => {
    const { val } = boss.ask(SAVE, refund(id, [num]));
    return { val, count: count(), money: load(val).main.totalMoney };
  });
  expect([first, second]).toMatchObject([
    { count: 0, money: -75 },
    { count: 1, money: -75 },
  ]);
  // The day's report must come to what it was before the sale, with the voucher's part taken out
  // as well.
  expect(soldMoney()).toBe(before);
  boss.ask(CANCEL, { id: second.val });
  expect([count(), load(id).billGroupon.revokeFlag]).toEqual([0, 0]);
});

test('a voucher pays for who knows its code, and a debt only as far as it is owed', () => {
  const voucher = insert(
    'grouponCoupon',
    { code: 'V10', dealMarketPrice: 50, count: 9 },
    ownSession(),
  );
  const compId = boss.ask('vx-mdm-saveCustomer', { userName: '团购欠款' }).val;
  const pay = (coupon: Form, main: Form, more: Form) => {
    const billGroupon = { deductionMoney: 50, coupons: [{ coupon, useCount: 1 }] };
    const head = { hashKey: hashKey(), shopId: 11, compId, ...main };
    return boss.post(SAVE, { isPend: 0, fin: {}, ...more, main: head, billGroupon }).msg;
  };
  const sale = (coupon: Form) =>
    pay(coupon, { totalMoney: 100 }, { details: [shirt(1)], payways: [] });
  expect(sale({ id: voucher.id })).toContain('券码');
  expect(sale({ id: voucher.id, code: 'V9' })).toContain('券码');
  // The voucher pays half of the 100, so 50 stay owed. That is what the first collection below can
  // settle, and after it no debt is left for a second.
  expect(sale(voucher)).toBe('');
  const collect = () =>
    pay(voucher, { srcType: BillRecordType.CollectionBill, totalMoney: 0 }, { payways: [] });
  expect([collect(), collect()]).toEqual(['', expect.stringContaining('欠款')]);
  // Of nine uses two are gone: the refused attempts have taken none.
  expect(find('grouponCoupon', voucher.id, ownSession())?.count).toBe(7);
});

test.each([
  ['the first return is cancelled', (id: number) => boss.ask(CANCEL, { id })],
  [
    'nothing came back with the first bill after all',
    (id: number) => {
      const { id: own, ver, compId } = load(id).main;
      sell(compId, [shirt(1)], [cash(100)], { main: { id: own, ver, compId } });
    },
  ],
])('vouchers pay as long as their customer has goods of the sale: %s', (_, undo) => {
  const compId = boss.ask('vx-mdm-saveCustomer', { userName: '团购客户' }).val;
  const voucher = insert(
    'grouponCoupon',
    { code: `V${compId}`, dealMarketPrice: 50, count: 1 },
    ownSession(),
  );
  const coupons = [{ coupon: voucher, useCount: 1 }];
  const billGroupon = { deductionMoney: 50, coupons };
  const { tenantSpuId, colorId, sizeId } = skus[skus.length - 1];
  const trousers = { ...shirt(1, 200), tenantSpuId, colorId, sizeId };
  // A piece that was given away counts among the goods of the sale like the others. As long as the
  // customer keeps it, the voucher isn't free again.
  const free = { ...trousers, typeId: 2, realPrice: 0, money: 0 };
  const id = sell(compId, [shirt(2), free], [cash(150)], { billGroupon });
  const first = sell(compId, [shirt(-1, 75)], [cash(-75)]);
  const count = () => find('grouponCoupon', voucher.id, ownSession())?.count;
  boss.ask(SAVE, refund(id, [1]));
  const withFreePiece = count();
  boss.ask(SAVE, refund(id, [0, 1]));
  const allBack = count();
  // One shirt is with the customer again, so the voucher, which was free by now, has to be taken
  // back into use.
  undo(first);
  expect([withFreePiece, allBack, count()]).toEqual([0, 1, 0]);
});

test('what was saved as a refund can’t be overwritten by a plain sale', () => {
  const id = sell(0, [shirt(1)], [cash(100)]);
  const { val } = boss.ask(SAVE, refund(id, [1]));
  // Without these fields the saved refund looks like a plain sale. The bill must be known by what
  // is stored under its id, not by what the form says.
  const { hashKey: _key, srcType: _type, relBillId: _sale, ...main } = load(val).main;
  const form = { main: { ...main, hashKey: hashKey(), totalMoney: 100 }, fin: {} };
  const reply = boss.post(SAVE, { ...form, details: [shirt(1)], payways: [cash(100)] });
  expect([reply.msg, load(id).canRefund]).toEqual(['退货单不能修改', false]);
});

test('a refund that went back online stays', () => {
  const way = { typeId: 16384, accountId: accounts.扫码收款.id, payFlag: 1, tallyType: 2 };
  const id = payByScan(boss.ask, sell(0, [shirt(1)], [{ ...way, money: 100 }]));
  // Both shirts of the earlier kind of return could be undone in the books, but this money has
  // left by the online way, so the cancellation is refused.
  const form = refund(id, [1], [{ ...way, money: -100 }], { securityCode: demoSecurityCode });
  const { val } = boss.ask('vx-rofa-saveBill', form);
  expect(boss.post('vx-rofa-cancellationBill', { id: val }).msg).toContain('不能作废');
});

test('what was paid by scan stays so, whatever an edit says', () => {
  const way = { typeId: 16384, accountId: accounts.扫码收款.id, payFlag: 1, tallyType: 2 };
  const id = payByScan(boss.ask, sell(0, [shirt(1)], [{ ...way, money: 100 }]));
  const { main, details, payways } = load(id);
  const edit = (ways: Form[], rem = '') => {
    const head = { ...main, hashKey: hashKey(), rem };
    return boss.post(SAVE, { main: head, details, payways: ways, fin: {} });
  };
  // The same sum under another way would wipe out the scan. With its own ways unchanged, the sale
  // can still get a new remark.
  expect(edit([cash(100)]).msg).toContain('已扫码收款100元');
  expect(edit(payways, '包装').code).toBe(0);
});

test('an online payment that never arrived isn’t given back in cash', () => {
  const way = { typeId: 16384, accountId: accounts.扫码收款.id, payFlag: 0, tallyType: 2 };
  // With payFlag 0 the 60 are only announced. They count as unpaid, so of the 100 that the shirt
  // cost just the 40 in cash can be given back.
  const id = sell(0, [shirt(1)], [cash(40), { ...way, money: 60 }]);
  expect(load(id).main.unpaidMoney).toBe(60);
  expect(boss.post('vx-rofa-saveBill', refund(id, [1])).msg).toBe('退款金额超过可退金额');
  boss.ask('vx-rofa-saveBill', refund(id, [1], [cash(-40)]));
});

test('who may not see purchase prices doesn’t read them in the changes either', () => {
  const price = (val: number) => ({ val, caption: String(val) });
  const realPrice = { label: '单价', ov: price(60), nv: price(55) };
  const change = {
    model: 'pur_bill',
    modelId: 7,
    typeId: 2,
    details: { updates: [{ realPrice }] },
  };
  insert('billChange', change, ownSession());
  const asked = { modelId: 7, model: 'pur_bill' };
  const [, , clerk] = demoLogins;
  const read = ({ ask }: typeof boss) =>
    ask('vx-rofa-getBillModifyRecord', asked).rows[0].details.updates[0].realPrice;
  expect(read(boss)).toEqual(realPrice);
  const reader = logIn(clerk.account);
  // First the clerk sees none of the changes. The right added below opens the list, but not the
  // prices in it, which come back as stars.
  expect(reader.ask('vx-rofa-getBillModifyRecord', asked).rows).toEqual([]);
  const { id, funcs } = get('role', reader.record.roleIds, ownSession());
  const more = { id: Features.purchase.adjustRecord };
  update('role', id, { funcs: [...funcs, more] }, ownSession());
  const veiled = { val: '', caption: '***' };
  expect(read(reader)).toEqual({ label: '单价', ov: veiled, nv: veiled });
});

// The rows give the level, the date that counts, whether somebody lets it pass, and the expected
// code. Level 1 asks and can be answered; level 2 refuses in spite of the answer.
test.each([
  ['a late return is asked for', '1', '0', 0, -5001],
  ['a late return that somebody lets pass', '1', '0', 1, 0],
  ['a late return where none is taken', '2', '0', 1, -1],
  ['a sale of earlier that was entered today', '2', '1', 0, 0],
])('%s', (_what, level, basis, backExpireDaysAffirm, code) => {
  const data = Object.entries({
    sales_backmat_expiredays: '5',
    sales_back_expiredays_level: level,
    expiredays_sales_prodate: basis,
  }).map(([name, val]) => ({ code: name, val, ownerId: 11 }));
  boss.ask('vx-config-saveSystemParam', { ownerKind: '9', data });
  // Nine days back, and so beyond the five that are allowed. In the last row the day of entry
  // counts instead, and that is today.
  const proDate = dateText(new Date(Date.now() - 9 * 24 * 60 * 60 * 1000));
  const id = sell(0, [shirt(1)], [cash(100)], { main: { proDate } });
  const form = refund(id, [1], undefined, { backExpireDaysAffirm });
  expect(boss.post('vx-rofa-saveBill', form).code).toBe(code);
  const off = [{ code: 'sales_backmat_expiredays', val: '0', ownerId: 11 }];
  boss.ask('vx-config-saveSystemParam', { ownerKind: '9', data: off });
});

test('a sale keeps the terms that it was sold with, whatever became of its offer and its coupon', () => {
  const days = { startDate: `${dateText()} 00:00:00`, endDate: `${dateText()} 23:59:59` };
  const offer = (value: string, known: Form = {}) =>
    boss.ask('vx-act-saveFull', {
      actName: '满100减',
      shopIds: '-1',
      spuRange: 3,
      spuList: [{ spuId: skus[0].tenantSpuId }],
      ruleType: 2,
      execVal: { execType: 22, execOther: [{ num: '100', value }] },
      ...days,
      ...known,
    });
  const { val: actId, ver } = offer('10');
  const compId = newCustomer();
  const own = ownSession();
  const coupId = insert('coupon', { execDto: { execType: 2, execNum: 15 }, spuRange: 1 }, own).id;
  const from = { effectiveDate: dateText() };
  const { id: mineId } = insert('custCoupon', { custId: compId, coupId, flag: 1, ...from }, own);
  const offers = { actIds: [actId], couponKeys: [{ coupId, mineId }] };
  // 200 less the offer's 10 and the coupon's 15 make 175.
  const id = sell(compId, [shirt(2)], [cash(175)], { ...offers, main: { totalMoney: 175 } });
  // Asks what the offer takes off for the changed sale, then saves it. The three results are the
  // offer's money, the code and the message.
  const correct = (changes: Form, num = 2, totalMoney = 175) => {
    const { main, details } = load(id);
    const line = { ...shirt(num), id: details[0].id };
    const asked = { main: { ...main, ...changes }, details: [line] };
    const { rows } = boss.ask('vx-config-loadFullReductionResult', asked);
    const head = { ...main, ...changes, hashKey: hashKey(), totalMoney };
    const form = { ...offers, main: head, details: [line], payways: [cash(175)], fin: {} };
    const { code, msg } = boss.post(SAVE, form);
    return [rows.find((row: Form) => row.id === actId)?.actMoney, code, msg];
  };
  offer('40', { id: actId, ver });
  update('coupon', coupId, { execDto: { execType: 2, execNum: 5 } }, own);
  expect(correct({ rem: '改备注' })).toEqual([10, 0, '']);
  boss.ask('vx-act-disable', { id: actId });
  const yesterday = dateText(new Date(Date.now() - 24 * 60 * 60 * 1000));
  // The new day lies before the offer began and before the coupon took effect, and the offer is
  // switched off by now. The sale still keeps its 10.
  expect(correct({ proDate: yesterday })).toEqual([10, 0, '']);
  // Fewer pieces still get the offer as it was.
  expect(correct({}, 1, 85)).toEqual([10, 0, '']);
});

test('an activity or a coupon makes its own goods cheaper, in reports and when they come back', () => {
  const days = { startDate: `${dateText()} 00:00:00`, endDate: `${dateText()} 23:59:59` };
  const { tenantSpuId: spuId } = skus[0];
  const { rows } = boss.ask('vx-syncdata', { table: 'dres_style_detail', pageSize: 100 });
  const other = rows.find((sku: Form) => sku.tenantSpuId !== spuId);
  const { val: actId } = boss.ask('vx-act-saveFull', {
    actName: '满200减50',
    shopIds: '-1',
    spuRange: 3,
    spuList: [{ spuId }],
    ruleType: 2,
    execVal: { execType: 22, execOther: [{ num: '200', value: '50' }] },
    ...days,
  });
  const { tenantSpuId, colorId, sizeId } = other;
  const coat = { ...shirt(1, 300), tenantSpuId, colorId, sizeId };
  const [{ id: compId }] = boss.ask('vx-mdm-user-cust-list', { flag: 1 }).rows;
  const { val: coupId } = boss.ask('vx-rofa-saveCoup', {
    title: '外套85折',
    execDto: { execType: 1, execNum: 8.5 },
    groupValueLimit: 300,
    spuRange: 3,
    spuList: [{ spuId: tenantSpuId }],
    custIds: String(compId),
    effectPeriodType: 1,
    receiveEffectPeriod: 9,
    receiveEffectPeriodUnit: 2,
  });
  // The offer takes 50 off the shirts' 200, and the coupon takes 15% off the coat's 300, which is
  // 45. The sale comes to 500 - 50 - 45 = 405.
  const goods = { main: { compId, proDate: dateText() }, details: [shirt(2), coat] };
  const { usableCoups } = boss.ask('vx-rofa-salesbill-usableCoups', { ...goods, actIds: [actId] });
  const coupon = usableCoups.find((own: Form) => own.coupId === coupId);
  // The shirts' 50 have nothing to do with the coat: it still reaches 300.
  expect(coupon.money).toBe(45);
  const offers = { actIds: [actId], couponKeys: [{ coupId, mineId: coupon.mineId }] };
  const sold = () => {
    const day = { proDateGte: dateText(), proDateLte: dateText(), pageSize: 0 };
    const styles = boss.ask('vx-rofa-fetchProfitBySku', day).rows as Form[];
    return [spuId, tenantSpuId].map(
      (id) => styles.find((row) => row.tenantSpuId === id)?.money ?? 0,
    );
  };
  const before = sold();
  // The report covers the whole day with the sales of other tests, so only the difference counts.
  const change = () => sold().map((money, index) => minus(money, before[index]));
  const more = { ...offers, main: { totalMoney: 405 } };
  const id = sell(compId, [shirt(2), coat], [cash(405)], more);
  boss.ask('vx-act-disable', { id: actId });
  const left = () => load(id).details.map(({ moneyForReturn }: Form) => moneyForReturn);
  expect([left(), change()]).toEqual([
    [150, 255],
    [150, 255],
  ]);
  // One shirt takes back half of the 150, not 100, and the coat's 255 stay untouched.
  boss.ask('vx-rofa-saveBill', refund(id, [1, 0]));
  expect([left(), change()]).toEqual([
    [75, 255],
    [75, 255],
  ]);
});

test('an exchange offers and uses no coupon that takes nothing off', () => {
  const [{ id: compId }] = boss.ask('vx-mdm-user-cust-list', { flag: 1 }).rows;
  const own = ownSession();
  const { tenantSpuId: spuId } = skus[0];
  const { rows } = boss.ask('vx-syncdata', { table: 'dres_style_detail', pageSize: 100 });
  const other = rows.find((sku: Form) => sku.tenantSpuId !== spuId);
  const kind = {
    title: '减20',
    execDto: { execType: 5, execNum: 20 },
    spuRange: 3,
    spuList: [{ spuId }],
  };
  const coupId = insert('coupon', kind, own).id;
  const held = { custId: compId, coupId, flag: 1, effectiveDate: '2020-01-01' };
  const [{ id: mineId }, { id: second }] = [held, held].map((one) =>
    insert('custCoupon', one, own),
  );
  const { tenantSpuId, colorId, sizeId } = other;
  // The shirt for 100 is what the coupon holds for; the other goods come back. So `back` sets how
  // much is left to pay: 150 leave nothing, 95 leave 5.
  const exchange = (back: number) => [
    shirt(1),
    { ...shirt(-1, back), tenantSpuId, colorId, sizeId },
  ];
  const offered = (details: Form[]) => {
    const asked = { main: { compId, proDate: dateText() }, details };
    const { usableCoups, optiCoup } = boss.ask('vx-rofa-salesbill-usableCoups', asked);
    const { money, usableFlag } = usableCoups.find((one: Form) => one.mineId === mineId);
    return { money, usableFlag, best: optiCoup.length };
  };
  // Though worth 20, the coupon never takes more than the bill still asks: 0 in the first case, 5
  // in the second.
  expect(offered(exchange(150))).toEqual({ money: 0, usableFlag: 0, best: 0 });
  expect(offered(exchange(95))).toEqual({ money: 5, usableFlag: 1, best: 1 });

  const trial = (back: number, ...ids: number[]) => {
    const couponKeys = ids.map((id) => ({ coupId, mineId: id }));
    const main = { compId, proDate: dateText() };
    return boss.post('vx-rofa-salesbill-calculate', { main, details: exchange(back), couponKeys });
  };
  expect(trial(150, mineId).msg).toContain('不能用于本单');
  expect(trial(95, mineId).data.coupMoney).toBe(5);
  expect(trial(95, mineId, second).msg).toContain('不能与已选的优惠券同时使用');
  // 30 are left to pay here. The first coupon takes 20 and the second the other 10; with only 5
  // left, the second had nothing to do and was refused.
  expect(trial(70, mineId, second).data.coupMoney).toBe(30);
});

test('with each piece go the points that its own money brought, whatever offer the others had', () => {
  const { val: actId } = boss.ask('vx-act-saveFull', {
    actName: '满100减50',
    shopIds: '-1',
    spuRange: 3,
    spuList: [{ spuId: skus[0].tenantSpuId }],
    ruleType: 2,
    execVal: { execType: 22, execOther: [{ num: '100', value: '50' }] },
    startDate: `${dateText()} 00:00:00`,
    endDate: `${dateText()} 23:59:59`,
  });
  const compId = newCustomer();
  const { rows } = boss.ask('vx-syncdata', { table: 'dres_style_detail', pageSize: 100 });
  const { tenantSpuId, colorId, sizeId } = rows.at(-1);
  const coat = { ...shirt(1), tenantSpuId, colorId, sizeId };
  const more = { actIds: [actId], main: { totalMoney: 150 } };
  const id = sell(compId, [shirt(1), coat], [cash(150)], more);
  const day = { proDateGte: dateText(), proDateLte: dateText() };
  const actMoney = () => boss.ask('vx-rofa-diary-findProfitSum', day).actMoney;
  const before = actMoney();
  const points = [[], [0, 1], [1]].map((nums) => {
    if (nums.length) boss.ask(SAVE, refund(id, nums));
    return [books(compId).score, minus(actMoney(), before)];
  });
  // The shirt cost 50 after the offer and the coat 100. The coat takes its 100 points and leaves
  // the offer's figure alone; the shirt takes the other 50 and the offer's 50.
  expect(points).toEqual([
    [150, 0],
    [50, 0],
    [0, -50],
  ]);

  // The page says how many come back of those that have paid.
  boss.ask('vx-mdm-saveScoreChange', { traderId: compId, score: 300 });
  const specials = [{ matId: 0, matCode: '66666', num: -1, price: 3, money: -3 }];
  // 300 points pay 3 of the 150. They are shared by what each piece cost, 50 to 100, so the shirt
  // stands for 100 points and the coat for 200.
  const main = { totalMoney: 147, usedScore: 300 };
  const paid = sell(compId, [shirt(1), coat], [cash(147)], { actIds: [actId], main, specials });
  const said = load(paid).details.map(({ deductionScore }: Form) => deductionScore);
  const { val } = boss.ask(SAVE, refund(paid, [1]));
  boss.ask('vx-act-disable', { id: actId });
  expect([said, load(val).main.usedScore]).toEqual([[100, 200], -100]);
});

test('what was taken off a whole sale goes back as its goods had cost less for it', () => {
  const spuId = skus[0].tenantSpuId;
  const { rows } = boss.ask('vx-syncdata', { table: 'dres_style_detail', pageSize: 100 });
  const { tenantSpuId, colorId, sizeId } = rows.find((sku: Form) => sku.tenantSpuId !== spuId);
  const { val: actId } = boss.ask('vx-act-saveFull', {
    actName: '满100减50',
    shopIds: '-1',
    spuRange: 3,
    spuList: [{ spuId }],
    ruleType: 2,
    execVal: { execType: 22, execOther: [{ num: '100', value: '50' }] },
    startDate: `${dateText()} 00:00:00`,
    endDate: `${dateText()} 23:59:59`,
  });
  const compId = newCustomer();
  const execDto = { execType: 5, execNum: 20 };
  const kind = { title: '减20', execDto, spuRange: 3, spuList: [{ spuId: tenantSpuId }] };
  const { id: coupId } = insert('coupon', kind, ownSession());
  const held = { custId: compId, coupId, flag: 1, effectiveDate: '2020-01-01' };
  const { id: mineId } = insert('custCoupon', held, ownSession());
  const day = { proDateGte: dateText(), proDateLte: dateText() };
  const takenOff = () => {
    const { faverMoney, actMoney, coupMoney } = boss.ask('vx-rofa-diary-findProfitSum', day);
    return [faverMoney, actMoney, coupMoney];
  };
  const before = takenOff();
  const coat = { ...shirt(1), tenantSpuId, colorId, sizeId };
  const offers = { actIds: [actId], couponKeys: [{ coupId, mineId }] };
  // After the offer the shirt costs 50, after the coupon the coat costs 80. The 13 taken off the
  // 130 are shared in the same way, 5 to 8, so the coat's return leaves 5 and the offer's 50.
  const main = { totalMoney: 117, favorMoney: 13 };
  const id = sell(compId, [shirt(1), coat], [cash(117)], { ...offers, main });
  const off = [[], [0, 1], [1]].map((nums) => {
    if (nums.length) boss.ask(SAVE, refund(id, nums));
    return takenOff().map((money, index) => minus(money, before[index]));
  });
  boss.ask('vx-act-disable', { id: actId });
  expect(off).toEqual([
    [13, 50, 20],
    [5, 50, 0],
    [0, 0, 0],
  ]);
});

test('goods take along the points that they brought, though they are a special offer by now', () => {
  saveParam('shop', 11, 'rofa_special_produce_score', '0', ownSession());
  const compId = newCustomer();
  const { rows } = boss.ask('vx-syncdata', { table: 'dres_style_detail', pageSize: 100 });
  const { tenantSpuId, colorId, sizeId } = rows.at(-1);
  const coat = { ...shirt(1, 300), tenantSpuId, colorId, sizeId };
  const id = sell(compId, [shirt(1), coat], [cash(400)]);
  const { special } = get('dres_style', skus[0].tenantSpuId, ownSession());
  const points = [0, 1].map((index) => {
    // First the shirt is made a special offer, which brings no points under this setting, and
    // comes back. It must still take its 100 of the 400. The coat follows after the mark is
    // removed.
    update('dres_style', skus[0].tenantSpuId, { special: 1 - index }, ownSession());
    boss.ask(SAVE, refund(id, index ? [0, 1] : [1]));
    return books(compId).score;
  });
  update('dres_style', skus[0].tenantSpuId, { special }, ownSession());
  saveParam('shop', 11, 'rofa_special_produce_score', '1', ownSession());
  expect(points).toEqual([300, 0]);
});

test('goods that brought no points take none along', () => {
  saveParam('shop', 11, 'discount_not_produce_score', '1', ownSession());
  saveParam('shop', 11, 'discount_not_produce_score_limit', '0.5', ownSession());
  const compId = newCustomer();
  // Sold for 100 at a list price of 300, a third, which is below the limit of 0.5, so the shirt
  // earns nothing.
  const cheap = { ...shirt(1), price: 300 };
  const { tenantSpuId, colorId, sizeId } = skus[7];
  const coat = { ...shirt(1), tenantSpuId, colorId, sizeId };
  const id = sell(compId, [cheap, coat], [cash(200)]);
  const points = [[], [1], [0, 1]].map((nums) => {
    if (nums.length) boss.ask(SAVE, refund(id, nums));
    // The points are also worked out anew after each step. Both ways of counting have to agree
    // that the shirt takes none along.
    boss.ask('vx-rofa-recalculationRofaScore');
    return books(compId).score;
  });
  saveParam('shop', 11, 'discount_not_produce_score', '0', ownSession());
  expect(points).toEqual([100, 100, 0]);
});

test.each([60, 100, 120])(
  'goods of %i that were got for others leave no points behind when they come back',
  (price) => {
    const compId = newCustomer();
    sell(compId, [shirt(1)], [cash(100)]);
    const { tenantSpuId, colorId, sizeId } = skus[7];
    const coat = { ...shirt(1, price), tenantSpuId, colorId, sizeId };
    // The difference to the shirt's 100 is paid or given back: 60 gives -40, 120 gives 20. At 100
    // no money moves at all, and the coat's points come from the shirt's.
    const id = sell(compId, [coat, shirt(-1)], price === 100 ? [] : [cash(price - 100)]);
    const before = books(compId).score;
    boss.ask(SAVE, refund(id, [1]));
    const after = books(compId).score;
    boss.ask('vx-rofa-recalculationRofaScore');
    expect([before, after, books(compId).score]).toEqual([price, 0, 0]);
  },
);

test('goods that were got for others take the points that they brought, whatever the rule is by now', () => {
  const compId = newCustomer();
  const { tenantSpuId, colorId, sizeId } = skus[7];
  sell(compId, [shirt(1)], [cash(100)]);
  const id = sell(compId, [{ ...shirt(1), tenantSpuId, colorId, sizeId }, shirt(-1)], []);
  const rule = scoreRule(SCORE_RULES.consumption, ownSession()) as Form;
  // Twice the points from now on. The return must take those that were given under the old rule,
  // and counting anew under the new one must also end at 0.
  annotate('scoreRule', rule.id, { score: 2 * rule.score }, ownSession());
  boss.ask(SAVE, refund(id, [1]));
  const after = books(compId).score;
  boss.ask('vx-rofa-recalculationRofaScore');
  const anew = books(compId).score;
  annotate('scoreRule', rule.id, { score: rule.score }, ownSession());
  // Counts once more after the rule is set back, because the count before it was made for twice
  // the points.
  boss.ask('vx-rofa-recalculationRofaScore');
  expect([after, anew, books(compId).score]).toEqual([0, 0, 0]);
});

test.each([
  ['one seller', { ownerId: 110 }, 200],
  ['two who share it', { ownerId: 110, ownerIds: '110,112' }, 100],
])(
  'goods that come back count no more for who sold them, nor for whom the sale is given to: %s',
  (_, main, share) => {
    const days = { proDateGte: dateText(), proDateLte: dateText(), shopIds: '11', pageSize: 0 };
    const sold = () => {
      const { rows } = boss.ask('vx-rofa-fetchStatisticsStaffPerformanceData', undefined, days);
      const moneyOfSeller = (id: number) =>
        (rows as Form[]).find(({ ownerId }) => ownerId === id)?.totalMoney ?? 0;
      return [110, 112, boss.record.userId].map(moneyOfSeller);
    };
    const before = sold();
    const id = sell(0, [shirt(2)], [cash(200)], { main });
    expect(sold()[0]).toBe(before[0] + share);
    boss.ask('vx-rofa-saveBill', refund(id, [2]));
    expect(sold()).toEqual(before);
    // Sale and return belong together: when the sale goes to another seller, the return goes
    // along, and nobody's figures move.
    boss.ask('vx-rofa-salesbill-changeSellers', { id, ownerIds: boss.record.userId });
    expect(sold()).toEqual(before);
  },
);

test.each([
  ['what only comes back is gone from the figures of who had sold it', 0, [0, 0]],
  ['so is what its customer gets back when she takes something cheaper', 150, [150, 0]],
  ['what she pays more for something dearer counts for who sells that', 260, [200, 60]],
])('whoever takes goods back: %s', (_, price, earned) => {
  const days = { proDateGte: dateText(), proDateLte: dateText(), shopIds: '11', pageSize: 0 };
  const sold = () => {
    const { rows } = boss.ask('vx-rofa-fetchStatisticsStaffPerformanceData', undefined, days);
    const known = new Map((rows as Form[]).map((row) => [row.ownerId, row.totalMoney]));
    return [110, boss.record.userId].map((id) => known.get(id) ?? 0);
  };
  const compId = newCustomer();
  const before = sold();
  sell(compId, [shirt(2)], [cash(200)], { main: { ownerId: 110 } });
  const { tenantSpuId, colorId, sizeId } = skus[7];
  const taken = price ? [{ ...shirt(1, price), tenantSpuId, colorId, sizeId }] : [];
  const lines = [...taken, shirt(-2)];
  sell(compId, lines, [cash(price - 200)], { main: { ownerId: boss.record.userId } });
  // The first seller had 200. Against a piece for 150 she keeps 150 and the other gets nothing;
  // against one for 260 she keeps her 200, and the 60 more count for the other.
  expect(sold()).toEqual(before.map((money, index) => money + earned[index]));
});
