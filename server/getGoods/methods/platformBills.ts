/*
 * Shows the bills of one supplier and what was bought by day and by month. All three handlers
 * start from `boughtFrom`, which gets the session, and differ in how they cut and group its bills.
 * The list goes through `ofOne` and so needs a `shopid`; the two statistics take in all suppliers.
 */
import { Features } from '../../../src/core/rights/Features';
import type { HandlerOf, Handlers } from '../../core/forms/handlers';
import { allow } from '../../core/people/rights';
import type { Handler } from '../../core/people/session';
import { groupedBy } from '../../core/records/groupedBy';
import { roundMoney } from '../../core/records/record';
import { ownSuppliers } from '../../purchase/receipts';
import { boughtFrom, shownPart, sumsOf } from '../boughtGoods';
import { listOf, ofOne, seen } from '../platformAnswers';

const listBills: HandlerOf<'vx-mp-shareBillList'> = (form, session) => {
  const { shopid, epid, sn } = form;
  const all = boughtFrom({ shopid, epid, sn }, session);
  const suppliers = ownSuppliers(session);
  // The seller is taken off each bill and only chosen fields are put in the row.
  const shown = shownPart(all, form).map(({ seller, ...bill }) => {
    const { id, billNo, proDate, type, rem, totalNum, goodsMoney } = bill;
    // Holds a name despite its own: the one the buyer gave this supplier, or else the seller's.
    const suppId = suppliers.get(seller.uniCode)?.name ?? seller.name;
    return {
      billId: id,
      billNo,
      prodate: proDate,
      type,
      rem,
      totalNum,
      totalMoney: goodsMoney,
      shopName: seller.shopName,
      epid: seller.unitId,
      sn: seller.uniCode,
      vxCaption: { suppId, shopId: seller.shopName },
    };
  });
  return listOf(all, shown, sumsOf(all), session);
};

const DAYS_SHOWN = 7;

const dayStat: Handler = (_form, session) => {
  const days = new Map<string, number>();
  for (const { proDate, totalNum } of boughtFrom({}, session)) {
    // Counts on bills of one day lying together, newest first. With seven days in the map a
    // further bill of the seventh is still added; the first of an eighth ends the loop.
    if (!days.has(proDate) && days.size === DAYS_SHOWN) break;
    days.set(proDate, roundMoney((days.get(proDate) ?? 0) + totalNum));
  }
  const newestFirst = Array.from(days, ([proDate, totalNum]) => ({ proDate, totalNum }));
  // Turned round, so that the oldest of the days comes first.
  return { rows: newestFirst.reverse() };
};

const monthStat: Handler = ({ year }, session) => {
  // A year of 2024 becomes `2024-` and matches `2024-05-17`, which is then grouped under
  // `2024-05`. A missing year becomes `NaN-` and matches nothing.
  const months = groupedBy(
    boughtFrom({}, session).filter(({ proDate }) => proDate.startsWith(`${Number(year)}-`)),
    ({ proDate }) => proDate.slice(0, 7),
  );
  return {
    rows: Array.from(months, ([month, bills]) => {
      // Renames `totalNum` to `totalCount`; the other sums keep their names, by which `seen` finds
      // the money among them.
      const { totalNum: totalCount, ...sums } = sumsOf(bills);
      return seen({ month, totalCount, ...sums }, session);
    }),
  };
};

const { query } = Features.purchase;

export default {
  'vx-mp-shareBillList': allow(query, ofOne('shopid', listBills)),
  'vx-mp-buyDayStat': allow(query, dayStat),
  'vx-mp-buyMonthStat': allow(query, monthStat),
} satisfies Handlers;
