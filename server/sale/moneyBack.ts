import { BillCustomPayModelType } from '../../src/bill/BillCustomPayModelType';
import { PayTypes, UN_PAY_ONLINE_TYPEID } from '../../src/bill/PayTypes';
import { isOnline } from '../../src/bill/payment/onlineWays';
import { giftShare } from '../../src/bill/refund/giftShare';
import { withoutChange } from '../../src/bill/refund/withoutChange';
import type { SaleFormPayWay } from '../../src/bill/saleForm';
import { isOnePurse, isPrincipal, isStored } from '../bill/billMoney';
import type { Bill } from '../core/billKinds';
import { shopMoney } from '../core/params';
import { refuse, type Session } from '../core/people/session';
import { amount, CENT, moneyOf, sum } from '../core/records/amounts';
import { rows } from '../core/records/db';
import { find, get, records } from '../core/records/record';
import { salesBehind } from '../standing/settle';
import type { Standing } from '../standing/standing';

const { balancePay, storedGiftPay } = BillCustomPayModelType;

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

interface MoneyLeft {
  /** What gift money paid, and what came in any other way. */
  gift: number;
  others: number;
  unpaid: number;
}

/** What paid for the goods of a sale that the customer still has. */
export const moneyLeft = ({ worth, owed, gift }: Standing): MoneyLeft => ({
  gift,
  others: Math.max(0, sum([worth, -owed, -gift])),
  unpaid: owed,
});

const placeOf = ({ accountId, typeId }: SaleFormPayWay) => String(accountId || typeId);

/** The customer's own money that paid a bill, as a way to pay. */
const ownMoney = ({ storedPaid }: Bill): SaleFormPayWay => ({
  typeId: balancePay,
  money: storedPaid,
  payFlag: 1,
  tallyType: 1,
});

/** What stays on some ways of so much money: change has gone out of the drawer, and what paid for something else. */
function waysFor(money: number, moved: readonly SaleFormPayWay[]) {
  const paid = moved.filter((way) => amount(way.money) > 0);
  const ways = withoutChange(paid, Math.max(0, sum([moneyOf(paid), -money])));
  let rest = money;
  for (const way of ways) {
    way.money = Math.min(way.money, rest);
    rest = sum([rest, -way.money]);
  }
  return { ways, rest };
}

/** Money that came in by hand or online, and what an exchange gave back of it. */
const moneyWays = ({ form }: Bill) =>
  form.payways.filter((way) => isPaid(way) && !isStored(way) && amount(way.money));

/**
 * The ways on which a debt was paid later. Online money only goes back where it came in, and what another
 * shop got stays there.
 */
const laterWays = ({ shopId }: Bill, { paidBy }: Standing, session: Session) =>
  [...paidBy].flatMap(([bill, money]) => {
    const later = (find('sale', bill, session) ?? find('recharge', bill, session)) as
      | Bill
      | undefined;
    if (!later) return [];
    const { ways } = waysFor(money, [...moneyWays(later), ownMoney(later)]);
    return ways.filter((way) => isStored(way) || (later.shopId === shopId && !isOnline(way)));
  });

/** The ways on which others were paid that had come back for goods of a sale: with the same limits. */
const formerWays = ({ id, shopId }: Bill, session: Session) =>
  Array.from(salesBehind(id), (sale) => get('sale', sale, session) as Bill).flatMap((former) =>
    [...moneyWays(former), ownMoney(former)].filter(
      (way) => isStored(way) || (former.shopId === shopId && !isOnline(way)),
    ),
  );

/** The shop's usual account, for money that came on no way which can bring it back. */
function usualWay({ shopId }: Bill, session: Session): SaleFormPayWay | undefined {
  const [account] = records('account', { shopId, defaultFlag: 1, flag: 1 }, session);
  const typeId = PayTypes[Number(account?.chanId)];
  if (!typeId || typeId === UN_PAY_ONLINE_TYPEID) return undefined;
  return { typeId, accountId: account.id, money: 0, payFlag: 1, tallyType: 1 };
}

/** The ways on which a sale was paid, also in advance, with what each can still bring back. */
export function waysBack(sale: Bill, standing: Standing, session: Session): SaleFormPayWay[] {
  const { gift, others } = moneyLeft(standing);
  const order = sale.depositUsed && (find('order', sale.relBillId, session) as Bill | undefined);
  const own = [
    ...[sale, ...(order ? [order] : [])].flatMap(moneyWays),
    ...laterWays(sale, standing, session),
    ...formerWays(sale, session),
    ownMoney(sale),
  ];
  const back = refundsOf(sale.id).flatMap(({ form }) => form.payways);
  const places = new Map<string, SaleFormPayWay>();
  for (const way of [...own, ...back]) {
    const known = places.get(placeOf(way)) ?? { ...way, money: 0 };
    places.set(placeOf(way), { ...known, money: moneyOf([known, way]) });
  }
  const { ways, rest } = waysFor(others, [...places.values()]);
  // A later bill may have paid a part, or another account has given back what this one got.
  const usual = ways.find((way) => !isOnline(way)) ?? (rest > 0 && usualWay(sale, session));
  if (usual && !ways.includes(usual)) ways.push(usual);
  if (usual) usual.money = sum([usual.money, rest]);
  return [...ways, { ...ownMoney(sale), typeId: storedGiftPay, money: gift }].filter(
    ({ money }) => money > 0,
  );
}

/** Where both kinds of stored money are one purse, each gets back what it gave. */
export function splitPurse(payways: SaleFormPayWay[], left: MoneyLeft, session: Session) {
  if (!isOnePurse(session) || !left.gift) return payways;
  const { decimals, coins } = shopMoney(session);
  const share = giftShare(-moneyOf(payways), left, decimals, coins);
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
