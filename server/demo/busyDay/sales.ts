/*
 * Plays the sales side of a demonstration day: it sets up an offer and a coupon, then returns
 * deeds that each carry out one random action against the shop's server. Forms are built from
 * server answers, priced by the server's calculation, given payments and sent through attempt.
 * Saved bills are kept by kind, so that later deeds can edit, cancel, deliver or take back what
 * earlier ones made. The deeds share one running total, sold, which must follow each successful
 * change. All choices come from the shop's random, so one more or one less draw changes the whole
 * story after it.
 */
import { BillRecordType } from '../../../src/bill/BillRecordType';
import { roundAmount } from '../../../src/bill/editor/roundAmount';
import { splitRefund } from '../../../src/bill/refund/splitRefund';
import type { SaleForm } from '../../../src/bill/saleForm';
import { divide, minus, plus, round, times } from '../../../src/core/numbers/DecimalMath';
import type { ShownLine } from '../../bill/saleBill';
import type { Line } from '../../core/billKinds';
import { dateText } from '../../core/records/record';
import { testCoupon } from '../../testCoupon';
import { payByScan } from '../payByScan';
import { demoSecurityCode as securityCode } from '../seedUnit';
import { type BusyShop, DAY_MS, SCALE, sumOf, type Typed, type Worker } from './busyShop';

const STORED = 16;
const GIFT = 33554432;
const SCAN = 16384;
const VOUCHER = 50;
const SAVE = 'vx-rofa-saveBill';

const purse = (typeId: number, money: number) =>
  money ? [{ typeId, money, payFlag: 1, tallyType: 1 }] : [];

/** What is offered from this day on, for a week. */
function makeOffers({ owner }: BusyShop) {
  // Both ends count, so today plus 6 days makes seven days of validity, from midnight of the first
  // to the last second of the last.
  const [today, lastDay] = [0, 6].map((days) => dateText(new Date(Date.now() + days * DAY_MS)));
  const activity = owner.ask('vx-act-saveFull', {
    actName: '满500减60',
    ruleType: 2,
    spuRange: 1,
    shopIds: '-1',
    startDate: `${today} 00:00:00`,
    endDate: `${lastDay} 23:59:59`,
    execVal: { execType: 22, execOther: [{ num: '500', value: '60' }] },
  }).val as number;
  const coupon = owner.ask('vx-rofa-saveCoup', testCoupon(30)).val as number;
  return { activity, coupon };
}

/** A sale whose payment is still to be agreed on. */
interface Begun extends Omit<Typed, 'payways'>, Pick<SaleForm, 'specials' | 'billGroupon'> {
  /**
   * 0 for a finished sale; putAside overrides it with 1 for the first of its two saves.
   */
  isPend: number;
  actIds: number[];
  couponKeys?: SaleForm['couponKeys'];
}

