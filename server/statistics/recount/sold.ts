import type { SaleFormSpecial } from '../../../src/bill/saleForm';
import { minus, plus, round, times } from '../../../src/core/numbers/DecimalMath';
import type { Bill, Line } from '../../core/billKinds';
import type { Sku } from '../../stock/openGoods';
import type { PaperBill, Papers } from './papers';
import { shared, sumOf } from './sums';

const COLLECTION = 8;
const RETURN = 9;
const GIFT_LINE = 2;
/** Lines with which the application names a fee and what is wiped off. */
const [FEE, WIPED_OFF] = ['00008', '00000'];
const CENTS = 2;

/** What a later bill took off the price of a sale. */
interface LetOff {
  sale: number;
  by: number;
  money: number;
}

/**
 * What was let off when customers paid their debts. Of which sales it was is settled then, and depends on what
 * they owed at that moment: it stands nowhere else than in the books.
 */
const letOffs = (papers: Papers): LetOff[] =>
  papers
    .inForce('sale')
    .flatMap((bill) =>
      papers.booked(bill, 'letOff').map(({ a, num }) => ({ sale: a, by: bill.id, money: num })),
    );

/** What a line of a sale counts for. */
export interface Part extends Sku {
  money: number;
  cost: number;
  num: number;
  /** Less than its list price. */
  discount: number;
}

/** What a sale counts for. */
export interface Sold {
  bill: Bill;
  parts: Part[];
  money: number;
  num: number;
  cost: number;
  discount: number;
  gifts: number;
  /** Money of goods that came back. */
  back: number;
  /** What was taken off the whole bill; with goods that come back goes their share of it. */
  favor: number;
  points: number;
  activities: number;
  coupons: number;
  /** What was paid otherwise than with money that came for it. */
  stored: number;
  giftMoney: number;
  vouchers: number;
}

/** An amount that a bill has in its head, or as a line of its own beside the goods. */
function named(bill: Bill, field: 'otherCost' | 'favorMoney', code: string, papers: Papers) {
  const codeOf = ({ matCode, matId }: SaleFormSpecial) =>
    matCode ?? papers.every('specialGoods').find(({ id }) => id === matId)?.code;
  const specials: SaleFormSpecial[] = bill.form.specials ?? [];
  const lines = specials.filter((one) => codeOf(one) === code);
  return bill[field] || sumOf(lines, ({ money }) => Math.abs(money));
}

/** Gives each line its share of what the bill came to beyond its goods, by price. */
function partsOf(bill: Bill, lines: Line[], money: number, fee: number): Part[] {
  const prices = lines.map((line) => minus(line.money, line.offMoney ?? 0));
  const goods = plus(0, ...prices);
  const direction = goods < 0 ? -1 : 1;
  // Goods that were taken back in exchange have no part in it, and those that cost nothing only among themselves.
  const weights = prices.map((price) => Math.max(0, price * direction));
  const shares = weights.some(Boolean) ? weights : lines.map(({ num }) => Math.abs(num));
  const changes = shared(minus(money, goods), shares);
  const fees = shared(plus(fee, bill.timesCardDeductionMoney ?? 0), shares);
  if (!lines.length) {
    const discount = minus(fee, money);
    return [{ tenantSpuId: 0, colorId: 0, sizeId: 0, money, cost: 0, num: 0, discount }];
  }
  return lines.map(({ tenantSpuId, colorId, sizeId, num, cost, price }, place) => {
    const own = plus(prices[place], changes[place]);
    const discount = plus(times(price, num), -own, fees[place]);
    return { tenantSpuId, colorId, sizeId, num, cost: times(cost, num), money: own, discount };
  });
}

/** Of what was taken off a sale, the part that goes with goods that come back on a bill. */
function offWith(back: Bill, sale: Bill, papers: Papers) {
  const lines = papers.linesOf(sale).filter(({ num, money }) => num > 0 && money > 0);
  const offOf = ({ offMoney }: Line) => offMoney ?? 0;
  const worthOf = (line: Line) => Math.max(0, minus(line.money, offOf(line)));
  const weights = {
    scoreMoney: worthOf,
    actMoney: (line: Line) => minus(offOf(line), line.couponOff ?? 0),
    coupMoney: (line: Line) => line.couponOff ?? offOf(line),
  };
  const returned = (before: number, weightOf: (line: Line) => number) =>
    lines.reduce((all, line) => {
      const came = papers.followersOf(line).filter(({ bill }) => bill < before);
      return all - (weightOf(line) * sumOf(came, ({ num }) => num)) / line.num;
    }, 0) / sumOf(lines, weightOf);
  return (money: number, { since = 0, field = 'scoreMoney' as keyof typeof weights } = {}) => {
    const weightOf = sumOf(lines, weights[field]) ? weights[field] : worthOf;
    const gone = since ? returned(since + 1, weightOf) : 0;
    // First without the rest that binary numbers leave.
    const until = (before: number) =>
      round(round((money * (returned(before, weightOf) - gone)) / (1 - gone || 1), 6), CENTS);
    return minus(until(back.id), until(back.id + 1));
  };
}

/** The sales whose goods came back on a bill, whether it names them or not. */
const salesBehind = (bill: PaperBill, papers: Papers) =>
  papers
    .every('sale')
    .filter((sale) =>
      papers
        .linesOf(sale)
        .some((line) => papers.followersOf(line).some((came) => came.bill === bill.id)),
    );

type OwnMoney = Pick<Sold, 'stored' | 'giftMoney'>;

