import dayjs from 'dayjs';
import { RechargeBillSrcType } from '../../src/bill/RechargeBillSrcType';
import type { SaleForm } from '../../src/bill/saleForm';
import { shareOf } from '../../src/core/numbers/shareOf';
import { cancelBill, storeBill } from '../bill/bill';
import { daily } from '../core/background/daily';
import type { Bill } from '../core/billKinds';
import { priceScale, usesScore } from '../core/params';
import type { Session } from '../core/people/session';
import { amount } from '../core/records/amounts';
import {
  annotate,
  dateText,
  find,
  insert,
  type Rec,
  records,
  settingOf,
} from '../core/records/record';
import { rechargesLeft } from '../standing/standingOf';
import { type CouponCount, canBeGiven } from './couponKinds';
import { grantCoupons, RECEIVE_CHANNEL } from './grantCoupons';
import { voidHeld } from './heldCoupons';
import { COUPON_STATE, giveCouponsAgain } from './promotions';

const REWARD = 'referralReward';
/** There is one for each sale of a customer whom somebody has brought. */
const BY_BILL = { index: 'rec_by_origin' };

export const REFERRAL_SETTINGS = 'referralRewards';

/** What the settings say of each event. */
export const RULE_FIELDS =
  'key flag couponFlag scoreFlag giftMoneyFlag coupon score giftMoney delayDays threshold';

export const REWARD_STATE = { waiting: 0, issued: 1, cancelled: -1 } as const;

/** For what a referrer is rewarded: somebody names him, buys, or recharges. */
type RewardKey = 'referral' | 'consume' | 'recharge';

interface Gifts {
  giftMoney: number;
  score: number;
  coupons: CouponCount[];
}

const countOf = (coupons: CouponCount[]) =>
  coupons.reduce((count, { num }) => count + Number(num), 0);

const isNothing = ({ giftMoney, score, coupons }: Gifts) => !giftMoney && !score && !coupons.length;

/** What the settings say for an event, as its reward keeps it. */
function ruleFor(key: RewardKey, session: Session) {
  const { rewards = [], roundMode } = settingOf(REFERRAL_SETTINGS, session);
  const item = rewards.find((own) => own.key === key);
  if (!item?.flag) return undefined;
  return {
    threshold: amount(item.threshold),
    // A name can’t be given back: nobody waits for that, and no page offers it.
    delayDays: key === 'referral' ? 0 : amount(item.delayDays),
    roundMode,
    giftMoney: item.giftMoneyFlag ? amount(item.giftMoney) : 0,
    score: item.scoreFlag && usesScore(session) ? amount(item.score) : 0,
    coupons: item.couponFlag ? (item.coupon as CouponCount[]) : [],
  };
}

type Rule = NonNullable<ReturnType<typeof ruleFor>>;

/** What a rule gives for so much money; for being named it gives the same always. */
function giftsFor(key: RewardKey, rule: Rule, base: number, session: Session): Gifts {
  const { giftMoney, score, coupons } = rule;
  if (key === 'referral') return { giftMoney, score, coupons };
  if (base <= 0 || base < rule.threshold) return { giftMoney: 0, score: 0, coupons: [] };
  const part = (percent: number) => shareOf(base, percent, rule.roundMode, priceScale(session));
  return { giftMoney: part(giftMoney), score: part(score), coupons };
}

const inShopOf = ({ shopId }: Rec<'referralReward'>, session: Session): Session => ({
  ...session,
  shopId,
});

/** Gift money and points come on a recharge of their own, which isn't edited by hand. */
function bookGifts(
  reward: Rec<'referralReward'>,
  { giftMoney, score }: Omit<Gifts, 'coupons'>,
  session: Session,
) {
  const booked = find('recharge', reward.rechargeId, session) as Bill | undefined;
  const known = booked?.flag === 1 ? booked : undefined;
  if (!giftMoney && !score) return known ? cancelBill('recharge', known.id, session).id : 0;
  const main = {
    id: known?.id,
    compId: reward.referrerId,
    shopId: reward.shopId,
    relBillId: 0,
    proDate: known?.proDate ?? dateText(),
    giftsMoney: giftMoney,
    giftsScore: score,
    srcType: RechargeBillSrcType.referralReward,
    rechargeMoney: 0,
    totalMoney: 0,
  };
  const form = { main, details: [], payways: [], fin: { balance: 0 } };
  return storeBill('recharge', form as unknown as SaleForm, session).id;
}

