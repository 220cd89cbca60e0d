/*
 * Writes the activities of the demonstration shop, with dates counted from today, and renews them
 * when they have run out. seedActivities cuts the list of goods into blocks of four and gives each
 * kind of offer the same block in each period, so two kinds don't meet on one style. The name
 * begins with the period, and endOffers and renewOffers recognise a running activity by that
 * prefix. Changing a prefix therefore changes what they find.
 */
import {
  ActivityType,
  type RuleStep,
  ruleRecord,
} from '../../src/marketing/activities/activityRule';
import type { Session } from '../core/people/session';
import { annotate, dateText, find, insert, records, update } from '../core/records/record';
import { english } from './english';

const HAN = /\p{Script=Han}/u;
const SIZE = 4;
const DAY_MS = 24 * 60 * 60 * 1000;

/**
 * Positive days lie ahead here, the opposite of daysAgo in the seeding of the shop.
 */
const inDays = (days: number) => dateText(new Date(Date.now() + days * DAY_MS));

/**
 * The goods of an offer follow from its position here, so putting one in between moves the later
 * ones to other goods. Only the first has steps that build on each other: 30 off from 200, 80 off
 * from 400.
 */
const offers: [actName: string, type: ActivityType, isLadder: boolean, steps: RuleStep[]][] = [
  [
    '满200减30',
    ActivityType.fullReduction,
    true,
    [
      { num: '200', value: '30' },
      { num: '400', value: '80' },
    ],
  ],
  ['3件299元', ActivityType.countPrice, false, [{ num: '3', value: '299' }]],
  ['买2送1', ActivityType.buyXFreeY, false, [{ num: '2', value: '1' }]],
  ['第2件半价', ActivityType.nthPiece, false, [{ num: '2', value: '5' }]],
];

/** What each of its goods costs. */
const discounts = [
  { execType: 1, execNum: 8.5 },
  { execType: 2, execNum: 99 },
];

/** What runs now is named so. */
const RUNNING = '本月';

/**
 * The three spans leave gaps between them, because the same goods are used in each. renewOffers
 * relies on the order: it drops the first entry, the one that is over.
 */
const periods = [
  { name: '上月', from: -45, to: -38 },
  { name: RUNNING, from: -3, to: 24 },
  { name: '下月', from: 31, to: 38 },
];

/** Of each kind an activity that is over, one that runs and one to come, each on a few goods of its own. */
export function seedActivities(session: Session, only = periods) {
  // The first 104 goods are left alone, as 100 to 103 already have a discount from makeDiscount.
  const goods = records('dres_style', { flag: 1, special: 0, servFlag: 0 }, session).slice(104);
  // Four offers and the discount take 5 * 4 = 20 goods, so the flash sales start with the 21st.
  const rest = goods.slice((offers.length + 1) * SIZE);
  if (rest.length) {
    // If just one is left, both flash sales are for it, tomorrow evening and today.
    const [first, second = first] = rest;
    const tomorrow = inDays(1);
    // These don't depend on the periods asked for, so a renewal adds two new ones as well.
    for (const flashSale of [
      { spuId: first.id, startDate: `${tomorrow} 18:00:00`, endDate: `${tomorrow} 20:00:00` },
      { spuId: second.id, startDate: `${inDays(0)} 00:00:00`, endDate: `${inDays(0)} 23:59:59` },
    ]) {
      const terms = { limitFlag: '1', limitNum: '2', execNum: 59, stockNum: 20 };
      insert('secondKill', { ...flashSale, ...terms }, session);
    }
  }
  for (const { name, from, to } of only) {
    for (const [index, [actName, actType, isLadder, steps]] of offers.entries()) {
      const own = goods.slice(index * SIZE, (index + 1) * SIZE);
      // A small shop runs out of goods; offers without any are left out.
      if (!own.length) continue;
      const rule = { isLadder, steps, condition: 'money', perform: 'money' } as const;
      // What ruleRecord returns is spread last, so its fields win over those above.
      const act = {
        actName: `${name}${actName}`,
        actType,
        shopIds: '-1',
        spuRange: 3,
        startDate: `${inDays(from)} 00:00:00`,
        endDate: `${inDays(to)} 23:59:59`,
        spuList: own.map((style) => ({ spuId: style.id, spuName: style.name })),
        ...ruleRecord(actType, rule),
      };
      insert('activity', act, session);
    }
    const cheaper = goods.slice(offers.length * SIZE, (offers.length + 1) * SIZE);
    if (!cheaper.length) continue;
    // The two kinds of discount alternate: the first and third style get 8.5, the second and
    // fourth the 99.
    const discount = {
      actName: `${name}限时折扣`,
      actType: ActivityType.timeLimitDiscount,
      shopIds: '-1',
      startDate: `${inDays(from)} 00:00:00`,
      endDate: `${inDays(to)} 23:59:59`,
      spuRange: 3,
      spuList: cheaper.map((style, index) => ({
        spuId: style.id,
        spuName: style.name,
        execVal: discounts[index % discounts.length],
      })),
    };
    insert('activity', discount, session);
  }
}

/** For tests that count with the prices on the labels. */
export function endOffers(session: Session) {
  for (const { id, actName } of records('activity', { flag: 1 }, session)) {
    // Switched off by the flag and kept as a record. What is over or still to come stays as it is.
    if (String(actName).startsWith(RUNNING)) update('activity', id, { flag: 0 }, session);
  }
}

/** The same when those that ran are over. */
export function renewOffers(session: Session) {
  // The name is compared in both languages, since a shop turned into English has its activities
  // renamed. One whose last day is today still counts as running.
  const isOver = !records('activity', { flag: 1, endDateGte: dateText() }, session).some(
    ({ actName }) => [RUNNING, english(RUNNING)].some((name) => String(actName).startsWith(name)),
  );
  if (!isOver) return;
  // Taken before seeding, so the new activities can be told from the old ones below.
  const known = new Set(records('activity', {}, session).map(({ id }) => id));
  seedActivities(session, periods.slice(1));
  // seedActivities writes Chinese names. If the unit's own name has no Chinese characters, the
  // shop speaks English and the new ones are renamed.
  if (HAN.test(find('unit', session.unitId, session)?.name)) return;
  for (const { id, actName } of records('activity', {}, session)) {
    if (!known.has(id)) annotate('activity', id, { actName: english(actName) }, session);
  }
}
