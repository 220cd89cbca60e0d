import { BillCustomPayModelType } from '../../src/bill/BillCustomPayModelType';
import { PayTypes, UN_PAY_ONLINE_TYPEID } from '../../src/bill/PayTypes';
import { giftShare } from '../../src/bill/refund/giftShare';
import { withoutChange } from '../../src/bill/refund/withoutChange';
import { PayMode } from '../../src/bill/StoredPayRules';
import type { SaleFormPayWay } from '../../src/bill/saleForm';
import { linesOf } from '../bill/billLines';
import { billBalance, isPrincipal, isStored } from '../bill/billMoney';
import { isOnline } from '../bill/onlineMoney';
import type { Bill } from '../core/billKinds';
import { priceScale, toPrice } from '../core/params';
import { refuse, type Session } from '../core/people/session';
import { amount, CENT, sum } from '../core/records/amounts';
import { rows, value } from '../core/records/db';
import { find, records, settingOf } from '../core/records/record';
import { costOfGoods, goodsLeft } from './goodsLeft';
import { originsOf } from './lastBought';
import { settledMoney } from './settledDebts';

const { balancePay, storedGiftPay } = BillCustomPayModelType;

const moneyOf = (ways: readonly SaleFormPayWay[]) => sum(ways.map(({ money }) => amount(money)));

const isPaid = ({ payFlag }: SaleFormPayWay) => Number(payFlag) === 1;

const isGift = ({ typeId }: SaleFormPayWay) => Number(typeId) === storedGiftPay;

/** The bills in force that took goods of a sale back. */
export const refundsOf = (saleId: number): Bill[] =>
  rows<{ data: string }>(
    `SELECT data FROM rec WHERE kind = 'sale' AND flag = 1
     AND json_extract(data, '$.relBillId') = ?`,
    saleId,
  ).map(({ data }) => JSON.parse(data));

/** Online money that hasn't been given back yet. */
export function onlineMoneyLeft({ id, form }: Bill) {
  const paid = form.payways.filter((way) => isOnline(way) && isPaid(way));
  const back = refundsOf(id).flatMap((refund) => refund.form.payways.filter(isOnline));
  return moneyOf([...paid, ...back]);
}

/** What was paid on any way, and hasn't been given back on any. */
export const paidMoneyLeft = (sale: Bill) =>
  moneyOf([sale, ...refundsOf(sale.id)].flatMap(({ form }) => form.payways.filter(isPaid)));

/**
 * What was never paid of a sale, less the goods that came back: the customer's debt, or an online
 * payment that didn't arrive. What was settled later is neither owed nor left any more.
 */
export function unpaidMoney(sale: Bill) {
  const open = [sale, ...refundsOf(sale.id)].filter(({ verifiedBy }) => !verifiedBy);
  return Math.max(0, -sum([...open.map(billBalance), settledMoney(sale.id)]));
}

/** Follows money and debts from bill to bill. Many ways can lead to one of them: it is looked at once. */
class MoneyTrail {
  private readonly known = new Map<string, number>();

  constructor(private readonly session: Session) {}

  /** A way that leads back to where it began finds nothing there yet. */
  private once(name: string, count: () => number) {
    const known = this.known.get(name);
    if (known !== undefined) return known;
    this.known.set(name, 0);
    const num = count();
    this.known.set(name, num);
    return num;
  }

  /** Most customers never get any: nobody goes through all their bills for it. */
  private hasPaid(compId: number) {
    const spent = "SELECT count(*) FROM flow WHERE what = 'gift' AND a = ? AND num < 0";
    return this.once(`spent by ${compId}`, () => value(spent, compId) ?? 0) > 0;
  }

  private sale(id: unknown) {
    return find('sale', id, this.session) as Bill | undefined;
  }

  /** The gift money that came into a bill, also through a later one that settled its debt. */
  private into(bill: Bill): number {
    if (!bill.compId || !this.hasPaid(bill.compId)) return 0;
    const name = `into ${bill.id}`;
    return this.once(name, () => {
      const own = sum([bill.giftPaid, this.inExchange(bill)]);
      // Its goods may have come back on the very bill that settles its debt.
      this.known.set(name, own);
      const settling = bill.verifiedBy && this.sale(bill.verifiedBy);
      return settling ? sum([own, this.forDebt(bill, settling)]) : own;
    });
  }

