/*
 * Works out what one customer bought: totals and averages, a trend by month, and what he prefers.
 * Each query narrows the sales by OWN with the values of boundTo, so the figures keep to the same
 * shop, days and sellers. buyerOf settles the shop before anything is read, and the Buyer it
 * returns is handed through unchanged. customerPortrait joins the three parts, of which
 * customerStat can also be had alone.
 */
import { Features } from '../../src/core/rights/Features';
import { Generals } from '../../src/core/rights/Generals';
import { DictType } from '../../src/db/DictType';
import { extraOf, IS_PURCHASE } from '../bill/sold';
import type { Bill } from '../core/billKinds';
import type { Fields } from '../core/forms/form';
import { countsGifts } from '../core/params';
import { notBeforeAllowed, seesOwnSalesOnly } from '../core/people/limits';
import { may, maySee } from '../core/people/rights';
import type { Session } from '../core/people/session';
import { caption } from '../core/records/captions';
import { row, rows, value } from '../core/records/db';
import { perBill } from '../core/records/ranking';
import { dateText, get, type Rec, records, roundMoney } from '../core/records/record';
import { allStyles } from '../goods/styleFilter';

const MONTHS_SHOWN = 12;

/** Whose purchases, and in which shop; 0 stands for all of them. */
export interface Buyer {
  /**
   * Here 0 finds nothing, since OWN asks for an id above 0; only the shop can be left open.
   */
  compId: number;
  shopId: number;
  session: Session;
}

/** Whoever may not see other shops' customers gets the figures of his own, whatever he asks for. */
export function buyerOf({ compId, shopId }: Fields<'compId' | 'shopId'>, session: Session): Buyer {
  const maySeeAll = may(Features.customer.multiShopCheck, session);
  // Whatever isn't a number above 0 becomes 0, which asks for all shops.
  const asked = Math.max(Number(shopId) || 0, 0);
  return { compId: Number(compId), shopId: maySeeAll ? asked : session.shopId, session };
}

/** His sales, of the days and sellers that the person may see. */
const OWN = `compId = ? AND compId > 0 AND unitId = ? AND (? = 0 OR shopId = ?)
  AND proDate >= ? AND (? OR instr(',' || ownerIds || ',', ?))`;
/**
 * One value for each question mark of OWN, in its order; the shop is named twice, for "all" and
 * for the comparison. Another condition there needs its value at the same place here.
 */
const boundTo = ({ compId, shopId, session }: Buyer) => {
  // With 1 the sellers aren't looked at. With 0 his id must be among them, and the commas keep 10
  // from being found in 101.
  const seesAll = seesOwnSalesOnly(session) ? 0 : 1;
  const from = notBeforeAllowed('', session);
  return [compId, session.unitId, shopId, shopId, from, seesAll, `,${session.userId},`] as const;
};

/**
 * A whole below 0, as when more came back than was bought, counts as 0.
 */
const ratio = (part: number, whole: number) => perBill(roundMoney(part), Math.max(0, whole));

/**
 * Numbers the months throughout, so that they can be subtracted across years: 2024-03 is 2024 * 12
 * + 2 = 24290, and monthText turns that into 2024-03 again.
 */
const monthOf = (day: string) => Number(day.slice(0, 4)) * 12 + Number(day.slice(5, 7)) - 1;
const monthText = (month: number) =>
  `${Math.floor(month / 12)}-${String((month % 12) + 1).padStart(2, '0')}`;

/** The day of the last purchase; a return is none. */
export const lastPurchase = (buyer: Buyer) =>
  value<string>(
    `SELECT max(proDate) FROM sold WHERE ${OWN} AND num + backNum > 0`,
    ...boundTo(buyer),
  );

/**
 * Reads each bill by itself, so it takes longer the more he bought. The sum relies on sold having
 * one row for each bill.
 */
function otherCosts(buyer: Buyer) {
  const bills = rows<{ bill: number }>(`SELECT bill FROM sold WHERE ${OWN}`, ...boundTo(buyer));
  const { session } = buyer;
  return roundMoney(
    bills.reduce((sum, { bill }) => sum + extraOf(get('sale', bill, session) as Bill, session), 0),
  );
}

/**
 * The names become the columns of the query and the keys of its result. kept leaves out rows below
 * 0: with 3 and -1, num is 2 but kept is 3.
 */
const SUMS = {
  money: 'sum(money)',
  cost: 'sum(cost)',
  num: 'sum(num)',
  backNum: 'sum(backNum)',
  giftNum: 'sum(giftNum)',
  favorMoney: 'sum(favorMoney)',
  actMoney: 'sum(actMoney)',
  couponsMoney: 'sum(coupMoney)',
  scoreMoney: 'sum(scoreMoney)',
  purchases: `sum(${IS_PURCHASE})`,
  kept: 'sum(max(num, 0))',
};