const occasionOf = ({ id }: Rec<'referralReward'>) => `referral ${id}`;

function issue(reward: Rec<'referralReward'>, given: Session) {
  const session = inShopOf(reward, given);
  const rechargeId = bookGifts(reward, reward as Gifts, session);
  let couponNum = 0;
  for (const { couponId, num } of reward.coupons as CouponCount[]) {
    const coupon = find('coupon', couponId, session);
    if (!coupon || !canBeGiven(coupon)) continue;
    const grant = { coupon, custIds: [reward.referrerId], num: Number(num) };
    const origin = { channel: RECEIVE_CHANNEL.referral, occasion: occasionOf(reward) };
    couponNum += grantCoupons({ ...grant, ...origin }, session) * Number(num);
  }
  const state = { flag: REWARD_STATE.issued, issueDate: dateText(), couponNum, rechargeId };
  annotate(REWARD, reward.id, state, session);
}

/** The coupons of a reward go and come with what it is for, but for those that are spent. */
function moveCoupons(reward: Rec<'referralReward'>, isDue: boolean, session: Session) {
  const taken: number[] = reward.couponsTaken ?? [];
  if (isDue) {
    giveCouponsAgain(taken, session);
    return { couponNum: reward.couponNum + taken.length, couponsTaken: [] };
  }
  const held = { custId: reward.referrerId, flag: COUPON_STATE.usable };
  const ids = records('custCoupon', held, session)
    .filter(({ occasion }) => occasion === occasionOf(reward))
    .map(({ id }) => id);
  voidHeld(ids, session);
  return { couponNum: reward.couponNum - ids.length, couponsTaken: [...taken, ...ids] };
}

/** Only an issued reward has a recharge of its own, or has lost its coupons again. */
const wasIssued = ({ flag, rechargeId, coupons = [], couponNum }: Rec<'referralReward'>) =>
  flag === REWARD_STATE.issued || rechargeId > 0 || (coupons.length > 0 && !couponNum);

/** A reward is what its bill brings by now. Once it is issued, that may be more than is left of it. */
function settle(reward: Rec<'referralReward'>, paid: number, given: Session) {
  const session = inShopOf(reward, given);
  const gifts = giftsFor(reward.key, reward.rule, paid, session);
  const { giftMoney, score, coupons } = gifts;
  if (wasIssued(reward)) {
    const moved = moveCoupons(reward, coupons.length > 0, session);
    const isSame = giftMoney === reward.giftMoney && score === reward.score;
    const rechargeId = isSame ? reward.rechargeId : bookGifts(reward, gifts, session);
    const isAny = giftMoney || score || moved.couponNum;
    const flag = isAny ? REWARD_STATE.issued : REWARD_STATE.cancelled;
    annotate(REWARD, reward.id, { giftMoney, score, ...moved, rechargeId, flag }, session);
    return;
  }
  const flag = isNothing(gifts) ? REWARD_STATE.cancelled : REWARD_STATE.waiting;
  const now =
    flag === REWARD_STATE.cancelled ? {} : { ...gifts, couponNum: countOf(gifts.coupons) };
  const changed = annotate(REWARD, reward.id, { ...now, flag }, session);
  if (flag === REWARD_STATE.waiting && changed.issueDate <= dateText()) issue(changed, session);
}

interface Occasion {
  key: RewardKey;
  custId: number;
  bill?: Bill;
  /** What the customer has really paid of what he keeps. */
  paid: number;
  /** By which a reward begins where there is none yet. */
  rule?: Rule;
}

/** Who has brought a customer, if somebody has. */
function referrerOf(custId: number, session: Session) {
  const referrerId = Number(find('sc_user_cust', custId, session)?.referrerId);
  return referrerId !== custId ? find('sc_user_cust', referrerId, session)?.id : undefined;
}

