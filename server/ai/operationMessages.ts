/*
 * Counts for each reader of a shop what there is to do and writes a message for each number above
 * 0. KINDS holds the wording, the rights and the way of counting. The daily job plans one long
 * work per reader, which counts a single kind per step and hands the growing array on to the next
 * step. That array follows the order of KINDS, by which `tell` finds the number of each kind.
 */
import { randomUUID } from 'node:crypto';
import type { SuggestionHead, SuggestionKind } from '../../src/ai/operations/suggestionKinds';
import { Features } from '../../src/core/rights/Features';
import { daily } from '../core/background/daily';
import { longWork, planLongWork } from '../core/background/longWork';
import { peopleWith } from '../core/people/people';
import { may } from '../core/people/rights';
import type { Session } from '../core/people/session';
import { dateText, insert, records } from '../core/records/record';
import { customersIn, findCrowd, shifted } from '../customer/crowds';
import { unsalableGoods } from '../goods/unsalable';
import { SUGGESTION } from '../message/newMessages';
import { figuresOfHome } from '../statistics/methods/home';
import { todosOf } from '../statistics/methods/todo';
import { suggestions } from '../stock/replenishment';
import { moveSuggestions, restingSkus } from '../stock/restingSkus';
import { operationDays } from './operationDays';

interface Kind {
  main: Exclude<SuggestionHead, 'ALL'>;
  title: string;
  /** What it says, with the number in place of "#". */
  content: string;
  /** One of them is needed to do something about it. */
  rights?: string[];
  /**
   * Gets the reader's own session, so the number fits that shop. It may throw, as numOf catches
   * it.
   */
  count(person: Session): number;
  /** What its page needs. */
  more?(): { proDate: string; token: string };
}

/**
 * Names no rights, so every reader is told of these customers. The crowd is searched without
 * further filters.
 */
const crowd = (key: string, title: string, content: string): Kind => ({
  main: 'CUST',
  title,
  content,
  count: (person) => customersIn(findCrowd(key, 0, person), {}, person).length,
});

/**
 * The days are read at each count, so a changed setting holds from the next count on.
 */
const restingIn = (person: Session) =>
  restingSkus(operationDays(person).salesWarningDays, person).length;

/**
 * A function and not a constant, because the server keeps running past midnight.
 */
const yesterday = () => shifted(dateText(), -1);

const { purchase, purchaseOrder, transferOut, diary } = Features;
const { timeLimitD, fullReduction, countLimitAct } = Features;

/** In the order in which they are written: what comes last stands first. */
const KINDS: Record<SuggestionKind, Kind> = {
  potentialCust: crowd('potential', '潜力客户', '#位客户登记后还没有消费过'),
  newTradeCust: crowd('newTrade', '新成交客户', '近30天有#位客户首次消费'),
  activeCust: crowd('active', '活跃客户', '近30天有#位老客户再次消费'),
  inactiveCust: crowd('inactive', '沉睡客户', '#位客户已有一个多月没有消费'),
  churnCust: crowd('churn', '流失客户', '#位客户已超过90天没有消费'),
  couponExpiringCust: crowd('couponExpiring', '优惠券即将到期', '#位客户的优惠券将在7天内到期'),
  recentBirthdayCust: crowd('birthday', '客户生日', '#位客户将在7天内过生日'),
  businessReport: {
    main: 'BUSINESS_REPORT',
    title: '昨日经营报告',
    content: '昨天共成交#单',
    rights: Object.values(diary),
    count: (person) => figuresOfHome({ startDate: yesterday() }, person).salesDiary.salesBillNum,
    // The page of the report is opened without a login.
    more: () => ({ proDate: yesterday(), token: randomUUID() }),
  },
  todo: {
    main: 'TODO',
    title: '待办事项',
    content: '有#项待办等待处理',
    count: (person) =>
      Object.values(todosOf(person)).reduce((sum, { itemCnt }) => sum + itemCnt, 0),
  },
  marketSpu: {
    main: 'SPU',
    title: '滞销货品促销',
    content: '#款货品滞销，可以做促销活动',
    rights: [timeLimitD.add, fullReduction.add, countLimitAct.create],
    count: (person) => unsalableGoods([person.shopId], person).length,
  },
  moveSpu: {
    main: 'SPU',
    title: '调货建议',
    content: '#个颜色尺码在其他门店更好卖',
    rights: [transferOut.add],
    count: (person) => moveSuggestions(operationDays(person).salesWarningDays, person).length,
  },
  backSpu: {
    main: 'SPU',
    title: '退货建议',
    content: '#个颜色尺码久未售出，可以退给供应商',
    rights: [purchase.add],
    count: restingIn,
  },
  replenishmentSpu: {
    main: 'SPU',
    title: '补货建议',
    content: '#个颜色尺码需要补货',
    rights: [purchase.add, purchaseOrder.add],
    count: (person) => suggestions(person).length,
  },
};