const paidIn = (sale: PaperBill): OwnMoney => ({
  // An order's deposit is no money that he had paid in.
  stored: minus(sale.storedPaid, sale.creditPaid ?? 0),
  giftMoney: sale.giftPaid,
});

/** What of a customer's own money had paid the goods that come back on a bill. */
function ownMoneyBack(bill: PaperBill, papers: Papers): OwnMoney {
  const parts = salesBehind(bill, papers).map((sale) => {
    const part = offWith(bill, sale, papers);
    const { stored, giftMoney } = ownMoneyHeld(sale, papers);
    return { stored: stored && part(stored), giftMoney: giftMoney && part(giftMoney) };
  });
  const all = (name: keyof OwnMoney) => sumOf(parts, (part) => part[name]);
  return { stored: all('stored'), giftMoney: all('giftMoney') };
}

/** Goods that others came back for were paid with what had paid these. */
function ownMoneyHeld(sale: PaperBill, papers: Papers): OwnMoney {
  if (!papers.linesOf(sale).some(({ num }) => num < 0)) return paidIn(sale);
  const { stored, giftMoney } = countSale(sale, letOffs(papers), papers);
  const back = ownMoneyBack(sale, papers);
  return {
    stored: minus(stored, back.stored),
    giftMoney: minus(giftMoney, back.giftMoney),
  };
}

/**
 * What customers had paid in before, or got as a gift. With goods that come back goes what had paid for them, as far as
 * they are paid out and no others taken for them. Of gift money that is what the bill gives back as such.
 */
function ownMoney(bill: PaperBill, money: number, back: number, papers: Papers): OwnMoney {
  if (money >= 0 || back <= 0) return paidIn(bill);
  const { stored, giftMoney } = ownMoneyBack(bill, papers);
  const isOnPage = bill.srcType === RETURN && Number(bill.relBillId) > 0;
  const gone = isOnPage ? giftMoney : bill.giftPaid;
  const whole = Math.max(0, plus(back, minus(giftMoney, gone)));
  const part = (all: number) => round(round(all * Math.min(1, -money / whole), 6), CENTS);
  return { stored: part(stored), giftMoney: isOnPage ? part(giftMoney) : gone };
}

function countSale(bill: PaperBill, letOff: LetOff[], papers: Papers): Sold {
  const lines = papers.linesOf(bill);
  const letOffAs = (role: 'sale' | 'by') =>
    sumOf(
      letOff.filter((one) => one[role] === bill.id),
      (one) => one.money,
    );
  // What it says that it wiped off is another sale's where it settles the debt of that.
  const laterOff = minus(letOffAs('sale'), letOffAs('by'));
  const vouchersBack = bill.vouchersBack ?? 0;
  // What was due, without earlier debts that were paid along with it. A voucher that the customer has again
  // paid nothing, and what is let off was never earned.
  const atOnce = plus(bill.totalMoney, bill.verified, -vouchersBack);
  const money = minus(atOnce, laterOff);
  const direction = bill.totalMoney < 0 ? -1 : 1;
  const isReturn = bill.srcType === RETURN;
  const fee = isReturn ? 0 : direction * named(bill, 'otherCost', FEE, papers);
  const parts = partsOf(bill, lines, money, fee);
  const origins = salesBehind(bill, papers).map((origin) => ({
    origin,
    back: offWith(bill, origin, papers),
  }));
  const off = (field: 'scoreMoney' | 'actMoney' | 'coupMoney') =>
    plus(
      bill[field] ?? 0,
      ...origins.map(({ origin, back }) => back(origin[field] ?? 0, { field })),
    );
  const favorBack = origins.flatMap(({ origin, back }) => {
    const offDebts = sumOf(
      letOff.filter(({ by }) => by === origin.id),
      (part) => part.money,
    );
    return [
      back(minus(origin.favorMoney ?? 0, offDebts)),
      ...letOff
        .filter(({ sale, by }) => sale === origin.id && by < bill.id)
        .map((one) => back(one.money, { since: one.by })),
    ];
  });
  const wipedOff = direction * named(bill, 'favorMoney', WIPED_OFF, papers);
  const wipedBack = plus(0, ...favorBack);
  const backMoney = -sumOf(
    parts.filter(({ num }) => num < 0),
    (part) => part.money,
  );
  return {
    bill,
    parts,
    money,
    num: sumOf(lines, ({ num }) => num),
    cost: sumOf(parts, ({ cost }) => cost),
    discount: sumOf(parts, ({ discount }) => discount),
    gifts: sumOf(
      lines.filter(({ typeId }) => typeId === GIFT_LINE),
      ({ num }) => num,
    ),
    back: backMoney,
    // Full prices of goods that come back, less what was wiped off them: it is the same money.
    favor: plus(wipedOff < 0 ? Math.min(wipedOff, wipedBack) : plus(wipedOff, wipedBack), laterOff),
    points: off('scoreMoney'),
    activities: off('actMoney'),
    coupons: off('coupMoney'),
    ...ownMoney(bill, money, backMoney, papers),
    vouchers: minus(bill.grouponPaid, vouchersBack),
  };
}

/** Who only brings goods back, or changes them for others, buys nothing. */
export const isPurchase = (bill: Bill, papers: Papers) =>
  sumOf(papers.linesOf(bill), ({ num }) => num) > 0;

/** The sales of the day, returns among them. Who only pays an earlier debt buys nothing. */
export function soldOn(papers: Papers): Sold[] {
  const letOff = letOffs(papers);
  return papers
    .inForce('sale')
    .filter(({ proDate, srcType }) => proDate === papers.day && srcType !== COLLECTION)
    .map((bill) => countSale(bill, letOff, papers));
}
