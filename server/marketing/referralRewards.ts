import dayjs from 'dayjs';
import { RechargeBillSrcType } from '../../src/bill/RechargeBillSrcType';
import type { SaleForm } from '../../src/bill/saleForm';
import { divide, times } from '../../src/core/numbers/DecimalMath';
import { shareOf } from '../../src/core/numbers/shareOf';
import { cancelBill, storeBill } from '../bill/bill';
import { linesOf } from '../bill/billLines';
import type { Bill } from '../core/billKinds';
import { priceScale, shopParam } from '../core/params';
import type { Form, Session } from '../core/people/session';
import { amount, sum } from '../core/records/amounts';
import { rows } from '../core/records/db';
import { total } from '../core/records/ledger';
import {
  annotate,
  dateText,
  find,
  get,
  insert,
  type Rec,
  records,
  roundMoney,
  settingOf,
} from '../core/records/record';
import { daily } from '../core/work/daily';
import { originsOf } from '../sale/lastBought';
import { giftInExchange, moneyLeft } from '../sale/moneyBack';
import { canBeGiven } from './couponKinds';
import { grantCoupons, RECEIVE_CHANNEL } from './grantCoupons';
import { voidHeld } from './heldCoupons';
import { COUPON_STATE, giveCouponsAgain } from './promotions';

const REWARD = 'referralReward';

export const REFERRAL_SETTINGS = 'referralRewards';

export const REWARD_STATE = { waiting: 0, issued: 1, cancelled: -1 } as const;

/** For what a referrer is rewarded: somebody names him, buys, or recharges. */
type RewardKey = 'referral' | 'consume' | 'recharge';

interface Gifts {
  giftMoney: number;
  score: number;
  coupons: Form[];
}

const countOf = (coupons: readonly Form[]) =>
  coupons.reduce((count, { num }) => count + Number(num), 0);

const isNothing = ({ giftMoney, score, coupons }: Gifts) => !giftMoney && !score && !coupons.length;

/** What the settings say for an event, as its reward keeps it. */
function ruleFor(key: RewardKey, session: Session) {
  const { rewards = [], roundMode } = settingOf(REFERRAL_SETTINGS, session);
  const item = (rewards as Form[]).find((own) => own.key === key);
  if (!item?.flag) return undefined;
  return {
    threshold: amount(item.threshold),
    delayDays: amount(item.delayDays),
    roundMode,
    giftMoney: item.giftMoneyFlag ? amount(item.giftMoney) : 0,
    score: item.scoreFlag && shopParam('usescore', session) === '1' ? amount(item.score) : 0,
    coupons: item.couponFlag ? (item.coupon as Form[]) : [],
  };
}

/** What a rule gives for so much money; for being named it gives the same always. */
function giftsFor(key: RewardKey, rule: Form, base: number, session: Session): Gifts {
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
  const rechargeId = bookGifts(reward, reward as unknown as Gifts, session);
  let couponNum = 0;
  for (const { couponId, num } of reward.coupons as Form[]) {
    const coupon = find('coupon', couponId, session);
    if (!coupon || !canBeGiven(coupon)) continue;
    const grant = { coupon, custIds: [reward.referrerId], num: Number(num) };
    const origin = { channel: RECEIVE_CHANNEL.referral, occasion: occasionOf(reward) };
    couponNum += grantCoupons({ ...grant, ...origin }, session) * Number(num);
  }
  const most = { giftMoney: reward.giftMoney, score: reward.score };
  const state = { flag: REWARD_STATE.issued, issueDate: dateText(), couponNum, rechargeId, most };
  annotate(REWARD, reward.id, state, session);
}

/**
 * Takes back what a return has left nothing of, but what somebody has spent of it, and gives it again
 * when the return is cancelled.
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
  const usable = { occasion: occasionOf(reward), flag: COUPON_STATE.usable };
  const isOver = !wanted.coupons.length;
  const ids = isOver
    ? records('custCoupon', { custId: reward.referrerId, ...usable }, session).map(({ id }) => id)
    : [];
  voidHeld(ids, session);
  if (!isOver) giveCouponsAgain(taken, session);
  const couponNum = reward.couponNum + (isOver ? -ids.length : taken.length);
  const flag = giftMoney || score || couponNum ? REWARD_STATE.issued : REWARD_STATE.cancelled;
  const fields = { giftMoney, score, couponNum, flag, rechargeId, most: reward.most };
  const couponsTaken = isOver ? [...taken, ...ids] : [];
  annotate(REWARD, reward.id, { ...fields, couponsTaken }, session);
}

/**
 * A reward follows the bill that it is for. Once it is issued, it doesn't grow, unless nobody had heard of
 * the bill yet as it was.
 */
