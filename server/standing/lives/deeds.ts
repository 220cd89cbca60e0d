/*
 * Makes the random deeds that a life is built from. A deed draws a customer, goods and amounts
 * from life.random, builds the form of a page, sends it through life and tells what came of it.
 * Sales, refunds and payments share the small builders for goods lines and pay ways, so signs
 * matter throughout: goods and money that come back are negative. What was saved is found again
 * through life, and later deeds correct, return, deliver or cancel it.
 */
import { randomUUID } from 'node:crypto';
import { BillCustomPayModelType } from '../../../src/bill/BillCustomPayModelType';
import { BillRecordType } from '../../../src/bill/BillRecordType';
import { UN_PAY_ONLINE_TYPEID } from '../../../src/bill/PayTypes';
import { splitRefund } from '../../../src/bill/refund/splitRefund';
import { divide, minus, plus, round, times } from '../../../src/core/numbers/DecimalMath';
import type { Form } from '../../core/people/session';
import { POINTS_GOODS } from '../../points/points';
import { sumOf } from '../stories/holdings';
import { COUPON_MONEY, HERE, SCORE_FOR_ONE } from '../stories/storyShop';
import { COUPON_FROM } from './faults';
import { type Life, type Saved, VOUCHER_MONEY } from './Life';

const { balancePay: OWN, storedGiftPay: GIFT } = BillCustomPayModelType;
const SALE = 'vx-rofa-saveBill';
/**
 * The repeated 100 makes it the likeliest price. Where money has no decimals, toPrice turns 33.33
 * into 33.
 */
const PRICES = [100, 100, 100, 60, 94.5, 33.33, 1, 1000];

/**
 * Zero gives an empty list, so results can be spread into payways without empty entries. Negative
 * money passes and means money given back.
 */
const way = (typeId: number, money: number) =>
  money ? [{ typeId, money, payFlag: 1, tallyType: 1 }] : [];

const WAYS: Record<number, string> = {
  [OWN]: ' of his own',
  [GIFT]: ' of gifts',
  [UN_PAY_ONLINE_TYPEID]: ' by phone',
};

/**
 * An empty list joins to an empty string, which is told as nothing.
 */
const goodsIn = (lines: Form[]) =>
  lines.map(({ num, realPrice }) => `${num} × ${realPrice}`).join(' and ') || 'nothing';