/**
 * A kind that KINDS doesn't have gives undefined instead of an error.
 */
export const mainTypeOf = (kind: SuggestionKind): SuggestionHead | undefined => KINDS[kind]?.main;

/** Everybody who looks after a shop's customers and goods. */
const readersIn = (shopId: number, session: Session) =>
  peopleWith([Features.customer.operations], shopId, session);

const allReaders = (session: Session) =>
  records('shop', { flag: 1 }, session).flatMap(({ id }) => readersIn(id, session));

/**
 * One of the rights is enough, and a kind without `rights` is counted for everybody. They are
 * checked first, which spares a slow count whose result nobody could use.
 */
function numOf({ title, rights, count }: Kind, person: Session) {
  if (rights && !rights.some((right) => may(right, person))) return 0;
  try {
    return count(person);
  } catch (error) {
    // A kind that fails counts as 0, so it gets no message but the other kinds still do.
    console.error(`${title} can't be counted:`, error);
    return 0;
  }
}

/** Tells somebody what there is to do today, by what was counted of each kind. */
function tell(nums: number[], person: Session) {
  for (const [index, [tagOne, { title, content, more }]] of Object.entries(KINDS).entries()) {
    const num = nums[index];
    if (!num) continue;
    // With 3 things to do, '有#项待办等待处理' becomes '有3项待办等待处理'. The bare number goes into `body` as
    // well.
    const text = { title, content: content.replace('#', String(num)), body: { num } };
    const message = { bizType: SUGGESTION, tagOne, ...text, ...more?.(), readFlag: 0 };
    insert('message', { ...message, userId: person.userId }, person);
  }
}

/**
 * Counts and tells in one go, without the steps of the long work.
 */
export function writeSuggestions(session: Session) {
  for (const person of allReaders(session)) {
    tell(
      Object.values(KINDS).map((kind) => numOf(kind, person)),
      person,
    );
  }
}

// Each number takes a while in a large shop. The messages are written together: one banner leads to all.
longWork<number[]>('suggestions', (counted, session) => {
  const { shopId, userId } = session;
  // Looked up anew at each step: whoever has lost the right since the work was planned is told
  // nothing.
  const person = readersIn(shopId, session).find((reader) => reader.userId === userId);
  if (!person) return 0;
  const kinds = Object.values(KINDS);
  const nums = counted || [];
  // With 4 numbers there, kinds[4], churnCust, is counted and 5 are handed on. Thirteen kinds take
  // thirteen steps, and only the one after them writes messages.
  if (nums.length < kinds.length) return [...nums, numOf(kinds[nums.length], person)];
  tell(nums, person);
  return 0;
});

daily({
  name: 'suggestions',
  hour: 6,
  work(session, day) {
    // What there was to do on a day that the server missed is none of today's business.
    if (day !== dateText()) return;
    for (const person of allReaders(session)) planLongWork('suggestions', person);
  },
});
