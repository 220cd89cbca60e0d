import { Generals } from '../../src/core/rights/Generals';
import { keepsDebtApart } from '../bill/billMoney';
import { IS_PURCHASE } from '../bill/sold';
import { usesScore } from '../core/params';
import { maySee } from '../core/people/rights';
import { refuse, type Session } from '../core/people/session';
import { row } from '../core/records/db';
import {
  type Condition,
  count,
  dateText,
  get,
  idsOf,
  type ListOptions,
} from '../core/records/record';
import { joined, say } from '../core/texts/say';
import { COUPON_STATE } from '../marketing/promotions';
import { birthdaysBetween } from '../points/birthdays';
import type { CustomerQuery } from './customerConditions';
import { partyIds, partyOptions } from './parties';

const DAY_MS = 24 * 60 * 60 * 1000;
export const SOON_DAYS = 7;
/** How long after they were in the crowd customers count as won by it. */
const CONVERTED_DAYS = 7;

export const shifted = (day: string, days: number) =>
  dateText(new Date(Date.parse(`${day}T12:00:00`) + days * DAY_MS));

const among = (ids: number[]): Condition => [
  'id IN (SELECT value FROM json_each(?))',
  JSON.stringify(ids),
];

/** Sales that brought goods to somebody, as they were known on a day. */
const BOUGHT = `FROM sold INDEXED BY sold_of_party
  WHERE unitId = ? AND compId > 0 AND num + backNum > 0 AND proDate <= ?`;

const boughtWhere =
  (having: string, ...daysAgo: number[]) =>
  ({ unitId }: Session, day: string): Condition[] => [
    [
      `id IN (SELECT compId ${BOUGHT} GROUP BY compId HAVING ${having})`,
      unitId,
      day,
      ...daysAgo.map((days) => shifted(day, -days)),
    ],
  ];

/** A sentence with places for values, such as "{days}". */
interface Rule {
  content: string;
  var: Record<string, string | number>;
}

interface SystemCrowd {
  rule: Rule;
  conditions(session: Session, day: string): Condition[];
}

const SYSTEM_CROWDS: Record<string, SystemCrowd> = {
  birthday: {
    rule: { content: '今天及未来{days}天内过生日的客户', var: { days: SOON_DAYS } },
    conditions: (session, day) => {
      const people = birthdaysBetween(day, shifted(day, SOON_DAYS), session, day);
      return [among(people.map(({ id }) => id))];
    },
  },
  couponExpiring: {
    rule: { content: '有优惠券将在{days}天内到期的客户', var: { days: SOON_DAYS } },
    conditions: ({ unitId }, day) => [
      [
        `id IN (SELECT json_extract(data, '$.custId') FROM rec WHERE kind = 'custCoupon'
          AND unitId = ? AND flag = ? AND substr(json_extract(data, '$.expiresDate'), 1, 10) BETWEEN ? AND ?)`,
        unitId,
        COUPON_STATE.usable,
        day,
        shifted(day, SOON_DAYS),
      ],
    ],
  },
  potential: {
    rule: { content: '已登记但从未消费的客户', var: {} },
    conditions: ({ unitId }, day) => [[`id NOT IN (SELECT compId ${BOUGHT})`, unitId, day]],
  },
  newTrade: {
    rule: { content: '首次消费在{days}天内的客户', var: { days: 30 } },
    conditions: boughtWhere('min(proDate) >= ?', 30),
  },
  active: {
    rule: { content: '最近{days}天内再次消费的老客户', var: { days: 30 } },
    conditions: boughtWhere('min(proDate) < ? AND max(proDate) >= ?', 30, 30),
  },
  inactive: {
    rule: { content: '最近一次消费在{from}到{to}天前的客户', var: { from: 31, to: 90 } },
    conditions: boughtWhere('max(proDate) < ? AND max(proDate) >= ?', 30, 90),
  },
  churn: {
    rule: { content: '超过{days}天没有消费的客户', var: { days: 90 } },
    conditions: boughtWhere('max(proDate) < ?', 90),
  },
};

export const systemCrowds = Object.keys(SYSTEM_CROWDS);

// --- Crowds that a shop defines ---------------------------------------------------------------

interface Measure {
  name: string;
  unit: string;
  valueType: 'int' | 'decimal';
  /** The measured value as it was on a day. */
  sql(session: Session, day: string): Condition;
  /** Only for who may see such figures. */
  isSecret?: boolean;
  mayBeNegative?: boolean;
}

// The indexes are named where the database would rather go through the days: for each customer only
// what is his is to be read.
const sales =
  (what: string, restriction = '') =>
  ({ unitId }: Session, day: string): Condition => [
    `(SELECT ${what} FROM sold INDEXED BY sold_of_party
      WHERE compId = rec.id AND compId > 0 AND unitId = ? AND proDate <= ? ${restriction})`,
    unitId,
    day,
  ];