/** What somebody bought, as his pages show it. */
export function customerStat(buyer: Buyer) {
  const { session } = buyer;
  // Without any sale the sums are null; they count as 0.
  const columns = Object.entries(SUMS).map(([name, sql]) => `ifnull(${sql}, 0) ${name}`);
  const sums = row<Record<keyof typeof SUMS, number>>(
    `SELECT ${columns.join()} FROM sold WHERE ${OWN}`,
    ...boundTo(buyer),
  ) as Record<keyof typeof SUMS, number>;
  const first = value<string>(
    `SELECT min(proDate) FROM sold WHERE ${OWN} AND num + backNum > 0`,
    ...boundTo(buyer),
  );
  // Both ends count: from March to May it is 3 months. Without a purchase it is 0.
  const months = first ? monthOf(dateText()) - monthOf(first) + 1 : 0;
  const { money, cost, num, backNum, giftNum, purchases, kept } = sums;
  // num is already less what came back, so adding that gives the pieces bought: 3 bought and 2
  // returned are 1 + 2.
  const buySum = num + backNum;
  // The shop's setting decides whether gifts count: 10 pieces kept, 2 of them gifts, in 4
  // purchases are 10 / 4 or 8 / 4.
  const buySumAvg = ratio(countsGifts(session) ? kept : kept - giftNum, purchases);
  const discounts = ['favorMoney', 'actMoney', 'couponsMoney', 'scoreMoney'] as const;
  // Whoever may not see the profit gets no such field at all, rather than a 0.
  return {
    custStat: {
      buySum,
      backNum,
      backRate: buySum > 0 ? backNum / buySum : 0,
      buySumAvg,
      totalMoney: roundMoney(money),
      ...Object.fromEntries(discounts.map((name) => [name, roundMoney(sums[name])])),
      otherCost: otherCosts(buyer),
      ...(maySee(Generals.custProfit, session) && { profit: roundMoney(money - cost) }),
      purchases,
      frequency: ratio(purchases, months),
      lastDate: lastPurchase(buyer) ?? '',
    },
    salesIndex: {
      avgMonthlyBuyCount: ratio(purchases, months),
      avgMonthlyBuyMoney: ratio(money, months),
      avgMonthlyBuyNum: ratio(num, months),
      avgUnitPrice: ratio(money, num),
      avgTransValue: ratio(money, purchases),
      buySumAvg,
    },
  };
}

/** The last months, those without a purchase too. */
function salesTrend(buyer: Buyer) {
  const found = rows<{ month: string; buyMoney: number; buyNum: number }>(
    `SELECT substr(proDate, 1, 7) month, sum(money) buyMoney, sum(num) buyNum
     FROM sold WHERE ${OWN} GROUP BY month ORDER BY month`,
    ...boundTo(buyer),
  );
  // Without any sale there is no trend, rather than a row of empty months.
  if (!found.length) return [];
  const last = monthOf(dateText());
  // Starts with his first month, but at most twelve back: in May 2024 no earlier than June 2023.
  // This needs the rows sorted by month.
  const first = Math.max(monthOf(found[0].month), last - MONTHS_SHOWN + 1);
  const byMonth = new Map(found.map((one) => [one.month, one]));
  return Array.from({ length: last - first + 1 }, (_, index) => {
    const month = monthText(first + index);
    // A month without sales isn't among the rows and shows 0.
    const { buyMoney = 0, buyNum = 0 } = byMonth.get(month) ?? {};
    return { date: `${month}-01`, buyMoney: roundMoney(buyMoney), buyNum };
  });
}

/**
 * What came back entirely, or more often than it was bought, is no preference and drops out.
 */
const mostFirst = (counts: Map<string, number>) =>
  [...counts]
    .filter(([, count]) => count > 0)
    .map(([name, count]) => ({ name, count }))
    .sort((a, b) => b.count - a.count);

/** Of which colours, sizes, classes, styles and materials he kept most pieces. */
function preferences(buyer: Buyer) {
  const { session } = buyer;
  // Returned pieces are lines below 0, so the sums hold what he kept.
  const found = rows<{ tenantSpuId: number; colorId: number; sizeId: number; num: number }>(
    `SELECT tenantSpuId, colorId, sizeId, sum(num) num FROM line
     WHERE kind = 'sale' AND flag = 1 AND bill IN (SELECT bill FROM sold WHERE ${OWN})
     GROUP BY tenantSpuId, colorId, sizeId`,
    ...boundTo(buyer),
  );
  const styles = allStyles(session);
  // Counts by name, not by id: two sizes called the same add up to one entry.
  const countBy = (nameOf: (line: (typeof found)[number]) => string) => {
    const counts = new Map<string, number>();
    for (const line of found) {
      const name = nameOf(line);
      counts.set(name, (counts.get(name) ?? 0) + line.num);
    }
    return mostFirst(counts);
  };
  const ofStyle = (field: 'classId' | 'styleId') => (line: { tenantSpuId: number }) =>
    caption(field, styles.get(line.tenantSpuId)?.[field], session);
  const colors = records('sc_dict', { typeId: DictType.color }, session);
  // Found by name, as the counts have lost the ids; a colour without an entry here shows an empty
  // rgb.
  const rgbOf = new Map(colors.map(({ codeName, rgb }) => [codeName, rgb]));
  return {
    colorPreference: countBy(({ colorId }) => caption('colorId', colorId, session)).map((one) => ({
      ...one,
      rgb: rgbOf.get(one.name) ?? '',
    })),
    sizePreference: countBy(({ sizeId }) => caption('sizeId', sizeId, session)),
    classPreference: countBy(ofStyle('classId')),
    stylePreference: countBy(ofStyle('styleId')),
    materialPreference: countBy(({ tenantSpuId }) =>
      caption('inmaterial', materialOf(styles.get(tenantSpuId)), session),
    ),
  };
}

/**
 * Takes the first material of a style; an unknown style, or one without a material, gives
 * undefined.
 */
const materialOf = (style?: Rec<'dres_style'>) =>
  style?.spuProps?.find(
    ({ propTypeId }: Fields<'propTypeId'>) => propTypeId === DictType.inmaterial,
  )?.propId;

export const customerPortrait = (buyer: Buyer) => ({
  ...customerStat(buyer),
  salesTrend: salesTrend(buyer),
  preferences: preferences(buyer),
});