  /** Goods that gift money had paid for, and that came back on a bill of their own, pay for others on it. */
  inExchange({ id, compId }: Bill) {
    return this.once(String(id), () => {
      const worth = new Map<number, number>();
      for (const { sale, money } of compId ? originsOf(id) : []) {
        worth.set(sale, sum([worth.get(sale) ?? 0, money]));
      }
      const parts = Array.from(worth, ([from, money]) => {
        const sale = this.sale(from);
        const taken = sale && this.takenFrom(sale).get(id);
        if (!taken) return 0;
        // Goods that came back for less brought less of it along.
        const isWhole = money >= taken.money - CENT;
        return isWhole ? taken.gift : toPrice((taken.gift * money) / taken.money, this.session);
      });
      return sum(parts);
    });
  }

  /**
   * What bills that don't name a sale have taken of its goods, and of the gift money in these: each its
   * share of what was left, and the last one the rest.
   */
  takenFrom(sale: Bill) {
    const lines = linesOf(sale.id);
    const refunds = new Map(refundsOf(sale.id).map((refund) => [refund.id, refund]));
    const taken = new Map<number, { money: number; gift: number }>();
    let [gift, goods] = [this.forGoods(sale), costOfGoods(sale, lines)];
    for (const [by, money] of goodsLeft(sale, lines, this.session).took) {
      const share = money >= goods - CENT ? gift : toPrice((gift * money) / goods, this.session);
      const refund = refunds.get(by);
      if (!refund) taken.set(by, { money, gift: share });
      gift = Math.max(0, sum([gift, refund ? refund.giftPaid : -share]));
      goods = sum([goods, -money]);
    }
    return taken;
  }

  /** What is owed for goods that came back on the bill in exchange is owed for those that went out with it. */
  private owedInExchange({ id, compId }: Bill) {
    return this.once(`owed with ${id}`, () => {
      const origins = new Set((compId ? originsOf(id) : []).map(({ sale }) => sale));
      const parts = Array.from(origins, (from) => {
        const sale = this.sale(from);
        return sale ? this.owedBy(id, sale) : 0;
      });
      return sum(parts);
    });
  }

  /** What was paid of a sale left it first. What went with the latest of its goods wasn't. */
  private owedBy(billId: number, sale: Bill) {
    let { moved } = this.left(sale);
    for (const [by, { money, gift }] of [...this.takenFrom(sale)].reverse()) {
      const part = Math.min(moved, sum([money, -gift]));
      if (by === billId) return part;
      moved = sum([moved, -part]);
    }
    return 0;
  }

  /** What paid for the goods of a sale, less what went back, and the debt that moved with them. */
  left(sale: Bill): MoneyLeft & { moved: number } {
    const refunds = refundsOf(sale.id);
    const back = (of: (refund: Bill) => number) => sum(refunds.map(of));
    const worth = sum([costOfGoods(sale, linesOf(sale.id)), back(({ due }) => due)]);
    const gift = Math.max(0, sum([this.forGoods(sale), back(({ giftPaid }) => giftPaid)]));
    const own = unpaidMoney(sale);
    const paid = Math.max(0, sum([worth, -gift, -own]));
    const brought = Math.min(paid, this.owedInExchange(sale));
    // What came back elsewhere took its share of each kind of money along.
    const elsewhere = [...this.takenFrom(sale).values()];
    const ofGift = sum(elsewhere.map((taken) => taken.gift));
    const others = sum([paid, -brought, ofGift, ...elsewhere.map(({ money }) => -money)]);
    const owed = sum([own, brought]);
    const moved = Math.min(owed, Math.max(0, -others));
    return {
      gift: Math.max(0, sum([gift, -ofGift])),
      others: Math.max(0, others),
      unpaid: sum([owed, -moved]),
      paid,
      moved,
    };
  }

  /** Gift money pays the goods of its own bill first. */
  forGoods(bill: Bill) {
    return Math.min(this.into(bill), costOfGoods(bill, linesOf(bill.id)));
  }

  /** What is left pays the debts that the bill settles, one after the other. */
  private forDebt(debt: Bill, settling: Bill) {
    let rest = sum([this.into(settling), -this.forGoods(settling)]);
    for (const id of String(settling.form.fin?.verifyBillIds ?? '').split(',')) {
      const bill = Number(id) === debt.id ? debt : this.sale(id);
      const part = Math.min(rest, Math.max(0, bill ? -billBalance(bill) : 0));
      if (bill?.id === debt.id) return part;
      rest = sum([rest, -part]);
    }
    return 0;
  }
}

/** Gift money that paid for goods which the bill took back in exchange. */
export const giftInExchange = (bill: Bill, session: Session) =>
  new MoneyTrail(session).inExchange(bill);

interface MoneyLeft {
  /** What gift money paid, and what came in any other way. */
  gift: number;
  others: number;
  unpaid: number;
  /** The same as `others`, with what came back on bills that don't name the sale, or came with exchanged goods. */
  paid: number;
}