/** What somebody has today, without what came and went since the day. */
const held =
  (kinds: (session: Session) => string[]) =>
  (session: Session, day: string): Condition => {
    const what = kinds(session)
      .map((kind) => `'${kind}'`)
      .join();
    return [
      `(SELECT ifnull(sum(num), 0) FROM total WHERE a = rec.id AND what IN (${what}))
       - (SELECT ifnull(sum(num), 0) FROM flow INDEXED BY flow_by_what
         WHERE a = rec.id AND what IN (${what}) AND proDate > ?)`,
      day,
    ];
  };

const MEASURES: Record<string, Measure> = {
  totalMoney: {
    name: '累计消费金额',
    unit: '元',
    valueType: 'decimal',
    sql: sales('ifnull(sum(money), 0)'),
  },
  saleNum: {
    name: '消费次数',
    unit: '次',
    valueType: 'int',
    sql: sales('count(*)', `AND ${IS_PURCHASE}`),
  },
  lastSaleDays: {
    name: '距上次消费',
    unit: '天',
    valueType: 'int',
    sql: (session, day) => {
      const [last, ...values] = sales('max(proDate)', 'AND num + backNum > 0')(session, day);
      return [`julianday(?) - julianday(${last})`, day, ...values];
    },
  },
  score: { name: '积分', unit: '', valueType: 'int', sql: held(() => ['score']) },
  balance: {
    name: '余额',
    unit: '元',
    valueType: 'decimal',
    isSecret: true,
    mayBeNegative: true,
    sql: held((session) => (keepsDebtApart(session) ? ['balance'] : ['balance', 'stored'])),
  },
  age: {
    name: '年龄',
    unit: '岁',
    valueType: 'int',
    sql: (_session, day) => [
      `(SELECT CASE WHEN length(born) >= 10 THEN
          substr(?, 1, 4) - substr(born, 1, 4) - (substr(born, 6, 5) > substr(?, 6, 5)) END
        FROM (SELECT json_extract(data, '$.birthday') born))`,
      day,
      day,
    ],
  },
};

interface Criterion {
  code: string;
  var: { min?: number | string; max?: number | string };
}

const isNumber = (given: unknown) => given !== undefined && given !== null && given !== '';

const mayUse = ({ isSecret }: Measure, session: Session) =>
  !isSecret || maySee(Generals.customerBalance, session);

/** The crowds of the shop without those made by figures that the person may not see. */
export function visibleCrowds(session: Session): Condition[] {
  const hidden = Object.keys(MEASURES).filter((code) => !mayUse(MEASURES[code], session));
  return hidden.map((code) => [
    `NOT EXISTS (SELECT 1 FROM json_each(data, '$.criteria') one
      WHERE json_extract(one.value, '$.code') = ?)`,
    code,
  ]);
}

/** What a crowd can be made of, with the values of the one that is changed. */
export const criteriaFor = (chosen: Criterion[], session: Session) =>
  Object.entries(MEASURES)
    .map(([code, measure]) => ({ code, measure, known: chosen.find((one) => one.code === code) }))
    .filter(({ measure }) => mayUse(measure, session))
    .filter(({ code, known }) => code !== 'score' || known || usesScore(session))
    .map(({ code, measure: { name, unit, valueType, mayBeNegative }, known }) => ({
      code,
      name: say(name),
      unit: say(unit),
      valueType,
      mayBeNegative: Boolean(mayBeNegative),
      selected: Boolean(known),
      var: known?.var ?? { min: '', max: '' },
    }));

/** The ranges that make a crowd; a wrong one is refused, since it would select somebody else. */
export function checkedCriteria(given: Criterion[], session: Session): Criterion[] {
  if (!given.length) refuse('请至少选择一个条件');
  return given.map(({ code, var: range }) => {
    const measure = MEASURES[code];
    if (!measure || !mayUse(measure, session)) refuse('您当前暂无该权限');
    const { name, valueType, mayBeNegative } = measure;
    const [min, max] = [range?.min, range?.max].map((side) => {
      if (!isNumber(side)) return '';
      const value = Number(side);
      const isWhole = valueType !== 'int' || Number.isInteger(value);
      if (!Number.isFinite(value) || !isWhole || (value < 0 && !mayBeNegative)) {
        refuse(`${say(name)}的范围不正确`);
      }
      return value;
    });
    if (min === '' && max === '') refuse(`请输入${say(name)}的范围`);
    if (min !== '' && max !== '' && min > max) refuse(`${say(name)}的最小值不能大于最大值`);
    return { code, var: { min, max } };
  });
}

const rangeText = ({ min, max }: Criterion['var'], unit: string) => {
  const [from, to] = [min, max].map((end) => joined(end, say(unit)));
  if (!isNumber(max)) return say(`不少于${from}`);
  if (!isNumber(min)) return say(`不超过${to}`);
  return min === max ? to : `${min}${say('至')}${to}`;
};

