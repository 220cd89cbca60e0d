/*
 * Answers what tills and lists ask about customers and suppliers: what one of them has and owes,
 * which orders and favours are open, when he last bought, and whole lists with their sums.
 * Handlers are keyed by method name in the default export, and the three list methods come from
 * one builder that takes the kind of party. Rights decide less whether a request is answered than
 * how much of it: amounts are capped, zeroed or left out, while counts and names may stay. A list
 * works out its ids first, sums over those, and only then reads and fills its rows.
 */
import { plus } from '../../../src/core/numbers/DecimalMath';
import { Features } from '../../../src/core/rights/Features';
import { Generals } from '../../../src/core/rights/Generals';
import { hidesMoney, hidesSums, isInSight, mayRead } from '../../bill/billList';
import { balancesOf } from '../../bill/billMoney';
import type { Bill } from '../../core/billKinds';
import type { HandlerOf, Handlers } from '../../core/forms/handlers';
import type { PartyKind } from '../../core/people/knownTo';
import { may, maySee, need } from '../../core/people/rights';
import type { Session } from '../../core/people/session';
import { amount, sum } from '../../core/records/amounts';
import { row, rows, value } from '../../core/records/db';
import { total } from '../../core/records/ledger';
import { dateText, get, listRecords, roundMoney } from '../../core/records/record';
import { countHeld } from '../../marketing/heldCoupons';
import { COUPON_STATE, runningActs } from '../../marketing/promotions';
import { favoursNow, ownCoupons } from '../../marketing/saleTerms';
import { openDeposits, openDepositsOf, ordersAt, unpaidOrders } from '../../orders/orderDeliveries';
import { balanceOf } from '../customerConditions';
import { discountOf } from '../discountOf';
import { partyIds, partyOptions } from '../parties';
import { paidRankOf } from '../runningRanks';

const { customer, provider } = Features;

/** What a till needs to take the payment of a bill, where nobody may see what the customer has. */
function enoughFor(due: number, balances: ReturnType<typeof balancesOf>) {
  // Keeps an amount between nothing and what is due. With 100 due, a balance of 250 shows as 100,
  // one of 30 as 30 and a debt of 40 as 0, so the till learns only whether it is enough.
  const upTo = (money: unknown) => Math.max(0, Math.min(due, amount(money)));
  const { balance, storedBalance, giftBalance } = balances;
  return {
    ...balances,
    balance: upTo(balance),
    storedBalance: upTo(storedBalance),
    giftBalance: upTo(giftBalance),
  };
}

/**
 * Kind 1 is answered from the supplier's ledger total and purchase orders, any other kind from the
 * customer's balances. The two answers have different fields, so a caller must know which kind it
 * asked for.
 */
