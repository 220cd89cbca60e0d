/*
 * Makes up the life of a customer by chance and plays it at once. A kind gives habits and shop
 * settings; each round picks one deed that those habits allow, reads the customer's current bills
 * and purse, types a form from them and hands it to live(). What the till answers shapes the next
 * rounds, because the deeds choose from the same story array that live() appends to. In the end
 * one more cancellation is tried, and sales still waiting for a phone are cancelled. The customer
 * that comes back carries the finished story.
 */
import { BillCustomPayModelType } from '../../../src/bill/BillCustomPayModelType';
import { BillRecordType } from '../../../src/bill/BillRecordType';
import { UN_PAY_ONLINE_TYPEID } from '../../../src/bill/PayTypes';
import { splitRefund } from '../../../src/bill/refund/splitRefund';
import { divide, minus, plus, round, times } from '../../../src/core/numbers/DecimalMath';
import type { ShownLine } from '../../bill/saleBill';
import type { NamedSku } from '../../core/forms/form';
import { seededRandom } from '../../core/random';
import { POINTS_GOODS } from '../../points/points';
import { sumOf } from './holdings';
import { StoryCustomer } from './StoryCustomer';
import { placesInForce, type Step } from './story';
import {
  COUPON_MONEY,
  ELSEWHERE,
  HERE,
  SCORE_FOR_ONE,
  type ShopId,
  type StoryShop,
  type Ways,
} from './storyShop';

const { balancePay: OWN, storedGiftPay: GIFT } = BillCustomPayModelType;
const CASH = 1;

/** What customers do beside buying on credit, paying later and bringing goods back. */
export type Habit =
  | 'spends coupons'
  | 'spends points'
  | 'spends stored money'
  | 'exchanges goods'
  | 'brings goods back without their bill'
  | 'names the debts that he pays'
  | 'carries his debts over'
  | 'comes to two shops'
  | 'is let off a part'
  | 'has a pass'
  | 'has paid ranks'
  | 'pays by phone'
  | 'pays late by phone'
  | 'has payments corrected'
  | 'has goods corrected'
  | 'was taken for somebody else';

export interface Kind {
  habits: readonly Habit[];
  ways?: Partial<Ways>;
}

