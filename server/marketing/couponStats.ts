/*
 * Answers two paged lists over the coupons customers hold, one row per coupon kind or one per
 * customer. Both wrap the same inner query, which settles each coupon's state as of today, then
 * group its rows and join the record that the group's key names. The finished query runs twice,
 * once ordered and limited for the page and once inside a count for the total, so its bound values
 * must follow the order of its placeholders, from the innermost query outwards.
 */
import { searchable, wordsIn } from '../../src/core/texts/searchable';
import type { Fields, Paged } from '../core/forms/form';
import type { Handler, Session } from '../core/people/session';
import { caption } from '../core/records/captions';
import { rows, value } from '../core/records/db';
import { hasWord } from '../core/records/hasWord';
import { dateText, page } from '../core/records/record';
import { customersNamed, HELD_STATE } from './heldCoupons';

const field = (name: string) => `json_extract(data, '$.${name}')`;

/**
 * These are compared with what HELD_STATE yields and must keep to its numbers; OVER is worked out
 * from the last day while the record still says usable.
 */
const VOID = -1;
const USED = 3;
const OVER = 0;
const USABLE = 1;

/** All that customers were given and that wasn't cancelled, each with its state as of today. */
const given = ({ couponId }: Fields<'couponId'>, { unitId }: Session) => ({
  sql: `SELECT ${field('coupId')} coupId, ${field('custId')} custId, ${field('usedMoney')} money,
      ${HELD_STATE} state
    FROM rec INDEXED BY rec_of_coupons
    WHERE kind = 'custCoupon' AND unitId = ? AND flag <> ${VOID}
    ${Number(couponId) ? `AND ${field('coupId')} = ?` : ''}`,
  values: [dateText(), unitId, ...(Number(couponId) ? [Number(couponId)] : [])],
});

/**
 * A comparison counts as 1 or 0, and 100.0 keeps the division from dropping decimals: 1 of 3 gives
 * 33.3.
 */
const share = (state: number) => `round(100.0 * sum(state = ${state}) / count(*), 1)`;

function ordered(form: Fields<'orderBy' | 'orderByDesc'>, fields: string[]) {
  // A column name can't be bound, so only listed ones reach the SQL; others fall back to the
  // first.
  const order = fields.includes(form.orderBy) ? form.orderBy : fields[0];
  // Without a direction the highest come first; 'false' turns that round.
  const isUp = form.orderByDesc !== undefined && !['true', '1'].includes(String(form.orderByDesc));
  // The id settles ties, which could otherwise repeat or skip rows between pages.
  return `${order} ${isUp ? 'ASC' : 'DESC'}, id DESC`;
}

type StatForm = Fields<'searchToken' | 'orderBy' | 'orderByDesc'> & Paged;

/** What each kind of coupon has cost the shop, and how many of it are used or end unused. */
export const kindStats: Handler<StatForm> = (form, session) => {
  const { sql, values } = given({}, session);
  const { size, offset } = page(form);
  const words = wordsIn(form.searchToken).map(searchable);
  const figures = `SELECT coupId, count(*) couponNum,
      round(sum(CASE WHEN state = ${USED} THEN ifnull(money, 0) ELSE 0 END), 2) favorMoney,
      ${share(USED)} usedRate, ${share(OVER)} expiredRate
    FROM (${sql}) GROUP BY coupId`;
  // Coupons without a kind's record drop out in the join. With no search words the condition
  // becomes 1, which lets every row through.
  const stats = `SELECT id, json_extract(data, '$.title') title,
      couponNum, favorMoney, usedRate, expiredRate
    FROM (${figures}) JOIN rec ON id = coupId AND kind = 'coupon'
    WHERE ${words.map(() => hasWord("json_extract(data, '$.title')")).join(' AND ') || 1}`;
  const bound = [...values, ...words];
  const order = ordered(form, ['favorMoney', 'usedRate', 'expiredRate']);
  return {
    rows: rows(`${stats} ORDER BY ${order} LIMIT ? OFFSET ?`, ...bound, size, offset),
    total: value(`SELECT count(*) FROM (${stats})`, ...bound) ?? 0,
  };
};

interface CustomerStat {
  id: number;
  couponNum: number;
  usedQuantity: number;
  validQuantity: number;
}

/** How many coupons each customer got, used and still has: of one kind, or of all. */
export const customerStats: Handler<StatForm & Fields<'couponId'>> = (form, session) => {
  const { sql, values } = given(form, session);
  const { size, offset } = page(form);
  // Expired coupons count in couponNum alone: of 5 with 2 used and 1 expired, 2 are valid.
  const figures = `SELECT custId, count(*) couponNum,
      sum(state = ${USED}) usedQuantity, sum(state = ${USABLE}) validQuantity
    FROM (${sql}) GROUP BY custId`;
  const stats = `SELECT id, couponNum, usedQuantity, validQuantity
    FROM (${figures}) JOIN rec ON id = custId AND kind = 'sc_user_cust'
    WHERE id IN (SELECT value FROM json_each(?))`;
  // The ids travel as one JSON array, so a single placeholder serves however many customers match.
  const bound = [...values, JSON.stringify(customersNamed(form.searchToken, session))];
  const order = ordered(form, ['couponNum', 'usedQuantity', 'validQuantity']);
  const found = rows<CustomerStat>(
    `${stats} ORDER BY ${order} LIMIT ? OFFSET ?`,
    ...bound,
    size,
    offset,
  );
  return {
    rows: found.map((sums) => ({ ...sums, name: caption('custId', sums.id, session) })),
    total: value(`SELECT count(*) FROM (${stats})`, ...bound) ?? 0,
  };
};