/** Sales with all that a till can put on one bill, and what becomes of them. */
export function salesOf(shop: BusyShop) {
  const { random, roundMode, owner, clerk, bosses, customers, service } = shop;
  const { attempt, head, way, paid, piece, pickOf } = shop;
  // Runs once for each call of salesOf, so all later sales refer to the same activity and coupon.
  const { activity, coupon } = makeOffers(shop);
  const tills = [...bosses, clerk];
  /** What the cashiers think that they sold today. */
  const sold = { money: 0, num: 0 };

  // Books a bill with sign 1 and takes it out again with -1. Bills dated on another day are left
  // out, since sold is about today only.
  function remember({ main, details, fin, vouchersBack = 0 }: Typed, sign: 1 | -1) {
    if (main.proDate !== dateText()) return;
    // Old debts settled on this bill are no sale of today. They were added to the total as a
    // negative verifyMoney, which takes them off again here: with goods of 200 and a debt of 50,
    // totalMoney is 250, verifyMoney is -50, and 200 is counted.
    const money = plus(main.totalMoney, fin.verifyMoney || 0, -vouchersBack);
    sold.money = plus(sold.money, sign * money);
    sold.num += sign * sumOf(details, 'num');
  }

  function linesFor(at: Worker) {
    // The clerk may not change prices.
    const isFree = at !== clerk;
    const details = Array.from({ length: random.int(1, 4) }, () =>
      piece(random.int(1, 3), isFree ? random.int(60, 100) / 100 : 1),
    );
    // A price factor of 0 adds an item free of charge, marked by typeId 2. The line after it adds
    // a single returned piece at half price, so a sale can hold negative amounts too.
    if (isFree && random.chance(0.2)) details.push({ ...piece(1, 0), typeId: 2 });
    if (isFree && random.chance(0.2)) details.push(piece(-1, 0.5));
    if (random.chance(0.15)) {
      const { id: tenantSpuId, colorIds, sizeIds, stdprice1: price } = service;
      // Number turns the id lists into single ids, which works only while the service has one
      // colour and one size; a list with a comma would become NaN.
      const sku = { tenantSpuId, colorId: Number(colorIds), sizeId: Number(sizeIds) };
      details.push({ ...sku, num: 1, price, realPrice: price, money: price });
    }
    return details;
  }

  // Asked anew each time, because earlier deeds change the balances and points.
  const purseOf = (traderId: number) =>
    owner.ask('vx-acct-get-balanceAndScore', { traderKind: 2, traderId });

  // Chooses the payways for what is due. With compId 0 there is no customer to owe anything, so
  // each choice covers the full sum; a known customer may also use stored money or gift money and
  // leave a part unpaid.
  function payFor(at: Worker, due: number, compId: number) {
    if (due <= 0) return paid(at, due);
    if (!compId) {
      // payFlag 0 marks a payment that is still to come; sell looks for it and then lets the
      // customer pay by scan.
      const byScan = { ...way(at, due, '扫码收款'), typeId: SCAN, payFlag: 0, tallyType: 2 };
      // Rounds up to full hundreds, so that change must be given: 230 due is paid with 300.
      const withChange = way(at, Math.ceil(due / 100) * 100);
      return random.pick([[byScan], [withChange], paid(at, due)]);
    }
    const { storedBalance, giftBalance, balance } = purseOf(compId);
    // Limited by the stored money, the whole balance and the sum due, and never below 0. With 100
    // stored, a balance of 60 and 200 due, 60 can be used.
    const own = Math.max(0, Math.min(storedBalance, balance, due));
    const stored = random.chance(0.4) ? own : 0;
    // Gift money covers only what stored money leaves: of 200 due with 60 stored, at most 140.
    const gift = random.chance(0.4) ? Math.max(0, Math.min(giftBalance, minus(due, stored))) : 0;
    const rest = plus(due, -stored, -gift);
    // Three times in four the whole rest is paid, otherwise half of it, and the other half stays
    // owed.
    const now = random.pick([rest, rest, rest, round(rest / 2, SCALE)]);
    // Sometimes the payment comes in two parts, 90 as 30 and 60. The second part is a difference
    // and not rounded by itself, so the two always add up to now.
    const first = random.chance(0.3) ? round(now / 3, SCALE) : 0;
    return [
      ...paid(at, first),
      ...paid(at, minus(now, first)),
      ...purse(STORED, stored),
      ...purse(GIFT, gift),
    ];
  }

  /** Takes off and adds what the customer and the cashier agree on; gives what is due then. */
  function agree(form: Begun, due: number) {
    const { compId } = form.main;
    // Who returns goods may owe points.
    const score = compId ? Math.max(0, purseOf(compId).score) : 0;
    // A hundred points are worth 1, and at most 9 is taken off: 750 points give 7 and use up 700,
    // while 1500 give 9 and use up 900.
    const scoreMoney = random.chance(0.3) ? Math.min(9, Math.floor(score / 100)) : 0;
    const [favorMoney, otherCost] = [random.pick([0, 0, 3.5, 9]), random.pick([0, 0, 12])];
    // Written into the main object that saleForm still holds, so the caller sees these fields
    // without getting them back.
    Object.assign(form.main, { favorMoney, otherCost, usedScore: scoreMoney * 100 });
    if (scoreMoney) {
      const points = { matId: 0, matCode: '66666', num: -1 };
      form.specials = [{ ...points, price: scoreMoney, money: -scoreMoney }];
    }
    const [voucher] = owner.ask('vx-qtr-groupon-findCoupons', { code: '880050' }).rows;
    if (voucher && random.chance(0.15)) {
      const coupons = [{ coupon: voucher, useCount: 1 }];
      // The voucher is not part of the sum returned below. It counts as a means of payment, so
      // saleForm leaves it in totalMoney and takes it off only before payFor.
      form.billGroupon = { deductionMoney: VOUCHER, coupons };
    }
    return plus(due, otherCost, -favorMoney, -scoreMoney);
  }

  // Builds a complete form for a new sale, or for an edit when more brings the id and version of
  // the saved bill. The order matters: lines, debts and coupon must be settled before the server
  // calculates, and the sum due must be known before payments are chosen.
  function saleForm(at: Worker, more: { id?: number; ver?: number } = {}) {
    const compId = random.chance(0.7) ? random.pick(customers) : 0;
    const details = linesFor(at);
    const [ownerId, ownerIds] = random.pick([
      [103, ''],
      [103, '103,106'],
      [102, '102,103,101'],
    ]);
    const main = head(at, { compId, ownerId, ownerIds, ...more });
    const open: { id: number; balance: number }[] = compId
      ? at.ask('vx-rofa-salesbill-openBills', { compId, verifyBillId: more.id }).rows
      : [];
    // A negative balance is money that the customer owes; only such bills are settled here.
    const settled = open.filter(({ balance }) => balance < 0 && random.chance(0.4));
    // Some come only to pay.
    if (settled.length && random.chance(0.4)) details.length = 0;
    // The activity begins today, so a bill with another date goes without it and sends -1 instead.
    const isOffered = random.chance(0.5) && main.proDate === dateText();
    const actIds = isOffered ? [activity] : [-1];
    const form: Begun = { isPend: 0, main, details, fin: {}, actIds };
    const [best] = compId ? at.ask('vx-rofa-salesbill-usableCoups', form).optiCoup : [];
    if (best && random.chance(0.6)) {
      form.couponKeys = [{ coupId: best.coupId, mineId: best.mineId }];
    }
    // Asked after the coupon is chosen, so that its reduction is in the answer.
    const { actMoney, coupMoney } = at.ask('vx-rofa-salesbill-calculate', form);
    const verifyMoney = sumOf(settled, 'balance');
    const goods = roundAmount(sumOf(details, 'money'), roundMode, SCALE);
    // verifyMoney is negative and therefore raises the sum. Goods of 600 with 60 off by activity,
    // 30 by coupon and a debt of 50 come to 560.
    const before = plus(goods, -actMoney, -coupMoney, -verifyMoney);
    // Above 100 the favours cannot use up the bill: at most 9 let off, 9 in points and a voucher
    // of 50 make 68.
    const due = before > 2 * VOUCHER ? agree(form, before) : before;
    Object.assign(main, { totalMoney: due, totalNum: sumOf(details, 'num') });
    return {
      ...form,
      giveCoupons: 1,
      giveBilledCash: 1,
      fin: { verifyBillIds: settled.map(({ id }) => id).join(), verifyMoney },
      payways: payFor(at, minus(due, form.billGroupon ? VOUCHER : 0), compId),
    };
  }

  // Saves a bill and, if the server takes it, books it in sold. A refusal is still handed to keep,
  // but changes no total.
  function sell(at: Worker, form: Typed, kind = 'sale') {
    const reply = attempt(at, SAVE, form);
    shop.keep(kind, at, form, reply);
    if (!reply) return;
    // A voucher that the customer has again has brought nothing.
    if (kind === 'refund') {
      // Known only after saving, so it is read back from the server and put on the form, where
      // remember finds it both now and if the bill is cancelled later.
      form.vouchersBack = at.ask('vx-rofa-getBillFull', { id: reply.val }).main.vouchersBack;
    }
    remember(form, 1);
    const isScanned = form.payways.some(({ payFlag }) => payFlag === 0);
    if (isScanned && random.chance(0.8)) payByScan(at.ask, reply.val);
  }

  const deeds = {
    // Inside these methods the bare name sell means the function above, not this deed.
    sell() {
      const at = random.pick(tills);
      sell(at, saleForm(at));
    },
    putAside() {
      const at = random.pick(tills);
      const form = saleForm(at);
      const aside = attempt(at, SAVE, { ...form, isPend: 1 });
      // The same form is saved again as a finished sale that names the pending one. Only this
      // second save goes through sell and is counted.
      if (aside && random.chance(0.8)) sell(at, { ...form, pendId: aside.val });
    },
    edit() {
      const bill = pickOf('sale');
      if (!bill) return;
      const at = shop.whoMayChange(bill);
      // The version is read just before the edit, so that it belongs to the state being replaced.
      const { ver } = at.ask('vx-rofa-getBillFull', { id: bill.id }).main;
      const form = saleForm(at, { id: bill.id, ver });
      if (!attempt(at, SAVE, form)) return;
      // The old form must be taken out of sold before it is replaced. Keeping the new one lets a
      // later edit or cancellation subtract the right sums.
      remember(bill.form, -1);
      remember(form, 1);
      bill.form = form;
    },
    cancel() {
      const kind = random.pick(['sale', 'refund', 'delivery']);
      const bill = pickOf(kind);
      if (!bill) return;
      const ticks = { returnUsedCoupons: true, deleteGrantCoupons: true, deleteBilledCash: true };
      const form = { id: bill.id, securityCode, ...ticks };
      if (!attempt(shop.whoMayChange(bill), 'vx-rofa-cancellationBill', form)) return;
      remember(bill.form, -1);
      // Without this, a later deed could pick the cancelled bill and it could be subtracted twice.
      shop.of(kind).splice(shop.of(kind).indexOf(bill), 1);
    },
    takeBack() {
      const bill = pickOf(random.pick(['sale', 'sale', 'delivery']));
      if (!bill) return;
      const at = shop.whoMayChange(bill);
      const full = at.ask('vx-rofa-getBillFull', { id: bill.id });
      if (!full.canRefund) return;
      const isWhole = random.chance(0.4);
      const details = (full.details as ShownLine[]).flatMap((line) => {
        // Pieces already returned don't count: of 3 sold with 1 returned, 2 are left. Lines with
        // nothing left, such as returns within the sale, give 0 and are dropped.
        const left = line.num - (line.returnNum ?? 0);
        const num = isWhole || left < 1 ? Math.max(left, 0) : random.int(0, left);
        if (!num) return [];
        const { tenantSpuId, colorId, sizeId, price, typeId } = line;
        // The price per piece comes from the money still returnable, so reductions are spread over
        // the pieces: 150 for 2 left is 75 each, and one piece back gives -75. left cannot be 0
        // here, as num would have been 0 too.
        const realPrice = divide(line.moneyForReturn, left);
        const money = -round(times(realPrice, num), SCALE);
        const sku = { tenantSpuId, colorId, sizeId, typeId };
        return { ...sku, relBillDetId: line.id, num: -num, price, realPrice, money };
      });
      if (!details.length) return;
      const totalMoney = sumOf(details, 'money');
      // What is unpaid on the bill is set off first. Goods of 200 with 50 unpaid give 150 back;
      // with 250 unpaid, nothing.
      const back = Math.max(0, minus(-totalMoney, full.main.unpaidMoney));
      const ways = splitRefund(back, full.waysBack as { typeId: number; money: number }[], SCALE);
      const { compId, shopId } = full.main;
      const origin = { srcType: BillRecordType.SaleReturnBill, relBillId: bill.id, totalMoney };
      const form = {
        isPend: 0,
        main: head(at, { compId, shopId, ...origin }),
        details,
        fin: {},
        payways: ways.map((one) => ({ ...one, money: -one.money })),
        securityCode,
        returnUsedCoupons: true,
        deleteBilledCash: true,
      };
      sell(at, form, 'refund');
    },
    collect() {
      const at = random.pick(bosses);
      const change = random.pick([0, 2]);
      const collection = { srcType: BillRecordType.CollectionBill, totalMoney: 0 };
      const main = head(at, { ...collection, compId: random.pick(customers) });
      // Debts are negative balances: at -200, a payment of 100 with 2 let off leaves -98, so the 2
      // may be granted.
      const money = random.int(10, 200);
      // Only an owner lets more off than is owed.
      const isOwed = purseOf(main.compId).balance + money + change <= 0;
      attempt(at, SAVE, {
        isPend: 0,
        main: { ...main, favorMoney: at === owner || isOwed ? change : 0 },
        details: [],
        payways: paid(at, money),
        fin: {},
      });
    },
    order() {
      const at = random.pick(tills);
      const details = [piece(random.int(2, 5), at === clerk ? 1 : 0.9), piece(2)];
      const totalMoney = roundAmount(sumOf(details, 'money'), roundMode, SCALE);
      const main = head(at, { compId: random.pick(customers), totalMoney });
      const payways = paid(at, random.pick([0, 50, 100.5]));
      const form = { isPend: 0, main, details, payways, fin: {} };
      // Orders are kept for deliver and endOrder but do not enter sold; only their deliveries do.
      shop.keep('order', at, form, attempt(at, 'vx-rofa-saveSaleOrder', form));
    },
    deliver() {
      const order = pickOf('order');
      if (!order) return;
      const at = shop.whoMayChange(order);
      // Uses post to look at the code itself, so an order that can't be loaded simply ends this
      // deed.
      const { code, data } = at.post('vx-rofa-loadUnDeliveryData', { id: order.id });
      if (code !== 0) return;
      const details = (data.details as (Line & { unDeliveryNum: number })[]).flatMap((line) => {
        // Any part of what is outstanding may go out, even nothing, so one order can lead to
        // several deliveries.
        const num = random.int(0, line.unDeliveryNum);
        const { tenantSpuId, colorId, sizeId, price, realPrice, relBillDetId } = line;
        const money = round(times(num, realPrice), SCALE);
        const sku = { tenantSpuId, colorId, sizeId };
        return num ? { ...sku, relBillDetId, num, price, realPrice, money } : [];
      });
      if (!details.length) return;
      const totalMoney = roundAmount(sumOf(details, 'money'), roundMode, SCALE);
      const origin = { srcType: BillRecordType.OrderBill, relBillId: order.id, totalMoney };
      const main = head(at, { ...origin, compId: data.main.compId });
      const now = random.pick([0, totalMoney, round(totalMoney / 2, SCALE)]);
      sell(at, { isPend: 0, main, details, payways: paid(at, now), fin: {} }, 'delivery');
    },
    endOrder() {
      const order = pickOf('order');
      const method = random.pick(['vx-rofa-orderDone', 'vx-rofa-orderCancellation']);
      if (order) attempt(shop.whoMayChange(order), method, { id: order.id });
    },
    giveCoupons() {
      const custIds = customers.join();
      attempt(owner, 'vx-rofa-grantCoups', { coupId: coupon, num: 1, custIds });
    },
    // These points are what agree can later turn into money off.
    givePoints() {
      const traderId = random.pick(customers);
      attempt(owner, 'vx-mdm-saveScoreChange', { traderId, score: random.pick([500, 30]) });
    },
  };
  return { deeds, sold, coupon };
}
