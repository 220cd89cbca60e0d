/*
 * Answers three reports that rank customers: by purchases, by recharges and by points. Each one
 * gathers a row of sums per customer and hands these to rankCustomers with the column to sort by
 * unless the form asks otherwise. Names are looked up only there, for the search and for the rows
 * shown. All three need the same right.
 */
import { BillRecordType } from '../../../src/bill/BillRecordType';
import { Features } from '../../../src/core/rights/Features';
import { searchFor } from '../../../src/core/texts/searchable';
import { IS_PURCHASE } from '../../bill/sold';
import type { Fields } from '../../core/forms/form';
import type { HandlerOf, Handlers } from '../../core/forms/handlers';
import { allow } from '../../core/people/rights';
import type { Session } from '../../core/people/session';
import { caption } from '../../core/records/captions';
import { rows } from '../../core/records/db';
import { total } from '../../core/records/ledger';
import { checkConditions, gather, perBill, ranked, rounded } from '../../core/records/ranking';
import { bound, boundDays, SALES_IN_SCOPE, scopeOf } from '../../core/records/reportScope';
import { say } from '../../core/texts/say';
import type { AskedRows } from '../askedReport';
import type { Figures } from '../diaryFigures';
import { moneyTaken } from '../moneyTaken';
import { NOBODY } from '../profitSums';
import { ownersAsked } from './staffFigures';

/** Ranks customers by sums of theirs; those without a name are one. */
function rankCustomers(
  all: Figures[],
  form: AskedRows & Fields<'searchToken'>,
  session: Session,
  standard: string,
) {
  const isFound = searchFor(form.searchToken);
  const nameOf = (id: number) => (id ? caption('compId', id, session) : say(NOBODY.compId));
  // Searches before ranking, so the count and the sum cover just the customers found. Sales
  // without a customer can be found by the name they are shown under.
  const own = form.searchToken ? all.filter(({ id }) => isFound(nameOf(id))) : all;
  const { rows: shown, total: customerNum } = ranked(own, form, `${standard} desc`);
  // The constant key folds all rows into one, including those not shown. Its id means nothing and
  // is dropped; with no rows the sum is empty.
  const { id: _all, ...sum } = rounded(gather(own, () => 0)[0] ?? {});
  return {
    rows: shown.map((row) => ({
      ...row,
      compId: Number(row.id),
      vxCaption: { compId: nameOf(Number(row.id)) },
    })),
    total: customerNum,
    sum,
  };
}

/** Bills in which one of some people took part. */
const SOLD_BY = `AND EXISTS (SELECT 1 FROM json_each('[' || ownerIds || ']') seller
  WHERE seller.value IN (SELECT value FROM json_each(?)))`;

const byPurchases: HandlerOf<'vx-rofa-fetchStatisticsCustomerAnalyseData', 'ownerIds'> = (
  form,
  session,
) => {
  checkConditions(form, ['searchToken', 'ownerIds']);
  // SOLD_BY turns a bill's ownerIds such as 3,5 into the JSON list [3,5]. A bill with two of the
  // sellers asked for still counts once, with its full money.
  const sellers = ownersAsked(form);
  // A condition is 1 or 0 in SQLite, so its sum counts the purchases, while money and pieces are
  // summed over all bills in scope. The sellers' placeholder comes last and is bound only if
  // SOLD_BY is there.
  const all = rows<{ id: number; salesCount: number; totalMoney: number; totalNum: number }>(
    `SELECT compId id, sum(${IS_PURCHASE}) salesCount, sum(money) totalMoney, sum(num) totalNum
     FROM sold WHERE ${SALES_IN_SCOPE} ${sellers.length ? SOLD_BY : ''} GROUP BY compId`,
    ...bound(scopeOf(form, session)),
    ...(sellers.length ? [JSON.stringify(sellers)] : []),
  ).map((found) => {
    // The id is taken from the row again afterwards, as it isn't a figure to be rounded.
    const sums = rounded(found);
    const avgTransValue = perBill(sums.totalMoney, sums.salesCount);
    return { ...sums, id: Number(found.id), avgTransValue };
  });
  return rankCustomers(all, form, session, 'totalMoney');
};