/** The rule by which a sale of today will reward who has brought its customer. */
export const rewardTerms = (custId: number, session: Session) =>
  referrerOf(custId, session) ? ruleFor('consume', session) : undefined;

function follow({ key, custId, bill, paid, rule }: Occasion, session: Session) {
  const ofBill = { relBillId: bill?.id, flag: '-1,0,1' };
  const known = bill ? records(REWARD, ofBill, session, BY_BILL) : [];
  for (const own of known) settle(own, own.custId === custId ? paid : 0, session);
  const referrerId = referrerOf(custId, session);
  const isKnown = known.some((own) => own.custId === custId);
  const gifts = rule && !isKnown ? giftsFor(key, rule, paid, session) : undefined;
  if (!rule || !referrerId || !gifts || isNothing(gifts)) return;
  const issueDate = dayjs().add(rule.delayDays, 'day').format('YYYY-MM-DD');
  const fields = {
    key,
    referrerId,
    custId,
    rule,
    ...gifts,
    couponNum: countOf(gifts.coupons),
    issueDate,
    relBillId: bill?.id ?? 0,
    billNo: bill?.billNo ?? '',
    flag: REWARD_STATE.waiting,
    shopId: bill?.shopId ?? session.shopId,
  };
  const saved = insert(REWARD, fields, session);
  if (!rule.delayDays) issue(saved, session);
}

/** After a sale, or what became of it: an edit, a return, a payment of its debt. */
export function rewardSale(bill: Bill, bought: Pick<Occasion, 'paid' | 'rule'>, session: Session) {
  follow({ key: 'consume', custId: bill.compId, bill, ...bought }, session);
}

/** Rewards for recharges follow what is left of these. */
export function settleRechargeRewards(custId: number, session: Session) {
  const left = rechargesLeft(custId);
  const ofRecharges = { key: 'recharge', relBillId: [...left.keys()], flag: '-1,0,1' };
  for (const own of records(REWARD, ofRecharges, session, BY_BILL)) {
    settle(own, left.get(own.relBillId) ?? 0, session);
  }
}

export function rewardRecharge(recharge: Bill, session: Session) {
  const { compId: custId, srcType, payMoney } = recharge;
  const isByServer = Object.values<number>(RechargeBillSrcType).includes(srcType);
  if (isByServer || !custId || payMoney < 0) return;
  const paid = recharge.flag === 1 ? (rechargesLeft(custId).get(recharge.id) ?? 0) : 0;
  const rule = ruleFor('recharge', session);
  follow({ key: 'recharge', custId, bill: recharge, paid, rule }, session);
}

/** Somebody has cancelled the recharge with which a reward came. */
export function forgetReward({ id: rechargeId, srcType }: Bill, session: Session) {
  if (srcType !== RechargeBillSrcType.referralReward) return;
  for (const { id, couponNum } of records(REWARD, { rechargeId }, session, {
    index: 'rec_of_reward',
  })) {
    const flag = couponNum ? REWARD_STATE.issued : REWARD_STATE.cancelled;
    annotate(REWARD, id, { giftMoney: 0, score: 0, flag }, session);
  }
}

/** A customer counts once: whom he names later brings nothing more. */
export function rewardReferrer(
  known: Rec<'sc_user_cust'> | undefined,
  customer: Rec<'sc_user_cust'>,
  session: Session,
) {
  const isCounted = Boolean(known?.referrerId || known?.referredDate);
  if ((!customer.referrerId && !isCounted) || customer.referredDate) return;
  const referredDate = isCounted ? customer.createdDate.slice(0, 10) : dateText();
  annotate('sc_user_cust', customer.id, { referredDate }, session);
  if (isCounted) return;
  const rule = ruleFor('referral', session);
  follow({ key: 'referral', custId: customer.id, paid: 0, rule }, session);
}

daily({
  name: 'referralRewards',
  hour: 0,
  work(session, day) {
    const due = { flag: REWARD_STATE.waiting, issueDateLte: day };
    for (const waiting of records(REWARD, due, session)) issue(waiting, session);
  },
});