const balanceAndScore: HandlerOf<'vx-acct-get-balanceAndScore', 'due'> = (
  { traderKind, traderId, finIoId, due },
  session,
) => {
  const editedBill = Number(finIoId) || 0;
  const id = Number(traderId);
  if (Number(traderKind) === 1) {
    const balance = total('balance', get('sc_org_supp', id, session).id);
    const orderRestMoney = openDeposits(id);
    const seesMoney = maySee(Generals.providerBalance, session);
    const orders = mayRead('purchaseOrder', session) ? ordersAt(id, session) : [];
    // Orders out of the person's sight are dropped. The others stay listed without the right to
    // the balance, but with their money set to 0, since it would tell part of what is hidden.
    const openOrders = orders
      .filter((one) => isInSight(get('purchaseOrder', one.id, session) as Bill, session))
      .map((one) => (seesMoney ? one : { ...one, money: 0 }));
    if (seesMoney) return { balance, realBalance: balance, orderRestMoney, openOrders };
    if (!due) return { openOrders };
    // What he has got already isn't paid again, also by who isn't told how much that is.
    const paid = Math.max(0, Math.min(amount(due), sum([balance, -orderRestMoney])));
    // With a balance of 500, deposits of 200 and 400 due, this gives 300; with 100 due it gives
    // 100, and a negative rest gives 0. The deposits are taken off already, so orderRestMoney
    // isn't sent along here.
    return { balance: paid, realBalance: paid, openOrders };
  }
  const known = get('sc_user_cust', id, session);
  const all = balancesOf(id, session, editedBill);
  const deposits = mayRead('order', session) ? openDepositsOf(id, editedBill) : [];
  // Summed before the orders out of sight are filtered away below, so this can be more than the
  // listed deposits add up to.
  const orderRestMoney = sum(deposits.map(({ money }) => money));
  // Deposits are part of the balance, so the cap is raised by them: with 100 due, deposits of 50
  // and a balance of 400, the till gets 150 and still finds 100 once the deposits are taken off.
  // Without a sum due the cap is 0 and the three amounts show as 0.
  const balances = maySee(Generals.customerBalance, session)
    ? all
    : enoughFor(due ? plus(amount(due), orderRestMoney) : 0, all);
  const isNamed = (order: { id: number }) =>
    isInSight(get('order', order.id, session) as Bill, session);
  // realBalance repeats the balance after the cap; taking it from the uncapped balances would give
  // away what was just hidden.
  return {
    ...balances,
    realBalance: balances.balance,
    orderRestMoney,
    deposits: deposits.filter(isNamed),
    unpaidOrders: mayRead('order', session) ? unpaidOrders(id, session).filter(isNamed) : [],
    vipId: known.vipId ?? 0,
    vipFlag: Number(known.vipFlag) ? 1 : 0,
    cardNo: known.cardNo ?? '',
    omcFlag: known.omcFlag ?? 0,
    memberCode: known.memberCode ?? '',
    discount: discountOf(known, session),
    svip: paidRankOf(id, session),
    haveAct: runningActs(dateText(), session).length > 0,
    haveCoup: ownCoupons(id, session, editedBill).length > 0,
    favours: favoursNow(id, session),
  };
};

/**
 * The sums of the customers or suppliers of a list: credit, debts and points. Whoever is stopped owes what he owed, so that
 * no debt gets out of sight with him.
 */
function sumsOf(ids: number[], stopped: number[], kind: PartyKind, session: Session) {
  // Splits by sign for each party before adding up: one with 100 and one with -30 give a credit of
  // 100 and a debt of -30, not 70. The ids travel as one JSON parameter, and an empty list yields
  // NULL sums, which the callers turn into 0.
  const balances = (some: number[]) =>
    row<{ credit: number | null; debt: number | null }>(
      `SELECT sum(max(num, 0)) credit, sum(min(num, 0)) debt FROM (
         SELECT ${balanceOf(kind, session)} num FROM rec WHERE id IN (SELECT value FROM json_each(?)))`,
      JSON.stringify(some),
    );
  const own = balances(ids);
  // Only the debts of stopped parties count; their credit is left out, and so are their points
  // below.
  const stoppedArrears = roundMoney(Math.abs(balances(stopped)?.debt ?? 0));
  const score = value(
    "SELECT sum(num) FROM total WHERE what = 'score' AND a IN (SELECT value FROM json_each(?))",
    JSON.stringify(ids),
  );
  const balance = kind === 'sc_user_cust' ? Generals.customerBalance : Generals.providerBalance;
  // Arrears are positive and include the stopped ones: debts of -30 here and -20 there give
  // arrears of 50 and stoppedArrears of 20. At 0 the latter field is absent, as spreading 0 adds
  // nothing.
  const money = {
    balance: roundMoney(own?.credit ?? 0),
    arrears: roundMoney(Math.abs(own?.debt ?? 0) + stoppedArrears),
    ...(stoppedArrears && { stoppedArrears }),
  };
  return {
    ...(maySee(balance, session) && money),
    score: score ?? 0,
    count: ids.length,
  };
}