/** A customer who went by what stood on the pages, and by chance. */
export function tellStory({ habits, ways }: Kind, seed: number, length: number, shop: StoryShop) {
  // All choices here draw from this one source, so the same seed repeats them as long as the
  // server answers alike and the draws keep their order.
  const random = seededRandom(seed);
  const { decimals, keepsGiftsApart, keepsDebtsApart }: Ways = {
    decimals: 2,
    keepsGiftsApart: true,
    keepsDebtsApart: false,
    ...ways,
  };
  // These settings belong to the shop, not to the customer: they stay for whoever lives there
  // next, until another story sets them.
  shop.setWays({ decimals, keepsGiftsApart, keepsDebtsApart });
  const customer = new StoryCustomer(shop);
  const { story } = customer;
  // Without the habit no number is drawn, so adding a habit can shift all later choices of the
  // same seed.
  const does = (habit: Habit, share: number) => habits.includes(habit) && random.chance(share);
  const toPrice = (money: number) => round(money, decimals);
  // When its goods are corrected, the cash and the coupons that a sale gave stay where they are.
  const givesMore = Number(!habits.includes('has goods corrected'));
  const owes = () => customer.purse().balance < 0;

  const way = (typeId: number, money: number) =>
    money ? [{ typeId, money, payFlag: 1, tallyType: 1 }] : [];
  const cash = (money: number, shopId: ShopId) =>
    way(CASH, money).map((paid) => ({ ...paid, accountId: shop.cashIn(shopId) }));
  const phone = (money: number, shopId: ShopId) =>
    money > 0
      ? [
          {
            typeId: UN_PAY_ONLINE_TYPEID,
            money,
            payFlag: 0,
            tallyType: 2,
            accountId: shop.walletIn(shopId),
          },
        ]
      : [];
  const goods = (sku: NamedSku, num: number, realPrice: number) => ({
    tenantSpuId: sku.tenantSpuId,
    colorId: sku.colorId,
    sizeId: sku.sizeId,
    num,
    price: 300,
    realPrice,
    money: toPrice(times(num, realPrice)),
  });
  const returnPrice = (sku: NamedSku): number | undefined =>
    customer.ask('vx-config-loadReturnPrice', { ...goods(sku, -1, 0), compId: customer.id }).val;

  /** A step whose bill is still in force. */
  const pick = (...kinds: Step['does'][]) =>
    random.pick(placesInForce(story, kinds)) as number | undefined;

  /** His own money pays as much as he likes, and cash all of the rest, half of it or nothing. */
  function payways(due: number, shopId: ShopId) {
    // Nothing to pay, or money due back: a customer in debt gets no cash out, anybody else gets
    // the whole sum.
    if (due <= 0) return owes() ? [] : cash(due, shopId);
    const { balance, storedBalance, giftBalance } = customer.purse();
    const share = (most: number) =>
      does('spends stored money', 0.5)
        ? toPrice(times(Math.max(0, most), random.pick([1, 0.4])))
        : 0;
    const gift = keepsGiftsApart ? share(Math.min(due, giftBalance)) : 0;
    const purse = keepsDebtsApart ? storedBalance : balance;
    // Where gifts lie in the same purse, his own money may reach into them, unless he is in debt.
    // With a balance of 50, gifts of 20 and 200 due, 70 are held, of which he spends all, 28 or
    // nothing.
    const held = keepsGiftsApart || balance < 0 ? purse : plus(purse, giftBalance);
    const own = share(Math.min(minus(due, gift), held));
    // One who carries his debts over pays at most half of the rest at once; others pay it in full
    // in half of the draws.
    const shares = habits.includes('carries his debts over') ? [0.5, 0.2, 0] : [1, 1, 0.5, 0];
    const part = toPrice(times(minus(due, gift, own), random.pick(shares)));
    const his = [...way(OWN, own), ...way(GIFT, gift)];
    if (!does('pays by phone', 0.6) && !does('pays late by phone', 0.6))
      return [...cash(part, shopId), ...his];
    // A phone takes whatever gifts, own money and cash leave, so nothing goes on credit: of 200
    // with 70 of his own and 65 in cash, 65 are left for the phone.
    const inCash = random.chance(0.3) ? part : 0;
    return [...cash(inCash, shopId), ...phone(minus(due, gift, own, inCash), shopId), ...his];
  }

  const deeds = {
    sell() {
      const shopId = does('comes to two shops', 0.3) ? ELSEWHERE : HERE;
      const chosen = shop.skus.filter(() => random.chance(0.5));
      const details = (chosen.length ? chosen : shop.skus.slice(0, 1)).map((sku) =>
        goods(sku, random.int(1, 3), toPrice(random.int(30, 200) + random.pick([0, 0, 0.99]))),
      );
      const back = does('exchanges goods', 0.4) && returnPrice(shop.skus[0]);
      if (back) details.push(goods(shop.skus[0], -1, back));
      const giver = does('spends coupons', 0.6) ? pick('sell') : undefined;
      // The picked sale may have no usable coupon; then the step doesn't name it and nothing is
      // taken off.
      const couponOf = giver !== undefined && customer.couponsOf(giver).length ? giver : undefined;
      // Bills that no step of this story made have place -1 and can't be named in a step.
      const known = customer.openBills().filter(({ place }) => place >= 0);
      const settled = does('carries his debts over', 0.8)
        ? known
        : does('names the debts that he pays', 0.4)
          ? known.filter(() => random.chance(0.6))
          : [];
      // He has come only to pay.
      if (settled.length && random.chance(0.3)) details.length = 0;
      const verifyMoney = sumOf(settled, 'balance');
      const off = couponOf === undefined ? 0 : COUPON_MONEY;
      // Balances are subtracted, so one of -50 raises the sum: goods for 200 with a coupon of 10
      // make 200 - 10 + 50 = 240 due.
      const due = minus(sumOf(details, 'money'), off, verifyMoney);
      // Points pay whole yuan only, and no more than is due: 355 points with 240 due allow 35. A
      // negative sum allows none.
      const most = Math.floor(Math.min(due, customer.purse().score / SCORE_FOR_ONE));
      const byPoints = most > 0 && does('spends points', 0.4) ? random.int(1, most) : 0;
      const totalMoney = minus(due, byPoints);
      const special = {
        matId: 0,
        matCode: POINTS_GOODS,
        num: -1,
        price: byPoints,
        money: -byPoints,
      };
      const form = {
        main: { totalMoney, usedScore: times(byPoints, SCORE_FOR_ONE) },
        details,
        payways: payways(totalMoney, shopId),
        fin: { verifyMoney },
        specials: byPoints ? [special] : [],
        giveBilledCash: givesMore,
        giveCoupons: givesMore,
      };
      const settles = settled.map(({ place }) => place);
      customer.live({ does: 'sell', shopId, couponOf, settles, form });
    },
    takeBack() {
      const of = pick('sell');
      const sale = of === undefined ? undefined : story[of];
      if (of === undefined || !sale || customer.waits(of)) return;
      const full = customer.page(of);
      const isWhole = random.chance(0.4);
      const details = (full.details as ShownLine[]).flatMap((sold, line) => {
        const left = minus(sold.num, sold.returnNum);
        const num = isWhole ? left : random.int(0, left);
        // The page tells what the remaining pieces are worth together, so one costs that sum
        // divided by those left: 3 sold, 1 returned and 90 for return make 45 each. With none
        // left, num is 0 and nothing is divided.
        return num > 0 ? { ...goods(sold, -num, divide(sold.moneyForReturn, left)), line } : [];
      });
      if (!details.length) return;
      const totalMoney = sumOf(details, 'money');
      // The return first covers what is unpaid on the sale, and only the rest is paid out: goods
      // worth 90 with 30 unpaid give back 60.
      const payable = Math.max(0, minus(-totalMoney, full.main.unpaidMoney));
      const isCredit = random.chance(0.2);
      // Amounts turn negative, as money goes out. Gifts return as gifts only where they are kept
      // apart, otherwise to his own money. On credit, the part that would be handed out in cash
      // goes there too.
      const back = splitRefund(payable, full.waysBack, decimals).flatMap(({ typeId, money }) => {
        if (typeId === GIFT && keepsGiftsApart) return way(GIFT, -money);
        const isOwn = isCredit || typeId === OWN || typeId === GIFT;
        return isOwn ? way(OWN, -money) : cash(-money, sale.shopId);
      });
      const form = {
        main: { totalMoney },
        details,
        payways: back,
        returnUsedCoupons: isWhole,
        deleteGrantCoupons: isWhole,
        deleteBilledCash: true,
      };
      customer.live({ does: 'takeBack', of, shopId: sale.shopId, form });
    },
    bringBack() {
      const sku = random.pick(shop.skus);
      const price = returnPrice(sku);
      if (!price) return;
      const paidOut = owes() ? 0 : random.pick([price, 0]);
      const form = {
        main: { totalMoney: -price },
        details: [goods(sku, -1, price)],
        payways: cash(-paidOut, HERE),
      };
      customer.live({ does: 'sell', shopId: HERE, form });
    },
    collect() {
      const owed = -customer.purse().balance;
      if (owed <= 0) return;
      const shopId = does('comes to two shops', 0.6) ? ELSEWHERE : HERE;
      const money = random.pick([owed, toPrice(times(owed, 0.6))]);
      // At most 7 are let off, and no more than stays open: owing 10 and paying 6 allows 4, paying
      // everything allows nothing.
      const favorMoney = does('is let off a part', 0.5) ? Math.min(7, minus(owed, money)) : 0;
      const main = { srcType: BillRecordType.CollectionBill, totalMoney: 0, favorMoney };
      const pay = does('pays late by phone', 0.4) ? phone : cash;
      customer.live({ does: 'collect', shopId, form: { main, payways: pay(money, shopId) } });
    },
    recharge() {
      const [rechargeMoney, giftsMoney] = [random.int(50, 400), random.pick([0, 88, 250])];
      const form = { main: { rechargeMoney, giftsMoney }, payways: cash(rechargeMoney, HERE) };
      customer.live({ does: 'recharge', shopId: HERE, form });
    },
    payByPhone() {
      const of = pick('sell', 'collect');
      if (of === undefined) return;
      customer.live({ does: 'payByPhone', of, shopId: story[of]?.shopId ?? HERE });
    },
    scan() {
      const of = pick('sell', 'collect');
      if (of === undefined) return;
      customer.live({ does: 'scan', of, shopId: story[of]?.shopId ?? HERE });
    },
    pass() {
      const of = pick('sellPass');
      if (of !== undefined) return customer.live({ does: 'usePass', of, shopId: HERE });
      const details = [{ timesCardId: shop.pass, price: 100, num: 1, money: 100 }];
      const form = { main: { totalMoney: 100 }, details, payways: cash(100, HERE) };
      return customer.live({ does: 'sellPass', shopId: HERE, form });
    },
    sellRank() {
      const main = { svipId: shop.rank, price: 100, totalMoney: 100 };
      customer.live({ does: 'sellRank', shopId: HERE, form: { main, payways: cash(100, HERE) } });
    },
    /** The bill had a piece too many, or something else was paid. */
    change() {
      const of = pick('sell');
      const sale = of === undefined ? undefined : story[of];
      if (!sale?.form?.details?.length) return;
      // Corrections build on the newest form of this sale, its last accepted change or else the
      // sale itself; starting from the first form would undo earlier corrections.
      const isLast = (step?: Step) => step === sale || (step?.does === 'change' && step.of === of);
      const {
        main,
        details = [],
        payways: paid = [],
        ...parts
      } = story.findLast(isLast)?.form ?? {};
      const [first, ...others] = details;
      const isLess = does('has goods corrected', 0.7) && first.num > 1;
      const now = isLess ? goods(first, first.num - 1, first.realPrice) : first;
      // Only the difference of the first line moves the total: 3 pieces at 40 cut down to 2 turn
      // 240 into 240 + 80 - 120 = 200.
      const totalMoney = plus(main?.totalMoney, now.money, -first.money);
      const own = paid.filter(({ typeId }) => typeId !== CASH);
      const open = totalMoney > 0 ? Math.max(0, minus(totalMoney, sumOf(own, 'money'))) : 0;
      const part = toPrice(times(open, random.pick([1, 0.5, 0])));
      const form = {
        ...parts,
        main: { ...main, totalMoney },
        details: [now, ...others].map((sold, line) => ({ ...sold, line })),
        payways: [...own, ...cash(part, sale.shopId)],
      };
      customer.live({ ...sale, does: 'change', of, form });
    },
    moveToOther() {
      const of = pick('sell');
      const sale = of === undefined ? undefined : story[of];
      if (!sale) return;
      const { main, details = [], payways: paid = [], ...parts } = sale.form ?? {};
      // Cash and coupons stay with who has paid for them.
      const byCash = givesMore ? [] : paid.filter(({ typeId }) => typeId === CASH);
      const form = {
        ...parts,
        main: { ...main, compId: shop.other },
        details: details.map((sold, line) => ({ ...sold, line })),
        payways: byCash,
      };
      customer.live({ ...sale, does: 'moveToOther', of, form });
    },
    /** Less was paid of his debts than somebody typed. */
    collectLess() {
      const of = pick('collect');
      const collection = of === undefined ? undefined : story[of];
      if (!collection) return;
      const { form, shopId } = collection;
      // Counted from the collection as first typed, so repeated corrections don't add up: of 100,
      // 50 or 80 remain.
      const money = toPrice(times(sumOf(form?.payways ?? [], 'money'), random.pick([0.5, 0.8])));
      const now = { ...form, payways: cash(money, shopId) };
      customer.live({ ...collection, does: 'change', of, form: now });
    },
    cancel() {
      // Scans, phone payments and corrections are left out, because they work on the bill of
      // another step.
      const of = pick('sell', 'takeBack', 'collect', 'recharge', 'sellPass', 'usePass', 'sellRank');
      if (of === undefined) return;
      customer.live({ does: 'cancel', of, shopId: story[of]?.shopId ?? HERE });
    },
  };

  // One of the listed habits is enough; deeds without an entry are open to everybody.
  const needed: Partial<Record<keyof typeof deeds, Habit[]>> = {
    bringBack: ['brings goods back without their bill'],
    recharge: ['spends stored money'],
    pass: ['has a pass'],
    sellRank: ['has paid ranks'],
    payByPhone: ['pays by phone', 'pays late by phone'],
    scan: ['pays late by phone'],
    change: ['has payments corrected', 'has goods corrected'],
    collectLess: ['has payments corrected'],
    moveToOther: ['was taken for somebody else'],
  };
  const names = (Object.keys(deeds) as (keyof typeof deeds)[]).filter(
    (name) => needed[name]?.some((habit) => habits.includes(habit)) ?? true,
  );
  // As names holds sell too, it is drawn twice as often as any other deed. It adds a place whether
  // refused or not, so the loop comes to an end; a deed that returns early only costs a round.
  while (story.length < length) deeds[random.pick(['sell', ...names] as const)]();
  deeds.cancel();
  // What no phone has paid yet, nobody has bought: it would keep his coupons and points.
  const waiting = [...story.keys()].filter((place) => customer.waits(place));
  // The places were gathered beforehand, as live() adds more. A scan shares the id of its sale and
  // may be listed as well; save() can't cancel a scan, so an empty place is added for it.
  for (const of of waiting)
    customer.live({ does: 'cancel', of, shopId: story[of]?.shopId ?? HERE });
  return customer;
}