/** What paid for the goods of a sale, less what went back. */
export const moneyLeft = (sale: Bill, session: Session): MoneyLeft =>
  new MoneyTrail(session).left(sale);

const placeOf = ({ accountId, typeId }: SaleFormPayWay) => String(accountId || typeId);

/**
 * The ways on which a debt was paid later. Online money only goes back where it came in, and what another
 * shop got stays there.
 */
const laterWays = ({ id, shopId }: Bill, session: Session) =>
  rows<{ bill: number }>("SELECT bill FROM debtMark WHERE what = 'repaid' AND sale = ?", id)
    .flatMap(({ bill }) => (find('sale', bill, session) as Bill | undefined) ?? [])
    .filter((later) => later.shopId === shopId)
    .flatMap(({ form }) => form.payways)
    .filter((way) => isPaid(way) && !isStored(way) && !isOnline(way) && amount(way.money) > 0);

/** The shop's usual account, for money that came on no way which can bring it back. */
function usualWay({ shopId }: Bill, session: Session): SaleFormPayWay | undefined {
  const [account] = records('account', { shopId, defaultFlag: 1, flag: 1 }, session);
  const typeId = PayTypes[Number(account?.chanId)];
  if (!typeId || typeId === UN_PAY_ONLINE_TYPEID) return undefined;
  return { typeId, accountId: account.id, money: 0, payFlag: 1, tallyType: 1 };
}

/** The ways on which a sale was paid, also in advance, with what each can still bring back. */
export function waysBack(sale: Bill, session: Session): SaleFormPayWay[] {
  const { gift, others } = moneyLeft(sale, session);
  const order = sale.depositUsed && (find('order', sale.relBillId, session) as Bill | undefined);
  const paid = [sale, ...(order ? [order] : [])]
    .flatMap(({ form }) => form.payways)
    .filter((way) => isPaid(way) && !isStored(way) && amount(way.money) > 0);
  const stored = { payFlag: 1, tallyType: 1 };
  const own = [
    ...paid,
    ...laterWays(sale, session),
    { ...stored, typeId: balancePay as number, money: sale.storedPaid },
  ];
  const back = refundsOf(sale.id).flatMap(({ form }) => form.payways);
  const places = new Map<string, SaleFormPayWay>();
  for (const way of [...own, ...back]) {
    const known = places.get(placeOf(way));
    if (known) places.set(placeOf(way), { ...known, money: moneyOf([known, way]) });
    else if (amount(way.money) > 0) places.set(placeOf(way), { ...way, money: amount(way.money) });
  }
  const open = [...places.values()].filter(({ money }) => money > 0);
  const ways = withoutChange(open, Math.max(0, sum([moneyOf(open), -others])));
  let rest = others;
  for (const way of ways) {
    way.money = Math.min(way.money, rest);
    rest = sum([rest, -way.money]);
  }
  // A later bill may have paid a part, or another account has given back what this one got.
  const usual = ways.find((way) => !isOnline(way)) ?? (rest > 0 && usualWay(sale, session));
  if (usual && !ways.includes(usual)) ways.push(usual);
  if (usual) usual.money = sum([usual.money, rest]);
  return [...ways, { ...stored, typeId: storedGiftPay as number, money: gift }].filter(
    ({ money }) => money > 0,
  );
}

/** Where both kinds of stored money are one purse, each gets back what it gave. */
export function splitPurse(payways: SaleFormPayWay[], left: MoneyLeft, session: Session) {
  const isOnePurse =
    Number(settingOf('rechargePayMode', session).payMode ?? 0) !== PayMode.SeparatePay;
  if (!isOnePurse || !left.gift) return payways;
  const share = giftShare(-moneyOf(payways), left, priceScale(session));
  let open = Math.max(0, sum([share, moneyOf(payways.filter(isGift))]));
  return payways.flatMap((way) => {
    if (!isPrincipal(way)) return way;
    const money = Math.min(0, sum([amount(way.money), open]));
    const gift = { ...way, typeId: storedGiftPay, money: sum([amount(way.money), -money]) };
    open = sum([open, gift.money]);
    return [{ ...way, money }, gift].filter((part) => part.money);
  });
}

/** Gift money goes back as gift money, and all other ways together bring back what they paid. */
export function checkWaysBack(worth: number, payways: SaleFormPayWay[], left: MoneyLeft) {
  const gift = -moneyOf(payways.filter(isGift));
  const paidOut = sum([-moneyOf(payways), -gift]);
  const credited = sum([worth, -gift, -left.unpaid]);
  if (Math.max(paidOut, credited) <= left.others + CENT) return;
  refuse(
    left.gift
      ? `最多可退${left.others}元，其余由赠送金支付，只能退回赠送金`
      : '退款金额超过可退金额',
  );
}