/** Suppliers with what the unit bought from each, as far as the person may know it. */
function withPurchases<Row extends { id?: number }>(suppliers: Row[], session: Session) {
  // One grouped query serves the whole list instead of one for each supplier. SQLite refuses a
  // statement whose INDEXED BY names an index it can't use, so rec_heads and these conditions must
  // change together. Rounding to 6 places removes the tails of floating-point sums.
  const bought = new Map(
    rows<{ id: number; billCount: number; totalNum: number; totalSum: number }>(
      `SELECT json_extract(data, '$.compId') id, count(*) billCount,
         round(sum(json_extract(data, '$.totalNum')), 6) totalNum,
         round(sum(json_extract(data, '$.totalMoney')), 6) totalSum
       FROM rec INDEXED BY rec_heads WHERE kind = 'purchase' AND unitId = ? AND flag = 1
       AND json_extract(data, '$.proDate') IS NOT NULL GROUP BY json_extract(data, '$.compId')`,
      session.unitId,
    ).map(({ id, ...sums }) => [id, sums]),
  );
  const isVeiled = hidesMoney('purchase', session) || hidesSums('purchase', session);
  return suppliers.map((supplier) => {
    // A supplier without purchases isn't in the map; spreading undefined adds nothing, so his
    // zeros stay.
    const sums = { billCount: 0, totalNum: 0, totalSum: 0, ...bought.get(Number(supplier.id)) };
    const { totalSum, ...counts } = sums;
    return { ...supplier, ...counts, ...(!isVeiled && { totalSum }) };
  });
}

/** Customers with what of their balance waits for ordered goods. */
function withDeposits<Row extends { id?: number }>(customers: Row[], session: Session) {
  // Without both rights the rows go back as they came, with no orderRestMoney at all rather than a
  // 0 that would read as no deposits.
  if (!mayRead('order', session) || !maySee(Generals.customerBalance, session)) return customers;
  return customers.map((one) => ({ ...one, orderRestMoney: openDeposits(Number(one.id)) }));
}

const parties =
  (kind: PartyKind): HandlerOf<'vx-mdm-user-cust-list', 'fillData'> =>
  (form, session) => {
    const isCustomer = kind === 'sc_user_cust';
    // Whoever sells sees the customer of his bill, but not all of them.
    if (!(Number(form.id) > 0)) need(isCustomer ? customer.query : provider.query, session);
    // The sum over suppliers needs no right of its own here, as sumsOf hides the money itself. For
    // customers a missing balanceSum right leaves only the count.
    const maySum = !isCustomer || may(customer.balanceSum, session);
    const ids = partyIds(kind, form, session);
    // Only a list of active parties, flag 1, adds the debts of stopped ones; the same form with
    // flag 0 finds them. It is a function so that the ids aren't looked up when no sums may be
    // shown.
    const stopped = () =>
      Number(form.flag) === 1 ? partyIds(kind, { ...form, flag: 0 }, session) : [];
    const sums = maySum ? sumsOf(ids, stopped(), kind, session) : { count: ids.length };
    // A searchList of 0 asks for the sums alone, which spares reading the rows.
    if (String(form.searchList) === '0') return { rows: [], sum: sums };
    const list = listRecords(kind, form, session, partyOptions(kind));
    if (isCustomer) return { ...list, rows: withDeposits(list.rows, session), sum: sums };
    const isFilled = Number(form.fillData) === 1;
    return { ...list, rows: isFilled ? withPurchases(list.rows, session) : list.rows, sum: sums };
  };

const lastDays: HandlerOf<'vx-mdm-fetchLastSaleDays'> = ({ compId }, session) => {
  const last = value<string>(
    `SELECT max(proDate) FROM line INDEXED BY line_by_party
     WHERE kind = 'sale' AND flag = 1 AND num > 0 AND compId = ? AND unitId = ?`,
    Number(compId) || 0,
    session.unitId,
  );
  // Without a sale the answer has no days, since 0 would mean that he bought today.
  if (!last) return {};
  // 86,400,000 milliseconds are one day, so a last sale three days ago gives 3; rounding keeps the
  // result whole.
  return { days: Math.round((Date.parse(dateText()) - Date.parse(last)) / 86_400_000) };
};

export default {
  'vx-acct-get-balanceAndScore': balanceAndScore,
  'vx-mdm-fetchLastSaleDays': lastDays,

  'vx-mdm-user-cust-list': parties('sc_user_cust'),
  'vx-mdm-custValidCouponNum': ({ id, compId }, session) => ({
    val: countHeld(Number(id ?? compId), session)[COUPON_STATE.usable],
  }),

  'vx-mdm-fetchSupplierList': parties('sc_org_supp'),
  'vx-mdm-fetchSupplierListV2': parties('sc_org_supp'),
} satisfies Handlers;
