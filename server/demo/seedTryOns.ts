/*
 * Fills this month and the last with try-ons and the shares they belong to, then books the credits
 * they used. For each month seedTryOns derives some try-ons from real purchases found by soldIn,
 * dated before the sale, and adds others by customers without regard to what they bought. Both
 * groups are stored the same way, one share each, and their number is summed for the credits at
 * the end. Sales have to be seeded first, or the group of buyers is empty and skipped.
 */
import { addCredits } from '../ai/tryOn';
import type { Session } from '../core/people/session';
import { rows } from '../core/records/db';
import { dateText, insert, records, timeText } from '../core/records/record';

const DAY_MS = 24 * 60 * 60 * 1000;
/**
 * What remains of the credits after the seeded try-ons are taken off.
 */
const CREDITS = 100;
const DAYS_TO_BUY = 2;
const BUYERS = 6;

interface Sold {
  custId: number;
  tenantSpuId: number;
  at: string;
}

/** Purchases of the shop's customers in a month, of goods that have a picture. */
const soldIn = (month: string, { shopId }: Session) =>
  rows<Sold & Record<string, string | number>>(
    `SELECT sold.compId custId, line.tenantSpuId, json_extract(bill.data, '$.createdDate') at
     FROM sold JOIN soldLine line ON line.bill = sold.bill JOIN rec bill ON bill.id = sold.bill
     JOIN rec style ON style.id = line.tenantSpuId
     WHERE sold.shopId = ? AND sold.compId > 0 AND substr(sold.proDate, 1, 7) = ? AND line.num > 0
     AND json_extract(style.data, '$.docId') <> '' AND style.flag = 1
     GROUP BY sold.compId ORDER BY sold.bill DESC LIMIT ${BUYERS}`,
    shopId,
    month,
  );

const before = (date: string, days: number) => timeText(new Date(Date.parse(date) - days * DAY_MS));

/** This month and the last one customers tried goods on; some came and bought them. */
export function seedTryOns(session: Session) {
  const today = dateText();
  // Noon on the first of this month less 24 hours falls on the last day of the month before:
  // 2026-03-01 gives 2026-02-28. Starting from noon keeps a clock change from shifting the date.
  const lastMonth = dateText(new Date(Date.parse(`${today.slice(0, 7)}-01T12:00:00`) - DAY_MS));
  const goods = records('dres_style', { flag: 1, servFlag: 0 }, session)
    .filter(({ docId }) => docId)
    .slice(0, BUYERS);
  const customers = records('sc_user_cust', { flag: 1 }, session).slice(0, BUYERS / 2);
  let tries = 0;
  for (const day of [lastMonth, today]) {
    const month = day.slice(0, 7);
    // Two days before a purchase can lie in the month before. Bought on 2026-03-02, the try-on
    // would fall on 2026-02-28 and is moved to 2026-03-01 09:00:00.
    const inMonth = (date: string) => (date.startsWith(month) ? date : `${month}-01 09:00:00`);
    const bought = soldIn(month, session).map(({ at, ...sold }) => ({
      ...sold,
      createdDate: inMonth(before(at, DAYS_TO_BUY)),
    }));
    // Up to three customers try two neighbouring goods each, the third taking places 2 and 3.
    // There must be one more of the goods than of the customers, or reading an id fails.
    const others = customers.flatMap(({ id: custId }, index) =>
      [goods[index], goods[index + 1]].map(({ id: tenantSpuId }) => ({
        custId,
        tenantSpuId,
        createdDate: `${day} 00:0${index}:00`,
      })),
    );
    for (const some of [bought, others]) {
      if (!some.length) continue;
      const tenantSpuIds = [...new Set(some.map(({ tenantSpuId }) => tenantSpuId))].join();
      // The month and the group make the id, so the four possible shares do not collide.
      const shareId = `demo-${month}-${some === bought ? 1 : 2}`;
      const limits = { maxFittingCount: 20, maxFittingCountPerCustomer: 3 };
      const share = { shareId, tenantSpuIds, showPriceFlag: 1, showAddToCartFlag: 0, ...limits };
      // The share is dated like its earliest try-on; dates in this form sort correctly as text.
      const createdDate = some.map((tried) => tried.createdDate).sort()[0];
      insert('tryOnShare', { ...share, createdDate }, session);
      for (const [place, tried] of some.entries()) {
        insert('tryOn', { ...tried, shareId, likedFlag: place % 3 === 0 }, session);
      }
      tries += some.length;
    }
  }
  // The used credits are added on top and booked off again: with 24 try-ons, 124 come in and 24 go
  // out, which leaves 100.
  addCredits(CREDITS + tries, 'demo', session);
  insert('tryOnCredit', { num: -tries, order: 'used' }, session);
}
