import { Features } from '../../../src/core/rights/Features';
import type { HandlerOf, Handlers } from '../../core/forms/handlers';
import { usesScore } from '../../core/params';
import { allow, may, type Right } from '../../core/people/rights';
import { refuse, type Session } from '../../core/people/session';
import { amount, sum } from '../../core/records/amounts';
import { caption } from '../../core/records/captions';
import { rows } from '../../core/records/db';
import { once } from '../../core/records/once';
import { onlyFields } from '../../core/records/onlyFields';
import { gather, ranked, rounded } from '../../core/records/ranking';
import { insert, list, records, update } from '../../core/records/record';
import type { RewardRule } from '../../core/records/settings';
import { givenKind } from '../couponKinds';
import { customersNamed } from '../heldCoupons';
import { REFERRAL_SETTINGS, REWARD_STATE, RULE_FIELDS } from '../referralRewards';

const { rewardSettings, rewardRecords, referrerRanking } = Features.referralRewards;

const KEYS = ['referral', 'consume', 'recharge'];
const DELAYS = [0, 7, 15, 30];
const MOST_PERCENT = 100;
const MOST_COUPONS = 99;

const isWhole = (given: unknown, most: number) =>
  Number.isInteger(Number(given ?? 0)) && Number(given ?? 0) >= 0 && Number(given ?? 0) <= most;

function checkReward(item: RewardRule, session: Session) {
  const { key, flag, couponFlag, scoreFlag, giftMoneyFlag, coupon = [] } = item;
  const isShare = key !== 'referral';
  const most = isShare ? MOST_PERCENT : 99_999_999;
  const isRight =
    KEYS.includes(key) &&
    isWhole(item.threshold || 0, 99_999_999) &&
    isWhole(item.giftMoney, most) &&
    isWhole(item.score, 99_999_999) &&
    coupon.every(({ num }: { num: number }) => num > 0 && isWhole(num, MOST_COUPONS)) &&
    DELAYS.includes(Number(item.delayDays ?? 0));
  if (!isRight) refuse('推荐奖励设置有误，请检查后重试');
  const isGiven = [
    [couponFlag, coupon.length],
    // Where points aren't used, their row isn't there to be corrected.
    [scoreFlag && usesScore(session), Number(item.score)],
    [giftMoneyFlag, Number(item.giftMoney)],
  ].filter(([isOn]) => isOn);
  if (flag && (!isGiven.length || !isGiven.every(([, worth]) => worth))) {
    refuse('请设置奖励内容');
  }
  if (flag && couponFlag) for (const { couponId } of coupon) givenKind(couponId, session);
}

/** The settings are saved as a whole: what a form leaves out is off. */
const saveSettings: HandlerOf<'vx-rofa-referral-rewardConfig-save'> = once(
  ({ rewards, roundMode = '4' }, session) => {
    if (!Array.isArray(rewards) || rewards.length !== KEYS.length) refuse('推荐奖励设置有误');
    for (const item of rewards) checkReward(item, session);
    const value = {
      rewards: rewards.map((item) => onlyFields(item, RULE_FIELDS)),
      roundMode: String(roundMode),
    };
    const known = records('setting', { code: REFERRAL_SETTINGS }, session)[0];
    const saved = known
      ? update('setting', known.id, { value }, session)
      : insert('setting', { code: REFERRAL_SETTINGS, value }, session);
    return { val: saved.id, ver: saved.ver };
  },
);

const anyOfThem: Right = (_form, session) =>
  [rewardSettings, rewardRecords, referrerRanking].some((right) => may(right, session))
    ? []
    : rewardRecords;

interface Referred {
  custId: number;
  referrerId: number;
  day: string;
}

/** The customers who named somebody, and when. */
const referred = ({ unitId }: Session) =>
  rows<Referred>(
    `SELECT id custId, json_extract(data, '$.referrerId') referrerId,
       ifnull(json_extract(data, '$.referredDate'), substr(json_extract(data, '$.createdDate'), 1, 10)) day
     FROM rec WHERE kind = 'sc_user_cust' AND unitId = ? AND flag >= 0
       AND json_extract(data, '$.referrerId') > 0`,
    unitId,
  );

const rewardsIn = (flag: number, session: Session) => records('referralReward', { flag }, session);

function stat(session: Session) {
  const named = referred(session);
  const sums = (flag: number) => {
    const rewards = rewardsIn(flag, session);
    const all = (what: 'giftMoney' | 'score' | 'couponNum') =>
      sum(rewards.map((reward) => amount(reward[what])));
    return { giftMoney: all('giftMoney'), score: all('score'), couponNum: all('couponNum') };
  };
  const issued = sums(REWARD_STATE.issued);
  const waiting = sums(REWARD_STATE.waiting);
  return {
    referrerNum: new Set(named.map(({ referrerId }) => referrerId)).size,
    custNum: named.length,
    giftMoneyIssued: issued.giftMoney,
    scoreIssued: issued.score,
    couponIssued: issued.couponNum,
    giftMoneyToBeIssued: waiting.giftMoney,
    scoreToBeIssued: waiting.score,
    couponToBeIssued: waiting.couponNum,
  };
}

/** Who brought how many customers, and what he got for it. */
const listReferrers: HandlerOf<'vx-rofa-referral-listReferrer'> = (form, session) => {
  const { proDateGte = '', proDateLte = '9999', searchToken } = form;
  const isIn = (day: string) => day >= proDateGte && day <= proDateLte;
  const found = searchToken && new Set(customersNamed(searchToken, session));
  const parts = [
    ...referred(session)
      .filter(({ day }) => isIn(day))
      .map(({ referrerId }) => ({ referrerId, referralsNum: 1 })),
    ...rewardsIn(REWARD_STATE.issued, session)
      .filter(({ issueDate }) => isIn(issueDate))
      .map(({ referrerId, giftMoney, score, couponNum }) => ({
        referrerId,
        giftMoney,
        score,
        couponNum,
      })),
  ];
  const all = gather(parts, ({ referrerId }) => referrerId)
    .filter(({ id }) => !found || found.has(id))
    .map(({ referrerId: _sum, ...sums }) => ({
      referralsNum: 0,
      giftMoney: 0,
      score: 0,
      couponNum: 0,
      ...rounded(sums),
      name: caption('custId', sums.id, session),
    }));
  return ranked(all, form, 'referralsNum desc');
};

export default {
  'vx-rofa-referral-stat': allow(anyOfThem, (_form, session) => stat(session)),
  'vx-rofa-referral-rewardConfig-get': allow(rewardSettings, (_form, session) => {
    const [saved] = records('setting', { code: REFERRAL_SETTINGS }, session);
    return saved ? { ...saved.value, id: saved.id, ver: saved.ver } : {};
  }),
  'vx-rofa-referral-rewardConfig-save': allow(rewardSettings, saveSettings),
  'vx-rofa-referral-listRewards': allow(
    rewardRecords,
    list('referralReward', {
      search: ['billNo', 'referrerId', 'custId'],
      orderBy: 'id desc',
      omit: ['rule'],
      optional: ['key', 'referrerId', 'issueDateGte', 'issueDateLte'],
      where: ({ flag }) => ({ flag: flag ?? Object.values(REWARD_STATE).join() }),
      each: ({ relBillId: billId, ...reward }, session) => ({
        ...reward,
        billId,
        referrerName: caption('custId', reward.referrerId, session),
        custName: caption('custId', reward.custId, session),
      }),
    }),
  ),
  'vx-rofa-referral-listReferrer': allow(referrerRanking, listReferrers),
} satisfies Handlers;