export function deedsOf(life: Life) {
  // Don't take random out here: liveThrough puts a new one on life before each deed, so the
  // functions below read it when they are called.
  const { shop, ways } = life;
  const toPrice = (money: number) => round(money, ways.decimals);
  const prices = PRICES.map(toPrice);
  /** Pieces at a price, on a line of their own. */
  const pieces = (
    { tenantSpuId, colorId, sizeId }: Form,
    num: number,
    realPrice: number,
  ): Form => ({
    tenantSpuId,
    colorId,
    sizeId,
    num,
    price: 100,
    realPrice,
    money: toPrice(times(num, realPrice)),
  });
  // Maps the one entry that way gives, or none for zero, so that the account is added only where
  // there is money.
  const cash = (money: number) =>
    way(1, money).map((paid) => ({ ...paid, accountId: shop.cashIn(HERE) }));
  // The payFlag is 0 here and 1 in way. Zero isn't dropped as way does it, so payFor calls this
  // only for a rest above zero.
  const phone = (money: number) => [
    {
      typeId: UN_PAY_ONLINE_TYPEID,
      money,
      payFlag: 0,
      tallyType: 2,
      accountId: shop.walletIn(HERE),
    },
  ];
  // Five picks in eight are the first customer, two the other and one the friend, so that most
  // deeds meet on the same purse.
  const buyer = () => {
    const { first, other, friend } = life;
    return life.random.pick([first, first, first, first, first, other, other, friend]);
  };
  const owes = (compId: number) => life.purse(compId).balance < 0;
  /** What the shop owes him; the deposit of an open order waits for its goods. */
  const free = (compId: number) => {
    // With a balance of 300 and deposits of 100, 200 is free. The result can be below zero, so
    // callers check it before they pay out.
    const orders = life.ofKind('order').filter(({ form }) => form.main.compId === compId);
    const deposits = orders.flatMap(({ form }) => form.payways);
    return minus(life.purse(compId).balance, sumOf(deposits, 'money'));
  };

  /** How somebody pays, or gets money back: of his own, by hand, and the rest on credit. */
  function payFor(due: number, compId: number) {
    const { random } = life;
    // Nobody has no purse and can't buy on credit, so the whole sum is cash.
    if (!compId) return cash(due);
    // Money back: who owes gets nothing in hand, others get all of it in two picks of three and
    // nothing in the third.
    if (due <= 0) return owes(compId) ? [] : cash(random.pick([due, due, 0]));
    const { balance, giftBalance } = life.purse(compId);
    // One time in four a purse pays, with all that it may or with 0.4 of it. A limit below zero
    // counts as nothing, so a purse in debt pays nothing.
    const share = (most: number) =>
      random.chance(0.25) ? toPrice(times(Math.max(0, most), random.pick([1, 0.4]))) : 0;
    const gift = ways.keepsGiftsApart ? share(Math.min(due, giftBalance)) : 0;
    // With a balance of 50 and gifts of 30, up to 50 can be paid where gifts are kept apart, as
    // these have their own way, and up to 80 where they aren't. Gifts don't lift a balance that is
    // below zero.
    const purse = ways.keepsGiftsApart || balance < 0 ? balance : plus(balance, giftBalance);
    const own = share(Math.min(minus(due, gift), purse));
    const rest = minus(due, gift, own);
    // Of 100 due with 40 paid from the purse, 60 are left; at 0.5 he pays 30 in cash and 30 stay
    // on credit. A phone takes the whole rest instead, never a part.
    const part = toPrice(times(rest, random.pick([1, 1, 1, 0.5, 0])));
    const byHand = rest > 0 && random.chance(0.1) ? phone(rest) : cash(part);
    return [...way(OWN, own), ...way(GIFT, gift), ...byHand];
  }

  /** A sale as its page saves it, with a coupon or points where somebody has them. */
  function newSale(compId: number, details: Form[]): Form {
    const { random } = life;
    const goods = sumOf(details, 'money');
    // Goods have to be worth more than the coupon, so that it can't turn what is due for them to
    // zero or less.
    const [ticked] =
      compId && goods > COUPON_MONEY && random.chance(0.3) ? life.coupons(compId) : [];
    const debts: Form[] =
      compId && random.chance(0.15)
        ? life
            .ask('vx-rofa-salesbill-openBills', { compId })
            .rows.filter(({ id }: Form) => id !== compId)
        : [];
    const verifyMoney = sumOf(debts, 'balance');
    // Balances of debts are negative, so taking them away adds them: goods for 200 and debts of
    // -50 without a coupon make 250 due.
    const due = minus(goods, ticked ? COUPON_MONEY : 0, verifyMoney);
    // Points pay no debts.
    const open = Math.min(due, goods);
    // With 250 due for goods of 200, points may pay 200 at most, and no more than his score is
    // worth. Rounding down keeps to whole amounts that the score covers.
    const most = compId ? Math.floor(Math.min(open, life.purse(compId).score / SCORE_FOR_ONE)) : 0;
    const byPoints = most > 0 && random.chance(0.15) ? random.int(1, most) : 0;
    const totalMoney = minus(due, byPoints);
    // The smaller of the two is compared, so that a voucher pays for goods and not for debts, and
    // something is left to pay.
    const voucher = Math.min(totalMoney, goods) > VOUCHER_MONEY && random.chance(0.05);
    const paidByVoucher = voucher ? VOUCHER_MONEY : 0;
    // Points go in as minus one piece at the price they pay: for 30 that is num -1, price 30 and
    // money -30.
    const special = { matId: 0, matCode: POINTS_GOODS, num: -1, price: byPoints, money: -byPoints };
    // The voucher isn't taken off totalMoney as coupon and points are; it only lowers what payFor
    // has to find.
    return {
      main: { compId, totalMoney, usedScore: times(byPoints, SCORE_FOR_ONE) },
      details,
      payways: payFor(minus(totalMoney, paidByVoucher), compId),
      billGroupon: voucher
        ? { deductionMoney: paidByVoucher, coupons: [{ coupon: life.voucher, useCount: 1 }] }
        : undefined,
      couponKeys: ticked ? [{ coupId: ticked.coupId, mineId: ticked.mineId }] : [],
      specials: byPoints ? [special] : [],
      fin: { verifyMoney, verifyBillIds: debts.map(({ id }) => id).join() },
      giveBilledCash: 1,
      giveCoupons: 1,
    };
  }

  function tellSale(saved: Saved | undefined, does: string) {
    // Callers pass on what life.save gave without a check, so a sale that wasn't saved ends here
    // untold.
    if (!saved) return;
    const { main, details, payways, fin, billGroupon, couponKeys = [], specials = [] } = saved.form;
    const back = details.filter(({ num }: Form) => num < 0);
    const sold = details.filter(({ num }: Form) => num > 0);
    const parts = [
      `${life.nameOf(main.compId)} ${does} ${goodsIn(sold)}`,
      back.length ? `for ${goodsIn(back)}` : '',
      `due ${main.totalMoney}`,
      `pays ${payways.map(({ typeId, money }: Form) => `${money}${WAYS[typeId] ?? ''}`).join(' + ') || 0}`,
      fin.verifyMoney ? `with ${-fin.verifyMoney} of debts` : '',
      couponKeys.length ? 'with a coupon' : '',
      billGroupon ? 'with a voucher' : '',
      specials.length ? `with ${main.usedScore} points` : '',
    ];
    life.tell(`${life.titleOf(saved)}: ${parts.filter(Boolean).join(', ')}`);
  }

  // The line of minus one piece at no price only carries the question; the answer is in soldNum.
  function heldNum(sku: Form, compId: number): number {
    const details = [{ ...pieces(sku, -1, 0), compId }];
    return life.ask('vx-rofa-checkAllGoodSalesNum', { details }).rows[0].soldNum;
  }

  /** What somebody has of goods, and for how much these come back without their bill. */
  function held(compId: number) {
    const { random } = life;
    const sku = random.pick(shop.skus.filter((one) => heldNum(one, compId) > 0));
    if (!sku) return undefined;
    const most = heldNum(sku, compId);
    // Either all that he has or a part, so that some goods often stay with him for later deeds.
    const num = random.pick([most, random.int(1, most)]);
    const asked = { ...pieces(sku, -num, 0), compId };
    const { val: price } = life.ask('vx-config-loadReturnPrice', asked);
    // Without a price the goods can't come back this way. A price of 0 is a price and goes on.
    return price === undefined ? undefined : { sku, num, price };
  }

  // What vouchers had paid nobody knows without their bill.
  const isOfNobody = ({ form }: Saved) =>
    !form.main.compId && !form.billGroupon && form.details.length === 1 && form.details[0].num > 0;

  /** Goods that he bought without saying who he is, and brings back as a customer. */
  function heldByNobody(compId: number) {
    const sale = life.ofKind('sale').find(isOfNobody);
    // A sale of which something has come back already is left alone, because the line made from it
    // brings back its full num.
    if (!sale || life.page(sale).details[0].returnNum || life.random.chance(0.5)) return undefined;
    const [{ num, realPrice, ...sku }] = sale.form.details;
    // Those that are known as his come back first.
    return heldNum(sku, compId) ? undefined : { sale, sku, num, price: realPrice };
  }

  /** Worn goods are taken back for less, which their customer loses. */
  function backLine({ sku, num, price }: NonNullable<ReturnType<typeof held>>) {
    // Two pieces at 100 taken back at half give a line of -100 and 100 lost. The other choice is
    // the smallest step below the price, 99.99 with two decimals or 99 with none, and never below
    // zero.
    const paid = life.random.chance(0.15)
      ? toPrice(life.random.pick([price / 2, Math.max(0, price - 10 ** -ways.decimals)]))
      : price;
    return { line: pieces(sku, -num, paid), lost: toPrice(times(num, minus(price, paid))) };
  }

  // The nums follow the order of the bill's lines. They are wishes: a number above what is left,
  // such as 99, means all of it.
  function takeBack(of: Saved, nums: number[]) {
    const full = life.page(of);
    const details: Form[] = (full.details as Form[]).flatMap((sold, index) => {
      const left = minus(sold.num, sold.returnNum);
      const num = Math.min(nums[index], left);
      // Lines by which goods came back have a left below zero and drop out here, as does a line
      // without a number, since NaN isn't above zero either.
      if (!(num > 0)) return [];
      // The moneyForReturn of a line is for all pieces left, not for those first sold: 90 for 2
      // left makes 45 each.
      const realPrice = divide(sold.moneyForReturn, left);
      return { ...pieces(sold, -num, realPrice), relBillDetId: sold.id };
    });
    if (!details.length) return undefined;
    // True when no sold piece stays out after this. Of 5 pieces with 2 returned, 3 or more must be
    // asked for; lines of returned goods don't count.
    const isLast = full.details.every(
      ({ num, returnNum }: Form, index: number) => num <= 0 || nums[index] >= minus(num, returnNum),
    );
    const totalMoney = sumOf(details, 'money');
    // What the goods still out are worth, as totalMoney is negative: of 400 with 150 coming back,
    // 250 stay. That is below COUPON_FROM, so coupons the sale had given are to be deleted.
    const left = plus(totalMoney, sumOf(full.details, 'moneyForReturn'));
    const { compId, unpaidMoney } = full.main;
    // What was never paid isn't paid out: goods for 100 with 30 unpaid give 70 back, and with 120
    // unpaid nothing.
    const payable = Math.max(0, minus(-totalMoney, unpaidMoney));
    // For nobody this is falsy, as there is no purse to put the money in.
    const isCredit = compId && life.random.chance(0.2);
    const payways = splitRefund(payable, full.waysBack, ways.decimals).flatMap(
      ({ typeId, money }) => {
        // Gifts go back as gifts only where they are kept apart; otherwise the next line puts them
        // into his own money, as it does with all that wasn't cash.
        if (typeId === GIFT && ways.keepsGiftsApart) return way(GIFT, -money);
        return isCredit || typeId !== 1 ? way(OWN, -money) : cash(-money);
      },
    );
    const main = {
      compId,
      totalMoney,
      srcType: BillRecordType.SaleReturnBill,
      relBillId: of.id,
    };
    // The used coupon and the voucher were for the whole sale, so they come back only with its
    // last goods.
    const saved = life.save(SALE, 'refund', {
      main,
      details,
      payways,
      returnUsedCoupons: isLast,
      revokeGroupon: isLast,
      deleteGrantCoupons: left < COUPON_FROM,
      deleteBilledCash: true,
    });
    if (saved)
      life.tell(
        `${life.titleOf(saved)}: of ${life.titleOf(of)} comes back ${goodsIn(details)}, ${-sumOf(payways, 'money')} paid out`,
      );
    return saved;
  }

  function bringBack(compId: number) {
    const back = held(compId);
    if (!back) return undefined;
    const { line, lost } = backLine(back);
    const main = { compId, totalMoney: line.money };
    // The line's money is negative or zero, so payFor takes its branch for money back.
    const form = { main, details: [line], payways: payFor(line.money, compId) };
    const saved = life.save(SALE, 'sale', form, { lost });
    tellSale(saved, 'brings back for');
    return saved;
  }

  /** Money comes in with what the shop's rule adds to it, or goes out with what that had been. */
  function recharge(compId: number, rechargeMoney: number) {
    // A sum below zero pays money out: cash then makes a negative way, and the same two calls
    // serve both directions.
    const asked = { main: { compId, rechargeMoney }, payways: cash(rechargeMoney) };
    const gift = life.ask('vx-mdm-applyForRechargeMoney', asked);
    // Where the answer names no gift, zeros are saved instead of undefined.
    const { cashMoney: giftsMoney = 0, score: giftsScore = 0, id: rechargeEventId = 0 } = gift;
    const saved = life.save('vx-mdm-payForRechargeMoney', 'recharge', {
      main: { compId, rechargeMoney, giftsMoney, giftsScore, rechargeEventId },
      payways: cash(rechargeMoney),
      giveCoupons: 1,
    });
    if (saved)
      life.tell(
        `${life.titleOf(saved)}: ${life.nameOf(compId)} pays in ${rechargeMoney}, gets ${giftsMoney} and ${giftsScore} points`,
      );
  }

  const newGoods = () => {
    const { random } = life;
    // When chance picks no goods the first kind is taken, so that a bill has at least one line.
    const chosen = shop.skus.filter(() => random.chance(0.3));
    return (chosen.length ? chosen : shop.skus.slice(0, 1)).map((sku) =>
      pieces(sku, random.pick([1, 2, 5, 10]), random.pick(prices)),
    );
  };

  // Deeds take no arguments and simply return when there is nothing to do, so liveThrough can run
  // any list of them, also with some left out.
  const deeds = {
    buy() {
      const compId = life.random.chance(0.1) ? 0 : buyer();
      tellSale(life.save(SALE, 'sale', newSale(compId, newGoods())), 'buys');
    },
    exchange() {
      const compId = buyer();
      const former = heldByNobody(compId);
      const back = former ?? held(compId);
      if (!back) return;
      const { line, lost } = backLine(back);
      const price = life.random.pick([back.price, back.price, ...prices]);
      const num = life.random.pick([back.num, 1]);
      // The new goods come first, because correct changes the first line and leaves the others as
      // they are.
      const details = [pieces(life.random.pick(shop.skus), num, price), line];
      const saved = life.save(SALE, 'sale', newSale(compId, details), {
        of: former?.sale,
        lost,
      });
      tellSale(saved, former ? `(${life.titleOf(former.sale)}) gets` : 'gets');
    },
    bringBack: () => bringBack(buyer()),
    /** Somebody who never says who he is buys, or brings it back on a new bill. */
    passBy() {
      // The latest sale is taken here, while heldByNobody looks at the earliest. Without one,
      // nobody buys two pieces on a single line, which isOfNobody can find the next time.
      const of = life.ofKind('sale').findLast(isOfNobody);
      if (!of) {
        const details = [pieces(life.random.pick(shop.skus), 2, life.random.pick(prices))];
        tellSale(life.save(SALE, 'sale', newSale(0, details)), 'buys');
        return;
      }
      const [sold]: Form[] = life.page(of).details;
      if (sold.returnNum) return;
      const { val: price } = life.ask('vx-config-loadReturnPrice', pieces(sold, -sold.num, 0));
      const line = pieces(sold, -sold.num, price);
      const main = { compId: 0, totalMoney: line.money };
      const form = { main, details: [line], payways: cash(line.money) };
      // Goods worth 200 that come back for 180 lose 20. Coming back for more counts as no loss.
      const lost = Math.max(0, plus(sold.moneyForReturn, line.money));
      tellSale(life.save(SALE, 'sale', form, { of, lost }), 'brings back for');
    },
    takeBack() {
      const of = life.pick('sale');
      if (!of || life.waits(of)) return;
      // This calls the function above and not this method, whose name isn't in scope in its own
      // body. When all numbers drawn are 0, it returns before saving.
      takeBack(
        of,
        of.form.details.map(() => life.random.pick([99, 1, 2, 0])),
      );
    },
    collect() {
      const compId = buyer();
      const owed = -life.purse(compId).balance;
      if (owed <= 0) return;
      const money = life.random.pick([owed, owed, toPrice(owed * 0.6)]);
      // Of 100 owed and 60 paid, 7 are let off; when all is paid, nothing is. Both together can't
      // exceed the debt.
      const favorMoney = life.random.pick([0, 0, Math.min(7, minus(owed, money))]);
      const main = { compId, srcType: BillRecordType.CollectionBill, totalMoney: 0, favorMoney };
      const saved = life.save(SALE, 'payment', { main, payways: cash(money) });
      if (saved)
        life.tell(
          `${life.titleOf(saved)}: ${life.nameOf(compId)} pays ${money} of his debts, ${favorMoney} let off`,
        );
    },
    correct() {
      const of = life.pick('sale');
      const [first, ...others]: Form[] = of?.form.details ?? [];
      if (!of || !first || life.waits(of)) return;
      const { random } = life;
      const { main, payways, ...parts } = of.form;
      // Its answer got lost, and it is changed before it is sent again.
      const hashKey = random.chance(0.2) ? main.hashKey : randomUUID();
      // A first line that brings goods back keeps its goods and price, so only the way of paying
      // can change.
      const what = first.num > 0 ? random.pick(['price', 'pieces', 'customer', 'money']) : 'money';
      const now =
        what === 'price'
          ? pieces(first, first.num, random.pick(prices))
          : what === 'pieces'
            ? pieces(first, random.pick([1, 2, 60]), first.realPrice)
            : first;
      // The ids of the lines and the ver are read from the stored bill. Ids are matched by index,
      // so the lines below must keep their order and number.
      const { details, main: head } = life.page(of);
      // Nobody brings back what somebody else has bought.
      const isOwn = of.form.details.some(({ num }: Form) => num < 0) || of.form.fin.verifyMoney;
      const isOther = what === 'customer' && main.compId && !isOwn;
      // More than was paid for goods would be a loan.
      if (main.totalMoney < 0) return;
      const compId = isOther ? (main.compId === life.first ? life.other : life.first) : main.compId;
      // Only the first line changes, so its old money is swapped for the new: 200 with 2 pieces at
      // 100 cut to 1 becomes 200 + 100 - 200 = 100.
      const totalMoney = plus(main.totalMoney, now.money, -first.money);
      // Only cash is worked out anew. Another customer can't pay from the purse of the former one,
      // so then those ways are dropped, and the coupon below with them.
      const own = isOther ? [] : payways.filter(({ typeId }: Form) => typeId !== 1);
      const voucher = of.form.billGroupon;
      // A voucher can't pay more than the corrected total, so its share shrinks with it, down to
      // zero.
      const byVoucher = voucher ? Math.min(VOUCHER_MONEY, Math.max(0, totalMoney)) : 0;
      const open = minus(totalMoney, byVoucher, sumOf(own, 'money'));
      // A customer may leave the open part on credit in one pick of three; nobody has to pay it
      // all. It is negative when the other ways already paid too much, and then goes back.
      const inCash = compId && totalMoney > 0 ? toPrice(times(open, random.pick([1, 1, 0]))) : open;
      const saved = life.save(
        SALE,
        'sale',
        {
          ...parts,
          main: { ...main, compId, totalMoney, id: of.id, ver: head.ver, hashKey },
          details: [now, ...others].map((line, index) => ({ ...line, id: details[index].id })),
          payways: [...own, ...cash(inCash)],
          couponKeys: isOther ? [] : parts.couponKeys,
          billGroupon: voucher && { ...voucher, deductionMoney: byVoucher },
        },
        of,
      );
      tellSale(saved, `is corrected (${what}) to`);
    },
    /** Whose a sale was is said later, and nothing else of it changes. */
    name() {
      const of = life.pick('sale');
      if (!of || life.waits(of) || of.form.details.some(({ num }: Form) => num < 0)) return;
      const compId = buyer();
      const { ver } = life.page(of).main;
      const particulars = {
        id: of.id,
        ver,
        compId,
        ownerIds: '101',
        rem: '',
        hashKey: randomUUID(),
      };
      // When this is refused the form must stay as it was. Afterwards its compId has to follow,
      // since returns, corrections and the sums in faults.ts read the customer from there.
      if (!life.attempt('vx-rofa-salesbill-changeParticulars', particulars)) return;
      Object.assign(of.form, { main: { ...of.form.main, compId } });
      life.tell(`${life.titleOf(of)} was ${life.nameOf(compId)}'s`);
    },
    recharge() {
      const compId = buyer();
      const balance = free(compId);
      // Deposits of orders are not in balance here, so a payment back leaves them for their goods.
      const isBack = balance > 0 && life.random.chance(0.4);
      recharge(compId, isBack ? -balance : life.random.pick([100, 400, 1000]));
    },
    /** What he has left is paid out to him. */
    payOut() {
      const compId = buyer();
      const balance = free(compId);
      if (balance <= 0) return;
      // The counterpart of collect: the same kind of bill, with a negative way because money goes
      // out.
      const main = { compId, srcType: BillRecordType.CollectionBill, totalMoney: 0 };
      const saved = life.save(SALE, 'payment', { main, payways: cash(-balance) });
      if (saved)
        life.tell(`${life.titleOf(saved)}: ${life.nameOf(compId)} gets ${balance} paid out`);
    },
    payByPhone() {
      const of = life.ofKind('sale').find((sale) => life.waits(sale));
      if (!of) return;
      const billId = of.id;
      life.ask('vx-rofa-salesbill-launchMisOnlinePay', { billId, payCode: '130000000000000001' });
      for (const _look of [1, 2]) life.ask('vx-rofa-salesbill-checkMisPayFlag', { billId });
      life.tell(`${life.titleOf(of)} is paid by phone`);
    },
    order() {
      const compId = buyer();
      const details = newGoods();
      const totalMoney = sumOf(details, 'money');
      const payways = cash(toPrice(times(totalMoney, life.random.pick([1, 1, 0.5, 0]))));
      const form = { main: { compId, totalMoney }, details, payways, giveCoupons: 1 };
      const saved = life.save('vx-rofa-saveSaleOrder', 'order', form);
      tellSale(saved, 'orders');
    },
    deliver() {
      const of = life.pick('order');
      if (!of) return;
      const { main, details, payways } = of.form;
      // The order's stored lines are needed for their ids, which tie each delivered line to the
      // one ordered, by index.
      const ordered: Form[] = life.ask('vx-rofa-loadOrderDetails', { id: of.id }).details;
      const head = { srcType: BillRecordType.OrderBill, relBillId: of.id };
      // The deposit counts as paid: of 200 with 100 paid before, 100 are left, given in cash or
      // owed.
      const rest = minus(main.totalMoney, sumOf(payways, 'money'));
      const form = {
        main: { compId: main.compId, totalMoney: main.totalMoney, ...head },
        details: details.map((line: Form, index: number) => ({
          ...line,
          relBillDetId: ordered[index].id,
        })),
        payways: cash(toPrice(times(rest, life.random.pick([1, 0])))),
        giveBilledCash: 1,
      };
      tellSale(life.save(SALE, 'sale', form, { of }), `(${life.titleOf(of)}) gets`);
    },
    pass() {
      const of = life.pick('pass');
      const compId = of ? of.form.main.compId : buyer();
      if (of) {
        const id = life.attempt('vx-rofa-timesCard-use', { id: of.id, useTimes: 1 });
        if (!id) return;
        // A use isn't saved through life.save, so its record is made by hand. Once among
        // life.bills it can be cancelled, and bringAllBack counts it as open until it is.
        const use: Saved = { id, kind: 'use', form: { main: { compId }, details: [] } };
        life.bills.push(use);
        life.tell(`${life.titleOf(use)} of ${life.titleOf(of)}`);
        return;
      }
      const details = [{ timesCardId: shop.pass, price: 100, num: 1, money: 100 }];
      const form = { main: { compId, totalMoney: 100 }, details, payways: cash(100) };
      const saved = life.save('vx-rofa-timesCardRecharge-saveBill', 'pass', form);
      if (saved) life.tell(`${life.titleOf(saved)}: ${life.nameOf(compId)} buys it for 100`);
    },
    rank() {
      const compId = buyer();
      const main = { compId, svipId: shop.rank, price: 100, totalMoney: 100 };
      const saved = life.save('vx-rofa-svipBill-saveBill', 'rank', { main, payways: cash(100) });
      if (saved) life.tell(`${life.titleOf(saved)}: ${life.nameOf(compId)} buys it for 100`);
    },
    cancel() {
      const of = life.random.pick(life.bills);
      if (of) life.cancel(of);
    },
  };
  // Besides the deeds, bringAllBack needs the versions that take a given bill or customer instead
  // of drawing one.
  return { deeds, takeBack, bringBack, recharge, owes, cash };
}

/**
 * Follows the methods of deeds, so a new one can be named in a step at once.
 */
export type Deed = keyof ReturnType<typeof deedsOf>['deeds'];
