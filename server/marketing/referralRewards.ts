import dayjs from 'dayjs';
import { RechargeBillSrcType } from '../../src/bill/RechargeBillSrcType';
import type { SaleForm } from '../../src/bill/saleForm';
import { shareOf } from '../../src/core/numbers/shareOf';
import { cancelBill, storeBill } from '../bill/bill';
import { rechargesLeft } from '../bill/rechargeMoney';
import { daily } from '../core/background/daily';
import type { Bill } from '../core/billKinds';
import { priceScale, usesScore } from '../core/params';
import type { Session } from '../core/people/session';
import { amount, sum } from '../core/records/amounts';
import { total } from '../core/records/ledger';
import {
  annotate,
  dateText,
  find,
  insert,
  type Rec,
  records,
  settingOf,
} from '../core/records/record';
import { type CouponCount, canBeGiven } from './couponKinds';
import { grantCoupons, RECEIVE_CHANNEL } from './grantCoupons';
import { voidHeld } from './heldCoupons';
import { COUPON_STATE, giveCouponsAgain } from './promotions';

const REWARD = 'referralReward';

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
  const { giftMoney, score } = reward;
  const rechargeId = bookGifts(reward, { giftMoney, score }, session);
  let couponNum = 0;
  for (const { couponId, num } of reward.coupons as CouponCount[]) {
    const coupon = find('coupon', couponId, session);
    if (!coupon || !canBeGiven(coupon)) continue;
    const grant = { coupon, custIds: [reward.referrerId], num: Number(num) };
    const origin = { channel: RECEIVE_CHANNEL.referral, occasion: occasionOf(reward) };
    couponNum += grantCoupons({ ...grant, ...origin }, session) * Number(num);
  }
  const most = reward.promised ?? { giftMoney, score };
  const state = { flag: REWARD_STATE.issued, issueDate: dateText(), couponNum, rechargeId, most };
  annotate(REWARD, reward.id, state, session);
  makeUpRewards(reward.referrerId, session);
}

/** Those of a reward that nobody has spent; for a spent one goes another that he got in the same way. */
function takeCoupons(reward: Rec<'referralReward'>, session: Session) {
  const kinds = (reward.coupons as CouponCount[]).map(({ couponId }) => Number(couponId));
  const held = records(
    'custCoupon',
    { custId: reward.referrerId, flag: COUPON_STATE.usable },
    session,
  );
  const isOwn = ({ occasion }: Rec<'custCoupon'>) => occasion === occasionOf(reward);
  const others = held.filter(
    (one) =>
      one.receiveChannel === RECEIVE_CHANNEL.referral && !isOwn(one) && kinds.includes(one.coupId),
  );
  const ids = [...held.filter(isOwn), ...others].slice(0, reward.couponNum).map(({ id }) => id);
  voidHeld(ids, session);
  return ids;
}

/**
 * Takes back what a return has left nothing of, and gives it again when the return is cancelled. What somebody has
 * spent of it his next rewards make up for.
 */
function adjust(reward: Rec<'referralReward'>, wanted: Gifts, given: Session) {
  const session = inShopOf(reward, given);
  const next = (what: 'gift' | 'score', field: 'giftMoney' | 'score') => {
    const had = reward[field];
    const aim = Math.min(wanted[field], reward.most[field]);
    if (aim >= had) return aim;
    return sum([had, -Math.min(had - aim, Math.max(0, total(what, reward.referrerId)))]);
  };
  const giftMoney = next('gift', 'giftMoney');
  const score = next('score', 'score');
  const isOther = giftMoney !== reward.giftMoney || score !== reward.score;
  const rechargeId = isOther ? bookGifts(reward, { giftMoney, score }, session) : reward.rechargeId;

  const taken: number[] = reward.couponsTaken ?? [];
  const isOver = !wanted.coupons.length;
  const ids = isOver ? takeCoupons(reward, session) : [];
  if (!isOver) giveCouponsAgain(taken, session);
  const couponNum = reward.couponNum + (isOver ? -ids.length : taken.length);
  const flag = giftMoney || score || couponNum ? REWARD_STATE.issued : REWARD_STATE.cancelled;
  const fields = { giftMoney, score, couponNum, flag, rechargeId, most: reward.most };
  const couponsTaken = isOver ? [...taken, ...ids] : [];
  const isSpent = giftMoney > wanted.giftMoney || score > wanted.score || (isOver && couponNum > 0);
  const left = isSpent ? wanted : undefined;
  annotate(REWARD, reward.id, { ...fields, couponsTaken, left }, session);
}