const byRecharges: HandlerOf<'vx-rofa-fetchCustomerAnalyseDataWithRecharge'> = (form, session) => {
  checkConditions(form, ['searchToken']);
  // Bills without a customer come under 0, which rankCustomers shows as nobody.
  const taken = moneyTaken(form, session).map(({ bill, rechargeMoney, ...sums }) => ({
    compId: Number(bill.compId) || 0,
    sums: { recharge: rechargeMoney, ...sums },
  }));
  // There can be several bills of one customer; this adds them up to one row.
  const all = gather(
    taken.map(({ compId, sums }) => ({ id: compId, ...sums })),
    ({ id }) => id,
  );
  return rankCustomers(
    all.map((sums) => ({ ...rounded(sums), id: Number(sums.id) })),
    form,
    session,
    'recharge',
  );
};

/**
 * Points of one customer within the days asked for; what was spent is split by whether the bill
 * came from the mall.
 */
interface PointsMoved {
  id: number;
  gainedScore: number;
  exchangeScore: number;
  omcExchangeScore: number;
}

/**
 * Customers by the points that they have today. What they got and spent is that of the days: a change by
 * hand counts as a gift, but what expired or was taken away isn't spent.
 */
const byPoints: HandlerOf<'vx-rofa-fetchCustomerAnalyseDataWithScore'> = (form, session) => {
  checkConditions(form, ['searchToken']);
  const scope = scopeOf(form, session);
  const [, startDate, endDate, shops] = boundDays(scope);
  // These are customers who belong to the shops, whereas the moves below are those recorded in the
  // shops, whoever the customer belongs to.
  const balances = rows<{ id: number; balScore: number }>(
    `SELECT rec.id id, total.num balScore FROM rec JOIN total ON total.a = rec.id
     WHERE rec.kind = 'sc_user_cust' AND rec.unitId = ? AND rec.flag = 1
     AND total.what = 'score' AND total.num <> 0
     AND rec.shopId IN (SELECT value FROM json_each(?))`,
    session.unitId,
    shops,
  );
  // A bill's num is what it gave less what it used, so the used points are added back: 30 given
  // and 100 used make -70, and -70 + 100 = 30 gained. Of other records only a rise counts, so a
  // loss of 20 adds nothing. The mall's type is bound first, as its placeholder comes before the
  // dates.
  const moves = rows<PointsMoved>(
    `SELECT a id, sum(CASE WHEN isBill OR num > 0 THEN num + used ELSE 0 END) gainedScore,
       sum(CASE WHEN isMall THEN 0 ELSE used END) exchangeScore,
       sum(CASE WHEN isMall THEN used ELSE 0 END) omcExchangeScore
     FROM (SELECT a, sum(num) num, rec.kind IN ('sale', 'recharge') isBill,
         ifnull(json_extract(data, '$.usedScore'), 0) used,
         ifnull(json_extract(data, '$.srcType'), 0) = ? isMall
       FROM flow INDEXED BY flow_by_day JOIN rec ON rec.id = flow.bill
       WHERE what = 'score' AND proDate BETWEEN ? AND ? AND rec.id <> flow.a
       AND rec.unitId = ? AND rec.shopId IN (SELECT value FROM json_each(?))
       GROUP BY flow.bill, a)
     GROUP BY a`,
    BillRecordType.BrandMallBill,
    startDate,
    endDate,
    session.unitId,
    shops,
  );
  // Whoever has a balance but no moves in these days would otherwise lack these columns.
  const nothing = { gainedScore: 0, exchangeScore: 0, omcExchangeScore: 0 };
  const all = gather<{ id: number; balScore?: number } & Partial<PointsMoved>>(
    [...balances, ...moves],
    ({ id }) => id,
  ).map((sums) => {
    const id = Number(sums.id);
    // Somebody of another shop may have got or spent some here.
    const balScore = sums.balScore ?? total('score', id);
    // Order matters: the zeros come first so that real sums replace them, the id last so that it
    // stays unrounded.
    return { ...nothing, ...rounded({ ...sums, balScore }), id };
  });
  return rankCustomers(all, form, session, 'balScore');
};

const { customer } = Features.diary;

export default {
  'vx-rofa-fetchStatisticsCustomerAnalyseData': allow(customer, byPurchases),
  'vx-rofa-fetchCustomerAnalyseDataWithRecharge': allow(customer, byRecharges),
  'vx-rofa-fetchCustomerAnalyseDataWithScore': allow(customer, byPoints),
} satisfies Handlers;