function within(sql: string, { min, max }: Criterion['var']): Condition {
  if (!isNumber(max)) return [`(${sql}) >= ?`, Number(min)];
  if (!isNumber(min)) return [`(${sql}) <= ?`, Number(max)];
  return [`(${sql}) BETWEEN ? AND ?`, Number(min), Number(max)];
}

function customCrowd(criteria: Criterion[], session: Session) {
  if (criteria.some(({ code }) => !mayUse(MEASURES[code], session))) refuse('您当前暂无该权限');
  return {
    rules: criteria.map(({ code, var: range }) => ({
      content: joined(say(MEASURES[code].name), '{range}'),
      var: { range: rangeText(range, MEASURES[code].unit) },
    })),
    conditions: (_session: Session, day: string) =>
      criteria.map(({ code, var: range }): Condition => {
        const [measured, ...values] = MEASURES[code].sql(session, day);
        const [sql, ...ends] = within(measured, range);
        return [sql, ...values, ...ends];
      }),
  };
}

/** How many customers are in each of the shop's crowds: what they have is read once for all of them. */
export function sizesOf(crowds: Criterion[][], session: Session): number[] {
  const codes = [...new Set(crowds.flat().map(({ code }) => code))];
  if (!codes.length) return [];
  const measured = codes.map((code) => MEASURES[code].sql(session, dateText()));
  const ranges = crowds.map((criteria) =>
    criteria.map(({ code, var: range }) => within(code, range)),
  );
  const sizes = row<Record<string, number>>(
    `WITH known AS MATERIALIZED (
       SELECT ${codes.map((code, index) => `(${measured[index][0]}) ${code}`).join()}
       FROM rec WHERE id IN (SELECT value FROM json_each(?)))
     SELECT ${ranges
       .map(
         (all, index) =>
           `count(*) FILTER (WHERE ${all.map(([sql]) => sql).join(' AND ')}) n${index}`,
       )
       .join()} FROM known`,
    ...measured.flatMap(([, ...values]) => values),
    JSON.stringify(partyIds('sc_user_cust', { flag: 1 }, session)),
    ...ranges.flat().flatMap(([, ...ends]) => ends),
  );
  return crowds.map((_criteria, index) => sizes?.[`n${index}`] ?? 0);
}

// --- What is asked of a crowd -----------------------------------------------------------------

export interface Crowd {
  rules: Rule[];
  conditions(session: Session, day: string): Condition[];
}

/** A crowd of the server by its key, or one of the shop by its id. */
export function findCrowd(key: string, ruleId: unknown, session: Session): Crowd {
  const known = SYSTEM_CROWDS[key];
  if (known) {
    const { content, var: values } = known.rule;
    return { rules: [{ content: say(content), var: values }], conditions: known.conditions };
  }
  const { flag, criteria } = get('customerCrowd', ruleId, session);
  if (flag !== 1) refuse('该客群已被删除');
  return customCrowd(criteria, session);
}

/** The list of customers, narrowed to a crowd as it is today. */
export function crowdOptions(crowd: Crowd, more: Condition[] = []): ListOptions {
  const standard = partyOptions('sc_user_cust');
  return {
    ...standard,
    conditions: (form, session) => [
      ...(standard.conditions?.(form, session) ?? []),
      ...crowd.conditions(session, dateText()),
      ...more,
    ],
  };
}

/** Who belongs to a crowd; a search or filter narrows it as it does the list. */
export const customersIn = (
  crowd: Crowd,
  form: CustomerQuery,
  session: Session,
  more?: Condition[],
) => idsOf('sc_user_cust', { ...form, flag: 1 }, session, crowdOptions(crowd, more));

export const numberIn = (crowd: Crowd, session: Session) =>
  count('sc_user_cust', { flag: 1 }, session, crowdOptions(crowd));

/** How many were in the crowd a week ago and have bought since. */
export function convertedOf(crowd: Crowd, form: CustomerQuery, session: Session) {
  const day = shifted(dateText(), -CONVERTED_DAYS);
  const standard = partyOptions('sc_user_cust');
  const options: ListOptions = {
    ...standard,
    conditions: (asked, of) => [
      // Few have bought since: whoever hasn't needn't be looked up.
      [
        `id IN (SELECT compId FROM sold WHERE unitId = ? AND compId > 0 AND num + backNum > 0
          AND proDate > ?)`,
        session.unitId,
        day,
      ],
      ["substr(json_extract(data, '$.createdDate'), 1, 10) <= ?", day],
      ...(standard.conditions?.(asked, of) ?? []),
      ...crowd.conditions(session, day),
    ],
  };
  return idsOf('sc_user_cust', { ...form, flag: 1 }, session, options).length;
}

export const HAS_NUMBER: Condition = ["ifnull(json_extract(data, '$.mobile'), '') <> ''"];