/** Somebody has got something again: it makes up for what he had spent of rewards that are none any more. */
export function makeUpRewards(referrerId: number, session: Session) {
  for (const reward of records(REWARD, { referrerId, flag: REWARD_STATE.issued }, session)) {
    if (reward.left) adjust(reward, reward.left, session);
  }
}

interface Bought {
  /** What the customer has really paid of what he keeps. */
  paid: number;
  /** What he will have paid once he owes nothing of it. */
  whole: number;
  /** The bill takes the place of its first form, whose answer was lost. */
  isAnew?: boolean;
}

/**
 * A reward follows the bill that it is for. Once it is issued, it comes to no more than it had promised, unless
 * nobody had heard of the bill yet as it was.
 */
function settle(reward: Rec<'referralReward'>, { paid, whole, isAnew }: Bought, session: Session) {
  const gifts = giftsFor(reward.key, reward.rule, paid, session);
  const { giftMoney, score } = giftsFor(reward.key, reward.rule, whole, session);
  const promised = { giftMoney, score };
  if (reward.most) {
    adjust(isAnew ? { ...reward, most: promised } : reward, gifts, session);
    return;
  }
  const flag = isNothing(gifts) ? REWARD_STATE.cancelled : REWARD_STATE.waiting;
  const now =
    flag === REWARD_STATE.cancelled ? {} : { ...gifts, couponNum: countOf(gifts.coupons) };
  const changed = annotate(REWARD, reward.id, { ...now, promised, flag }, session);
  if (flag === REWARD_STATE.waiting && changed.issueDate <= dateText()) issue(changed, session);
}

interface Occasion extends Bought {
  key: RewardKey;
  custId: number;
  bill?: Bill;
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

function follow(occasion: Occasion, session: Session) {
  const { key, custId, bill, paid, whole } = occasion;
  const known = bill ? records(REWARD, { relBillId: bill.id, flag: '-1,0,1' }, session) : [];
  for (const own of known) {
    settle(own, own.custId === custId ? occasion : { paid: 0, whole: 0 }, session);
  }
  const referrerId = referrerOf(custId, session);
  const rule = referrerId ? occasion.rule : undefined;
  const isKnown = known.some((own) => own.custId === custId);
  const gifts = rule && !isKnown ? giftsFor(key, rule, paid, session) : undefined;
  if (!rule || !referrerId || !gifts || isNothing(gifts)) return;
  const issueDate = dayjs().add(rule.delayDays, 'day').format('YYYY-MM-DD');
  const { giftMoney, score } = giftsFor(key, rule, whole, session);
  const fields = {
    key,
    referrerId,
    custId,
    rule,
    ...gifts,
    promised: { giftMoney, score },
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
export function rewardSale(bill: Bill, bought: Bought & Pick<Occasion, 'rule'>, session: Session) {
  follow({ key: 'consume', custId: bill.compId, bill, ...bought }, session);
}

/** Rewards for recharges follow what is left of these. */
export function settleRechargeRewards(custId: number, session: Session) {
  const left = rechargesLeft(custId);
  for (const own of records(REWARD, { key: 'recharge', custId, flag: '-1,0,1' }, session)) {
    const paid = left.get(own.relBillId) ?? 0;
    settle(own, { paid, whole: paid }, session);
  }
}

export function rewardRecharge(recharge: Bill, session: Session, isAnew = false) {
  const { compId: custId, srcType, payMoney } = recharge;
  const isByServer = Object.values<number>(RechargeBillSrcType).includes(srcType);
  if (isByServer || !custId || payMoney < 0) return;
  const paid = recharge.flag === 1 ? (rechargesLeft(custId).get(recharge.id) ?? 0) : 0;
  const rule = ruleFor('recharge', session);
  follow({ key: 'recharge', custId, bill: recharge, isAnew, paid, whole: paid, rule }, session);
}

/** Somebody has cancelled the recharge with which a reward came. */
export function forgetReward({ id: rechargeId, srcType }: Bill, session: Session) {
  if (srcType !== RechargeBillSrcType.referralReward) return;
  for (const { id, couponNum } of records(REWARD, { rechargeId }, session)) {
    const flag = couponNum ? REWARD_STATE.issued : REWARD_STATE.cancelled;
    const nothing = { giftMoney: 0, score: 0 };
    annotate(REWARD, id, { ...nothing, most: nothing, flag }, session);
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
  follow({ key: 'referral', custId: customer.id, paid: 0, whole: 0, rule }, session);
}

daily({
  name: 'referralRewards',
  hour: 0,
  work(session, day) {
    const due = { flag: REWARD_STATE.waiting, issueDateLte: day };
    for (const waiting of records(REWARD, due, session)) issue(waiting, session);
  },
});