function settle(reward: Rec<'referralReward'>, paid: number, session: Session, isAnew = false) {
  const loose = Object.values<number>(reward.looseReturns ?? {});
  const base = sum([paid, -sum(loose)]);
  const gifts = giftsFor(reward.key, reward.rule, base, session);
  if (reward.most) {
    const { giftMoney, score } = gifts;
    const own = isAnew ? { ...reward, most: { giftMoney, score } } : reward;
    return adjust(own, gifts, session);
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
  /** A reward that is there follows its bill, but none begins. */
  isReturn?: boolean;
  /** The bill takes the place of its first form, whose answer was lost. */
  isAnew?: boolean;
  /** What the customer has really paid. */
  base(): number;
}

function follow(occasion: Occasion, session: Session) {
  const { key, custId, bill, isReturn, isAnew, base } = occasion;
  const known = bill ? records(REWARD, { relBillId: bill.id, flag: '-1,0,1' }, session) : [];
  for (const own of known) settle(own, own.custId === custId ? base() : 0, session, isAnew);
  if (isReturn || known.some((own) => own.custId === custId)) return;
  const referrerId = Number(find('sc_user_cust', custId, session)?.referrerId);
  const referrer = find('sc_user_cust', referrerId, session);
  const rule = referrer && referrerId !== custId && ruleFor(key, session);
  if (!rule) return;
  const gifts = giftsFor(key, rule, base(), session);
  if (isNothing(gifts)) return;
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

/** Below 0: goods that came back on the same bill have paid a part of it. */
const exchanged = ({ id }: Bill) => sum(linesOf(id).map(({ num, money }) => (num < 0 ? money : 0)));

/** What the customer has really paid for what a bill sold; below 0 he got more for goods that came back. */
const paidFor = (sale: Bill, session: Session) =>
  sale.flag === 1
    ? sum([moneyLeft(sale, session).paid, exchanged(sale), giftInExchange(sale, session)])
    : 0;

/** After a sale, or what became of it: an edit, a return, a payment of its debt. */
export function rewardSale(
  sale: Bill,
  session: Session,
  how: Pick<Occasion, 'isReturn' | 'isAnew'> = {},
) {
  const base = () => paidFor(sale, session);
  follow({ key: 'consume', custId: sale.compId, bill: sale, ...how, base }, session);
}

const rewardsFor = (key: RewardKey, custId: number, session: Session) =>
  records(REWARD, { key, custId, flag: '-1,0,1' }, session);

/** Goods came back on a bill that names no sale: what was paid out for them is missing from those that sold them. */
export function rewardLooseReturn(bill: Bill, session: Session) {
  if (!bill.compId || bill.relBillId) return;
  const rewards = rewardsFor('consume', bill.compId, session);
  if (!rewards.length) return;
  const worth = -exchanged(bill);
  if (!worth && bill.ver === 1) return;
  const paidOut = Math.max(0, -paidFor(bill, session));
  const origins = originsOf(bill.id);
  for (const { id, relBillId, looseReturns = {} } of rewards) {
    const own = sum(origins.map(({ sale, money }) => (sale === relBillId ? money : 0)));
    const part = own && roundMoney(divide(times(paidOut, own), worth));
    if (part === (looseReturns[bill.id] ?? 0)) continue;
    annotate(REWARD, id, { looseReturns: { ...looseReturns, [bill.id]: part } }, session);
    rewardSale(get('sale', relBillId, session) as Bill, session, { isReturn: true });
  }
}

/** A payment of older debts, or its end, changes what the customer has paid of each sale. */
export function rewardRepaid({ id, compId, ver, flag }: Bill, session: Session) {
  if (!compId) return;
  const repaid = rows<{ sale: number }>(
    "SELECT sale FROM debtMark WHERE bill = ? AND what = 'repaid'",
    id,
  );
  const known = ver > 1 || flag !== 1 ? rewardsFor('consume', compId, session) : [];
  const sales = new Set([
    ...repaid.map(({ sale }) => sale),
    ...known.map(({ relBillId }) => relBillId),
  ]);
  for (const saleId of sales) {
    const sale = find('sale', saleId, session) as Bill | undefined;
    if (sale) rewardSale(sale, session);
  }
}

/** What is left of each recharge of a customer: money that is paid out is what came in last. */
function rechargesLeft(compId: number, session: Session) {
  const left = new Map<number, number>();
  for (const { id, payMoney } of records('recharge', { compId, flag: 1 }, session) as Bill[]) {
    let out = -payMoney;
    for (const [earlier, money] of [...left].reverse()) {
      if (out <= 0) break;
      left.set(earlier, Math.max(0, sum([money, -out])));
      out = sum([out, -money]);
    }
    if (payMoney > 0) left.set(id, payMoney);
  }
  return left;
}

export function rewardRecharge(recharge: Bill, session: Session, isAnew = false) {
  const { compId: custId, srcType, payMoney } = recharge;
  const isByServer = Object.values<number>(RechargeBillSrcType).includes(srcType);
  if (isByServer || !custId) return;
  const left = (id: number) => rechargesLeft(custId, session).get(id) ?? 0;
  if (payMoney < 0) {
    for (const own of rewardsFor('recharge', custId, session)) {
      settle(own, left(own.relBillId), session);
    }
    return;
  }
  const base = () => (recharge.flag === 1 ? left(recharge.id) : 0);
  follow({ key: 'recharge', custId, bill: recharge, isAnew, base }, session);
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
  if (!isCounted) follow({ key: 'referral', custId: customer.id, base: () => 0 }, session);
}

daily({
  name: 'referralRewards',
  hour: 0,
  work(session, day) {
    const due = { flag: REWARD_STATE.waiting, issueDateLte: day };
    for (const waiting of records(REWARD, due, session)) issue(waiting, session);
  },
});
